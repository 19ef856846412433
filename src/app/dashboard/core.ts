import type { ObjectId, SeqId, ShareLinkId, Time } from "api/ids";
import type { DocumentDirent, FolderDirent, FolderShare, Keyspace, SharePrivilege, WorkspaceEditor } from "api/objects";
import type { WithId } from "app/documents/objects/core";
import type { Route } from "lib/router";
import type { DocumentId, EditorId, FolderId } from "model/types";

/** Also the name of the route. Templates lie in "library". */
export type LocationKind =
  "home" | "folder" | "private-space" | "private-folder" | "shared-space" | "shared-folder" | "library" | "trash";

export type SpaceKind = "workspace" | "private" | "shared";

/** Top of the workspace, top of the private space. */
export type SpaceRoot = "home" | "private-space";

/** Where a document lies, for people. */
export interface DocumentLocation {
  readonly kind: LocationKind;
  readonly folderId?: FolderId;
  /** The folder with its emoji, else the name of the space. */
  readonly name: string;
  readonly route: Route;
}

/** Where something new or moved goes. */
export interface Place {
  readonly keyspace: Keyspace;
  /** Absent: at the top level. */
  readonly folderId?: FolderId;
}

/** A presentation or template in a list. */
export type DashboardEntry = WithId<DocumentDirent> & {
  /** In the person's private space. */
  readonly private?: boolean;
  /** By a share link. */
  readonly shared?: boolean;
  readonly inSharedFolder?: boolean;
  readonly keyspace: Keyspace;
  readonly space: SpaceKind;
  readonly createdBy?: EditorId;
  /** What this person may do with it. */
  readonly access: Exclude<SharePrivilege, "member">;
  readonly createdAt?: Time;
  readonly updatedAt?: Time;
  readonly public: boolean;
  readonly excerptId?: ObjectId;
  readonly seqId?: SeqId;
  /** Name of the sharer or of their workspace. */
  readonly sharedBy?: string;
  readonly shareId?: ShareLinkId;
};

/** A folder of a tree, a tile, a menu or a picker. */
export type FolderNode = WithId<FolderDirent> & {
  /** Without the emoji. */
  readonly displayName: string;
  readonly emoji?: string;
  readonly space: SpaceKind;
  readonly keyspace: Keyspace;
  /** "view": this person may add, change and take out nothing. */
  readonly access: FolderShare["privilege"];
  /** The person's own, which others reach too. */
  readonly sharedWithOthers: boolean;
  readonly children: readonly FolderNode[];
};

/** A presentation, template or folder in the trash. */
export type TrashEntry = (DashboardEntry | FolderNode) & {
  readonly trashedAt: Time;
  /** The folder that it lay in, with its emoji; absent: the top of its space. */
  readonly folderName?: string;
  /** Where it is restored to: its folder, or the top when that is gone or in the trash itself. */
  readonly restoresTo?: FolderId;
};

/** How a presentation came into the trash. */
export interface TrashedDocument {
  /** Name of the folder that was put there with it. */
  readonly folder?: string;
  readonly trashedBy?: EditorId;
  /** What brings it back: itself or its folder. Absent: this person may not. */
  readonly restorable?: ObjectId;
}

/** Somebody who reaches a shared folder. */
export interface FolderMember extends Pick<WorkspaceEditor, "editorId" | "name" | "email" | "picture" | "color"> {
  /** Absent: the owner, who comes first. */
  readonly privilege?: FolderShare["privilege"];
  /** This person. */
  readonly self: boolean;
}

export type DragItem = { readonly source: string } & (
  | { readonly type: "document"; readonly id: DocumentId }
  | { readonly type: "folder"; readonly id: FolderId }
);

export type DropTarget =
  | { readonly type: "folder"; readonly id: FolderId }
  | { readonly type: "space"; readonly id: SpaceRoot | "shared-space" | "library" | "trash" };

/** "name" is a template's title and a font's family too. */
export type SortKey = "updated-at" | "created-at" | "name";

/** A new document's entry, not yet written. */
export function documentDirent(
  document: Pick<DocumentDirent, "documentId" | "name" | "documentType"> & { readonly folderId?: FolderId },
): DocumentDirent {
  const { documentId, name, documentType = "presentation", folderId } = document;
  return { entryType: "document", documentId, name, documentType, parent: folderId };
}
