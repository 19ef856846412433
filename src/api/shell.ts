import type { AssetId, Time } from "api/ids";
import type { MenuRole } from "host/types";
import type { DocumentId } from "model/types";
import type { AppEvent } from "store/registry";

/** Page to shell, no answer: kind and arguments. On the wire a vector, as Transit JSON text. */
export interface ShellMessages {
  "auto-updater/check-for-updates": [];
  "auto-updater/quit-and-install": [];
  /** Writes a backup file and deletes the oldest beyond the count. */
  "autosave/save": [backup: BackupRequest];
  /** The unread count on Windows: a PNG of 16 × 16 as data URL; nothing removes it. */
  "badge/set-icon": [image: string | undefined];
  /** The unread count elsewhere; 0 removes it. */
  "badge/set-count": [count: number];
  /** Whether the tab bar shows, for window buttons that the host draws into it. */
  "app-bar/set-visible": [visible: boolean];
  /** Brings the presenter view to the front. */
  "speaker-view/focus": [];
  /** The application menu, whole, each time. */
  "menu/set-template": [menu: readonly NativeMenuItem[]];
  /** Does to the sender's window what the system does for such a click. */
  "app-bar/title-bar-double-click": [];
  /** These act on the sender's window. */
  "window/minimize": [];
  "window/set-maximized": [maximized: boolean];
  /** Where a key or the menu of the window began it. */
  "window/leave-full-screen": [];
  "window/close": [];
  /** Pops up a native menu; only with "native-context-menus". */
  "context-menu/show": [items: readonly NativeMenuItem[]];
  /** An item without event was chosen in a menu that the page drew. */
  "menu/perform-role": [role: MenuRole];
  /** In the person's browser; http, https and mailto only. */
  "app/open-url": [url: string];

  /** To try the shell's error reports. */
  "dev/throw-error": [];
}

/** Page to shell with an answer: kind, arguments, answer. A rejected promise of the shell rejects the page's. */
export interface ShellRequests {
  /** Without the refresh token; renewed first when it has expired. */
  "auth/get-tokens": { args: []; answer: Omit<AuthTokens, "refreshToken"> | undefined };
  /** The shell's part of logging out; answers when the sign-in window is open. Offline nothing happens but an error dialog. */
  "auth/shell-logout": { args: [accountDeleted?: boolean]; answer: void };
  /**
   * The same, but the page's data stay: they may hold changes that wait for the next sign-in. That leads to `path`.
   */
  "auth/end-session": { args: [path: string | undefined]; answer: void };
  /** For developers: the next call has to renew the token. */
  "auth/expire-access-token": { args: []; answer: void };
  /** A fresh pair each time. */
  "google-auth/pkce-pair": { args: []; answer: PkcePair };
  /** Lets the person pick a backup file; nothing: cancelled. */
  "autosave/recover": { args: []; answer: Backup | undefined };
}

/** Shell to page: each is an application event of the same name. A chosen native menu item sends its own event instead. */
export interface ShellNotices {
  "app/app-window-shown": [];
  "app/app-window-hidden": [];
  "app/full-screen-entered": [];
  "app/full-screen-left": [];
  "app/window-maximized": [maximized: boolean];
  /** An in-app path, from a link of the application's scheme or to a presentation on the web. */
  "router/navigate-to-path": [path: string];
  /** The page's own features dispatch it too. */
  "dialog/show": [type: "error", key: ErrorDialogKey, detail?: string, intendedFor?: string];
  /** The four kinds of S7; the last two carry the version. */
  "auto-updater/checking-for-update": [];
  "auto-updater/download-progress": [progress: { readonly percent: number }];
  "auto-updater/update-downloaded": [update: { readonly version: string }];
  "auto-updater/update-not-available": [update: { readonly version: string }];
  /** An asset that views show from a local copy is stored: they ask for it from now on. The page's own uploads send it too. */
  "image/reload": [assetId: AssetId];
}

type Vector<Table, Key extends keyof Table = keyof Table> = {
  [Kind in Key]: readonly [Kind, ...Extract<Table[Kind], readonly unknown[]>];
}[Key];

export type ShellMessage = Vector<ShellMessages>;

export type ShellNotice = Vector<ShellNotices> | AppEvent;

export type ShellRequest<Kind extends keyof ShellRequests = keyof ShellRequests> = readonly [
  Kind,
  ...ShellRequests[Kind]["args"],
];

/** Plain texts of the local log-in page; they travel without Transit. */
export type SignInText = "log-in" | "quit";

/** What the page finds in window["ostrel-ipc"]. */
export interface ShellBridge {
  "send-to-shell"(text: string): void;
  "invoke-from-shell"(text: string): Promise<string>;
  /** Handlers are never removed: register once. */
  "on-shell-msg"(handler: (text: string) => void): void;
}

/** The part of a MenuItem that the shell reads; shellMenuTemplate makes it. */
export interface NativeMenuItem {
  readonly type?: "separator" | "checkbox";
  readonly label?: string;
  /** "CmdOrCtrl+Shift+Z" */
  readonly accelerator?: string;
  readonly checked?: boolean;
  readonly role?: MenuRole;
  /** Path of an image file. */
  readonly icon?: string;
  /** Sent back when the item is chosen. */
  readonly dispatchEvent?: AppEvent;
  readonly submenu?: readonly NativeMenuItem[];
}

export interface BackupRequest {
  readonly documentId: DocumentId;
  readonly documentTitle: string;
  /** The document as EDN text. */
  readonly content: string;
  /** Files kept (5) and length of the title in their names (20). */
  readonly featureFlagConfig?: { readonly fileCount?: number; readonly filenameLength?: number };
}

export interface Backup {
  readonly fileName: string;
  readonly content: string;
}

/** The identity provider's tokens. Only the shell ever holds the refresh token, and the keychain no id token. */
export interface AuthTokens {
  readonly accessToken: string;
  readonly refreshToken?: string;
  readonly expiresAt: Time;
  readonly idToken?: string;
}

export interface PkcePair {
  readonly verifier: string;
  /** S256 */
  readonly challenge: string;
}

/** Chooses the error dialog's texts. */
export type ErrorDialogKey =
  | "error--trying-to-logout-when-offline"
  | "error--auto-updater-failed"
  | "error--auto-updating-not-in-applications-folder"
  | "folder-not-found"
  | "role-required"
  | "too-many-files"
  | "unsupported-files"
  | "not-a-picture"
  | "upload-unavailable"
  | "restore-failed"
  /** Status 400, 404, 422, any other. detail: the trace id; for 422 the signed-in address. */
  | "invitation-malformed"
  | "invitation-not-found"
  | "invitation-for-another-address"
  | "invitation-failed";
