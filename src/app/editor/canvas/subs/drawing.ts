// What the slide on the canvas is drawn from. Each block asks for itself, so a drag draws only what it moves.
import { draggedByOthers } from "app/collaboration/presence/transient";
import { copiesOf } from "app/editor/canvas/moving";
import { holderOf, shownSlide, withPreview } from "app/editor/canvas/shown";
import { swapCandidates } from "app/editor/canvas/swapping";
import { editorState, restingEditor, selectedIds } from "app/editor/db";
import { findPlaced, idsOf, isMovable, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { memoLimit } from "lib/collections/memo";
import type { EntityId } from "model/types";
import { type Read, regSub } from "store/subs";

const editor = (db: AppState) => editorState(db) ?? restingEditor;
const NOBODY = {};

/** With what the others are dragging; one's own gesture wins. */
export const drawnSlide = memoLimit((db: AppState) => {
  const slide = shownSlide(db);
  if (!slide || !db.document || db.presence.collaboratorsHidden) return slide;
  const theirs = draggedByOthers(db.presence.slides[slide.id]?.members ?? NOBODY, db.document.entities);
  if (Object.keys(theirs).length === 0) return slide;
  return withPreview(storedSlide(db) ?? slide, db.document.entities, { ...theirs, ...editor(db).preview });
});

regSub("canvas/child", ({ select }, id) => {
  const holder = select((db) => holderOf(drawnSlide(db), id));
  return holder?.id === id ? holder : undefined;
});

// With Alt the originals go with the pointer and look-alikes stay behind, so that the slide's children stand still.
regSub("canvas/slide", ({ read, select }) => {
  const settled = read("editor/settled-slide");
  // Somebody else may be trying out another one.
  const backgroundColor = select((db) => drawnSlide(db)?.backgroundColor);
  const backgroundGradient = select((db) => drawnSlide(db)?.backgroundGradient);
  const slide = settled && { ...settled, backgroundColor, backgroundGradient };
  const isCopying = select((db) => editor(db).mode === "moving" && editor(db).gesture?.pointer.alt);
  if (!slide || !isCopying) return slide;
  const moved = findPlaced(slide, selectedIds(read("editor/selection"))).filter((child) => isMovable(slide, child));
  const leftBy = (id: string) => moved.filter((child) => holderOf(slide, child.id)?.id === id);
  const children = slide.children.flatMap((child) => [...copiesOf(leftBy(child.id), (id) => `${id}-left`), child]);
  return { ...slide, children };
});

regSub("swap/candidate-ids", ({ read, select }) => {
  const [id, ...others] = selectedIds(read("editor/selection"));
  const slide = select(storedSlide);
  return new Set(slide && others.length === 0 ? idsOf(swapCandidates(slide, id)) : []);
});

function swapState(read: Read, id: EntityId) {
  if (read("canvas/mode") !== "swapping" || read("swap/candidate-ids").size === 0) return "no-swap";
  return read("swap/candidate-ids").has(id) ? "swap-target" : "not-swap-target";
}

regSub("swap/target-state", ({ read }, id) => swapState(read, id));

regSub("swap/animated-ids", ({ read, select }) =>
  read("canvas/mode") === "swapping"
    ? read("swap/candidate-ids")
    : (select((db) => editor(db).animatedIds) ?? new Set()),
);

regSub("swap/handle-shown", ({ read }, id) => {
  if (!["idle", "swapping"].includes(read("canvas/mode")) || read("editor/editing-block")) return false;
  return read("editor/block-state", id) !== undefined && read("swap/candidate-ids").size > 0;
});

const SWAP_CLASSES = { "swap-target": "swap-candidate", "not-swap-target": "not-swap-candidate", "no-swap": undefined };

regSub("canvas/wrapper-classes", ({ read, select }, id) => {
  const state = read("editor/block-state", id);
  // Not by its own subscription: at every move of a drag, all that are read for each block are looked at again.
  const swap = swapState(read, id);
  const animated = read("swap/animated-ids").has(id) && "animate-swap";
  if (!state) return [SWAP_CLASSES[swap], animated].filter((name) => typeof name === "string");
  return [
    "block-selected",
    state === "editing" && "block-editing",
    state === "editing" && read("editor/image-pannable", id) && "pannable",
    read("canvas/mode") !== "idle" && "in-gesture",
    select((db) => editor(db).previewedByControl) && "in-control",
    swap !== "no-swap" && "swap-target",
    read("editor/tidy-state") === "previewed" && "tidy-preview",
    animated,
  ].filter((name) => typeof name === "string");
});
