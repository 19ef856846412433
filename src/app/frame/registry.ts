import type { ObjectId, ShareLinkId } from "api/ids";
import type { CompanySize, PrimaryUse } from "api/objects";
import type { PresenceMember } from "api/realtime";
import type { ShellMessage } from "api/shell";
import type { NewWorkspace, Role, WorkspaceChoice } from "app/account/onboarding/core";
import type { Alert, QueuedAlert } from "app/frame/alerts/core";
import type { Appearance, FrameState, SizeClass, UpdateStatus } from "app/frame/db";
import type { ErrorDialog, Question } from "app/frame/dialogs/types";
import type { ErrorPage, ErrorPageCode } from "app/frame/error-page/core";
import type { MenuItem, OpenContextMenu } from "app/frame/menu/core";
import type { DocumentTab } from "app/frame/page/core";
import type { Tab } from "app/frame/tabs/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { Route, RouteName } from "lib/router";
import type { BlockId, DocumentId, EditorId, SlideId, WorkspaceId } from "model/types";
import type { Children } from "views";

declare module "store/registry" {
  interface Events {
    "alerts/show": [alert: Alert];
    "alerts/close": [id: string];
    /** Its time is up, unless another has taken its place since. */
    "alerts/expire": [alert: Alert];
    /** px that stay free below the alerts. */
    "alerts/set-bottom-offset": [offset: number];
    "alerts/clear-bottom-offset": [];

    /** Confirming dispatches the event. */
    "confirmation-dialog/open": [question: Question];
    "confirmation-dialog/close": [];
    "confirmation-dialog/decline": [];
    /** The error dialog that shows. */
    "dialog/close": [];
    /** Where the page draws the menu; callers use showContextMenu. */
    "context-menu/open": [menu: OpenContextMenu];
    "context-menu/close": [];
    /** Where the help button shows. */
    "help-menu/open": [];
    "shortcuts-panel/set-query": [query: string];
    /** The n-th of the person's workspaces, from 0; on the dashboard's pages only. */
    "workspace/switch-to-index": [index: number];
    /** Sends itself to the shell. */
    "menu/set-template": [menu: readonly MenuItem[]];

    "error-page/show": [page: ErrorPage];
    "error-page/shown": [code: ErrorPageCode];
    "error-page/go-to-dashboard": [code: ErrorPageCode];
    /** To "/app", which finds a workspace that still opens. */
    "error-page/return": [];
    /** The page that failed, loaded anew. */
    "error-page/reload": [];
    /** In the document's place, until cleared with nothing. */
    "document/set-open-error": [page?: ErrorPage];
    /** In the web build, where no error page fits: to "/app". */
    "document/open-fallback": [];

    "window/set-size-class": [sizeClass: SizeClass];
    "window/set-system-dark": [dark: boolean];
    /** Nothing: as the system has it. */
    "window/set-appearance": [appearance?: Appearance];
    /** Of the window, and of its tab. */
    "window/set-title": [title: string];
    /** This and the three after it send themselves to the shell. */
    "window/minimize": [];
    "window/set-maximized": [maximized: boolean];
    "window/close": [];
    "app-bar/title-bar-double-click": [];
    /** px */
    "app-bar/set-height": [height: number];
    /** A page of the template gallery shows on the desktop. */
    "app-bar/set-template-route": [shown: boolean];

    /** Adds the document's tab or renews it. */
    "tabs/set-document": [tab: DocumentTab];
    "tabs/remember-title": [documentId: DocumentId, title: string];
    /** `replace`: without a new history entry. */
    "tabs/switch-to": [tab: { readonly documentId: DocumentId; readonly replace?: boolean }];
    /** `active`: it was the one shown, so another takes its place. */
    "tabs/close-document": [tab: { readonly documentId: DocumentId; readonly active?: boolean }];
    /** To the page left last. */
    "tabs/go-to-dashboard": [];
    /** From 0, the dashboard's; beyond the last nothing happens. */
    "app-bar/go-to-tab": [index: number];
    "app-bar/next-tab": [];
    "app-bar/previous-tab": [];

    /** Within 47 px of the window's top, where the tab bar comes back; then away from it. */
    "presenting/pointer-near-top": [];
    "presenting/pointer-left-top": [];
    /** These two inside the person's gesture. */
    "presenting/enter-full-screen": [];
    "presenting/leave-full-screen": [];
    /** Hides the player's controls or brings them back. */
    "presenting/toggle-controls": [
      options: {
        readonly openSpeakerView?: () => void;
        readonly fullScreen: boolean;
        readonly input: "button" | "keyboard";
      },
    ];
    /** From viewing to editing. */
    "document/open-in-editor": [details?: TrackingDetails];

    /** The chat's widget has arrived in the page. */
    "support-chat/connected": [];
    "support-chat/set-unread-count": [count: number];
    /** Shows a product tour in the support chat. */
    "support-chat/start-tour": [tourId: number, details?: TrackingDetails];
    "update-dialog/check": [];
    /** Quits and installs. */
    "update-dialog/install": [];
    "update-dialog/close": [];
    "update-banner/close": [];
    /** For developers: as if an update had come. */
    "app-update/simulate-available": [];

    /** The older onboarding pages; each leads on when it is stored. */
    "onboarding/submit-self-segmentation": [
      answers: {
        readonly fullName?: string;
        readonly primaryUse?: PrimaryUse;
        readonly role?: Role;
        readonly companySize?: CompanySize;
      },
    ];
    /** Asks for the workspace; the tracking event of this name is another thing. */
    "workspace-created": [workspace: NewWorkspace];
    "onboarding/join": [choice: WorkspaceChoice];
    "onboarding/invite": [
      invitation: {
        readonly emails: readonly string[];
        readonly variant?: "a" | "b";
        readonly discoverable: boolean;
        readonly domain: string;
      },
    ];
    "onboarding/skip-invite": [];
    "onboarding/set-marketing-opt-in": [optIn: boolean];
    /** For tracking. */
    "welcome-screen/action": [
      action: "explore-template-gallery" | "create-new-presentation" | "import-presentation" | "learn-the-basics",
    ];
  }

  interface Effects {
    /** Nothing outside the desktop. */
    "shell/send": ShellMessage;
    "window/set-title": string;
    "window/set-full-screen": boolean;
    "window/leave-full-screen": true;
    /** Loads the application anew, at that address or else where it is. */
    "window/reload": { readonly href?: string };
    "window/open": string;
    "badge/update": number;
    "presenting/open-speaker-view": () => void;
    /** A command of the chat's widget. */
    "support-chat/call": readonly [command: string, ...args: unknown[]];
  }

  interface Subs {
    /** Those that may show on this kind of page, oldest first. */
    "alerts/queue": [[], readonly QueuedAlert[]];
    "alerts/bottom-offset": [[], number | undefined];
    "confirmation-dialog/state": [[], Question | undefined];
    "dialog/current": [[], ErrorDialog | undefined];
    "context-menu/state": [[], OpenContextMenu | undefined];
    /** The application menu. */
    "menu/template": [[], readonly MenuItem[]];
    "error-page/current": [[], FrameState["errorPage"]];
    "shortcuts-panel/query": [[], string];
    "update-dialog/shown": [[], boolean];
    "app-bar/hidden": [[], boolean];
    "window/appearance": [[], Appearance];
    "window/size-class": [[], SizeClass];
    "window/full-screen": [[], boolean];
    "window/maximized": [[], boolean];
    /** px, 0 without a tab bar */
    "app-bar/height": [[], number];
    /** The dashboard's first. */
    "window/tabs": [[], readonly Tab[]];
    /** The player hides its controls, and the tab bar with them. */
    "presenting/controls-hidden": [[], boolean];
    /** The open document is shown for reading. */
    "document/read-only": [[], boolean];
    /** The document did not open. */
    "document/open-error": [[], ErrorPage | undefined];
    /** Address of the slide in the other build, desktop or web; nothing where there is none. */
    "document/link": [[documentId: DocumentId, slideId?: SlideId], string | undefined];
    "update-dialog/status": [[], UpdateStatus | undefined];
    /** 0 to 100 */
    "update-dialog/progress": [[], number];
  }

  interface Modals {
    /** Leave a running live session, or a take that isn't kept? Exactly one of the two is called. `target`: where to. */
    "leave-confirmation": {
      readonly target: RouteName;
      readonly losesTake?: boolean;
      readonly onConfirm: () => void;
      readonly onCancel: () => void;
    };
    /** Follow a link to a foreign host? */
    "external-link": { readonly url: string };
    /** A link in place of a file; opened 500 ms after an export began. */
    "export-incentive": { readonly format: "pdf" | "pptx" };
    "workspace-explainer": {};
  }

  interface Popovers {
    "help-menu": {};
    "shortcuts-panel": TrackingDetails;
    "workspace-logo": {};
  }

  /** Type: its data. The texts belong to the type's view */
  export interface Alerts {
    /** What failed without a type of its own; a general text when no message is given. */
    error: { message?: Children };
    /** Stays until the last sync error is gone. persistent: unsent changes are kept on this device. */
    "sync-interrupted": { reason: string; persistent: boolean };

    "slide-not-found": {};
    "pptx-imported": { documentId: DocumentId; workspaceId: WorkspaceId; locationName: string };
    /** A paste was cut to the columns that fit. */
    "chart-data/columns-cut": { maximum: number; fit: number };
    "chart-data/rows-cut": { cut: number };
    "google/authorization-failed": {};
    "google/popup-blocked": {};
    "google/spreadsheet-failed": {};
    "google/analytics-failed": {};

    "live-session/member-joined": { member: PresenceMember };
    "camera-error": { message?: Children };
    "live-collab/live-link-copied": {};
    "live-collab/leave": {};
    "live-collab/network-connection": { good: boolean };
    "presence/follow": { name: string };
    "presence/stop-following": { name: string };
    "presence/followed-user-left": { name: string };

    "dashboard/folder-deleted-alert": { name: string; trashedId: ObjectId };
    /** `name` and `target`: where it is now. */
    "dashboard/document-moved-alert": { name: string; target: Route };
    "dashboard/folder-link-copied": {};
    "dashboard/private-folder-link-copied": {};
    "dashboard/shared-folder-link-copied": {};
    "dashboard/moved-to-workspace-alert": { documentTitle: string; workspaceName: string; workspaceId: WorkspaceId };
    "dashboard/moved-to-workspace-private-alert": {
      documentTitle: string;
      workspaceName: string;
      workspaceId: WorkspaceId;
    };
    "dashboard/duplicated-to-workspace-alert": {
      documentTitle: string;
      workspaceName: string;
      workspaceId: WorkspaceId;
    };

    "share/link-copied": {};
    "embed-copied": {};
    "share/invite-failed": {};
    /** With "Undo". */
    "share-link-revoked": { email: string; documentId: DocumentId; editorId: EditorId; shareLinkId: ShareLinkId };
    "folder/shared": { folderName: string; names: readonly string[] };
    "invitations-sent": { count: number; workspaceName?: string };
    /** It is gone for this person; `deleted`: by themselves. */
    "workspace/removed": { name: string; deleted?: boolean };
    "slack-install-succeeded": {};
    "slack-install-failed": {};

    "group/contains-groups": {};
    "group/locked-blocks": {};
    "group/partly-grouped": { blockType: string };
    "group/unsupported-block": { blockType: string };
    "ungroup/locked-groups": {};
    /** Groups like the one just made, to be made by a click. */
    "group/created-notice": { groups: readonly (readonly BlockId[])[] };
    "duplicate/refused": {};
    "embed/resolve-failed": { readonly url: string };
    "blocks/clip-deleted": {};
    "pptx/export-running": {};
    "pptx/exporting": { title: string };
  }
}
