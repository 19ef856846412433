import type { Backend } from "backend/context";
import type { DocumentRow } from "backend/documents/documents";
import { filterForReader } from "backend/documents/filter";
import { contentOf } from "backend/documents/log";
import type { Access } from "backend/documents/rights";
import { indexBy } from "lib/collections";
import { fontsUsedBy } from "model/entities/copy";
import { reachableEntities, shownSlideIds, slideIdsOf } from "model/entities/read";
import type { DocumentId, EntityMap, SlideId } from "model/types";

/** What a reader may print: the slides' ids in their order, and the entities behind them. */
export function readableSlides(backend: Backend, document: DocumentRow, access: Access, withSkipped: boolean) {
  const { documentId } = document;
  const { entities } = filterForReader(contentOf(backend, document), documentId, access);
  return { entities, slideIds: (withSkipped ? slideIdsOf : shownSlideIds)(entities, documentId) };
}

/** A document of these slides, which gives them their numbers, with all that is needed to draw the `drawn` ones. */
export function entitiesToDraw(
  entities: EntityMap,
  documentId: DocumentId,
  slides: readonly SlideId[],
  drawn = slides,
): EntityMap {
  const needed = reachableEntities(entities, drawn);
  const root = { id: documentId, kind: "document", slides } as const;
  return indexBy([root, ...needed, ...fontsUsedBy(entities, needed)], ({ id }) => id);
}
