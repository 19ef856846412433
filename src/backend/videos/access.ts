import type { PlaybackId } from "api/ids";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import { type DocumentRow, getDocument } from "backend/documents/documents";
import { filterForReader } from "backend/documents/filter";
import { contentOf } from "backend/documents/log";
import { type Access, accessTo, visitorAccess } from "backend/documents/rights";
import { readPass } from "backend/managed-links/passes";
import { liveDataHolding } from "backend/objects/store";
import { findVideo, type Video } from "backend/videos/videos";
import { findMember, membershipsOf } from "backend/workspaces/members";
import { isPlainObject } from "lib/equal";
import type { DocumentId, Entity, UserId } from "model/types";

/** Transactions aren't checked against the entities' shapes, so nothing is taken for granted. */
function playbackIdsOf(entity: Entity | undefined): readonly PlaybackId[] {
  const { sources, camera }: { readonly sources?: unknown; readonly camera?: unknown; readonly id?: unknown } =
    entity ?? {};
  return [sources, camera]
    .flat()
    .flatMap((source) => (isPlainObject(source) && typeof source.playbackId === "string" ? source.playbackId : []));
}

/** The index only grows: undo and the version history still show a video that was deleted. */
export function indexVideos(backend: Backend, { document, transaction, after, by }: Accepted): void {
  const touched = new Set(transaction.ops.map(({ entity }) => entity));
  for (const playbackId of [...touched].flatMap((id) => playbackIdsOf(after[id]))) {
    if (mayPassOn(backend, playbackId, by.person.userId)) {
      backend.db.run("INSERT OR IGNORE INTO documentVideos VALUES (?, ?)", playbackId, document.documentId);
    }
  }
}

const documentsWith = (backend: Backend, playbackId: PlaybackId) =>
  backend.db
    .all<{ documentId: DocumentId }>("SELECT documentId FROM documentVideos WHERE playbackId = ?", playbackId)
    .map(({ documentId }) => getDocument(backend, documentId));

/**
 * Whoever has only noted a video's id opens it to nobody, themselves included, by putting it into a presentation or
 * library of their own. A backup of a deleted presentation brings its videos back.
 */
export function mayPassOn(backend: Backend, playbackId: PlaybackId, userId: UserId): boolean {
  const video = findVideo(backend, playbackId);
  if (!video || mayWatch(backend, video, userId)) return true;
  return documentsWith(backend, playbackId).some(
    ({ deletedAt, workspaceId }) => deletedAt !== undefined && findMember(backend, workspaceId, userId) !== undefined,
  );
}

/** A video is seen by whoever is given its id: a viewer gets no deleted slide, and the public no hidden one. */
function isShownIn(backend: Backend, document: DocumentRow, playbackId: PlaybackId, access?: Access): boolean {
  if (!access) return false;
  if (access.permissions.has("document:transaction-read")) return true;
  const { entities } = filterForReader(contentOf(backend, document), document.documentId, access);
  return Object.values(entities).some((entity) => playbackIdsOf(entity).includes(playbackId));
}

function isInLibraryOf(backend: Backend, userId: UserId, playbackId: PlaybackId): boolean {
  return membershipsOf(backend, userId)
    .flatMap(({ workspaceId }) => liveDataHolding(backend, ["workspace", workspaceId], "library-asset", playbackId))
    .some((asset) => asset.mediaKind === "video" && asset.playbackId === playbackId);
}

/** Its uploader needs it before any document or library holds it. */
export function mayWatch(backend: Backend, { playbackId, userId: uploader }: Video, userId?: UserId): boolean {
  if (userId !== undefined && (userId === uploader || isInLibraryOf(backend, userId, playbackId))) return true;
  return documentsWith(backend, playbackId).some((document) =>
    isShownIn(backend, document, playbackId, accessTo(backend, document, userId)),
  );
}

/** Neither of the two: somebody who has come by a public link. */
export interface Watcher {
  readonly userId?: UserId;
  /** The pass of a managed link. */
  readonly visit?: string;
}

export function isShownTo(backend: Backend, video: Video, { userId, visit }: Watcher): boolean {
  const visited = visit && readPass(backend, visit)?.document;
  if (visited && isShownIn(backend, visited, video.playbackId, visitorAccess)) return true;
  return mayWatch(backend, video, userId);
}
