// Beside a document's dirent lie its record and its excerpt, from which lists and cards are drawn.
import type { ObjectId } from "api/ids";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { type DocumentRow, getDocument, spaceOf } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import { tell } from "backend/happenings";
import { type Job, scheduleJob } from "backend/jobs";
import { logFailure } from "backend/log";
import { derivedId } from "backend/objects/ids";
import { maxObjectBytes, setObject } from "backend/objects/store";
import { SECOND } from "lib/time";
import { fontsUsedBy } from "model/entities/copy";
import { reachableEntities, resolveFirstSlide, slideIdsOf } from "model/entities/read";
import type { DocumentId, EntityMap, ResolvedSlide } from "model/types";

const excerptId = (documentId: DocumentId) => derivedId("excerpt", documentId);
const recordId = (documentId: DocumentId) => derivedId("document-record", documentId);

/** Of its dirent, excerpt and record. They are the same in every keyspace that lists the document. */
export function listingIds({ documentId, direntId }: DocumentRow): readonly ObjectId[] {
  return [direntId, excerptId(documentId), recordId(documentId)];
}

export function writeRecord(backend: Backend, document: DocumentRow): void {
  const { documentId, createdAt, createdBy, updatedAt, seqId, publishedAt } = document;
  const record = { documentId, createdAt, createdBy, updatedAt, seqId, public: publishedAt !== undefined };
  if (setObject(backend, spaceOf(document), "document-record", recordId(documentId), record)) {
    tell(backend, "listing-changed", { document });
  }
}

/** In letters: everybody who sees the card waits until each element of a text is laid out. */
const WEIGHT_OF_A_TAG = 100;

function weightOf(value: unknown): number {
  const text = String(value);
  return text.length + WEIGHT_OF_A_TAG * (text.split("<").length - 1);
}

/** Roughly, in bytes. It stops when the room is used up: a slide that shows one block many times can be of any size. */
function roomLeft(value: unknown, room: number): number {
  if (typeof value !== "object" || value === null) return room - weightOf(value);
  let left = room;
  for (const [key, item] of value instanceof Set ? [...value].entries() : Object.entries(value)) {
    left = roomLeft(item, left - String(key).length);
    if (left < 0) break;
  }
  return left;
}

/** The slide travels without its document, and a workspace may have deleted the font since. */
function withOwnFonts(slide: ResolvedSlide | undefined, entities: EntityMap): ResolvedSlide | undefined {
  const used = slide ? fontsUsedBy(entities, reachableEntities(entities, [slide.id])) : [];
  const fonts = used.flatMap((font) => (font.kind === "font" ? font : []));
  return slide && fonts.length > 0 ? { ...slide, theme: { ...slide.theme, fonts } } : slide;
}

/** Whatever a client has written into it, a document can still be listed, moved and restored. */
function firstSlideOf(backend: Backend, document: DocumentRow): ResolvedSlide | undefined {
  const { entities } = contentOf(backend, document);
  try {
    const slide = withOwnFonts(resolveFirstSlide(entities, document.documentId), entities);
    return roomLeft(slide, maxObjectBytes) >= 0 ? slide : undefined;
  } catch (error) {
    logFailure(`The first slide of ${document.documentId} makes no excerpt`, error);
    return undefined;
  }
}

export function writeExcerpt(backend: Backend, document: DocumentRow): void {
  const { documentId, seqId } = document;
  const firstSlide = firstSlideOf(backend, document);
  if (setObject(backend, spaceOf(document), "excerpt", excerptId(documentId), { documentId, firstSlide, seqId })) {
    tell(backend, "listing-changed", { document });
  }
}

function listingJob(kind: string, write: (backend: Backend, document: DocumentRow) => void): Job<DocumentId> {
  return {
    kind,
    run(backend, documentId) {
      const document = getDocument(backend, documentId);
      if (document.deletedAt === undefined) write(backend, document);
    },
  };
}

export const recordJob = listingJob("write-record", writeRecord);
export const excerptJob = listingJob("write-excerpt", writeExcerpt);

function changesFirstSlide({ document: { documentId }, transaction, before, after }: Accepted): boolean {
  const [first] = slideIdsOf(after, documentId);
  if (first !== slideIdsOf(before, documentId)[0]) return true;
  if (first === undefined) return false;
  // Before and after: what is removed for good is reached no more.
  const reached = new Set(
    [before, after].flatMap((entities) => reachableEntities(entities, [first])).map(({ id }) => id),
  );
  return transaction.ops.some(({ entity }) => reached.has(entity));
}

/** Every write of these makes a whole workspace pull, so they wait for the typing to pause. */
export function followTransaction(backend: Backend, accepted: Accepted): void {
  const { documentId, seqId } = accepted.document;
  if (seqId === 1) writeRecord(backend, accepted.document);
  else scheduleJob(backend, recordJob, documentId, { key: documentId, delay: 2 * SECOND });
  if (seqId === 1 || changesFirstSlide(accepted)) {
    scheduleJob(backend, excerptJob, documentId, { key: documentId, delay: SECOND, atLatest: 5 * SECOND });
  }
}
