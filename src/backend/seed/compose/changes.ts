// The steps of a deck's history.

import { type DemoPerson, demoEditorId } from "backend/seed/cast";
import type { DocumentId, EntityMap, RichTextHtml, SlideId, SlideStatus, TransactionInput } from "model/types";

type Change = (entities: EntityMap) => TransactionInput;

export function setStatus(slideId: SlideId, status: SlideStatus): Change {
  return () => ({ ops: [{ entity: slideId, attribute: "status", value: status }] });
}

export function assign(slideId: SlideId, person: DemoPerson): Change {
  return () => ({ ops: [{ entity: slideId, attribute: "assignee", value: demoEditorId(person) }] });
}

export function removeSlide(documentId: DocumentId, slideId: SlideId): Change {
  return () => ({
    ops: [{ op: "delete-after", entity: documentId, attribute: "slides", value: slideId }],
    meta: { slidesRemoved: true, deletedSlideIds: slideId },
  });
}

/** In every text of the deck that has these words. The new ones have to fit into the same frame. */
export function reword(before: string, after: string): Change {
  return (entities) => ({
    putEntities: Object.values(entities).flatMap((entity) =>
      "body" in entity && entity.body?.includes(before)
        ? { ...entity, body: entity.body.replace(before, after) as RichTextHtml }
        : [],
    ),
  });
}
