/*
 * Works out a space's folder tree from its dirents, each of which can name a parent. pathFrom
 * climbs these links and is the core of both directions: folderPath gives it one lookup per step,
 * while folderContents loads the dirents once and climbs from each of them.
 */
import type { ObjectId } from "api/ids";
import type { Dirent } from "api/objects";
import type { Backend } from "backend/context";
import type { Space } from "backend/documents/documents";
import { allLiveData, liveData } from "backend/objects/store";
import type { FolderId } from "model/types";

export function isFolder(backend: Backend, space: Space, id: ObjectId): boolean {
  return liveData(backend, space, "dirent", id)?.entryType === "folder";
}

/** The folder and those above it, the top-level one last. */
export function pathFrom(
  folderId: FolderId | undefined,
  parentOf: (id: FolderId) => FolderId | undefined,
): readonly FolderId[] {
  const path = new Set<FolderId>();
  // The set keeps the order of the climb and also ends it: if a lies in b and b in a, the path
  // from a is [a, b] and not an endless loop.
  for (let id = folderId; id !== undefined && !path.has(id); id = parentOf(id)) path.add(id);
  return [...path];
}

export function folderPath(backend: Backend, space: Space, folderId: FolderId | undefined): readonly FolderId[] {
  return pathFrom(folderId, (id) => liveData(backend, space, "dirent", id)?.parent);
}

/** At any depth. */
export function folderContents(
  backend: Backend,
  space: Space,
  folderId: FolderId,
): readonly (readonly [ObjectId, Dirent])[] {
  const dirents = allLiveData(backend, space, "dirent");
  // The climb begins at the entry's parent, so in a tree without loops the folder isn't among its
  // own contents.
  return [...dirents].filter(([, { parent }]) => pathFrom(parent, (id) => dirents.get(id)?.parent).includes(folderId));
}
