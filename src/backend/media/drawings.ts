// The three collections of vector drawings that photos, animations and icons are made from.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { brotliDecompressSync } from "node:zlib";
import { lazily, type Tagged, tagged } from "backend/media/words";
import { resourcePath } from "backend/settings";
import { groupBy } from "lib/collections";

/**
 * The body's own coordinates run from 0 0 to this width and height. The function centered relies
 * on that when it shifts a drawing by half of each.
 */
export interface Drawing extends Tagged {
  readonly name: string;
  readonly width: number;
  readonly height: number;
  /** What stands inside the svg element. */
  readonly body: string;
}
export type Collection = ReadonlyMap<string, Drawing>;
type Table<Value> = Readonly<Record<string, Value>>;

/**
 * The JSON files of the icon packages are resolved from this module. Each is read inside a lazy
 * loader, so importing this module parses none of them.
 */
const load = createRequire(import.meta.url);

interface Listed extends Omit<Drawing, keyof Tagged> {
  readonly tags?: readonly string[];
  readonly otherNames?: readonly string[];
}

/**
 * A later drawing of the same name replaces the earlier one but keeps its place in the order. What
 * tagged returns is spread last, so it wins over a listed field of the same name.
 */
function collection(drawings: readonly Listed[]): Collection {
  return new Map(
    drawings.map((drawing) => [
      drawing.name,
      { ...drawing, ...tagged(drawing.name, drawing.tags, drawing.otherNames) },
    ]),
  );
}

/**
 * Raises just the first letter: "party-popper" becomes "Party popper".
 */
export const titleOf = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1).replaceAll("-", " ");

/**
 * One JSON object keyed by drawing name. The entries bring no tags, so tagged has just the name to
 * work with.
 */
export const scenes = lazily(() => {
  const packed = readFileSync(resourcePath("pictures", "illustrations.json.br"));
  const all: Table<Pick<Drawing, "width" | "height" | "body">> = JSON.parse(brotliDecompressSync(packed).toString());
  return collection(Object.entries(all).map(([name, drawing]) => ({ name, ...drawing })));
});

/** Coloured things and faces. */
export const things = lazily(() => {
  // Three tables are joined here: the emoji data gives a code and search words, the code gives a
  // name, and the name gives the body.
  const icons: Table<{ body: string }> = load("@iconify-json/fluent-emoji-flat/icons.json").icons;
  const names: Table<string> = load("@iconify-json/fluent-emoji-flat/chars.json");
  const emojis: Table<{ name: string; keywords: string[]; skins: { unified: string }[] }> =
    load("@emoji-mart/data").emojis;
  return collection(
    Object.values(emojis).flatMap(({ name: title, keywords, skins: [plain] }) => {
      // Takes the first skin, then looks its code up as written and again without the variation
      // selector: "2764-fe0f" is retried as "2764".
      const name = plain && (names[plain.unified] ?? names[plain.unified.replaceAll("-fe0f", "")]);
      const body = name && name !== "middle-finger" && icons[name]?.body;
      // An emoji without a name or a drawing yields an empty list, which flatMap drops.
      return body ? { name, body, width: 32, height: 32, tags: [title, ...keywords] } : [];
    }),
  );
});

/** Of strokes, without a colour of their own. */
export const lines = lazily(() => {
  const icons: Table<[tag: string, attributes: Table<string>][]> = load("lucide-static/icon-nodes.json");
  const tags: Table<string[]> = load("lucide-static/tags.json");
  // A renamed icon's names share its code, and the old one is often the plainer: "music" and "music-2" for eighth notes.
  const codes: Table<number> = load("lucide-static/font/codepoints.json");
  // Names with the same code land in one list, so an icon reaches its other names through its own
  // code.
  const namesOf = groupBy(Object.keys(codes), (name) => codes[name]);
  const element = ([tag, attributes]: [string, Table<string>]) =>
    `<${tag} ${Object.entries(attributes)
      .map(([key, value]) => `${key}="${value}"`)
      .join(" ")}/>`;
  // A hyphen and single digit at the end are cut from the other names, so "music-2" can be found
  // as "music". The list holds the icon's own name too.
  return collection(
    Object.entries(icons).map(([name, nodes]) => ({
      name,
      body: nodes.map(element).join(""),
      width: 24,
      height: 24,
      tags: tags[name],
      otherNames: namesOf.get(codes[name])?.map((one) => one.replace(/-\d$/, "")),
    })),
  );
});

/**
 * The viewBox equals the size, so one unit of the body is one pixel. The xlink namespace must be
 * declared for bodies that refer to their parts with xlink:href.
 */
export function svg(width: number, height: number, body: string): string {
  const spaces = 'xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"';
  return `<svg ${spaces} width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`;
}

/** As large as fits a square of that side, around the point. */
export function centered({ width, height, body }: Drawing, x: number, y: number, side: number): string {
  const scale = side / Math.max(width, height);
  // Transforms apply from right to left: the middle of the drawing goes to the origin, is scaled
  // there, then moves to the point. A 24 by 24 icon with side 420 is scaled by 17.5.
  return `<g transform="translate(${x} ${y}) scale(${scale}) translate(${-width / 2} ${-height / 2})">${body}</g>`;
}

/**
 * Setting color as well makes currentColor inside the body follow. The stroke width is inherited
 * and grows with the body's scale: 1.2 around an icon scaled by 17.5 draws 21 units.
 */
export function stroked(body: string, color: string, width = 1.5): string {
  const ends = 'stroke-linecap="round" stroke-linejoin="round"';
  return `<g fill="none" color="${color}" stroke="${color}" stroke-width="${width}" ${ends}>${body}</g>`;
}

/**
 * Names are tied to rows by index, so adding, removing or reordering rows recolours existing
 * drawings.
 */
const PALETTES = [
  { strong: "#4f63e6", soft: "#e9ecfd", deep: "#1d2466" },
  { strong: "#12897a", soft: "#dff3ee", deep: "#0f3b35" },
  { strong: "#ee5f3b", soft: "#ffece1", deep: "#7a2412" },
  { strong: "#8a4fd8", soft: "#f1e8fc", deep: "#35175f" },
  { strong: "#e8a013", soft: "#fff4d9", deep: "#5f3c05" },
  { strong: "#1f8fd6", soft: "#e0f1fc", deep: "#0c3757" },
  { strong: "#e0497f", soft: "#fde7ef", deep: "#5e1232" },
] as const;

/** One of the choices, always the same for a name. */
export function choiceFor<Choice>(name: string, choices: readonly [Choice, ...Choice[]]): Choice {
  // For "ab" the sum goes 97, then 97 * 31 + 98 = 3105, and 3105 % 7 = 4 picks the fifth palette.
  // The remainder at each step keeps the number small, and an empty name gives the first choice.
  const sum = [...name].reduce((total, letter) => (total * 31 + letter.charCodeAt(0)) % 9973, 0);
  return choices[sum % choices.length] ?? choices[0];
}

export const paletteFor = (name: string) => choiceFor<(typeof PALETTES)[number]>(name, PALETTES);
