import type { ClientId, ObjectId } from "api/ids";
import type { Keyspace, ObjectKind, ObjectKinds, ObjectMap } from "api/objects";
import type { SlidePresence } from "api/realtime";
import type { PresentUser, PresentUsers } from "app/collaboration/presence/core";
import type { DashboardEntry, FolderNode, TrashEntry } from "app/dashboard/core";
import type { ObjectEntry, ObjectKey, WithId } from "app/documents/objects/core";
import type { NewDocument } from "app/documents/opening";
import type { SyncStatus } from "app/documents/sync/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { LocalDocument } from "app/state";
import type {
  DocumentId,
  Entity,
  EntityKind,
  EntityMap,
  FolderId,
  NoChange,
  ResolvedDocument,
  ResolvedSlide,
  SlideId,
  Transaction,
} from "model/types";

declare module "store/registry" {
  interface Events {
    /** Takes back this window's newest change of the open document and shows the place. */
    "history/undo": [details?: TrackingDetails];
    "history/redo": [details?: TrackingDetails];
    /** To these; the state still has what was there before. */
    "history/others-changed": [entities: EntityMap];
    /** Puts the entities into the state, nothing more: changes go through transactions. */
    "entities/document-changed": [documentId: DocumentId | undefined, entities: EntityMap];
    "entities/remember": [documentId: DocumentId, document: LocalDocument];
    /** The editor goes to a neighbour when the slide it shows is among these. */
    "slides/leave-deleted": [slideIds: readonly SlideId[]];

    /** Shown at once, sent later. */
    "objects/set": [keyspace: Keyspace, ...objects: ObjectEntry[]];
    "objects/delete-many": [keyspace: Keyspace, ...keys: ObjectKey[]];
    /** Puts the objects into the state, nothing more. */
    "objects/keyspace-changed": [keyspace: Keyspace, objects: ObjectMap];

    /** This device has heard from the backend what is in it, now or on an earlier day. */
    "objects/keyspace-known": [keyspace: Keyspace];

    /** Closes a deleted presentation on this device and drops its local copy. */
    "documents/forget-local": [documentId: DocumentId];

    /** Every outcome of a pull or push: alerts, error pages and the stop of a manager follow from it. */
    "sync/status-reported": [status: SyncStatus];

    /** Opens the person's slide, and each one they go to, until they leave. */
    "presence/follow": [clientId: ClientId, slideId: SlideId];
    "presence/stop-following": [];
    "presence/toggle-collaborators": [];
  }

  interface Effects {
    /** Hands a finished transaction to the manager of its document, which must be open; the events follow when it is applied. */
    "entities/transact": readonly [
      transaction: Transaction | NoChange,
      eventsAfter?: readonly (AppEvent | undefined)[],
    ];
    /** What `withTransaction` has changed in the state goes to the document's manager. */
    "entities/hand-over": Transaction;
    /** Of undo and redo, which keep the history themselves. */
    "entities/replay": Effects["entities/transact"];
    /** `createDocument`, with events to follow. */
    "document/create": readonly [document: NewDocument, eventsAfter?: readonly (AppEvent | undefined)[]];
    /** Shows the others a running edit; an empty map ends it. */
    "presence/update": { readonly documentId: DocumentId; readonly slideId: SlideId; readonly transient: EntityMap };
    /** Shows the others which part of the slide is in view. */
    "presence/viewport": NonNullable<SlidePresence["viewport"]>;
  }

  interface Subs {
    /** The one open in editor, reader or player. */
    "document/current-id": [[], DocumentId | undefined];
    /** The same, once its content is there. Unlike "document/current" it costs nothing at a change. */
    "document/loaded-id": [[], DocumentId | undefined];
    /** The template that the open document was made from. */
    "document/template-id": [[], DocumentId | undefined];
    "document/current": [[], ResolvedDocument | undefined];
    /** Without an id: of the open one. */
    "document/title": [[documentId?: DocumentId], string | undefined];
    /** Of the open document; without a kind: all. */
    "document/entities": [[kind?: EntityKind], readonly Entity[]];
    /** 0: nothing to undo. */
    "undo/count": [[documentId: DocumentId], number];
    "redo/count": [[documentId: DocumentId], number];
    /** Of a presentation that this window has made or changed, until its excerpt has caught up: for cards. */
    "document/local-first-slide": [[documentId: DocumentId], ResolvedSlide | undefined];

    "objects/keyspace": [[keyspace: Keyspace], ObjectMap];
    "objects/object": [[keyspace: Keyspace, id: ObjectId], WithId<ObjectKinds[ObjectKind]> | undefined];

    "dashboard/folder": [[folderId: FolderId], FolderNode | undefined];
    "dashboard/document-entry": [[documentId: DocumentId], DashboardEntry | undefined];
    /** Of the workspace, the private space and shared folders that the person may edit. */
    "dashboard/trash-entries": [[], readonly TrashEntry[]];

    /** Others who have the document open. */
    "presence/connected-users": [[documentId: DocumentId], PresentUsers];
    /** In the open document. */
    "presence/user": [[clientId: ClientId], PresentUser | undefined];
    "presence/followed-user": [[], PresentUser | undefined];
    /** Others on the slide. */
    "presence/slide-members": [[documentId: DocumentId, slideId: SlideId], PresentUsers];
    /** The person wants to see others on the canvas. */
    "presence/show-collaborators": [[], boolean];
  }
  interface Alerts {
    /** Nothing of the step was left to take back, or to make again. */
    "history/not-undone": {};
    "history/not-redone": {};
  }
}
