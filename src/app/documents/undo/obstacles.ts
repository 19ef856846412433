// What others have done since a step, and what of it that leaves to be undone or redone.
import { seenTables } from "app/documents/undo/seen-tables";
import type { TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { isSameValue } from "model/entities/apply";
import { withReplayedCharts } from "model/entities/chart-replay";
import { isOfGoneWords } from "model/entities/clean-merge";
import { isInsertion } from "model/entities/inverse";
import { findEntity, slideIdsOf } from "model/entities/read";
import { uncontestedOps } from "model/entities/replay";
import { isFrameOp, parentsOn, slidesHolding } from "model/entities/structure";
import type { EntityMap, Op, SlideId } from "model/types";

export type Opened = Pick<AppState, "document">;

export const openSlides = ({ document }: Opened): readonly SlideId[] =>
  document ? slideIdsOf(document.entities, document.id) : [];

/** The slide on which the change was made, when it is gone; a change made outside the editor has none. */
export function missingSlide(db: Opened, { context: { currentSlideId } }: TransactionEntry): SlideId | undefined {
  return currentSlideId && !openSlides(db).includes(currentSlideId) ? currentSlideId : undefined;
}

export const bringsBack = (ops: readonly Op[], slideId: SlideId): boolean =>
  ops.some((op) => isInsertion(op) && op.value === slideId);

/** Slides that were added, moved or deleted don't go with the one that was shown meanwhile. */
const isInSlideList = ({ ops }: TransactionEntry) => ops.some(({ attribute }) => attribute === "slides");

/** Somebody has deleted all that the step has changed: nobody would see it change again. */
function isOnDeletedBlocks({ document }: Opened, { ops, meta, context }: TransactionEntry): boolean {
  const entities = document?.entities ?? {};
  const isOfBlock = ({ op, entity }: Op) => op === "set" && ["block", "group"].includes(entities[entity]?.kind ?? "");
  if (!ops.every(isOfBlock)) return false;
  // What had made way for the words has come back as they were deleted.
  const contents = meta.attributeSet ? ops.filter((op) => !isFrameOp(op)) : [];
  const ids = new Set((contents.length > 0 ? contents : ops).map(({ entity }) => entity));
  const shown = findEntity(entities, context.currentSlideId ?? "");
  // Nearly always, so that the other slides needn't be walked.
  const isShown = shown?.kind === "slide" && [...parentsOn(entities, shown).keys()].some((id) => ids.has(id));
  return !isShown && slidesHolding(entities, ids).length === 0;
}

/** The words have gone that had got another format: nothing is left to be undone, and nobody misses it. */
export const isOnGoneWords = ({ document }: Opened, ops: readonly Op[]): boolean =>
  ops.every((op) => {
    const block = document?.entities[op.entity];
    return op.op === "set" && block && "body" in block && isOfGoneWords(block.body, op);
  });

/** Whether somebody has deleted what the step has changed, and `ops`, its way back or forth, don't bring it back. */
export function isGone(db: Opened, entry: TransactionEntry, ops: readonly Op[]): boolean {
  const missing = missingSlide(db, entry);
  const isOnMissing = missing !== undefined && !bringsBack(ops, missing) && !isInSlideList(entry);
  return isOnMissing || isOnDeletedBlocks(db, entry);
}

/** As where a format that a colleague has chosen for a whole text has taken away one's own of a word. */
const leadsNowhere = (op: Op) => op.op === "set" && isSameValue(op, op.value, op.oldValue);

/**
 * Those of the step's way back or forth that nobody else's change stands against. What has changed places, or was laid
 * out anew, goes back together or not at all: one alone would come to lie on others.
 */
export function freeOps(
  entities: EntityMap,
  { meta, originEvent, context }: TransactionEntry,
  ops: readonly Op[],
): readonly Op[] {
  const free = uncontestedOps(entities, withReplayedCharts(entities, ops, context.formats), seenTables);
  if (free.every(leadsNowhere)) return [];
  const isWhole = meta.blocksSwapped || originEvent[0] === "suggestions/apply-layout";
  return isWhole && free.filter(isFrameOp).length < ops.filter(isFrameOp).length ? [] : free;
}
