/*
 * Builds the lists of font families from a compact table. An entry gives a name and its weights;
 * toFamily unfolds it into a family whose variants have translated labels. Everything is worked
 * out once, as the module loads, so the translations must be ready by then and a later change of
 * language does not reach these labels. The order of the declarations matters too: the weight
 * names must exist before the first family is built.
 */
import { t } from "app/services/l10n";
import type { FontFamily, FontVariant } from "model/types";

/**
 * Taken from the model, so that an entry can't name a style that a variant doesn't allow.
 */
type Style = FontVariant["style"];
/** A family's name and its variants; a weight alone is of the normal style. */
type Entry = readonly [name: string, ...variants: readonly (number | readonly [weight: number, style: Style])[]];

/**
 * Must stay ascending: the order of weightNames and the results of range follow from it. A weight
 * that is missing here has no name, so its variant would get a label without one.
 */
const WEIGHTS = [100, 200, 300, 400, 500, 600, 700, 800, 900] as const;

/** Translated, lightest first. */
export const weightNames: ReadonlyMap<number, string> = new Map(
  WEIGHTS.map((weight) => [weight, t(`fonts/weight-${weight}`)]),
);

/**
 * Both ends are included: range(300, 700) gives 300, 400, 500, 600 and 700. It suits only families
 * without gaps between their weights; if the ends are swapped, the result is empty.
 */
const range = (from: number, to: number) => WEIGHTS.filter((weight) => weight >= from && weight <= to);

/**
 * For families that have an italic at each of the given weights; where only some do, the entry
 * spells out its pairs, as Libre Baskerville does with 400 alone.
 */
function withItalics(name: string, ...weights: readonly number[]): Entry {
  // Upright comes before italic within a weight: 400 and 700 become 400 normal, 400 italic, 700
  // normal, 700 italic.
  return [name, ...weights.flatMap((weight) => [[weight, "normal"] as const, [weight, "italic"] as const])];
}

/**
 * The name serves as both id and fontFamily, so two entries of one list must not share it, and a
 * changed spelling is a changed id. Callers that map over entries have to wrap this in a function
 * of one parameter, since the index that map passes along would otherwise land in type.
 */
function toFamily([name, ...variants]: Entry, type: FontFamily["type"] = "google"): FontFamily {
  return {
    id: name,
    fontFamily: name,
    type,
    variants: variants.map((variant) => {
      // Brings both spellings of a variant to one form: 400 and [400, "normal"] give the same
      // result.
      const [weight, style] = typeof variant === "number" ? [variant, "normal" as const] : variant;
      // The filter drops what does not apply, the false of an upright style or the undefined of an
      // unnamed weight, so that no stray space or word gets into the label. A 700 italic joins the
      // two translations with a space.
      const label = [weightNames.get(weight), style === "italic" && t("fonts/italic")].filter(Boolean).join(" ");
      // No files are listed for any family, not even for those of type "user".
      return { name: label, weight, style, files: [] };
    }),
  };
}

/**
 * Sorted by name regardless of case, with weights ascending; both orders carry over unchanged into
 * webFontCatalogue, as nothing sorts later. Weights are written out where a family has gaps: Big
 * Shoulders Display goes from 100 to 300, so a range would claim a 200 that is not listed. The
 * forms can be mixed: Titillium Web spreads its italic pairs and then adds 900 in upright only.
 */
const ENTRIES: readonly Entry[] = [
  withItalics("ABeeZee", 400, 700),
  ["Abril Fatface", 400],
  ["Acme", 400],
  withItalics("Alegreya", 400, 700),
  ["Amatic SC", 400, 700],
  ["Anton", 400],
  withItalics("Archivo", 400, 500, 600, 700),
  withItalics("Archivo Narrow", 400, 700),
  withItalics("Arimo", 400, 500, 600, 700),
  withItalics("Asap Condensed", 400, 500, 600, 700),
  ["Asul", 400, 700],
  withItalics("Atkinson Hyperlegible", 400, 700),
  ["Average", 400],
  withItalics("Azeret Mono", 400, 700),
  ["Bangers", 400],
  withItalics("Barlow", ...range(100, 900)),
  withItalics("Barlow Condensed", ...range(100, 900)),
  ["Barrio", 400],
  ["Big Shoulders Display", 100, 300, 400, 500, 600, 700, 800, 900],
  withItalics("Bitter", ...range(100, 900)),
  withItalics("Cabin", 400, 700),
  ["Caveat", 400, 700],
  withItalics("Chivo", 300, 400, 700, 900),
  ["Concert One", 400],
  ["Corben", 400, 700],
  withItalics("Cormorant Garamond", 300, 400, 500, 600, 700),
  ["Courgette", 400],
  withItalics("Courier Prime", 400, 700),
  withItalics("Cousine", 400, 700),
  withItalics("Crimson Text", 400, 600, 700),
  ["Dancing Script", 400, 500, 600, 700],
  ["Darker Grotesque", ...range(300, 900)],
  withItalics("Didact Gothic", 400, 700),
  withItalics("DM Mono", 300, 400, 500),
  withItalics("DM Sans", 400, 500, 700),
  withItalics("DM Serif Display", 400),
  withItalics("EB Garamond", 400, 500, 600, 700, 800),
  withItalics("Epilogue", ...range(100, 900)),
  ["Erica One", 400],
  withItalics("Exo 2", ...range(100, 900)),
  ["Fira Code", 300, 400, 500, 600, 700],
  ["Fira Mono", 400, 500, 700],
  withItalics("Fira Sans", ...range(100, 900)),
  withItalics("Fira Sans Condensed", ...range(100, 900)),
  withItalics("Fira Sans Extra Condensed", ...range(100, 900)),
  ["Fjalla One", 400],
  withItalics("Fraunces", ...range(100, 900)),
  withItalics("Gelasio", 400, 500, 600, 700),
  ["Germania One", 400],
  ["Grenze Gotisch", ...range(100, 900)],
  withItalics("IBM Plex Mono", ...range(100, 700)),
  withItalics("IBM Plex Sans", ...range(100, 700)),
  withItalics("IBM Plex Serif", ...range(100, 700)),
  withItalics("Josefin Sans", ...range(100, 700)),
  withItalics("Josefin Slab", 100, 300, 400, 600, 700),
  withItalics("Jost", 400, 700),
  ["Kalam", 300, 400, 700],
  withItalics("Karla", 400, 700),
  ["Krona One", 400],
  withItalics("Lato", 100, 300, 400, 700, 900),
  ["Lexend", 300, 400, 700],
  ["Libre Baskerville", 400, [400, "italic"], 700],
  ["Libre Caslon Display", 400],
  ["Libre Caslon Text", 400, [400, "italic"], 700],
  ["Lobster", 400],
  ["Londrina Solid", 100, 300, 400, 900],
  withItalics("Lora", 400, 500, 600, 700),
  ["Manrope", ...range(200, 800)],
  withItalics("Merriweather", 300, 400, 700, 900),
  withItalics("Montserrat", ...range(100, 900)),
  withItalics("Mukta", 400, 700),
  withItalics("Mulish", 400, 700),
  withItalics("Nanum Myeongjo", 400, 700),
  ["Neuton", 200, 300, 400, [400, "italic"], 700, 800],
  ["Nixie One", 400],
  withItalics("Noto Sans", 400, 700),
  withItalics("Noto Serif", 400, 700),
  ["Noto Serif JP", 200, 300, 400, 500, 600, 700, 900],
  withItalics("Nunito", 200, 300, 400, 600, 700, 800, 900),
  withItalics("Open Sans", 300, 400, 600, 700, 800),
  ["Open Sans Condensed", 300, [300, "italic"], 700],
  ["Oswald", ...range(200, 700)],
  withItalics("Overpass", ...range(100, 900)),
  ["Pacifico", 400],
  ["Passion One", 400, 700, 900],
  ["Pathway Gothic One", 400],
  withItalics("Playfair Display", 400, 700, 900),
  ["Podkova", ...range(400, 800)],
  withItalics("Poppins", ...range(100, 900)),
  withItalics("PT Sans", 400, 700),
  withItalics("PT Serif", 400, 700),
  withItalics("Public Sans", ...range(100, 900)),
  withItalics("Questrial", 400, 700),
  ["Quicksand", ...range(300, 700)],
  ["Rakkas", 400],
  withItalics("Raleway", ...range(100, 900)),
  ["Recursive", ...range(300, 900)],
  ["Red Rose", ...range(300, 700)],
  withItalics("Roboto", 100, 300, 400, 500, 700, 900),
  withItalics("Roboto Condensed", 300, 400, 700),
  withItalics("Roboto Mono", 100, 300, 400, 500, 700),
  ["Roboto Slab", 100, 300, 400, 700],
  withItalics("Rubik", 300, 400, 500, 700, 900),
  withItalics("Sarabun", 400, 700),
  withItalics("Source Sans Pro", 200, 300, 400, 600, 700, 900),
  withItalics("Source Serif Pro", 200, 300, 400, 600, 700, 900),
  withItalics("Space Mono", 400, 700),
  withItalics("Spectral", 400, 700),
  withItalics("STIX Two Text", 400, 700),
  ["Syne", ...range(400, 800)],
  ["Tenor Sans", 400],
  withItalics("Tinos", 400, 700),
  [...withItalics("Titillium Web", 200, 300, 400, 600, 700), 900],
  ["UnifrakturMaguntia", 400],
  withItalics("Urbanist", 400, 700),
  ["Varela", 400],
  withItalics("Vollkorn", 400, 500, 600, 700, 800, 900),
  ["Wendy One", 400],
  ["Work Sans", ...range(100, 900)],
  ["Yanone Kaffeesatz", ...range(200, 700)],
  withItalics("Zilla Slab", 300, 400, 500, 600, 700),
  ["Zilla Slab Highlight", 400, 700],
];

/** The families of the web-font service, by name. Each has the package "@fontsource/" and its name in kebab-case. */
export const webFontCatalogue: readonly FontFamily[] = ENTRIES.map((entry) => toFamily(entry));

/** Those that ship with the application. Themes know the first by its plain name, as they know web fonts. */
export const defaultFonts: readonly FontFamily[] = [
  toFamily(withItalics("Inter", ...WEIGHTS)),
  toFamily(["Outfit", ...WEIGHTS], "user"),
  toFamily(withItalics("Nimbus Sans L", 400, 700), "user"),
];
