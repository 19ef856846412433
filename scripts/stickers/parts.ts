// What stickers are put together from. Every sticker is drawn on 512 by 512.
import { readFileSync } from "node:fs";
import pictures from "@iconify-json/fluent-emoji-flat/icons.json";
import { create, type Font } from "fontkit";

export const ink = "#23203a";
export const white = "#fff";
export const cream = "#fff4e0";
export const coral = "#f2542d";
export const gold = "#ffc233";
export const green = "#1fa971";
export const pine = "#0f4a40";
export const blue = "#4a63e7";
export const sky = "#a9dcf5";
export const violet = "#8a4fe0";
export const lilac = "#d9ccff";
export const pink = "#ff8fb8";
export const peach = "#ffd0b5";
export const mint = "#bdebd3";

/**
 * One decimal is a tenth of a unit on a canvas of 512, too little to see, and it keeps the files
 * short.
 */
const round = (value: number) => Math.round(value * 10) / 10;

/**
 * Runs while the module loads, because `FACES` calls it, so a font package that isn't installed
 * already fails at the import.
 */
function font(file: string): Font {
  return create(readFileSync(new URL(import.meta.resolve(`@fontsource/${file}.woff`)))) as Font;
}

const FACES = {
  display: font("outfit/files/outfit-latin-800-normal"),
  hand: font("caveat/files/caveat-latin-700-normal"),
};

export interface Lettering {
  /** Of the middle of the text. */
  readonly x?: number;
  readonly y?: number;
  /** The largest; it gets smaller until it fits the width. */
  readonly size: number;
  readonly width: number;
  readonly fill: string;
  readonly face?: keyof typeof FACES;
}

/** In em. */
export function textWidth(text: string, face: keyof typeof FACES = "display"): number {
  // The widest line counts when there are several. Fonts measure in units of their own, and
  // dividing by `unitsPerEm` makes the result independent of the font.
  return Math.max(...text.split("\n").map((line) => FACES[face].layout(line).advanceWidth)) / FACES[face].unitsPerEm;
}

/** Centred lines as outlines: a picture can't use the fonts of the page that shows it. */
export function lettering(text: string, { x = 256, y = 256, fill, face = "display", ...room }: Lettering): string {
  // Text of 4 em with a size of 136 and a width of 290 would take 544 units, so its size becomes
  // 290 / 4 = 72.5. Only the width is limited; several lines may still grow too tall.
  const size = Math.min(room.size, room.width / textWidth(text, face));
  const scale = size / FACES[face].unitsPerEm;
  const lines = text.split("\n");
  const outlines = lines.flatMap((line, row) => {
    const { glyphs, positions, advanceWidth } = FACES[face].layout(line);
    // The baseline lies 0.32 of the size below the middle of its line, and lines are 0.96 of the
    // size apart. At size 100 and y 256 a single line has its baseline at 288, and two lines have
    // theirs at 240 and 336.
    const baseline = y + size * (0.32 + 0.96 * (row - (lines.length - 1) / 2));
    let left = x - (advanceWidth * scale) / 2;
    return glyphs.map((glyph, index) => {
      // The negative scale turns the glyph over: fonts count upwards from the baseline, SVG counts
      // downwards.
      const outline = glyph.path.scale(scale, -scale).translate(left, baseline).toSVG();
      // The advance is taken from the layout's positions and not from the glyph, since only those
      // include the kerning between letters.
      left += (positions[index]?.xAdvance ?? 0) * scale;
      return outline;
    });
  });
  return path(
    outlines.join("").replace(/\d+\.\d+/g, (number) => String(round(Number(number)))),
    fill,
  );
}

/** A picture of the emoji set, by its centre. */
export function emoji(name: string, x: number, y: number, size: number): string {
  const picture = (pictures.icons as Record<string, { readonly body: string } | undefined>)[name];
  if (!picture) throw new Error(`The emoji set has no picture "${name}"`);
  // The set's pictures are treated as 32 by 32. The shift goes to the top left corner, so that x
  // and y can be given for the centre; a size of 150 scales by 4.6875.
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 32})">${picture.body}</g>`;
}

export const path = (data: string, fill: string) => `<path d="${data}" fill="${fill}"/>`;

export const line = (data: string, color: string, width: number) =>
  `<path d="${data}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

export const circle = (x: number, y: number, radius: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`;

export const box = (x: number, y: number, width: number, height: number, radius: number, fill: string) =>
  `<rect x="${round(x)}" y="${round(y)}" width="${round(width)}" height="${round(height)}" rx="${radius}" fill="${fill}"/>`;

export const tilted = (degrees: number, art: string, x = 256, y = 256) =>
  `<g transform="rotate(${degrees} ${x} ${y})">${art}</g>`;

/**
 * Turns x into 512 − x, so what was at 100 ends up at 412 and the art stays on the canvas.
 */
export const mirrored = (art: string) => `<g transform="matrix(-1 0 0 1 512 0)">${art}</g>`;

/** Points around the middle, the first at the top. */
export function around(count: number, radius: (index: number) => number): readonly string[] {
  return Array.from({ length: count }, (_, index) => {
    // Sine for x and minus cosine for y start at the top and go clockwise: four points at radius
    // 200 are 256 56, 456 256, 256 456 and 56 256.
    const angle = (index / count) * 2 * Math.PI;
    return `${round(256 + radius(index) * Math.sin(angle))} ${round(256 - radius(index) * Math.cos(angle))}`;
  });
}

/**
 * All four curves use the centre as their control point, which pulls the sides inwards and leaves
 * four thin tips.
 */
export const sparkle = (x: number, y: number, size: number, fill: string) =>
  path(
    `M${x} ${y - size}Q${x} ${y} ${x + size} ${y}Q${x} ${y} ${x} ${y + size}Q${x} ${y} ${x - size} ${y}Q${x} ${y} ${x} ${y - size}z`,
    fill,
  );

/** A white edge with a faint shadow, so that it stands on every background. */
export function dieCut(art: string): string {
  // The blur spreads the art's alpha outwards, and the matrix makes it white and steep: alpha
  // becomes 36a − 2.6, so anything below about 0.07 vanishes and anything from 0.1 is solid. That
  // turns a soft halo into a firm edge.
  const edge = `<feGaussianBlur in="SourceAlpha" stdDeviation="9"/><feColorMatrix values="0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 36 -2.6"/>`;
  const shadow = `<feDropShadow dy="3" stdDeviation="4" flood-color="${ink}" flood-opacity=".28"/>`;
  // The filter covers exactly the canvas, so an edge or shadow that goes past 0 or 512 is cut off.
  const region = `filterUnits="userSpaceOnUse" x="0" y="0" width="512" height="512" color-interpolation-filters="sRGB"`;
  // The filtered copy comes first and supplies only edge and shadow; the art itself is painted
  // over it unfiltered and stays sharp.
  return `<filter id="cut" ${region}>${edge}${shadow}</filter><use href="#art" filter="url(#cut)"/><g id="art">${art}</g>`;
}

/** Each begins at rest, which is what the still form shows. */
const MOTIONS = {
  wiggle: "0%,60%,100%{rotate:0deg}10%,30%,50%{rotate:-6deg}20%,40%{rotate:6deg}",
  pulse: "0%,50%,100%{scale:1}12%,36%{scale:.92}24%{scale:1.03}",
  float: "0%,100%{translate:0 0;rotate:0deg}50%{translate:0 -12px;rotate:2deg}",
  blink: "0%,40%,100%{opacity:1}60%,80%{opacity:.15}",
  flicker: "0%,58%,64%,72%,100%{opacity:1}60%,68%{opacity:.35}",
  draw: "0%,55%,85%,100%{stroke-dashoffset:0}55.01%{stroke-dashoffset:1.05}",
  "draw-after": "0%,55%,97%,100%{stroke-dashoffset:0}55.01%,83%{stroke-dashoffset:1.05}",
};

export type Motion = keyof typeof MOTIONS;

export const moving = (motion: Motion, art: string) => `<g class="${motion}">${art}</g>`;

/**
 * Looks for the exact text that `moving` writes. If `moving` put another attribute before the
 * class, moving stickers would count as still.
 */
export const isMoving = (art: string) => art.includes('<g class="');

/** With "#still" at the end of its address it doesn't move. */
export function toSvg(art: string): string {
  // Only the motions that the art uses are written out. The closing quote in the test matters:
  // without it `draw` would also be found in `draw-after`.
  const rules = Object.entries(MOTIONS)
    .filter(([name]) => art.includes(`class="${name}"`))
    .map(
      ([name, frames]) =>
        `.${name}{animation:${name} 3s ease-in-out infinite;transform-origin:256px 256px}@keyframes ${name}{${frames}}`,
    );
  // Needs the id `still` on the root element. As an id it outranks the class rules above, so it
  // can switch their animations off.
  const still = "#still:target g{animation:none}@media (prefers-reduced-motion){#still g{animation:none}}";
  const style = rules.length > 0 ? `<style>${rules.join("")}${still}</style>` : "";
  return `<svg xmlns="http://www.w3.org/2000/svg" id="still" viewBox="0 0 512 512">${style}${art}</svg>\n`;
}
