// Below a headline of two lines most slides have less room than a new text needs. What is there makes way for it at once,
// as it does for the lines that are written later.
import { makeRoom } from "app/editor/operations/below-texts";
import { isCard, nowIn } from "app/editor/operations/body-below";
import type { SlideChild } from "app/editor/operations/edit";
import { TINY } from "app/editor/operations/making-way";
import { ROW } from "app/editor/operations/own-room";
import type { Room } from "app/editor/operations/text";
import {
  atHeadlinePlace,
  BELOW_HEADLINE,
  BELOW_TEXT,
  ENOUGH_TO_COME,
  isGrowing,
  isHeadline,
  othersOn,
  READABLE_END,
  textsOf,
  withLines,
} from "app/editor/operations/text-places";
import type { AppState } from "app/state";
import { maxY, minY, overlaps, rectHeight, rotatedBounds } from "lib/geometry";
import type { Block, ResolvedSlide, TextBlock } from "model/types";

/** As wide as the headline, and below what was put there like that before. Nothing where no other has to make way. */
function belowHeadline(text: TextBlock, head: TextBlock, slide: ResolvedSlide): TextBlock | undefined {
  const { xStart, xEnd } = head.frame;
  const height = rectHeight(text.frame);
  const at = (top: number) => ({ ...text, frame: { xStart, xEnd, yStart: top, yEnd: top + height } });
  const above = textsOf(slide)
    .filter(({ frame }) => frame.xStart === xStart && frame.xEnd === xEnd && frame.yStart >= head.frame.yEnd)
    .toSorted((a, b) => a.frame.yStart - b.frame.yStart)
    .reduce((last, next) => (next.frame.yStart < last.frame.yEnd + height ? next : last), head);
  const end = above.frame.yEnd;
  const top = end + (above === head ? BELOW_HEADLINE : BELOW_TEXT);
  const there = othersOn(slide).filter((other) => overlaps(rotatedBounds(other), at(top).frame));
  if (there.length === 0 || there.some(isGrowing)) return undefined;
  // What begins on a level with cards goes down with them.
  const level = (other: SlideChild) => minY(rotatedBounds(other)) - (isCard(other) ? ROW : 0) - TINY;
  return at(Math.max(end, Math.min(top, ...there.map(level))));
}

/** Nothing when the text would still lie on something, or push it off the slide. */
function roomFor(db: AppState, slide: ResolvedSlide, text: TextBlock): Room | undefined {
  const flat = { ...text, frame: { ...text.frame, yEnd: text.frame.yStart } };
  const room = makeRoom(db, { ...slide, children: [...slide.children, flat] }, [text]);
  const now = nowIn(room.placed);
  const isInWay = (other: SlideChild) => {
    const bounds = rotatedBounds(now(other));
    return overlaps(bounds, now(text).frame) || maxY(bounds) > Math.max(1, maxY(rotatedBounds(other)));
  };
  return othersOn(slide).some(isInWay) ? undefined : room;
}

/** `placed`: where there is room without that. At the slide's foot it would get tiny, and above the headline come first. */
export function roomBelowHeadline(db: AppState, slide: ResolvedSlide, placed: Block): Room | undefined {
  const head = atHeadlinePlace(slide);
  if (!head || !isHeadline(head) || !isGrowing(placed)) return undefined;
  const { yStart, yEnd } = withLines(placed, ENOUGH_TO_COME, slide.theme).frame;
  if (yStart >= head.frame.yStart && yEnd <= READABLE_END) return undefined;
  const text = belowHeadline(placed, head, slide);
  const hasRoom = text && roomFor(db, slide, withLines(text, ENOUGH_TO_COME, slide.theme));
  return hasRoom && roomFor(db, slide, text);
}
