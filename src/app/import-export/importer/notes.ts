// Notes stand for elements of any outline, whose boxes reach under and over what was never meant to touch them.
import type { ImportedSlide } from "app/import-export/importer/pptx/slides";
import type { ImportedBlock } from "app/import-export/importer/pptx/types";
import { type NoteLook, paintNote } from "app/import-export/importer/pptx/unsupported";
import { contrast, contrastColor, WHITE } from "lib/color";
import { center, maxY, minY, overlaps, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import { blockStyle, expandTheme } from "model/theme/core";
import type { Color, EdgeRect, ResolvedTheme, ShapeBlock } from "model/types";

/** As a share of the slide's width, that the words of a note fill at most. */
const WORDS_WIDTH = 0.25;
const READABLE = 3;

const hasWords = ({ block, unsupported }: ImportedBlock) =>
  !unsupported && (block.type === "text" || (block.type === "shape" && Boolean(block.body)));

/** Where the words of a note stand in it. */
function wordsPlace(frame: EdgeRect, align: "center" | "top" | "bottom"): EdgeRect {
  const [[x], third] = [center(frame), rectHeight(frame) / 3];
  const yStart = { top: minY(frame), center: minY(frame) + third, bottom: maxY(frame) - third }[align];
  const reach = Math.min(rectWidth(frame), WORDS_WIDTH) / 2;
  return { xStart: x - reach, xEnd: x + reach, yStart, yEnd: yStart + third };
}

function lookOf(
  note: ShapeBlock,
  own: Color | undefined,
  { below, above }: { readonly below: readonly ImportedBlock[]; readonly above: readonly ImportedBlock[] },
  { background, theme }: { readonly background: Color; readonly theme: ResolvedTheme },
): NoteLook {
  const isOver = below.some(hasWords);
  const veil = { fillColor: { ...contrastColor(background), a: 0.06 }, ground: background };
  const grounds = [
    // In the slide's own colour it suits whatever lies over it. A mere outline never hid what lies under it.
    below.length > 0 && !isOver && own?.a !== 0 ? { fillColor: { ...background, a: 0.9 }, ground: background } : veil,
    // Words that belong to the element were made to be read on its colour.
    ...(own?.a && !isOver ? [{ fillColor: own, ground: own }] : []),
  ];
  const inks = above.flatMap(({ block }) =>
    block.type === "text" ? (block.textColor ?? blockStyle(theme, block).textColor ?? []) : [],
  );
  const chosen = grounds.find(({ ground }) => inks.every((ink) => contrast(ink, ground) >= READABLE)) ?? grounds.at(-1);
  const taken = [...above, ...below.filter(hasWords)].map(({ block }) => rotatedBounds(block));
  const isFree = (align: "center" | "top" | "bottom") =>
    !taken.some((bounds) => overlaps(bounds, wordsPlace(rotatedBounds(note), align)));
  return { ...(chosen ?? veil), words: (["center", "top", "bottom"] as const).find(isFree) };
}

/** Paints the notes so that the words of the slide can be read, and keeps their own out of the way. */
export function settleNotes(slide: ImportedSlide): ImportedSlide {
  const { backgroundColor, backgroundGradient } = slide.slide;
  const background = backgroundGradient?.start ?? backgroundColor ?? WHITE;
  const around = { background, theme: expandTheme(slide.style) };
  function settled(imported: ImportedBlock, index: number): ImportedBlock {
    const { block, unsupported, own } = imported;
    if (!unsupported || block.type !== "shape") return imported;
    const touching = (part: readonly ImportedBlock[]) =>
      part.filter((other) => overlaps(rotatedBounds(other.block), rotatedBounds(block)));
    const stack = { below: touching(slide.blocks.slice(0, index)), above: touching(slide.blocks.slice(index + 1)) };
    return { ...imported, block: paintNote(block, lookOf(block, own, stack, around)) };
  }
  return slide.blocks.some(({ unsupported }) => unsupported) ? { ...slide, blocks: slide.blocks.map(settled) } : slide;
}
