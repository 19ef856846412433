// What templates are composed of. Unlike those of the sample decks, their texts are made to be replaced: each is given a box
// with room to spare, wraps by itself, and takes its font, size and colour from the style.
export * from "backend/seed/compose/data";
export { type Box, type Hex, rgb } from "backend/seed/compose/draft";
export * from "backend/seed/compose/markup";
export { drawing, image } from "backend/seed/compose/media";
export * from "backend/seed/compose/shapes";
export * from "backend/seed/templates/kit/arrange";
export * from "backend/seed/templates/kit/everyday";
export * from "backend/seed/templates/kit/page";
export * from "backend/seed/templates/kit/pictures";
export * from "backend/seed/templates/kit/style";
export * from "backend/seed/templates/kit/text";
export { labelled } from "backend/seed/templates/kit/text";
