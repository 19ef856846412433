import { commentsPlace } from "app/collaboration/comments/db";
import { editingBlockId, editorState } from "app/editor/db";
import { findPlaced, storedSlide } from "app/editor/operations/edit";
import { slideOrder } from "app/editor/operations/slides";
import { reachableEntities, slideIdsOf } from "model/entities/read";
import type { EntityId, EntityMap, SlideId } from "model/types";
import { regEventFx } from "store/events";

/** A style is no part of a slide, though the slide leads to it. */
const idsOn = (entities: EntityMap, slideIds: readonly SlideId[]): readonly EntityId[] =>
  reachableEntities(entities, slideIds).flatMap(({ id, kind }) => (kind === "style" ? [] : id));

regEventFx("editor/tell-losses", ({ db, read }, next, changes) => {
  const { document, textEditors } = db;
  const notes = textEditors?.focused ? textEditors.activeId : undefined;
  const commented = commentsPlace.get(db).isWriting ? editorState(db)?.currentSlideId : undefined;
  const inHand = [editingBlockId(db), read("data-workbench/chart-id"), notes, commented].filter(
    (id) => id !== undefined,
  );
  const own = new Set([...inHand, ...changes.map(({ entity }) => entity)]);
  if (!document || !editorState(db) || own.size === 0) return undefined;

  const listed = slideIdsOf(next, document.id);
  const slideIds = slideOrder(db).filter((id) => !listed.includes(id));
  if (idsOn(document.entities, slideIds).some((id) => own.has(id)))
    return { dispatch: ["alerts/show", { type: "slides/taken-away", slideIds }] };
  const left = new Set(idsOn(next, listed));
  const gone = [...own].filter((id) => !left.has(id));
  return {
    "dispatch-after": (gone.length > 0 ? slideOrder(db) : []).map((slideId) => {
      const slide = storedSlide(db, slideId);
      const blocks = slide ? findPlaced(slide, gone) : [];
      const id = `blocks/taken-away ${slideId}`;
      return blocks.length > 0 ? ["alerts/show", { type: "blocks/taken-away", id, slideId, blocks }] : undefined;
    }),
  };
});
