/*
 * Puts a document, its slide and its public mode into the store, and takes the document out again.
 * `setDocumentState` settles which slide is shown and returns it, so callers must go on with that
 * id and not with the requested one. `watchForLostSlide` follows up once, after the first pull.
 * `clearDocumentState` undoes the opening when a page without a document is entered.
 */
import type { DocumentMeta } from "api/endpoints";
import type { SeqId } from "api/ids";
import type { DocumentManager } from "app/documents/manager";
import { dispatchInOrder } from "app/frame/page/lifecycle/visit";
import { slideIdsOf } from "model/entities/core";
import type { DocumentId, EntityMap, SlideId } from "model/types";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub } from "store/subs";

const slideGoneAlert: AppEvent = ["alerts/show", { type: "slide-not-found", timeout: 4000 }];

export interface DocumentContent {
  readonly documentId: DocumentId;
  readonly entities: EntityMap;
  readonly meta?: DocumentMeta;
  readonly seqId: SeqId;
  /** Read without a log-in. */
  readonly isPublic: boolean;
}

/** Where a document opens when the address names no slide of it. */
export function defaultSlide(entities: EntityMap, documentId: DocumentId): SlideId | undefined {
  // Undefined for a document without slides.
  return slideIdsOf(entities, documentId)[0];
}

/** Makes it the open document, and gives the slide that is shown. */
export function setDocumentState(content: DocumentContent, requestedSlideId?: SlideId): SlideId | undefined {
  const { documentId, entities, meta, seqId, isPublic } = content;
  const isThere = requestedSlideId !== undefined && slideIdsOf(entities, documentId).includes(requestedSlideId);
  const slideId = isThere ? requestedSlideId : defaultSlide(entities, documentId);
  // The slide comes last, when the entities that hold it have been handed to the store.
  dispatchInOrder(
    ["document/set-public-mode", isPublic],
    ["document/set-current", documentId],
    ["entities/document-changed", documentId, entities],
    ["document/set-meta", documentId, meta],
    ["document/set-seq-id", documentId, seqId],
    slideId !== undefined && ["slide/set-current", slideId],
  );
  if (requestedSlideId && !isThere) {
    dispatch(slideGoneAlert);
    dispatch(["analytics/track-event", "slide/not-found", { documentId, slideId: requestedSlideId, meta, isPublic }]);
  }
  return slideId;
}

/** This device's copy may be older than the link that led here, and still have the slide until the first pull. */
export function watchForLostSlide(manager: DocumentManager, documentId: DocumentId, slideId: SlideId): void {
  const stop = manager.listen("succeeded", ({ action }) => {
    if (action !== "pull") return;
    // Ends the listening at the first successful pull, whatever the check below finds; other
    // actions leave it on.
    stop();
    // By then the person may be on another slide or document, where the alert would make no sense.
    const isShown = getState().document?.id === documentId && readSub("editor/current-slide-id") === slideId;
    if (isShown && !slideIdsOf(manager.document().entities, documentId).includes(slideId)) dispatch(slideGoneAlert);
  });
}

export function clearDocumentState(): void {
  // Does nothing without an open document, so a move between dashboard pages dispatches nothing
  // here.
  if (getState().document) dispatchInOrder(["document/set-public-mode", false], ["document/set-current"]);
}
