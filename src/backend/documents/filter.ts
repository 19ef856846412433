/*
 * Cuts a document's entities down to what the given access allows. The fullest readers get the
 * whole document, others lose what can no longer be reached from its root, and a public audience
 * gets the shown slides without the private attributes. Either way the entities come as a list,
 * which is indexed by id again at the end.
 */
import type { Access } from "backend/documents/rights";
import { indexBy } from "lib/collections";
import { fontsUsedBy, withoutAttributes } from "model/entities/copy";
import { plainDocument } from "model/entities/core";
import { entitiesOfKind, reachableEntities, shownSlideIds } from "model/entities/read";
import type { DocumentId, DocumentValue, Entity, EntityMap } from "model/types";

const privateAttributes = ["notes", "status", "assignee", "editorId"];

/** As much of a document as a reader may have. */
export function filterForReader(value: DocumentValue, documentId: DocumentId, access: Access): DocumentValue {
  const document = plainDocument(value);
  if (access.permissions.has("document:transaction-read")) return document;
  const visible = (access.isPublicOnly ? publicEntities : presentEntities)(document.entities, documentId);
  return { entities: indexBy(visible, ({ id }) => id), schemaVersion: document.schemaVersion };
}

/** Without what was deleted. */
function presentEntities(entities: EntityMap, documentId: DocumentId): readonly Entity[] {
  return [
    ...reachableEntities(entities, [documentId]),
    ...entitiesOfKind(entities, "style"),
    ...entitiesOfKind(entities, "font"),
  ];
}

/** What an audience is shown, and nothing of the work behind it. */
function publicEntities(entities: EntityMap, documentId: DocumentId): readonly Entity[] {
  const root = entities[documentId];
  // Without a root of the right kind nothing can be shown, so the audience gets no entities at
  // all.
  if (root?.kind !== "document") return [];
  const slides = shownSlideIds(entities, documentId);
  // The root's own slide list is replaced too: if a and c are shown out of a, b and c, it names
  // only a and c, and b's id doesn't get out.
  const shown = [{ ...root, slides }, ...reachableEntities(entities, slides)].map((entity) =>
    withoutAttributes(entity, privateAttributes),
  );
  return [...shown, ...fontsUsedBy(entities, shown)];
}
