import type { SeqId } from "api/ids";
import type { Keyspace, ObjectMap } from "api/objects";
import type { PresenceScope, PresenceState, PresentUser } from "app/collaboration/presence/core";
import type { DueBackup } from "app/documents/backups/write";
import type { SetAside } from "app/documents/manager";
import type { LiveQueries } from "app/documents/objects/core";
import type { ManagerId, SyncFailure, SyncIndicator, SyncKey, SyncStatus, SyncSubject } from "app/documents/sync/core";
import type { ErrorPage } from "app/frame/error-page/core";
import type { DocumentId, SlideId, UserId, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** Keeps the list of errors, and with it the alert. */
    "sync/status-changed": [status: SyncStatus];
    /** Some time after a first error, and at once after the recovery. */
    "sync/follow-up": [status: SyncStatus];
    "sync/storage-initialized": [manager: ManagerId, storage: { readonly persistent: boolean }];
    "sync/manager-closed": [manager: ManagerId];

    "objects/live-query-result": [
      update: {
        readonly keyspace: Keyspace;
        readonly name: keyof LiveQueries;
        readonly result: LiveQueries[keyof LiveQueries];
      },
    ];
    "objects/keyspace-closed": [keyspace: Keyspace];

    "document/set-seq-id": [documentId: DocumentId, seqId: SeqId];
    "document/created": [
      creation: {
        readonly keyspace: Keyspace;
        readonly documentId: DocumentId;
        readonly direntId: string;
        readonly userId?: UserId;
      },
    ];
    /** Writes a backup file, on the desktop. The document may be closed by now. */
    "document/autosave": [backup: DueBackup];
    /** Pulls the document again; "document/resynced" follows. */
    "document/resync": [documentId: DocumentId];
    "document/resynced": [documentId: DocumentId];

    /** Without a state: the manager has closed. */
    "presence/changed": [scope: PresenceScope, state: PresenceState | undefined];
    "presence/followed-user-moved": [slideId: SlideId];
    "presence/followed-user-left": [user: PresentUser];
  }

  interface Effects {
    /** These two show the page once what was unsent is safe. */
    "sync/stop-manager": { readonly key: SyncKey; readonly page?: ErrorPage; readonly rescue?: boolean };
    /** `invalid`: its database goes too, after a try to push. */
    "sync/clear-manager": { readonly key: SyncKey; readonly page?: ErrorPage; readonly invalid?: boolean };
    /** Its owner no longer shares a folder with the person. */
    "sync/forbidden-private-space": SyncKey;
    /** The keyspaces that sync seldom while the window is hidden. */
    "sync/sync-all": true;

    /** `count`: for the measure. */
    "objects/write": { readonly keyspace: Keyspace; readonly objects: ObjectMap; readonly count: number };

    "document/autosave": DueBackup;
    "document/resync": DocumentId;
    "documents/forget-local": DocumentId;
  }

  interface Subs {
    /** Private spaces of others who share a folder with the person. */
    "keyspaces/shared": [[workspaceId: WorkspaceId], readonly Keyspace[]];
    /** Of the oldest error that lasts. */
    "sync/failure": [[], SyncFailure | undefined];
    "sync/indicator": [[subject: SyncSubject], SyncIndicator];
    /** Unsent changes survive a reload. */
    "sync/persistent": [[subject: SyncSubject], boolean];
  }

  interface Modals {
    /** Sync has failed for a while in a way that a reload may mend. */
    "sync-failed": {};
  }

  interface Alerts {
    /** `download`: where no backup file is written by itself. `backup`: how the name of one that is begins. */
    "sync/changes-set-aside": { cause: SetAside["cause"]; title: string; download?: () => void; backup?: string };
  }
}
