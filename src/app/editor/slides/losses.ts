/*
 * Compares the stored document with the entities that are about to replace it, and tells the
 * person when something of theirs is missing from the new ones. One event gathers ids from the
 * focus, the open dialogs and the person's own changes, then looks for them among what the coming
 * slides still lead to. A lost slide gives one alert, lost blocks give one for each slide they
 * were on. The event has to run while the store still holds the old document, because the lost
 * things are looked up there.
 */
import { commentsPlace } from "app/collaboration/comments/db";
import { editingBlockId, editorState, tableInUse } from "app/editor/db";
import { findPlaced, storedSlide } from "app/editor/operations/edit";
import { slideOrder } from "app/editor/operations/slides";
import { loseField } from "app/frame/shortcuts/lost-field";
import type { AppState } from "app/state";
import { reachableEntities, slideIdsOf } from "model/entities/read";
import type { EntityId, EntityMap, SlideId } from "model/types";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";

/** A style is no part of a slide, though the slide leads to it. */
const idsOn = (entities: EntityMap, slideIds: readonly SlideId[]): readonly EntityId[] =>
  reachableEntities(entities, slideIds).flatMap(({ id, kind }) => (kind === "style" ? [] : id));

/** What is chosen in an open dialog goes there. */
const dialogTargets = ({ modals, quickMenu }: AppState): readonly EntityId[] =>
  modals.flatMap(({ id, props }) => {
    // The commands dialog keeps its slides in quickMenu and not in its props, so it is asked
    // first.
    if (id === "commands") return quickMenu?.slides ?? [];
    if ("chartId" in props) return props.chartId ?? [];
    return "blockIds" in props ? (props.blockIds ?? []) : [];
  });

regFx("editor/lose-field", loseField);

regEventFx("editor/tell-losses", ({ db, read }, next, changes) => {
  const { document, textEditors } = db;
  // An editor that has lost the focus keeps its activeId, which must not count as being written
  // in.
  const notes = textEditors?.focused ? textEditors.activeId : undefined;
  const commented = commentsPlace.get(db).isWriting ? editorState(db)?.currentSlideId : undefined;
  // No field has the focus yet, but any letter would begin a text there.
  const invited = read("editor/invites-text") ? editorState(db)?.selection.blocks[0] : tableInUse(db);
  const inHand = [editingBlockId(db), invited, read("data-workbench/chart-id"), notes, commented].filter(
    (id) => id !== undefined,
  );
  // A set, as the same block can be edited, aimed at by a dialog and changed before.
  const own = new Set([...inHand, ...dialogTargets(db), ...changes.map(({ entity }) => entity)]);
  if (!document || !editorState(db) || own.size === 0) return undefined;

  const listed = slideIdsOf(next, document.id);
  const slideIds = slideOrder(db).filter((id) => !listed.includes(id));
  // Collected over all remaining slides, so a block that was moved to another slide is not taken
  // for lost.
  const left = new Set(idsOn(next, listed));
  const gone = [...own].filter((id) => !left.has(id));
  const losing = { "editor/lose-field": gone.some((id) => id === invited) || undefined };
  // Checked before single blocks, because a deleted slide takes its blocks along and would
  // otherwise be reported twice. The old entities are searched, and one own id on any deleted
  // slide is enough.
  if (idsOn(document.entities, slideIds).some((id) => own.has(id)))
    return { ...losing, dispatch: ["alerts/show", { type: "slides/taken-away", slideIds }] };
  return {
    ...losing,
    "dispatch-after": (gone.length > 0 ? slideOrder(db) : []).map((slideId) => {
      // Read from the old document, where the lost blocks still have their place. Slides without
      // any give undefined in place of an alert.
      const slide = storedSlide(db, slideId);
      const blocks = slide ? findPlaced(slide, gone) : [];
      const id = `blocks/taken-away ${slideId}`;
      return blocks.length > 0 ? ["alerts/show", { type: "blocks/taken-away", id, slideId, blocks }] : undefined;
    }),
  };
});
