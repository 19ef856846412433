/*
 * Lists the presentations of the current workspace for one of three spaces, the last changed
 * first. For the workspace and the person's own space one keyspace is enough. What is shared with
 * the person is gathered from two sources, single documents and the private spaces of folder
 * owners, and then merged. Each keyspace goes through the same function, which joins dirents with
 * their excerpts and records and leaves out templates and trash.
 */
import type { ObjectId, Time } from "api/ids";
import type { DocumentDirent, ObjectMap } from "api/objects";
import { objectsOfKind } from "app/documents/objects/core";
import { indexBy } from "lib/collections";
import type { DocumentId, ResolvedSlide } from "model/types";
import { regSub } from "store/subs";

export type Space = "everyone" | "shared-with-me" | "only-me";

export interface ListedPresentation {
  readonly documentId: DocumentId;
  readonly name: string;
  readonly updatedAt?: Time;
  readonly excerptId?: ObjectId;
  readonly firstSlide?: ResolvedSlide;
}

declare module "store/registry" {
  interface Subs {
    /** Of the current workspace, out of all their folders, the last changed first. */
    "workspace-overview/presentations": [[space: Space], readonly ListedPresentation[]];
  }
}

/**
 * Without a time of change a presentation counts as 0 and ends up last.
 */
const lastChangedFirst = (a: ListedPresentation, b: ListedPresentation) => (b.updatedAt ?? 0) - (a.updatedAt ?? 0);

function presentationsIn(objects: ObjectMap): readonly ListedPresentation[] {
  const dirents = objectsOfKind(objects, "dirent");
  // Lookups by id spare a search through all objects for each dirent and each step up its folders.
  const byId = indexBy(dirents, ({ id }) => id);
  const excerpts = indexBy(objectsOfKind(objects, "excerpt"), ({ documentId }) => documentId);
  const records = indexBy(objectsOfKind(objects, "document-record"), ({ documentId }) => documentId);

  function isTrashed(dirent: Pick<DocumentDirent, "parent" | "trashedAt"> | undefined, depth = 0): boolean {
    // Climbs from parent to parent, since trashing a folder marks only that folder. The depth
    // guards against folders that lie in each other: with two dirents in a circle, depths 0 to 2
    // are looked at and depth 3 ends the climb as not trashed.
    if (!dirent || depth > dirents.length) return false;
    return dirent.trashedAt !== undefined || isTrashed(byId[dirent.parent ?? ""], depth + 1);
  }

  return dirents
    .flatMap((dirent) => {
      if (dirent.entryType !== "document" || dirent.documentType === "template" || isTrashed(dirent)) return [];
      const { documentId, name } = dirent;
      const excerpt = excerpts[documentId];
      return {
        documentId,
        name,
        updatedAt: records[documentId]?.updatedAt,
        excerptId: excerpt?.id,
        firstSlide: excerpt?.firstSlide,
      };
    })
    .sort(lastChangedFirst);
}

regSub("workspace-overview/presentations", ({ read }, space) => {
  const workspace = read("workspace/current");
  const user = read("user/current");
  if (!workspace || !user) return [];
  const { workspaceId, editorId, guest } = workspace;
  if (space !== "shared-with-me") {
    // A guest gets an empty list both for the whole workspace and for a space of their own.
    if (guest) return [];
    return presentationsIn(
      read("objects/keyspace", space === "everyone" ? ["workspace", workspaceId] : ["private-space", editorId]),
    );
  }
  const own = read("objects/keyspace", ["user-vspace", user.userId]);
  const shares = objectsOfKind(own, "share-info");
  // Shares from other workspaces put false into the set, which does no harm, as no document id
  // equals it.
  const here = new Set(
    shares.map((share) => "workspace" in share && share.workspace.workspaceId === workspaceId && share.documentId),
  );
  // Of another's private space the backend gives only the folders that are shared with the person.
  const folderOwners = objectsOfKind(read("objects/keyspace", ["workspace", workspaceId]), "share-info").flatMap(
    (share) => ("itemId" in share && share.memberId === editorId ? share.ownerId : []),
  );
  // Somebody who shares several folders appears once for each. The set makes sure that their space
  // is read only once.
  const inFolders = [...new Set(folderOwners)].flatMap((ownerId) =>
    presentationsIn(read("objects/keyspace", ["private-space", ownerId])),
  );
  const listed = [...presentationsIn(own).filter(({ documentId }) => here.has(documentId)), ...inFolders];
  // A document may be shared by itself and also lie in a shared folder; the index by id leaves one
  // of it. Joining the sources mixes up their orders, so the list is sorted again.
  return Object.values(indexBy(listed, ({ documentId }) => documentId)).sort(lastChangedFirst);
});
