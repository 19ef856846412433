// What a transaction did to slides, noted as it is accepted: a history never has to read the whole log.
import type { SeqId, Time } from "api/ids";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { actingEditor, findDocument } from "backend/documents/documents";
import { contentOf, pageSize, transactionsAfter } from "backend/documents/log";
import { type Job, scheduleJob } from "backend/jobs";
import { clamp } from "lib/number";
import { applyTransaction } from "model/entities/core";
import { slideIdsOf } from "model/entities/read";
import type { DocumentId, EditorId, EntityId, EntityMap, SlideId } from "model/types";

interface Change extends Pick<Accepted, "transaction" | "before" | "after"> {
  readonly documentId: DocumentId;
  readonly seqId: SeqId;
  readonly editorId: EditorId;
  readonly at: Time;
}

const keptNeighbours = 20;
const transactionsAtOnce = 200;

/** Looks at each entity once: a client can make groups hold each other. */
function holdsAny(entities: EntityMap, slideId: SlideId, wanted: ReadonlySet<EntityId>): boolean {
  const held = new Set<EntityId>([slideId]);
  for (const id of held) {
    if (wanted.has(id)) return true;
    const entity = entities[id];
    if (entity?.kind !== "slide" && entity?.kind !== "group") continue;
    if (entity.kind === "slide" && entity.backgroundImage) held.add(entity.backgroundImage);
    if (Array.isArray(entity.children)) for (const child of entity.children) held.add(child);
  }
  return false;
}

/** What is noted already stays, and so does a later deletion of the same slide. */
function noteChange({ db }: Backend, { transaction, before, after, documentId, seqId, editorId, at }: Change): void {
  const touched = new Set(transaction.ops.map((op) => op.entity));
  const order = slideIdsOf(after, documentId);
  for (const slideId of order.filter((id) => holdsAny(after, id, touched))) {
    db.run("INSERT OR IGNORE INTO slideVersions VALUES (?, ?, ?, ?, ?)", documentId, slideId, seqId, editorId, at);
  }
  if (!touched.has(documentId)) return;

  const listed = new Set(order);
  const earlier = slideIdsOf(before, documentId);
  for (const [index, slideId] of earlier.entries()) {
    if (listed.has(slideId)) continue;
    const preceding = JSON.stringify(earlier.slice(Math.max(0, index - keptNeighbours), index).toReversed());
    db.run("DELETE FROM slideDeletions WHERE documentId = ? AND slideId = ? AND seqId < ?", documentId, slideId, seqId);
    const row = [documentId, slideId, seqId, editorId, at, index, preceding];
    db.run("INSERT OR IGNORE INTO slideDeletions VALUES (?, ?, ?, ?, ?, ?, ?)", ...row);
  }
}

export function noteSlideChanges(backend: Backend, { document, by, ...change }: Accepted): void {
  const { documentId, seqId, workspaceId } = document;
  const editorId = actingEditor(backend, workspaceId, by.person);
  noteChange(backend, { ...change, documentId, seqId, editorId, at: by.at });
}

/** For a document that is older than the history: reads its log, a stretch at a time so that nobody waits for it. */
export const noteEarlierChanges: Job<{ readonly documentId: DocumentId; readonly offset: SeqId }> = {
  kind: "note-earlier-changes",
  run(backend, { documentId, offset }) {
    const document = findDocument(backend, documentId);
    if (!document) return;
    const count = pageSize(backend, documentId, offset, transactionsAtOnce);
    let value = contentOf(backend, document, offset);
    for (const transaction of transactionsAfter(backend, documentId, offset, count)) {
      const { seqId, editorId, createdAt } = transaction;
      const before = value.entities;
      value = applyTransaction(value, transaction);
      // The log has only the sender's clock.
      const at = clamp(createdAt, document.createdAt, document.updatedAt);
      noteChange(backend, { transaction, before, after: value.entities, documentId, seqId, editorId, at });
    }
    if (offset + count < document.seqId)
      scheduleJob(backend, noteEarlierChanges, { documentId, offset: offset + count });
  },
};
