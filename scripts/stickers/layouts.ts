/*
 * Combines emoji, outlined text and simple shapes into whole stickers, each returned as a string
 * of SVG markup without the outer `svg` element. Most layouts put their parts together from back
 * to front, tilt them and pass the result through `dieCut` for the white edge; the note and the
 * neon sign bring their own shadow or glow instead. Parts that move are wrapped by `moving`
 * outside the die cut. The ids of filters and clip paths are fixed names, so two pieces that
 * define the same id can't go into one sticker unless one of them is renamed, as `retro` does.
 */
import {
  around,
  box,
  circle,
  dieCut,
  emoji,
  gold,
  ink,
  lettering,
  line,
  moving,
  path,
  sparkle,
  textWidth,
  tilted,
  white,
} from "./parts";

export const cutout = (name: string) => dieCut(emoji(name, 256, 256, 420));

function label(text: string, y: number, fill: string, color: string): string {
  // `textWidth` is in em, so times 66 it is the width at full size. Text of 9 em would need 594
  // and is held to 360, and `lettering` then shrinks it to size 40. The box adds 34 on either
  // side, so it is never wider than 428.
  const width = Math.min(textWidth(text) * 66, 360);
  return (
    box(256 - width / 2 - 34, y - 50, width + 68, 100, 50, fill) + lettering(text, { y, size: 66, width, fill: color })
  );
}

/** A picture that stands behind a label. */
export const captioned = (name: string, text: string, fill: string, color = white, tilt = -5) =>
  dieCut(emoji(name, 256, 204, 330) + tilted(tilt, label(text, 400, fill, color), 256, 400));

/** A picture in an arched window, with its words on the sill. */
export function arch(name: string, text: string, fill: string, sill: string): string {
  // The window ends at y 382 and the sill starts at 372; the overlap keeps the background from
  // showing between them.
  const window = path("M86 212a170 170 0 0 1 340 0v170H86z", fill);
  const words =
    path("M86 372h340v72a28 28 0 0 1-28 28H114a28 28 0 0 1-28-28z", sill) +
    lettering(text, { y: 420, size: 58, width: 292, fill: white });
  return dieCut(window + emoji(name, 256, 234, 236) + words);
}

/** A person who rises from a round of colour. */
export function portrait(name: string, fill: string): string {
  // The clip is a half circle below y 272 but has straight sides up to the top edge. The picture
  // is cut to the round at the bottom, while a head can rise above the circle, whose top is at y
  // 72.
  const frame = `<clipPath id="round"><path d="M56 0h400v272a200 200 0 0 1-400 0z"/></clipPath>`;
  return dieCut(`${circle(256, 272, 200, fill)}${frame}<g clip-path="url(#round)">${emoji(name, 256, 274, 456)}</g>`);
}

/**
 * `first` is added again at the end so that the last arc leads back to the start. `bulge` should
 * be at least half the distance between neighbouring points, or SVG enlarges the arc by itself:
 * ten points at radius 178 are about 110 apart, so 62 is enough.
 */
function scallops(count: number, radius: number, bulge: number): string {
  const [first, ...rest] = around(count, () => radius);
  return `M${first}${[...rest, first].map((point) => `A${bulge} ${bulge} 0 0 1 ${point}`).join("")}z`;
}

/** An outline, and the width that it has for words. */
const SHAPES = {
  burst: [`M${around(32, (index) => (index % 2 ? 188 : 226)).join("L")}z`, 290],
  flower: [scallops(10, 178, 62), 296],
  seal: [scallops(22, 204, 34), 300],
  oval: ["M28 256a228 152 0 1 1 456 0a228 152 0 1 1-456 0z", 340],
  bubble: [
    "M116 112h280a76 76 0 0 1 76 76v136a76 76 0 0 1-76 76H214l-96 68 12-68h-14a76 76 0 0 1-76-76V188a76 76 0 0 1 76-76z",
    350,
  ],
  ticket: [
    "M62 126h388a22 22 0 0 1 22 22v74a34 34 0 0 0 0 68v74a22 22 0 0 1-22 22H62a22 22 0 0 1-22-22v-74a34 34 0 0 0 0-68v-74a22 22 0 0 1 22-22z",
    316,
  ],
} as const;

export function words(shape: keyof typeof SHAPES, text: string, fill: string, color: string, tilt = -7): string {
  const [outline, width] = SHAPES[shape];
  return dieCut(
    tilted(tilt, path(outline, fill) + lettering(text, { size: text.includes("\n") ? 100 : 136, width, fill: color })),
  );
}

/** A seal with a picture over its words. */
export const medal = (name: string, text: string, fill: string, color = ink) =>
  dieCut(
    tilted(
      -6,
      path(SHAPES.seal[0], fill) +
        emoji(name, 256, 188, 190) +
        lettering(text, { y: 350, size: 58, width: 270, fill: color }),
    ),
  );

export const tag = (text: string, fill: string, color = white) =>
  dieCut(tilted(-5, box(36, 186, 440, 140, 70, fill) + lettering(text, { size: 88, width: 350, fill: color })));

export function note(fill: string, text = "", tilt = -3): string {
  // The lower right corner is missing from the outline; the darker shape painted further down lies
  // beside the cut and looks like the paper folded over.
  const sheet = "M60 60h392v322l-70 70H60z";
  const shade = (data: string, opacity: number) => `<path d="${data}" fill="${ink}" opacity="${opacity}"/>`;
  const shadow = `<filter id="soft"><feGaussianBlur stdDeviation="7"/></filter><g filter="url(#soft)" transform="translate(0 8)">${shade(sheet, 0.25)}</g>`;
  const writing = text && lettering(text, { x: 244, y: 262, size: 128, width: 310, fill: ink, face: "hand" });
  return tilted(
    tilt,
    shadow +
      path(sheet, fill) +
      shade("M60 60h392v52H60z", 0.05) +
      shade("M452 382l-70 70v-58a12 12 0 0 1 12-12z", 0.18) +
      writing,
  );
}

/** Strokes of a marker pen. */
export const marks = (color: string, strokes: readonly string[], width = 18) =>
  strokes.map((stroke) => line(stroke, color, width)).join("");

/** The first stroke draws itself, then the others. */
export function drawnMarks(color: string, [first = "", ...others]: readonly string[], width = 18): string {
  // `pathLength` of 1 makes every stroke equally long for the dashes, whatever its real length.
  // One dash covers the whole stroke, and the animation hides or shows it by shifting the dash
  // offset.
  const dashed = (strokes: readonly string[]) =>
    marks(color, strokes, width).replaceAll("<path", '<path pathLength="1" stroke-dasharray="1 2"');
  return moving("draw", dashed([first])) + (others.length > 0 ? moving("draw-after", dashed(others)) : "");
}

/** A lit sign on a dark plate. */
export function neon(text: string, color: string, tube: string, flickers = false): string {
  const plate = "M84 112h388v232l-56 56H40V156z";
  const sign =
    lettering(text, { size: text.includes("\n") ? 96 : 140, width: 316, fill: color }) +
    line("M96 140h348v192l-40 40H68V168z", tube, 7);
  // The sign is painted twice, blurred and then sharp on top. Both are in the flickering group, so
  // the glow dims together with the letters while the plate stays as it is.
  const lit = `<g filter="url(#glow)">${sign}</g>${sign}`;
  const glow = `<filter id="glow" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="10"/></filter>`;
  return tilted(-5, glow + path(plate, "#150b30") + (flickers ? moving("flicker", lit) : lit));
}

/** A picture before the stripes of an old cassette. */
export function retro(name: string): string {
  // Each stripe is 81 high but only 80 further down than the last, so no thin line shows between
  // two colours.
  const stripes = ["#ffd166", "#ff9f5a", "#f2645a", "#b5488f", "#5b3b96"].map((fill, row) =>
    box(40, 56 + row * 80, 432, 81, 0, fill),
  );
  const round = `<clipPath id="round"><circle cx="256" cy="256" r="200"/></clipPath><g clip-path="url(#round)">${stripes.join("")}</g>`;
  // Both die cuts define the ids `cut` and `art`. The front one gets `-front` added to its ids and
  // to the references to them; otherwise its `#art` would find the picture at the back.
  return (
    dieCut(round + sparkle(428, 96, 48, gold)) +
    moving("float", dieCut(emoji(name, 256, 262, 280)).replaceAll(/(id="|#)(cut|art)/g, "$1$2-front"))
  );
}
