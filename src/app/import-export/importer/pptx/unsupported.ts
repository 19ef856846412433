/*
 * Makes the shape that marks the place of an element the importer can't bring along.
 * `unsupportedElement` finds the place, `noteBlock` builds a bordered shape there, and `paintNote`
 * gives it its fill, its text colour and a text that suits its size. The smaller the frame, the
 * shorter the text, down to none at all. `paintNote` returns a copy, so a finished note can be
 * painted again on another ground.
 */
import { importHelpAddress } from "app/import-export/importer/core";
import { boxOf, shapeGeometry } from "app/import-export/importer/pptx/geometry";
import type { ImportContext, ImportedBlock, UnsupportedKind } from "app/import-export/importer/pptx/types";
import { t } from "app/import-export/importer/texts";
import { contrast, contrastColor, toCss } from "lib/color";
import { normalize, rectHeight, rectWidth } from "lib/geometry";
import { makeBlock } from "model/block/make";
import { sanitizeRichHtml } from "model/rich-html";
import { centeredPixels } from "model/slide-size";
import type { BlockId, Color, EdgeRect, Placed, ShapeBlock, VerticalAlign } from "model/types";

const GREY = { r: 118, g: 118, b: 132, a: 1 };
const LIGHT = { r: 247, g: 247, b: 249, a: 0.9 };
/** The least width and height, as fractions of the slide. */
const FULL_NOTE = [0.16, 0.14] as const;
const SHORT_NOTE = [0.09, 0.04] as const;

function noteText(frame: EdgeRect, ink: Color): string | undefined {
  // Both sides must be exceeded: a frame of 0.3 by 0.05 is too low for the full note, but still
  // gets the short one.
  const exceeds = ([width, height]: readonly [number, number]) =>
    rectWidth(frame) > width && rectHeight(frame) > height;
  const link = (text: string) =>
    `<a href="${importHelpAddress()}" style="color:${toCss(ink)};text-decoration:underline;">${text}</a>`;
  if (exceeds(FULL_NOTE)) return `<p><span>${t("importer/note")}</span><br>${link(t("importer/note-link"))}</p>`;
  return exceeds(SHORT_NOTE) ? `<p>${link(t("importer/note-short"))}</p>` : undefined;
}

/** How the note is painted; without `words` it has none. */
export interface NoteLook {
  readonly fillColor: Color;
  /** What its words stand on. */
  readonly ground: Color;
  readonly words?: VerticalAlign;
}

export function paintNote(block: ShapeBlock, { fillColor, ground, words }: NoteLook): ShapeBlock {
  const ink = contrast(GREY, ground) > 4 ? GREY : contrastColor(ground);
  // Without `words` this is undefined, and the spread below then replaces any body that the block
  // had before.
  const body = words && sanitizeRichHtml(noteText(block.frame, ink));
  return { ...block, fillColor, textColor: ink, verticalAlign: words, body };
}

/** `own`: the colour of what it stands for. */
export function noteBlock(id: BlockId, { frame, rotation }: Placed, kind: UnsupportedKind, own?: Color): ImportedBlock {
  const block = makeBlock(id, {
    type: "shape",
    frame: normalize(frame),
    rotation,
    border: true,
    borderWidth: 2,
    borderColor: { ...GREY, a: 0.4 },
    fontFamily: "Inter",
    fontSize: 0.55,
    textAlign: "center",
  });
  return { block: paintNote(block, { fillColor: LIGHT, ground: LIGHT, words: "center" }), unsupported: kind, own };
}

/** A note in its place. */
export function unsupportedElement(
  element: Element,
  context: ImportContext,
  kind: UnsupportedKind,
  own?: Color,
): readonly ImportedBlock[] {
  const box = boxOf(element, context);
  // An element without a box still gets a note: 480 by 270 pixels, centred and without a rotation.
  const place = box ? shapeGeometry(box, context.slideSize) : { frame: centeredPixels(480, 270) };
  return [noteBlock(context.newId(), place, kind, own)];
}
