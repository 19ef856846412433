// Undo and redo of a style, on a deck whose slides have got other ones since.
import { entitiesOfKind, slideIdsOf } from "model/entities/read";
import { parentsOn } from "model/entities/structure";
import { documentEntity } from "model/presentation/resolve";
import type { EntityId, EntityMap, Op, SetOp, SlideEntity } from "model/types";

/** It chooses a style for a slide. */
export const isStyling = (op: Op): op is SetOp => op.op === "set" && op.attribute === "theme";

export function isStyleInUse(entities: EntityMap, id: EntityId, besides: readonly EntityId[] = []): boolean {
  const shown = slideIdsOf(entities, documentEntity(entities)?.id ?? "").filter((slide) => !besides.includes(slide));
  return entitiesOfKind(entities, "slide").some((slide) => slide.theme === id && shown.includes(slide.id));
}

/** A style that the step would bring back, and that somebody has saved meanwhile, is there as they want it. */
function besideReturned(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  const isReturned = ({ op, entity, attribute, value }: Op) =>
    op === "set" && attribute === "kind" && value === "style" && entities[entity]?.kind === "style";
  const returned = new Set(ops.filter(isReturned).map(({ entity }) => entity));
  return ops.filter(({ entity }) => !returned.has(entity));
}

/**
 * A style that came with its first use stays in the deck, with its fonts, when other slides have got it too, or when
 * somebody has chosen another one since: their way back leads to it.
 */
function besideNeeded(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  const choices = ops.filter(isStyling);
  const restyled = choices.map(({ entity }) => entity);
  const styleOf = (id: EntityId) => (entities[id] as SlideEntity | undefined)?.theme;
  const isNeeded = (id: EntityId) =>
    isStyleInUse(entities, id, restyled) ||
    choices.some(({ entity, oldValue }) => oldValue === id && styleOf(entity) !== id);
  const isRemoved = ({ entity, attribute, value }: Op) =>
    attribute === "kind" && value === undefined && ["style", "font"].includes(entities[entity]?.kind ?? "");
  const removed = ops.filter(isRemoved).map(({ entity }) => entity);
  if (choices.length === 0 || !removed.some(isNeeded)) return ops;
  return ops.filter(({ entity }) => !removed.includes(entity));
}

/** Whether the step chose a style for the slide, and somebody has chosen another one since. */
function hasOtherStyle(slide: SlideEntity, ops: readonly Op[]): boolean {
  const own = ops.filter(({ entity }) => entity === slide.id);
  // The step may have brought the slide itself.
  if (own.some(({ attribute }) => attribute === "kind")) return false;
  return own.some((op) => isStyling(op) && slide.theme !== op.oldValue);
}

/** What a style has changed on a slide belongs to it: in another one the letters would no longer fit their rows. */
function besideOthers(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  const slides = [...new Set(ops.map(({ entity }) => entities[entity]))].filter((one) => one?.kind === "slide");
  const restyled = slides.filter((slide) => hasOtherStyle(slide, ops));
  const placed = new Set(restyled.flatMap((slide) => [...parentsOn(entities, slide).keys()]));
  return placed.size > 0 ? ops.filter(({ entity }) => !placed.has(entity)) : ops;
}

/** Without what would take a style from under others. */
export function withReplayedStyles(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  return besideOthers(entities, besideNeeded(entities, besideReturned(entities, ops)));
}
