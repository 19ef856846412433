import { editingBlockId, editorState } from "app/editor/db";
import { slideOrder } from "app/editor/operations/slides";
import { reachableEntities, slideIdsOf } from "model/entities/read";
import type { EntityId, EntityMap, SlideId } from "model/types";
import { regEventFx } from "store/events";

/** A style is no part of a slide, though the slide leads to it. */
const idsOn = (entities: EntityMap, slideIds: readonly SlideId[]): readonly EntityId[] =>
  reachableEntities(entities, slideIds).flatMap(({ id, kind }) => (kind === "style" ? [] : id));

regEventFx("editor/tell-losses", ({ db, read }, next, changes) => {
  const { document, textEditors } = db;
  const slideId = editorState(db)?.currentSlideId;
  const notes = textEditors?.focused ? textEditors.activeId : undefined;
  const inHand = [editingBlockId(db), read("data-workbench/chart-id"), notes].filter((id) => id !== undefined);
  const own = new Set([...inHand, ...changes.map(({ entity }) => entity)]);
  if (!document || !slideId || own.size === 0) return undefined;

  const listed = new Set(slideIdsOf(next, document.id));
  const slideIds = slideOrder(db).filter((id) => !listed.has(id));
  if (idsOn(document.entities, slideIds).some((id) => own.has(id)))
    return { dispatch: ["alerts/show", { type: "slides/taken-away", slideIds }] };
  const left = new Set(idsOn(next, [slideId]));
  const isTaken = idsOn(document.entities, [slideId]).some((id) => own.has(id) && !left.has(id));
  return isTaken ? { dispatch: ["alerts/show", { type: "blocks/taken-away", timeout: 8000 }] } : undefined;
});
