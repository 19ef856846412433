// Changing places with another block.
import { withTransaction } from "app/documents/entities/core";
import { afterSwaps, neighbourOf } from "app/editor/canvas/swapping";
import { editorState, updateEditor } from "app/editor/db";
import { changedSlide, idsOf, selectedIn, storedSlide, toStored } from "app/editor/operations/edit";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import type { EntityId, ResolvedSlide } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";

/** A little longer than the way takes. By the clock, since without motion no transition ever ends. */
const ANIMATION_MS = 200;

/**
 * Serves both the drag and the keyboard. The returned state marks the blocks as animated in either
 * case, but holds a transaction only if there are partners. A drag that came back to its start
 * thus plays its way back without an undo step.
 */
export function storedSwaps(
  db: AppState,
  slide: ResolvedSlide,
  id: EntityId,
  partners: readonly EntityId[],
  via: TrackingDetails["via"],
): EffectMap {
  const ids = [id, ...partners];
  const animated: EffectMap & { db: AppState } = {
    db: updateEditor(db, { animatedIds: new Set(ids) }),
    "dispatch-later": ids.map((one) => ({ ms: ANIMATION_MS, dispatch: ["swap/animation-ended", one] })),
  };
  if (partners.length === 0) return animated;
  const { children } = afterSwaps(slide, id, partners);
  // Only the blocks that take part get new places, while the order of all children is written with
  // them in one transaction, so undo brings back both.
  const moved = children.filter((child) => ids.includes(child.id));
  const putEntities = [...toStored(slide, moved), changedSlide(db, slide.id, { children: idsOf(children) })];
  // Each type is named once: two texts give "text", a text and a group "text group".
  const types = [...new Set(moved.map((child) => (child.kind === "group" ? child.kind : child.type)))];
  return {
    ...animated,
    db: withTransaction(animated.db, { putEntities, meta: { blocksSwapped: true } }),
    "analytics/track": ["blocks/swapped", { via, count: partners.length, types: types.join(" ") }],
  };
}

regEventFx("swap/with-neighbour", ({ db }, side) => {
  const slide = storedSlide(db);
  const [child, ...others] = slide ? selectedIn(db, slide) : [];
  // Needs exactly one selected child and no running gesture; otherwise nothing happens.
  if (!slide || !child || others.length > 0 || editorState(db)?.gesture) return undefined;
  const neighbour = neighbourOf(slide, child, side);
  return neighbour && storedSwaps(db, slide, child.id, [neighbour.id], "keyboard");
});

regEventDb("swap/animation-ended", (db, id) => {
  // A new set replaces the old one, and after the last block it becomes undefined.
  const others = [...(editorState(db)?.animatedIds ?? [])].filter((other) => other !== id);
  return updateEditor(db, { animatedIds: others.length > 0 ? new Set(others) : undefined });
});
