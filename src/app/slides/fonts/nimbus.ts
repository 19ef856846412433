// Arimo is free and has the same widths, so lines break where they would in the face that documents name.
import regular from "@fontsource/arimo/400.css?inline";
import italic from "@fontsource/arimo/400-italic.css?inline";
import bold from "@fontsource/arimo/700.css?inline";
import boldItalic from "@fontsource/arimo/700-italic.css?inline";

export const nimbusFaces = (regular + italic + bold + boldItalic).replace(/["']?Arimo["']?/g, '"font-Nimbus Sans L"');
