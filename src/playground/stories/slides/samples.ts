// Short ways to write blocks and slides, in px of the reference slide.

import { BLACK, toRgb } from "lib/color";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type {
  Block,
  BlockOf,
  Color,
  EdgeRect,
  ImageBlock,
  ResolvedGroup,
  ResolvedSlide,
  RichTextHtml,
  ShapeBlock,
  TextBlock,
  TextStyleName,
} from "model/types";

export type Place = readonly [left: number, top: number, width: number, height: number];
/**
 * What a caller still has to give for a block: the fields left out are those that `block` fills in
 * itself.
 */
type Own<Some extends Block> = Omit<Some, "id" | "kind" | "type" | "frame">;

/**
 * Text that can't be read as a colour turns black instead of failing.
 */
export const color = (text: string): Color => toRgb(text) ?? BLACK;
export const palette = {
  cream: color("#fff1dc"),
  pine: color("#0f3b35"),
  red: color("#ee4b26"),
  gold: color("#ffb326"),
  peach: color("#ffc9a8"),
  mint: color("#cfe6d6"),
};

/** Written here, so it needs no cleaning; views clean it all the same. */
export const html = (text: string) => (text.startsWith("<") ? text : `<p>${text}</p>`) as RichTextHtml;

/** A negative width or height mirrors, in the same place. */
export function frameAt([left, top, width, height]: Place): EdgeRect {
  // For a left of 100 and a width of -40 the frame starts at 140 and runs back to 100, so it
  // covers the same 40 px as the unmirrored one. The sign is kept in the size.
  return pixelFrame(left - Math.min(width, 0), top - Math.min(height, 0), width, height);
}

/**
 * Gives a new random id on each call, so two blocks with the same arguments stay distinct. `own`
 * is checked against the block type at the call; the cast is there because TypeScript can't follow
 * that through the generic spread.
 */
export function block<Type extends Block["type"]>(type: Type, place: Place, own: Own<BlockOf<Type>>): BlockOf<Type> {
  return { id: crypto.randomUUID(), kind: "block", type, frame: frameAt(place), ...own } as unknown as BlockOf<Type>;
}

/**
 * `own` is spread last and may replace the style or the body. A body given that way doesn't pass
 * through `html`.
 */
export function text(textStyle: TextStyleName, place: Place, body: string, own?: Partial<TextBlock>): TextBlock {
  return block("text", place, { textStyle, body: html(body), ...own });
}

export function shape(shapeType: ShapeBlock["shapeType"], place: Place, own?: Partial<ShapeBlock>): ShapeBlock {
  return block("shape", place, { shapeType, ...own });
}

/**
 * Carriages are 330 wide and set 342 apart, which leaves gaps of 12. The windows are one thick
 * dashed line: dashes of 34 with gaps of 15 fit six times into its 280.
 */
const carriage = (x: number) =>
  `<rect x="${x}" y="612" width="330" height="92" rx="16" fill="#0a2a26"/><path d="M${x} 680h330" stroke="#ee4b26" stroke-width="8"/>` +
  `<path d="M${x + 24} 647h280" stroke="#ffb326" stroke-width="30" stroke-dasharray="34 15"/>`;
/**
 * Arches 140 wide at steps of 176 leave pillars of 36. They are cut out of the viaduct by the
 * even-odd fill in the scene, so they must stay in the same path as its outline.
 */
const arches = Array.from({ length: 11 }, (_, index) => `M${20 + index * 176} 1080V820a70 70 0 0 1 140 0v260z`).join(
  "",
);

/**
 * Encoding is needed because a bare # in a colour would end the data URL and start a fragment.
 */
const svgUrl = (width: number, height: number, drawing: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${drawing}</svg>`)}`;

/** A night train on a viaduct, 16 : 9. */
export const sceneUrl = svgUrl(
  1920,
  1080,
  `<rect width="1920" height="1080" fill="#ffc9a8"/><circle cx="1350" cy="520" r="250" fill="#ee4b26"/>
  <path d="M0 620c170-90 330-120 520-60 180 56 300 20 470-40 230-80 420-30 930 90v470H0z" fill="#f08a5d"/>
  <path d="M0 720c240-70 420-60 640-10 260 60 420 10 640-50 220-58 420-30 640 40v380H0z" fill="#b6492f"/>
  ${[-150, 192, 534, 876].map(carriage).join("")}
  <path d="M1218 628a16 16 0 0 1 16-16h150c66 0 108 40 124 92h-290z" fill="#0a2a26"/><path d="M1380 632h12c30 0 56 12 72 32h-84z" fill="#ffb326"/>
  <path d="M0 704h1920v376H0z${arches}" fill="#0f3b35" fill-rule="evenodd"/>`,
);
export const moonUrl = svgUrl(400, 400, '<path d="M210 30a170 170 0 1 0 160 215A136 136 0 0 1 210 30z"/>');

/**
 * The ratio belongs to the default scene, 1920 by 1080. A caller who passes another picture should
 * pass its ratio too: 1 for `moonUrl`.
 */
export function image(place: Place, own?: Partial<ImageBlock>): ImageBlock {
  return block("image", place, { url: sceneUrl, imageRatio: 16 / 9, ...own });
}

export function group(place: Place, children: readonly Block[], own?: Partial<ResolvedGroup>): ResolvedGroup {
  return { id: crypto.randomUUID(), kind: "group", frame: frameAt(place), children, ...own };
}

/**
 * Slides start with index 0, so a story that needs them numbered has to set `index` through `own`.
 */
export function slide(children: ResolvedSlide["children"], own?: Partial<ResolvedSlide>): ResolvedSlide {
  return { id: crypto.randomUUID(), kind: "slide", index: 0, theme: defaultTheme, children, ...own };
}
