// What a transaction did to slides, noted as it is accepted: a history never has to read the whole log.
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { actingEditor } from "backend/documents/documents";
import { slideIdsOf } from "model/entities/read";
import type { EntityId, EntityMap, Op } from "model/types";

/** Of the work on a slide, and not to be seen on it. */
const unseen = new Set<Op["attribute"]>(["status", "assignee", "notes", "visibility"]);
/** A slide, its groups, their blocks; a document that nests deeper, or in a circle, is broken. */
const maxDepth = 4;
const keptNeighbours = 20;

function holdsAny(entities: EntityMap, id: EntityId, wanted: ReadonlySet<EntityId>, depth = 0): boolean {
  if (wanted.has(id)) return true;
  const entity = entities[id];
  if (depth === maxDepth || (entity?.kind !== "slide" && entity?.kind !== "group")) return false;
  if (entity.kind === "slide" && wanted.has(entity.backgroundImage ?? "")) return true;
  const { children } = entity;
  return Array.isArray(children) && children.some((child) => holdsAny(entities, child, wanted, depth + 1));
}

export function noteSlideChanges(backend: Backend, { document, transaction, before, after, by }: Accepted): void {
  const { documentId, seqId } = document;
  const change = { documentId, seqId, editorId: actingEditor(backend, document.workspaceId, by.person), at: by.at };
  const touched = new Set(transaction.ops.filter((op) => !unseen.has(op.attribute)).map((op) => op.entity));
  const order = slideIdsOf(after, documentId);
  for (const slideId of order) {
    if (holdsAny(after, slideId, touched)) backend.db.insert("slideVersions", { ...change, slideId });
  }
  if (!touched.has(documentId)) return;

  const listed = new Set(order);
  const earlier = slideIdsOf(before, documentId);
  for (const [index, slideId] of earlier.entries()) {
    if (listed.has(slideId)) continue;
    const preceding = JSON.stringify(earlier.slice(Math.max(0, index - keptNeighbours), index).toReversed());
    backend.db.run("DELETE FROM slideDeletions WHERE documentId = ? AND slideId = ?", documentId, slideId);
    backend.db.insert("slideDeletions", { ...change, slideId, place: index, preceding });
  }
}
