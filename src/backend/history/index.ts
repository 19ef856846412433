// The versions of each slide, and the slides that were deleted.
import type { SlideDeletion } from "api/endpoints";

import type { Backend } from "backend/context";
import type { DocumentRow } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import { openDocument } from "backend/documents/rights";
import type { Feature } from "backend/feature";
import { noteEarlierChanges, noteSlideChanges } from "backend/history/changes";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import type { Person } from "backend/people/people";
import { forbidden, notFound } from "backend/refusal";
import { indexBy } from "lib/collections";
import { fontsUsedBy } from "model/entities/copy";
import { reachableEntities } from "model/entities/read";
import type { DocumentId, EditorId } from "model/types";
import { z } from "zod";

/** Earlier versions hold what was deleted. */
function openHistory(backend: Backend, documentId: DocumentId, { userId }: Person): DocumentRow {
  // The document has to be open to the person at all before the stricter permission is asked for.
  // The three endpoints below all start here, ahead of any query of their own.
  const { document, access } = openDocument(backend, documentId, userId);
  if (!access.permissions.has("document:transaction-read"))
    throw forbidden("The history is open only to those who may edit the presentation.");
  return document;
}

const fetchVersions = endpoint({
  path: "/fetch-slide-versions",
  params: z.object({ documentId: uuid, slideId: uuid }),
  handle(backend, { documentId, slideId }, { person }) {
    openHistory(backend, documentId, person);
    // One row for each editor. Both arrays are gathered from the same rows, so the time at an
    // index belongs to the seqId at that index: [3, 7] goes with the times of transactions 3 and
    // 7.
    const rows = backend.db.all<{ editorId: EditorId; seqIds: string; times: string }>(
      `SELECT editorId, json_group_array(seqId) AS seqIds, json_group_array(at) AS times
       FROM slideVersions WHERE documentId = ? AND slideId = ? GROUP BY editorId`,
      documentId,
      slideId,
    );
    return {
      versions: rows.map(({ editorId, seqIds, times }) => [editorId, JSON.parse(seqIds), JSON.parse(times)] as const),
    };
  },
});

const fetchVersion = endpoint({
  path: "/fetch-slide-version",
  params: z.object({ documentId: uuid, slideId: uuid, seqId: z.int().min(1) }),
  handle(backend, { documentId, slideId, seqId }, { person }) {
    const document = openHistory(backend, documentId, person);
    // A seqId past the document's own yields no entities, and so ends in the same "not found" as a
    // slide that didn't exist yet.
    const { entities } = seqId <= document.seqId ? contentOf(backend, document, seqId) : { entities: {} };
    const parts = reachableEntities(entities, [slideId]);
    // The slide itself is expected as the first part. This also refuses the id of something that
    // is no slide, such as a group.
    if (parts[0]?.kind !== "slide") throw notFound("The slide has no such version.");
    // The fonts that the parts use are looked up separately and sent along with them.
    return { entities: indexBy([...parts, ...fontsUsedBy(entities, parts)], ({ id }) => id) };
  },
});

const fetchDeletions = endpoint({
  path: "/fetch-slide-deletions",
  params: z.object({ documentId: uuid }),
  handle(backend, { documentId }, { person }) {
    openHistory(backend, documentId, person);
    // The latest deletion comes first; slides deleted by one transaction share its seqId and
    // follow in the order they had in the document.
    const rows = backend.db.all<Omit<SlideDeletion, "preceding"> & { preceding: string }>(
      `SELECT slideId, editorId, at AS createdAt, place, preceding FROM slideDeletions
       WHERE documentId = ? ORDER BY seqId DESC, place`,
      documentId,
    );
    // Kept as JSON text: the ids of up to 20 slides that stood before the deleted one, nearest
    // first. For d in a, b, c, d that is c, b, a.
    return { deletions: rows.map((row) => ({ ...row, preceding: JSON.parse(row.preceding) })) };
  },
});

/**
 * A noted version or deletion goes when its transaction is deleted. The indexes on (documentId,
 * seqId) below let the database find those rows without reading the whole table.
 */
const ofTransaction = "FOREIGN KEY (documentId, seqId) REFERENCES transactions ON DELETE CASCADE";

/**
 * The keys differ on purpose in what they allow: slideVersions holds many rows for a slide, one
 * per transaction, but slideDeletions a single one. The second migration needs the table of the
 * first, and queues a job for each document without a version noted at seqId 1. Its kind is
 * written out in the SQL and must match that of noteEarlierChanges, which starts at offset 0 and
 * schedules itself again until it reaches the end of the log. New transactions are noted through
 * the listener meanwhile.
 */
export const history: Feature = {
  migrations: [
    {
      name: "slide-history",
      sql: `
        CREATE TABLE slideVersions (
          documentId TEXT NOT NULL, slideId TEXT NOT NULL, seqId INTEGER NOT NULL,
          editorId TEXT NOT NULL, at INTEGER NOT NULL,
          PRIMARY KEY (documentId, slideId, seqId), ${ofTransaction}
        ) WITHOUT ROWID;
        CREATE INDEX slideVersionsByTransaction ON slideVersions (documentId, seqId);
        CREATE TABLE slideDeletions (
          documentId TEXT NOT NULL, slideId TEXT NOT NULL, seqId INTEGER NOT NULL,
          editorId TEXT NOT NULL, at INTEGER NOT NULL, place INTEGER NOT NULL, preceding TEXT NOT NULL,
          PRIMARY KEY (documentId, slideId), ${ofTransaction}
        );
        CREATE INDEX slideDeletionsByTransaction ON slideDeletions (documentId, seqId);`,
    },
    {
      name: "earlier-slide-history",
      sql: `
        INSERT INTO jobs (kind, key, payload, dueAt, latestAt)
        SELECT 'note-earlier-changes', documentId, json_object('documentId', documentId, 'offset', 0), 0, 0
        FROM documents
        WHERE NOT EXISTS (SELECT 1 FROM slideVersions AS noted WHERE noted.documentId = documents.documentId AND noted.seqId = 1);`,
    },
  ],
  jobs: [noteEarlierChanges],
  endpoints: [fetchVersions, fetchVersion, fetchDeletions],
  on: { "transaction-accepted": noteSlideChanges },
};
