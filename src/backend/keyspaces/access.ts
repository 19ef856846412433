/*
 * Decides which objects of a keyspace a person may see. viewOf turns scope, id and person into a
 * view, whose sees judges single objects, and openKeyspace turns a missing view into a refusal. An
 * undefined view means that the keyspace is closed to the person, while emptyView means that it is
 * open but shows nothing, so the two must be kept apart.
 */
import type { Dirent, DocumentRecord, FolderShare, Keyspace, KeyspaceObject } from "api/objects";
import type { Backend } from "backend/context";
import { findDocument } from "backend/documents/documents";
import { accessTo } from "backend/documents/rights";
import { sharedFolders } from "backend/folders/shares";
import { pathFrom } from "backend/folders/tree";
import { textual, uuid } from "backend/http/schemas";
import { uuidOf } from "backend/objects/ids";
import type { KeyspaceView } from "backend/objects/pull";
import { findObject } from "backend/objects/store";
import { forbidden, notFound } from "backend/refusal";
import { findEditor, findMember } from "backend/workspaces/members";
import type { EditorId, FolderId, UserId } from "model/types";
import { z } from "zod";

export const keyspaceParam = z.tuple([
  textual(z.enum(["user-vspace", "editor", "workspace", "private-space", "document"])),
  uuid,
]) as z.ZodType<Keyspace>;

const everything: KeyspaceView = { name: "all", sees: () => true };
export const emptyView: KeyspaceView = { name: "nothing", sees: () => false };
const withoutComments: KeyspaceView = { name: "no-comments", sees: ({ object }) => object.meta.type !== "comment" };

/** What of a keyspace a person sees; nothing when it isn't open to them. */
export function viewOf(backend: Backend, [scope, id]: Keyspace, userId: UserId): KeyspaceView | undefined {
  switch (scope) {
    case "user-vspace":
      return id === userId ? everything : undefined;
    case "editor":
      return findEditor(backend, id)?.userId === userId ? everything : undefined;
    case "workspace": {
      const member = findMember(backend, id, userId);
      return member && { name: "all", sees: ({ object }) => !isOthersShare(object, member.editorId) };
    }
    case "private-space": {
      const workspaceId = findEditor(backend, id)?.workspaceId;
      const member = workspaceId === undefined ? undefined : findMember(backend, workspaceId, userId);
      if (!member) return undefined;
      // Here id is the owner's editor id. Anyone else must be a member of the owner's workspace,
      // and gets only what belongs to the folders shared with them.
      return member.editorId === id ? everything : sharedFoldersView(backend, id, member.editorId);
    }
    case "document": {
      const document = findDocument(backend, id);
      const access = document && accessTo(backend, document, userId);
      // Comments and names are no part of what is published.
      if (!access || access.isPublicOnly) return access && emptyView;
      return access.permissions.has("document:comment") ? everything : withoutComments;
    }
  }
}

export function openKeyspace(backend: Backend, keyspace: Keyspace, userId: UserId): KeyspaceView {
  const view = viewOf(backend, keyspace, userId);
  if (view) return view;
  // It may be on its way: a 403 would make its maker's window drop it.
  if (keyspace[0] === "document" && !findDocument(backend, keyspace[1]))
    throw notFound("There is no such presentation.");
  throw forbidden("This keyspace is not open to you.");
}

/**
 * Shares between two other members are hidden, while the owner and the receiver both see theirs. A
 * share whose data has no memberId doesn't count as someone else's and stays visible.
 */
function isOthersShare({ data, meta }: KeyspaceObject, editorId: EditorId): boolean {
  return meta.type === "share-info" && "memberId" in data && data.memberId !== editorId && data.ownerId !== editorId;
}

/** Tombstones keep their data, so what was deleted inside a shared folder is still found to belong there. */
function sharedFoldersView(backend: Backend, ownerId: EditorId, memberId: EditorId): KeyspaceView | undefined {
  const shared = sharedFolders(backend, ownerId, memberId);
  if (shared.size === 0) return undefined;
  const parentOf = (id: FolderId) =>
    (findObject(backend, ["private-space", ownerId], id)?.object.data as Dirent | undefined)?.parent;
  // Shares are of top-level folders, so the last step of the path decides: with folder B inside
  // the shared folder A, a presentation in B ends its path at A and is seen.
  const isShared = (direntId: string | undefined) => shared.has(pathFrom(direntId, parentOf).at(-1) ?? "");
  // The ids are sorted so that the order in which the shares are found doesn't change the view's
  // name.
  return {
    name: uuidOf(...[...shared.keys()].sort()),
    // Dirents are judged by their own id, shares by the folder they share, and other objects by
    // where their document lies; one that names no document stays hidden.
    sees({ id, object: { data, meta } }) {
      if (meta.type === "dirent") return isShared(id);
      const { itemId, documentId } = data as Partial<FolderShare & DocumentRecord>;
      if (meta.type === "share-info") return itemId !== undefined && shared.has(itemId);
      return documentId !== undefined && isShared(findDocument(backend, documentId)?.direntId);
    },
  };
}
