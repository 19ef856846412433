/*
 * Answers the two requests by which a client reads a document: its log of transactions page by
 * page, or its whole content at one version. Both first settle who is asking, which yields an
 * access, and let its permissions decide what goes out. The log is read for a known person with
 * the right to read transactions. The snapshot also opens for a visit by pass or for the public,
 * and its content goes through the reader's filter first.
 */
import type { AccessErrorBody } from "api/endpoints";
import type { Backend } from "backend/context";
import { findDocument } from "backend/documents/documents";
import { filterForReader } from "backend/documents/filter";
import { contentOf, pageSize, transactionsAfter } from "backend/documents/log";
import { accessTo, metaOf, openDocument, visitorAccess } from "backend/documents/rights";
import { endpoint, publicEndpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { readPass } from "backend/managed-links/passes";
import { forbidden, notFound } from "backend/refusal";
import type { DocumentId } from "model/types";
import { z } from "zod";

const maxPageSize = 3000;

const fetchDetails = endpoint({
  path: "/fetch-document-details",
  params: z.object({
    editorId: uuid,
    documentId: uuid,
    offset: z.int().optional(),
    limit: z.int().optional(),
    withMeta: z
      .boolean()
      .transform((wanted) => wanted || undefined)
      .optional(),
  }),
  handle(backend, { documentId, withMeta, ...page }, { person }) {
    const { document, access } = openDocument(backend, documentId, person.userId);
    // A negative offset counts as 0.
    const offset = Math.max(page.offset ?? 0, 0);
    // A missing, zero or negative limit means the largest page, and 5000 is cut to 3000.
    const limit = page.limit && page.limit > 0 ? Math.min(page.limit, maxPageSize) : maxPageSize;
    // The meta without transactions is how a client learns that it has to change to snapshots.
    if (!access.permissions.has("document:transaction-read")) {
      return { documentDetails: [], more: false, limit, meta: metaOf(backend, document, access) };
    }
    const used = pageSize(backend, documentId, offset, limit);
    // With seqId 10, offset 4 and 6 used, 10 < 10 is false, so nothing more follows. The limit
    // sent back is the size used, which needn't be the one asked for.
    return {
      documentDetails: transactionsAfter(backend, documentId, offset, used),
      more: offset + used < document.seqId,
      limit: used,
      meta: withMeta && metaOf(backend, document, access),
    };
  },
});

/** Without a log-in, a document that isn't public looks like one that doesn't exist. */
function openPublicDocument(backend: Backend, documentId: DocumentId) {
  // Unknown, deleted and unpublished documents all end in the same refusal.
  const document = findDocument(backend, documentId);
  const access = document && accessTo(backend, document, undefined);
  if (document && access) return { document, access };
  throw notFound("This presentation is not public.");
}

/** The pass alone decides, so that whoever tries their own link sees what a visitor sees. */
function openVisitedDocument(backend: Backend, documentId: DocumentId, pass: string) {
  // A pass for another document is refused just like one that can't be read.
  const document = readPass(backend, pass)?.document;
  if (document?.documentId === documentId) return { document, access: visitorAccess };
  throw forbidden("This visit has ended. Open the link again.", { code: "request-code" } satisfies AccessErrorBody);
}

const fetchSnapshot = publicEndpoint({
  path: "/fetch-document-snapshot",
  params: z.object({
    documentId: uuid,
    editorId: uuid.optional(),
    userId: uuid.optional(),
    snapshotVersion: z.int().min(0).optional(),
    visit: z.string().optional(),
  }),
  // A visit goes before the log-in, and even an empty one counts as a visit, since it is compared
  // with undefined.
  handle(backend, { documentId, snapshotVersion, visit }, { person }) {
    const { document, access } =
      visit !== undefined
        ? openVisitedDocument(backend, documentId, visit)
        : person
          ? openDocument(backend, documentId, person.userId)
          : openPublicDocument(backend, documentId);
    // Earlier versions hold what was deleted.
    const version =
      (access.permissions.has("document:transaction-read") ? snapshotVersion : undefined) ?? document.seqId;
    // Reached only with the right to read transactions: at seqId 12, asking for 15 fails here,
    // while a mere viewer's 15 was already replaced by 12.
    if (version > document.seqId) throw notFound("The presentation has no such version.");
    const data = filterForReader(contentOf(backend, document, version), documentId, access);
    return { version, data, meta: metaOf(backend, document, access) };
  },
});

export const readEndpoints = [fetchDetails, fetchSnapshot];
