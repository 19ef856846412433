/*
 * Derives slides, their order, their uploaded fonts and their preload items from the open document
 * and the secondary one. Most subscriptions build on others here: numbered ids feed the resolved
 * slide, which in turn feeds fonts and preloading. Without a document or slide, lists come out
 * empty and slides undefined.
 */
import { slideFontNames } from "app/slides/fonts/core";
import { preloadItems } from "app/slides/preload";
import type { AppState, OpenDocument } from "app/state";
import { shownSlideIds, slideIdsOf } from "model/entities/read";
import { resolveSlide } from "model/presentation/core";
import type { FontFamily, ResolvedSlide, SlideId } from "model/types";
import { type Inputs, isRegistered, regSub } from "store/subs";

/** Not by the whole document: its version changes too. */
function slideIn(
  { select }: Inputs,
  document: (db: AppState) => OpenDocument | undefined,
  slideId: SlideId,
  order?: readonly SlideId[],
): ResolvedSlide | undefined {
  const entities = select((db) => document(db)?.entities);
  return entities && resolveSlide(entities, slideId, order);
}

/** Only the editor has a slide that differs from the stored one. */
function editedSlide({ read }: Inputs, slideId: SlideId): ResolvedSlide | undefined {
  // Undefined for any other slide, which makes "slide/resolved" fall back to the stored one.
  return isRegistered("editor/settled-slide") && read("editor/current-slide-id") === slideId
    ? read("editor/settled-slide")
    : undefined;
}

regSub("document/slide-ids", ({ select }) => {
  const [id, entities] = [select((db) => db.document?.id), select((db) => db.document?.entities)];
  return id && entities ? slideIdsOf(entities, id) : [];
});

regSub("slides/numbered-ids", ({ select }) => {
  const [id, entities] = [select((db) => db.document?.id), select((db) => db.document?.entities)];
  return id && entities ? shownSlideIds(entities, id) : [];
});

regSub(
  "slide/resolved",
  (inputs, slideId) =>
    editedSlide(inputs, slideId) ?? slideIn(inputs, (db) => db.document, slideId, inputs.read("slides/numbered-ids")),
);

regSub("document/secondary-id", ({ select }) => select((db) => db.secondaryDocument?.id));

// Passes no order, since the numbered ids are those of the open document.
regSub("slide/secondary", (inputs, slideId) => slideIn(inputs, (db) => db.secondaryDocument, slideId));

regSub("document/viewer-mode", ({ read }) => ["reader", "player"].includes(read("page/context")));

regSub("slide/uploaded-fonts", ({ read }, slideId) => {
  const slide = read("slide/resolved", slideId) ?? read("slide/secondary", slideId);
  const families = slide ? slideFontNames(slide).map((name) => read("fonts/family", name)) : [];
  // Drops names without a known family as well as families that aren't custom.
  return families.filter((family): family is FontFamily => family?.type === "custom");
});

regSub("media/slide-preload-items", ({ read }, slideId) => {
  const slide = read("slide/resolved", slideId);
  const documentId = read("document/current-id");
  if (!slide || !documentId) return [];
  // With shown set, images and videos get high priority, while stickers stay at medium. Presenting
  // has to match what the views use, as it decides whether addresses are cropped.
  return preloadItems(slide, { documentId, presenting: read("document/viewer-mode"), shown: true });
});
