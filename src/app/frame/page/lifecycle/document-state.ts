import type { DocumentMeta } from "api/endpoints";
import type { SeqId } from "api/ids";
import { dispatchInOrder } from "app/frame/page/lifecycle/visit";
import { slideIdsOf } from "model/entities/core";
import type { DocumentId, EntityMap, SlideId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

const ALERT_MS = 4000;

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
  return slideIdsOf(entities, documentId)[0];
}

/** Makes it the open document, and gives the slide that is shown. */
export function setDocumentState(content: DocumentContent, requestedSlideId?: SlideId): SlideId | undefined {
  const { documentId, entities, meta, seqId, isPublic } = content;
  const isThere = requestedSlideId !== undefined && slideIdsOf(entities, documentId).includes(requestedSlideId);
  const slideId = isThere ? requestedSlideId : defaultSlide(entities, documentId);
  dispatchInOrder(
    ["document/set-public-mode", isPublic],
    ["document/set-current", documentId],
    ["entities/document-changed", documentId, entities],
    ["document/set-meta", documentId, meta],
    ["document/set-seq-id", documentId, seqId],
    slideId !== undefined && ["slide/set-current", slideId],
  );
  if (requestedSlideId && !isThere) {
    dispatch(["alerts/show", { type: "slide-not-found", timeout: ALERT_MS }]);
    dispatch(["analytics/track-event", "slide/not-found", { documentId, slideId: requestedSlideId, meta, isPublic }]);
  }
  return slideId;
}

export function clearDocumentState(): void {
  if (getState().document) dispatchInOrder(["document/set-public-mode", false], ["document/set-current"]);
}
