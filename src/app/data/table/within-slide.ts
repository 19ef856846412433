// More rows or words may need more height than is left below a table.
import { withRoomForText } from "app/data/table/dom";
import { farthestEnd, footBelow, lowestEnd, movedOffFoot } from "app/data/table/foot";
import { inOwnSizes, ownHeights, rememberRows } from "app/data/table/own-sizes";
import { keptOnSlide, withSizes } from "app/data/table/resize";
import { makeRoom } from "app/editor/operations/below-texts";
import { fitToContent } from "app/editor/operations/dom";
import { findPlaced, type SlideChild } from "app/editor/operations/edit";
import { GAP } from "app/editor/operations/free-room";
import { inSmallerLetters, isSetSmaller, rememberSize } from "app/editor/operations/letter-sizes";
import { FOOTER_TOP, TINY } from "app/editor/operations/making-way";
import { hasMadeWay } from "app/editor/operations/own-room";
import type { Room } from "app/editor/operations/text";
import type { AppState } from "app/state";
import type { ResolvedSlide, ResolvedTheme, TableBlock } from "model/types";

/** In its own letters if it ends above `end` in them, and otherwise in smaller ones. `kept`: in the frame that it may fill. */
function endingAbove(end: number, own: TableBlock, kept: TableBlock, theme: ResolvedTheme): TableBlock {
  // In smaller letters a row may no longer need what it has grown by.
  const { frame } = kept;
  const even = { ...withSizes(kept, { rows: ownHeights(own, theme) }), frame };
  const sizes = inSmallerLetters(even, theme).map((sized) => fitToContent(sized, theme));
  const fitting = sizes.find(({ frame }) => frame.yEnd < end + TINY) ?? sizes.at(-1) ?? kept;
  if (fitting.fontSize !== own.fontSize) rememberSize(own, fitting);
  rememberRows(own, fitting);
  return fitting;
}

/** With other rows or columns: as high as its words need, if it has that room, and otherwise in smaller letters. */
export function withinSlide(before: TableBlock, slide: ResolvedSlide, changed: TableBlock): TableBlock {
  const table = withRoomForText(withSizes(changed, {}), slide.theme);
  const kept = keptOnSlide(before.frame, table, lowestEnd(before, slide));
  if (kept === table && !isSetSmaller(table)) return table;
  return endingAbove(Math.max(before.frame.yEnd, farthestEnd(before, slide)), table, kept, slide.theme);
}

/** With other words, in its own sizes. It goes up into free room before it takes smaller ones. */
export function withAllWords(before: TableBlock, slide: ResolvedSlide, written: TableBlock): TableBlock {
  if (before.rotation) return written;
  // A colleague's new row has come and its size hasn't yet: it gets its room as if it had been added here.
  if (!findPlaced(slide, [before.id]).includes(before)) return withinSlide(before, slide, written);
  // What a headline has pushed down stays close to it, and what has shared its room before stays where it is.
  const isSettled = hasMadeWay(before) || inOwnSizes(before) !== before;
  const lowest = isSettled ? footBelow(before.frame, slide) : farthestEnd(before, slide, 0);
  const end = Math.max(before.frame.yEnd, lowest);
  const kept = keptOnSlide(before.frame, written, end);
  return kept === written ? written : endingAbove(end, written, kept, slide.theme);
}

/** What was changed, and the texts that make way for it. They may come past the slide's foot before a table does. */
export function makeRoomBelow<Child extends SlideChild>(
  db: AppState,
  slide: ResolvedSlide,
  changed: readonly Child[],
  roomFor = makeRoom,
): Room & { readonly changed: readonly Child[] } {
  const room = roomFor(db, slide, changed);
  const raised = changed.map((child) =>
    child.kind === "block" && child.type === "table" ? (movedOffFoot(child, slide, room.placed) as Child) : child,
  );
  const isRaised = raised.some((child, index) => child !== changed[index]);
  return isRaised ? makeRoomBelow(db, slide, raised, roomFor) : { ...room, changed };
}

/** Two people have each had room for a new row, but there may be none for both on the slide, or above its footer. */
export function backOnSlide(table: TableBlock, slide: ResolvedSlide): TableBlock {
  const { id, frame } = table;
  // Where it ended before isn't known, only that a footer is to stay free.
  const before = { ...table, frame: { ...frame, yEnd: Math.min(frame.yEnd, FOOTER_TOP) } };
  if (frame.yEnd < footBelow(before.frame, slide) + GAP + TINY) return table;
  const ground = { ...slide, children: [...slide.children.filter((child) => child.id !== id), before] };
  const fitting = withinSlide(before, ground, table);
  return movedOffFoot(fitting, ground, [fitting]);
}
