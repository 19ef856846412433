// Texts make way for one that takes more room: those close to it as one stack, a far one as soon as it is reached.
import { stackGap, textsInColumn } from "app/editor/canvas/push-down";
import { moved } from "app/editor/operations/placing";
import { isSameRect, maxY, minY, move, offset, rectHeight } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import type { ResolvedTheme, TextBlock } from "model/types";

/** Where a footer begins. It stands at the same place on every slide. */
const FOOTER_TOP = 0.9;
/** Of the distance at which texts are a stack: what is kept free before a far one. */
const LEAST_GAP = 1 / 3;
const TINY = 1e-6;

const isBelow = (text: TextBlock, other: TextBlock) => minY(text.frame) >= minY(other.frame);

/** Where the text begins and ends, seen from the one that changes. */
const sides = {
  above: ({ frame }: TextBlock) => [-maxY(frame), -minY(frame)] as const,
  below: ({ frame }: TextBlock) => [minY(frame), maxY(frame)] as const,
};

/** The others where they lie once `after` has taken the place of `before`; only those that make way. */
function makeWay(
  before: TextBlock,
  after: TextBlock,
  others: readonly TextBlock[],
  theme: ResolvedTheme,
): readonly TextBlock[] {
  // The frame of a turned text says nothing of what lies under it on the screen.
  if (before.rotation || Math.abs(rectHeight(after.frame) - rectHeight(before.frame)) < TINY) return [];
  const found: TextBlock[] = [];
  const column = textsInColumn(before, others);
  const gap = stackGap(before, theme);
  for (const side of ["above", "below"] as const) {
    const spanOf = sides[side];
    const beside = column.filter((text) => isBelow(text, before) === (side === "below"));
    let [, edge] = spanOf(before);
    let push = spanOf(after)[1] - edge;
    for (const text of beside.sort((a, b) => spanOf(a)[0] - spanOf(b)[0])) {
      const [near, far] = spanOf(text);
      if (near - edge >= gap) push = Math.max(0, push - (near - edge - gap * LEAST_GAP));
      if (Math.abs(push) < TINY) break;
      found.push(moved(text, [0, side === "below" ? push : -push]));
      edge = Math.max(edge, far);
    }
  }
  return found;
}

const byId = (texts: readonly TextBlock[]) => new Map(texts.map((text) => [text.id, text]));

/** How far others have pushed it: a text that grows by itself keeps the edge or the centre that it is aligned to. */
function pushOf(text: TextBlock, { frame }: TextBlock): number {
  const [, way] = offset(frame, text.frame);
  const alone = alignResizedRect(move(text.frame, [0, -way]), frame, text.verticalAlign ?? "top", "y");
  return text.frame.yStart - alone.yStart;
}

/**
 * Where the texts lie when each takes the room that it has in `after`, told from how they lay at the start and not from
 * the steps since then. So all are back in their places once what was written is gone, in whatever order.
 */
export function arrange(
  start: readonly TextBlock[],
  now: readonly TextBlock[],
  after: readonly TextBlock[],
  theme: ResolvedTheme,
): readonly TextBlock[] {
  const [nowById, afterById] = [byId(now), byId(after)];
  const resting = start.flatMap((text) => {
    const { rotation, lock } = nowById.get(text.id) ?? {};
    return nowById.has(text.id) ? { ...text, rotation, lock } : [];
  });
  const lying = byId(resting);
  const footers = new Set(resting.filter(({ frame }) => minY(frame) >= FOOTER_TOP).map(({ id }) => id));
  for (const rest of resting.sort((a, b) => minY(a.frame) - minY(b.frame))) {
    const [before, current, changed] = [lying, nowById, afterById].map((texts) => texts.get(rest.id));
    if (!before || !current || !changed) continue;
    const [, pushed] = offset(rest.frame, before.frame);
    const grown = moved(changed, [0, pushed - pushOf(current, rest)]);
    const others = [...lying.values()].filter(({ id }) => !footers.has(id));
    for (const text of [...makeWay(before, grown, others, theme), grown]) lying.set(text.id, text);
  }
  return after.map((text) => {
    const frame = lying.get(text.id)?.frame ?? text.frame;
    return isSameRect(frame, text.frame)
      ? text
      : { ...text, frame: { ...text.frame, yStart: frame.yStart, yEnd: frame.yEnd } };
  });
}

const isNear = (a: number, b: number) => Math.abs(a - b) < TINY;

/** Growing keeps an edge or the centre where it was. */
function isInColumn({ frame: a }: TextBlock, { frame: b }: TextBlock): boolean {
  return isNear(a.xStart, b.xStart) || isNear(a.xEnd, b.xEnd) || isNear(a.xStart + a.xEnd, b.xStart + b.xEnd);
}

export function isInPlace(before: TextBlock, after: TextBlock): boolean {
  return isInColumn(before, after) && isNear(pushOf(after, before), 0);
}

/** Whether the texts have only grown and shrunk since the start: nobody has put one elsewhere, or added one. */
export function isArranged(start: readonly TextBlock[], now: readonly TextBlock[], theme: ResolvedTheme): boolean {
  const startById = byId(start);
  const isKnown = (text: TextBlock) => {
    const rest = startById.get(text.id);
    return rest !== undefined && isInColumn(rest, text);
  };
  return now.every(isKnown) && arrange(start, now, now, theme).every((text) => now.includes(text));
}
