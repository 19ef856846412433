// A step that is undone gives words back, and the room that all had with them. Where a colleague has changed that room
// since, it is made anew, as for words that are written now.

import { isDisplaced } from "app/documents/undo/seen-places";
import type { TransactionEntry } from "app/documents/undo/types";
import { reckonRoomBelow } from "app/editor/operations/below-texts";
import { isStanding, type Standing, sharesColumns } from "app/editor/operations/columns";
import { ROOM_ATTRIBUTES } from "app/editor/operations/dom";
import {
  blocksIn,
  findPlaced,
  idsOf,
  isBlock,
  isText,
  type SlideChild,
  storedSlide,
  toStored,
} from "app/editor/operations/edit";
import { isNearly, knownRoom } from "app/editor/operations/known-rooms";
import { sizedLike } from "app/editor/operations/letter-sizes";
import { TINY } from "app/editor/operations/making-way";
import { placesInStyle } from "app/editor/operations/places-in-style";
import { moved, placedLike } from "app/editor/operations/placing";
import { hasRewrittenMisfit, isRewritten, whereTheyWere } from "app/editor/operations/refit";
import { withRoom } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { maxY, minY, rectWidth } from "lib/geometry";
import { slideIdsOf } from "model/entities/read";
import type { EdgeRect, Entity, EntityId, Op, ResolvedSlide, SlideId } from "model/types";

interface Replay {
  readonly was: ResolvedSlide;
  readonly slide: ResolvedSlide;
  readonly step: readonly Op[];
  /** What of the step nobody's change stands against. */
  readonly replayed: readonly Op[];
}

const setsWidth = ({ op, attribute, value }: Op, { frame }: SlideChild) =>
  op === "set" && attribute === "frame" && Math.abs(rectWidth(value as EdgeRect) - rectWidth(frame)) > TINY;

/** The texts whose words get other lines as somebody has made them wider or narrower, and nothing else. */
export function resizedTexts(was: ResolvedSlide, step: readonly Op[], replayed: readonly Op[]): readonly EntityId[] {
  if (step.some(({ attribute }) => attribute !== "frame")) return [];
  const resized = was.children.filter((child) => replayed.some((op) => op.entity === child.id && setsWidth(op, child)));
  return resized.every(isText) ? idsOf(resized) : [];
}

/** The texts and tables that get other words, letters or lines, where they are, with the room that they need by now. */
function rewritten({ was, slide, step, replayed }: Replay): readonly Standing[] {
  const isRestyled = !isEqual(was.theme, slide.theme);
  const takesRoom = ({ attribute }: Op) => ROOM_ATTRIBUTES.includes(attribute) || (isRestyled && attribute === "frame");
  const ids = [...step.filter(takesRoom).map(({ entity }) => entity), ...resizedTexts(was, step, replayed)];
  const olds = indexBy(findPlaced(was, ids), ({ id }) => id);
  const children = findPlaced(slide, ids).filter(isStanding);
  const tables = children.filter((child) => child.type === "table");
  return [
    ...whereTheyWere({ ...was, theme: slide.theme }, children.filter(isText)),
    ...tables.map((table) => moved(table, [0, minY((olds[table.id] ?? table).frame) - minY(table.frame)])),
  ];
}

/** Something keeps the place that a colleague's change has given it, while the rest would go back without it. */
function isTornApart({ was, step, replayed }: Replay): boolean {
  const places = (ops: readonly Op[]) =>
    ops.filter(({ attribute }) => attribute === "frame").map(({ entity }) => entity);
  const done = new Set(places(replayed));
  const left = new Set(places(step).filter((id) => !done.has(id)));
  return blocksIn(was.children).some(({ id }) => left.has(id));
}

/** A text gets its width back, but has other words or letters since. */
const hasOtherWords = ({ was, step, replayed }: Replay): boolean =>
  resizedTexts(was, step, replayed).some(
    (id) => isRewritten(id) && !step.some((op) => op.entity === id && replayed.includes(op)),
  );

/** It gets longer over what a colleague has put below it. */
function growsOver({ was, slide }: Replay, text: Standing): boolean {
  const end = Math.max(...findPlaced(was, [text.id]).map(({ frame }) => maxY(frame)));
  const isReached = ({ frame }: SlideChild) => minY(frame) > end - TINY && minY(frame) < maxY(text.frame) - TINY;
  return slide.children.some((child) => isReached(child) && sharesColumns(child, text) && isDisplaced(child));
}

/** Of the slide. What has gone and come back again may have been measured a little differently. */
const TOLERANCE = 0.003;

/** Something isn't where the step has left it, or has got other words. */
function isChanged({ was, slide, step }: Replay): boolean {
  if (hasRewrittenMisfit(slide)) return true;
  const frames = new Map(was.children.map(({ id, frame }) => [id as EntityId, frame]));
  return step.some((op) => {
    const [now, left] = [frames.get(op.entity), op.op === "set" && op.attribute === "frame" && op.oldValue];
    if (!now || !left) return false;
    const { yStart, yEnd } = left as EdgeRect;
    return Math.abs(now.yStart - yStart) > TOLERANCE || Math.abs(now.yEnd - yEnd) > TOLERANCE;
  });
}

/** As if the other style had been chosen: the one that somebody takes back may have met other words since. */
function inOtherStyle(before: AppState, after: AppState, slide: ResolvedSlide): readonly Entity[] | undefined {
  const [was, now] = [before.document?.entities ?? {}, after.document?.entities ?? {}];
  const placed = placesInStyle(before, was, now, slide.id);
  if (!placed) return undefined;
  const places = indexBy(placed, ({ id }) => id);
  return idsOf(blocksIn(slide.children)).flatMap((id) => {
    const [block, place] = [now[id], places[id] ?? was[id]];
    if (block?.kind !== "block" || place?.kind !== "block") return [];
    return placedLike(sizedLike(block, place), place) as Entity;
  });
}

function roomAnew(before: AppState, replay: Replay): readonly Entity[] {
  const { was, slide } = replay;
  const texts = rewritten(replay);
  const isInWay = () => texts.some((text) => growsOver(replay, text));
  if (texts.length === 0 || !(isTornApart(replay) || hasOtherWords(replay) || isInWay())) return [];
  // The sizes of before tell which texts stood together.
  const ground = { ...was, theme: slide.theme };
  const room = withRoom(before, was, texts);
  const { placed } = (room.resting && knownRoom(ground, texts, true)) ?? reckonRoomBelow(ground, texts, room);
  const places = indexBy([...was.children, ...placed], ({ id }) => id);
  // A group makes way by its members.
  const ids = idsOf([...slide.children.filter(isBlock), ...placed]);
  // Words may have been measured a little differently when they were given this room.
  const isThere = (child: SlideChild) =>
    !("cells" in child) && isNearly(child.frame, (places[child.id] ?? child).frame);
  return toStored(
    slide,
    findPlaced(slide, ids).flatMap((child) => (isThere(child) ? [] : placedLike(child, places[child.id]))),
  );
}

/** Those that get another style by the step, or whose style gets other letters. */
export function restyledBy(step: readonly Op[], { document }: AppState): readonly SlideId[] {
  const entities = document?.entities ?? {};
  const changed = new Set<string | undefined>(step.map(({ entity }) => entity));
  const isOfChanged = (id: SlideId) => {
    const slide = entities[id];
    return slide?.kind === "slide" && changed.has(slide.theme);
  };
  const assigned = step.flatMap(({ entity, attribute }) => (attribute === "theme" ? entity : []));
  return [...assigned, ...(document ? slideIdsOf(entities, document.id).filter(isOfChanged) : [])];
}

/** The entities to put after a step was replayed, on the slide where it had been made and on those that it restyles. */
export function withRoomAnew(
  before: AppState,
  after: AppState,
  { ops: step, context }: Pick<TransactionEntry, "ops" | "context">,
  replayed: readonly Op[],
): readonly Entity[] {
  if (step.some(({ op }) => op !== "set")) return [];
  return [...new Set([context.currentSlideId, ...restyledBy(step, after)])].flatMap((id) => {
    const slide = storedSlide(after, id);
    const was = storedSlide(before, id);
    if (!was || !slide) return [];
    const replay = { was, slide, step, replayed };
    const isRestyled = !isEqual(was.theme, slide.theme);
    // What others have done on slides that weren't shown here is known by these alone.
    if (isRestyled ? !isChanged(replay) : !slide.children.some(isDisplaced)) return [];
    return (isRestyled && inOtherStyle(before, after, slide)) || roomAnew(before, replay);
  });
}
