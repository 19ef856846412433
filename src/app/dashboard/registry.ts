import type { Endpoints, WorkspaceInvitation } from "api/endpoints";
import type { ObjectId } from "api/ids";
import type {
  DocumentSubscription,
  FolderShare,
  Keyspace,
  ObjectMap,
  Preferences,
  Workspace,
  WorkspaceEditor,
} from "api/objects";
import type { AccountSettingsStep } from "app/account/settings/registry";
import type { Person } from "app/collaboration/users/core";
import type {
  DashboardEntry,
  DocumentLocation,
  DragItem,
  DropTarget,
  FolderMember,
  FolderNode,
  LocationKind,
  Place,
  SortKey,
  SpaceKind,
  SpaceRoot,
  TrashedDocument,
} from "app/dashboard/core";
import type { LibraryFolder, LibraryItems, LibraryUpload, UploadResult } from "app/dashboard/library/core";
import type { WithId } from "app/documents/objects/core";
import type { OverruledWrite } from "app/documents/objects/manager";
import type { NewDocument } from "app/documents/opening";
import type { Alert } from "app/frame/alerts/core";
import type { MediaSearch } from "app/media/search/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { FontUpload } from "app/slides/fonts/upload";
import type { IconName } from "components/kit/icon/types";
import type { Route } from "lib/router";
import type { BlockId, DocumentId, EditorId, FolderId, MediaSource, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    // Folders

    /** Asks for the name, then opens it. Without a parent: at the top of the workspace. */
    "dashboard/create-folder": [parent?: FolderId | SpaceRoot, details?: TrackingDetails];
    /** Asks for the name. */
    "dashboard/rename-folder": [folderId: FolderId, details?: TrackingDetails];
    /** Without a target: to the top level. */
    "dashboard/move-folder": [folderId: FolderId, target?: FolderId, details?: TrackingDetails];
    /** Into the trash with all that is in it; asks first when there is something. */
    "dashboard/delete-folder": [folderId: FolderId, details?: TrackingDetails];
    /** Without a question. */
    "dashboard/delete-folder-and-contents": [folderId: FolderId, details?: TrackingDetails];
    "dashboard/save-new-folder": [parent: FolderId | SpaceRoot, name: string, details?: TrackingDetails];
    "dashboard/save-folder-name": [folderId: FolderId, name: string, details?: TrackingDetails];
    "dashboard/copy-folder-link": [folder: FolderId | SpaceRoot];
    /** Wherever it lies. */
    "dashboard/open-folder": [folderId: FolderId, details?: TrackingDetails];

    // Presentations

    /** A blank one, opened at once. Without a place: where the dashboard is. */
    "dashboard/create-presentation": [place?: FolderId | SpaceRoot, details?: TrackingDetails];
    /** At once and without a question; into another workspace goes a copy. */
    "dashboard/move-document": [documentId: DocumentId, to: Place, details?: TrackingDetails];
    /** Into the trash, without a question. */
    "dashboard/delete-document": [documentId: DocumentId, details?: TrackingDetails];
    /** Asks first. */
    "dashboard/request-delete-document": [documentId: DocumentId, details?: TrackingDetails];
    /** From the desktop application in the browser, and the other way round. */
    "dashboard/open-externally": [documentId: DocumentId];
    /** Without a place: beside the original. */
    "document/duplicate": [
      document: { readonly documentId: DocumentId; readonly to?: Place; readonly onDone?: (copy: DocumentId) => void },
      details?: TrackingDetails,
    ];
    /** Templates too; a blank name is refused. One that follows the first slide by itself fails in silence. */
    "document/rename": [documentId: DocumentId, name: string, byItself?: boolean];
    /** Asks first: nobody can share it with themselves again. */
    "dashboard/leave-presentation": [documentId: DocumentId];
    "dashboard/confirm-leave-presentation": [documentId: DocumentId];
    /** In its place: title bar or card. */
    "document/start-renaming": [documentId: DocumentId];
    "document/stop-renaming": [];
    /** Inside the person's gesture. A published template's link leads to its page. */
    "document/copy-link": [documentId: DocumentId];

    // Moves

    /** As a drop there: at once, or after a question when others will see it or no longer. */
    "dashboard/request-move": [item: DragItem, place: FolderId | SpaceRoot];
    /** The backend has it at its new place. */
    "dashboard/move-finished": [documentId: DocumentId, alert: Alert, leftWorkspace: boolean];
    /** What was shown at once did not hold on the backend; `editorId`: the person's own in that workspace. */
    "dashboard/overruled": [
      change: {
        readonly keyspace: Keyspace;
        readonly editorId: EditorId | undefined;
        readonly writes: readonly OverruledWrite[];
      },
    ];
    /** The folder shown is no longer there; `instead`: the nearest place that is. */
    "dashboard/folder-gone": [name: string, instead: Route];

    // The page

    "dashboard/save-scroll-position": [position: { readonly page: string; readonly offset: number }];
    /** Asks the backend again for lists that didn't load. */
    "dashboard/reload": [];
    "dashboard/drag-start": [item: DragItem];
    "dashboard/set-drop-target": [target: DropTarget];
    "dashboard/clear-drop-target": [target: DropTarget];
    "dashboard/drop": [target: DropTarget];
    "dashboard/drag-end": [];
    "dashboard/set-sort-key": [list: "presentations" | LibraryFolder, key: SortKey];
    /** Where the way back from a presentation leads. */
    "dashboard/set-last-route": [route: Route];
    "dashboard/dismiss-welcome": [];
    "folder-picker/select": [place: FolderId | SpaceRoot | undefined];

    // Shared folders

    /** Opens the popover of the folder shown. */
    "shared-folder/open-invite": [];
    "shared-folder/invite-members": [
      share: {
        readonly folderId: FolderId;
        readonly memberIds: readonly EditorId[];
        readonly privilege: FolderShare["privilege"];
      },
    ];
    "shared-folder/set-member-privilege": [
      share: { readonly folderId: FolderId; readonly memberId: EditorId; readonly privilege: FolderShare["privilege"] },
    ];
    "shared-folder/remove-member": [share: { readonly folderId: FolderId; readonly memberId: EditorId }];
    /** Asks first. */
    "shared-folder/request-leave": [folderId: FolderId];
    "shared-folder/confirm-leave": [folder: { readonly folderId: FolderId; readonly name: string }];
    "shared-folder/left": [folder: { readonly folderId: FolderId; readonly name: string }];
    "shared-folder/leave-failed": [folder: { readonly folderId: FolderId; readonly name: string }, error: unknown];

    // Workspaces

    "workspace/leave": [workspaceId: WorkspaceId];
    "workspace/invite-editor": [email: string, source: "form" | "empty-state", onDone?: () => void];
    /** For the invitations: members and guests are objects and come by themselves. */
    "workspace/fetch-editors": [];
    /** The backend has made it, or let the person in. */
    "workspace/created": [workspace: Workspace];
    "workspace/create-failed": [error: unknown];
    "workspace/joined": [workspace: Workspace];
    "workspace/join-failed": [error: unknown];

    // The person's own settings

    /** Without a question; then the person is logged out. */
    "account-settings/delete-account": [];
    "preferences/set": { [Key in keyof Preferences]: [key: Key, value: Preferences[Key]] }[keyof Preferences];
    /** For good. */
    "preferences/dismiss-hint": [hint: string];
    /** Follows a presentation. */
    "subscriptions/subscribe": [documentId: DocumentId, details?: TrackingDetails];
    "subscriptions/unsubscribe": [documentId: DocumentId, details?: TrackingDetails];
    "slack/fetch-status": [];
    /** To Slack's page, which leads back to the notification settings. */
    "slack/install": [];
    "slack/disconnect": [];

    // Library

    /** Asks for files and uploads them. */
    "library/choose-upload-files": [kind: "image" | "video", source?: string];
    "library/upload-files": [
      upload: { readonly files: readonly File[]; readonly mediaKind: "image" | "video"; readonly source?: string },
    ];
    "library/cancel-upload": [id: ObjectId];
    /** The upload tells how it goes; with a result the asset is stored. */
    "library/upload-changed": [
      id: ObjectId,
      change: Partial<Pick<LibraryUpload, "status" | "progress">>,
      result?: UploadResult,
    ];
    /** Of images and videos, in a card or in the details. */
    "library/start-rename": [asset: { readonly id: ObjectId; readonly context: "card" | "modal" }];
    "library/rename": [name: string];
    "library/cancel-rename": [];
    /** Asks first, then for good. Fonts too. */
    "library/delete-asset": [id: ObjectId];

    // Media search

    /** What the field shows. */
    "media-search/set-query": [query: string];
    "media-search/select-source": [source: MediaSource];
    /** offset: the results so far, to which more are added. category: icons of that kind only. Late answers to older questions are dropped. */
    "media-search/search": [
      query: string,
      source: MediaSource,
      options?: { readonly offset?: number; readonly category?: string },
    ];
    /** To open with, the next time these blocks' medium is replaced. */
    "media-search/remember": [search: Pick<MediaSearch, "source" | "query">, blockIds: readonly BlockId[]];

    // Trash

    "trash/restore": [ids: readonly ObjectId[]];
    /** Asks first; without ids: everything. */
    "trash/delete-for-good": [ids?: readonly ObjectId[]];
    "trash/delete-confirmed": [ids: readonly ObjectId[]];
  }

  interface Effects {
    /** Into the person's private space. */
    "dashboard/bring-home": { readonly editorId: EditorId; readonly objects: ObjectMap };
    /** The alert shows once the address is on the clipboard. */
    "dashboard/copy-link": { readonly url: string; readonly alert: Alert };
    "dashboard/create-and-open": readonly [NewDocument & { readonly workspaceId: WorkspaceId }, TrackingDetails?];
    "dashboard/reload": true;
  }

  interface Alerts {
    /**
     * What went into the trash, out of it or away for good; `target` leads to where it is now. With `trashedId` it goes
     * once that is no longer in the trash.
     */
    "dashboard/notice": { message: string; icon: IconName; target?: Route; trashedId?: ObjectId };
    /** Of the presentation that is open, for as long as it lies there. */
    "dashboard/open-in-trash": { documentId: DocumentId };
  }

  interface Subs {
    /** In no order. "dashboard": all presentations of the workspace. */
    "dashboard/location-entries": [
      [kind: Exclude<LocationKind, "trash"> | "dashboard", folderId?: FolderId],
      readonly DashboardEntry[],
    ];
    "dashboard/document-location": [[documentId: DocumentId], DocumentLocation | undefined];
    "dashboard/trashed-document": [[documentId: DocumentId], TrashedDocument | undefined];
    /** Title of the page shown. */
    "dashboard/location-title": [[], string];
    /** Absent: not loaded. */
    "dashboard/folder-tree": [[space: SpaceKind], readonly FolderNode[] | undefined];
    /** From the top down, without itself. */
    "dashboard/folder-path": [[folderId: FolderId], readonly FolderNode[]];
    /** Presentations at any depth. */
    "dashboard/folder-item-count": [[folderId: FolderId], number];
    /** The presentations of a page, in the order shown. */
    "dashboard/sorted-entries": [Subs["dashboard/location-entries"][0], readonly DashboardEntry[]];
    /** Of what the page lists; "dashboard" needs all spaces. */
    "dashboard/list-status": [[space: SpaceKind | "all"], "loaded" | "loading" | "failed"];
    "dashboard/current-place": [[], Place | undefined];
    "dashboard/saved-scroll": [[], Events["dashboard/save-scroll-position"][0] | undefined];
    "folder-picker/selection": [[], FolderId | SpaceRoot | undefined];
    "dashboard/drag-item": [[], DragItem | undefined];
    /** Only where the item can be dropped. */
    "dashboard/drop-target": [[], DropTarget | undefined];
    "dashboard/sort-key": [[list: "presentations" | LibraryFolder], SortKey];
    "dashboard/remembered-location": [[], Route | undefined];
    /** Until the person dismisses it. */
    "dashboard/show-welcome": [[workspaceId: WorkspaceId], boolean];
    /** Whose title is being edited. */
    "document/renaming-id": [[], DocumentId | undefined];
    "shared-folder/members": [[folderId: FolderId], readonly FolderMember[]];

    /** By name. */
    "workspace/members": [[], readonly WorkspaceEditor[]];
    /** Members, guests and those who left, for names beside what they did. */
    "workspace/people": [[], Readonly<Record<EditorId, Person>>];
    /** Of the last invitation. "duplicate-email": is a member or invited already, status 409 too. */
    "workspace/invite-status": [
      [],
      (
        | {
            readonly status: "loading" | "success" | "error" | "duplicate-email";
            readonly source: "form" | "empty-state";
          }
        | undefined
      ),
    ];
    "workspace/invitations": [[], readonly WorkspaceInvitation[]];
    /** All of the current one's record; nothing for guests. */
    "workspace/settings": [[], Workspace | undefined];

    /** With their defaults: mails and automatic following on, everything else empty or off. */
    "preferences/all": [[], Preferences];
    "subscriptions/list": [[], readonly WithId<DocumentSubscription>[]];
    "subscriptions/subscribed": [[documentId: DocumentId], boolean];
    /** Absent: not known yet. */
    "slack/status": [[], Endpoints["/integration/status"]["answer"] | undefined];

    "library/items": {
      [Kind in keyof LibraryItems]: [[kind: Kind], readonly LibraryItems[Kind][]];
    }[keyof LibraryItems];
    "library/uploads": [[kind: "image" | "video"], readonly LibraryUpload[]];
    "library/renaming": [[], { readonly id: ObjectId; readonly context: "card" | "modal" } | undefined];
    "font-upload/state": [[], FontUpload | undefined];

    "media-search/state": [[], MediaSearch];
    "media-search/remembered": [[blockId: BlockId], Pick<MediaSearch, "source" | "query"> | undefined];
  }

  interface Modals {
    /** Without a step: the overview. */
    "account-settings": { readonly step?: AccountSettingsStep };
    "dashboard/name-modal": {
      readonly create: boolean;
      readonly name: string;
      readonly emoji?: string;
      readonly onSubmit: (name: string, emoji?: string) => void;
    };
    "dashboard/move-presentation-modal": { readonly documentId: DocumentId; readonly source?: string };
    "dashboard/move-folder-modal": { readonly folderId: FolderId; readonly source?: string };
    /** Others will see it, or no longer. */
    "dashboard/move-confirmation-modal": {
      readonly item: DragItem;
      readonly to: Place;
      readonly via?: TrackingDetails["via"];
    };
    "dashboard/offline-move-modal": {};
    /** Moves to another workspace, or copies what is only shared with the person. */
    "dashboard/change-workspace-modal": {
      readonly documentId: DocumentId;
      readonly copy: boolean;
      readonly onDone?: (copy: DocumentId, workspaceId: WorkspaceId) => void;
    };
    /** Guests can't make presentations in somebody's workspace. */
    "dashboard/guest-create-workspace-modal": {};
    "workspace/leave": { readonly workspaceId: WorkspaceId };
    "members/remove-guest-access": { readonly guestId: EditorId; readonly guestName: string };
    "font-upload": {};
  }

  interface Popovers {
    [picker: `folder-picker/${string}`]: {};
    /** Menus of folders, cards and lists. */
    [menu: `dashboard/${string}`]: {};
    [menu: `workspace/${string}`]: {};
    [menu: `library/${string}`]: {};
  }
}
