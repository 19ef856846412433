/*
 * Keeps each document's transactions in memory and extends them page by page. A failed request
 * leaves the known ones as they were, so the next call asks from the same point.
 */
import type { StoredTransaction } from "api/endpoints";
import { request } from "app/services/api-client";
import type { DocumentId, EditorId } from "model/types";

type Details = readonly StoredTransaction[];

const PAGE_SIZE = 3000;
const known = new Map<DocumentId, Details>();
const running = new Map<DocumentId, Promise<Details>>();

async function fetchPage(editorId: EditorId, documentId: DocumentId): Promise<Details> {
  const before = known.get(documentId) ?? [];
  // After seqIds 1 and 2 the offset is 2; with nothing known it is undefined.
  const params = { editorId, documentId, limit: PAGE_SIZE, offset: before.at(-1)?.seqId };
  const { documentDetails } = await request({ path: "/fetch-document-details", params });
  const all = [...before, ...documentDetails];
  known.set(documentId, all);
  return all;
}

/** All of a document's transactions that are known after asking for one more page. Calls at once share a request. */
export function fetchNextDetails(editorId: EditorId, documentId: DocumentId): Promise<Details> {
  const details = running.get(documentId) ?? fetchPage(editorId, documentId).finally(() => running.delete(documentId));
  // The removal in `finally` runs later than this line, even for a quick answer.
  running.set(documentId, details);
  return details;
}
