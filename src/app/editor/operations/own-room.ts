// Where things are by themselves. Some lie lower, while a text above them needs their room.
import { sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { isEqual } from "lib/equal";
import { minY } from "lib/geometry";
import type { EdgeRect, EntityId, ResolvedSlide, TextBlock } from "model/types";

interface Lowered {
  readonly own: SlideChild;
  readonly frames: readonly EdgeRect[];
}

/** As last left here. What somebody has placed or sized since has the place that it was given. */
const known = new Map<EntityId, Lowered>();

/** As it is by itself, while no text needs its room. */
export function inOwnRoom<Child extends SlideChild>(child: Child): Child {
  const { own, frames = [] } = known.get(child.id) ?? {};
  if (!own) return child;
  if (frames.some((frame) => isEqual(frame, child.frame))) {
    const isWhole = "sizes" in own && "cells" in own && "cells" in child && own.cells.length === child.cells.length;
    return { ...child, frame: own.frame, ...(isWhole && { sizes: own.sizes }) };
  }
  // What was written in it since has changed only its height.
  return hasMadeWay(child) ? moved(child, [0, own.frame.yStart - child.frame.yStart]) : child;
}

/** It lies lower than by itself. */
export const hasMadeWay = (child: Pick<SlideChild, "id" | "frame">): boolean =>
  known
    .get(child.id)
    ?.frames.some((frame) => isSame(frame.xStart, child.frame.xStart) && isSame(frame.yStart, child.frame.yStart)) ??
  false;

/** What has made way for a text may have found too little room: that reaches into it now. */
export function isBelow(child: SlideChild, text: TextBlock): boolean {
  const top = minY(child.frame) + TINY;
  return sharesColumns(text, child) && (hasMadeWay(child) ? text.frame.yStart : text.frame.yEnd) < top;
}

export function rememberOwn(own: SlideChild, lowered: EdgeRect): void {
  const before = known.get(own.id);
  const frames = before && isEqual(before.own.frame, own.frame) ? before.frames : [];
  known.set(own.id, { own, frames: [...frames, lowered] });
}

/** A colleague's headline has lowered some in their window. They are to come back also when it is made shorter here. */
export function rememberLowered(before: ResolvedSlide, after: ResolvedSlide): void {
  const frames = new Map(after.children.map(({ id, frame }) => [id, frame]));
  const now = ({ id }: SlideChild) => frames.get(id);
  const grown = before.children.filter(isText).filter((text) => text.frame.yEnd + TINY < (now(text)?.yEnd ?? 0));
  for (const was of before.children) {
    const frame = now(was);
    const isAbove = (text: SlideChild) => text.frame.yEnd < was.frame.yStart + TINY && sharesColumns(text, was);
    if (frame && frame.yStart > was.frame.yStart + TINY && grown.some(isAbove)) rememberOwn(inOwnRoom(was), frame);
  }
}
