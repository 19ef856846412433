import type { ConfigValues, ShellToAppConfig } from "lib/config";

/** The desktop as the shell sees it. One host drives an installed Chromium over its debugging protocol, one lives in memory for tests. */
export interface Host {
  /** What only the host knows; goes into the shell's configuration and every page's. */
  readonly values: HostValues;
  readonly userDataPath: string;
  /** Gives the way to stop listening. */
  on<Name extends keyof HostEvents>(name: Name, handler: (...args: HostEvents[Name]) => void): () => void;
  /** False: another instance runs; it has been sent this start's arguments. */
  requestSingleInstance(): Promise<boolean>;
  /** Makes this program the system's handler of links of the scheme; they arrive as "open-url", or as arguments of a second start. */
  registerScheme(scheme: string): void;
  /** Answers every request that pages make to the application's own origin; nothing: not found. */
  serve(answer: (request: PageRequest) => Promise<PageAnswer | undefined>): void;
  createWindow(options: WindowOptions, handlers: WindowHandlers): Promise<HostWindow>;
  /** All that pages send through the bridge. */
  onMessage(handler: (message: BridgeMessage) => Promise<string> | void): () => void;
  /** The system's order; the first is the main one. */
  displays(): Promise<readonly Display[]>;
  /** In the person's browser; http, https and mailto only. */
  openExternal(url: string): Promise<void>;
  /** On the application's icon: a number, a PNG as data URL, or nothing. */
  setBadge(badge: number | string | undefined): void;
  /** The system's choice for a double click on a title bar. */
  titleBarDoubleClick(): TitleBarAction;
  /** Cookies, local storage, databases and caches of all pages. */
  clearPageData(): Promise<void>;
  quit(): void;
  /** At once, without "before-quit". */
  exit(status: number): void;
  readonly dialogs: HostDialogs;
  /** Absent with Chromium: pages draw the application menu and context menus, the browser the rest of the right clicks. */
  readonly menus?: HostMenus;
  readonly keychain: Keychain;
  /** Absent: nothing to update. */
  readonly updater?: HostUpdater;
}

export type HostValues = Pick<
  ConfigValues,
  | "platform"
  | "platform_group"
  | "base-desktop-url"
  | "desktop-origin"
  | "in_applications_folder"
  | "native-context-menus"
  | "native-menu-bar"
  | "native-window-frame"
>;

export interface HostEvents {
  ready: [];
  activate: [];
  "window-all-closed": [];
  "before-quit": [];
  /** Arguments of the other start. */
  "second-instance": [args: readonly string[]];
  /** May come before "ready". */
  "open-url": [url: string];
}

export type TitleBarAction = "maximize" | "minimize" | "none";

/** Screen coordinates. */
export interface WindowBounds {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface Display {
  readonly id: string;
  readonly bounds: WindowBounds;
}

export type Size = Pick<WindowBounds, "width" | "height">;

export interface WindowOptions {
  /** Without a place: centred. */
  readonly bounds: Size & Partial<WindowBounds>;
  /** Also keeps it from being maximised; true */
  readonly resizable?: boolean;
  readonly minimumSize?: Size;
  /** What the bridge hands to the page; absent: the window has no bridge. */
  readonly config?: ShellToAppConfig;
}

export interface WindowHandlers {
  /** The person closes the window. A Chromium window goes either way; after "hide", show() opens it again where it was. */
  close?(): "close" | "hide";
  /** The page goes to another address by itself; false refuses. */
  navigate?(url: string): boolean;
  /** The page opens a window; nothing refuses. */
  open?(
    request: OpenRequest,
  ):
    | { readonly options: WindowOptions; readonly handlers: WindowHandlers; opened?(window: HostWindow): void }
    | undefined;
}

export interface OpenRequest {
  /** "" or "about:blank": a window that its opener fills. */
  readonly url: string;
  readonly frameName: string;
  /** By the window's top page, not by something embedded in it. */
  readonly byTopPage: boolean;
  readonly width?: number;
  readonly height?: number;
}

export interface HostWindow {
  readonly id: string;
  /** Both also after closing: as they were last. */
  readonly url: string;
  readonly bounds: WindowBounds;
  load(url: string): Promise<void>;
  on<Name extends keyof WindowEvents>(name: Name, handler: (...args: WindowEvents[Name]) => void): () => void;
  /** To the page's "on-shell-msg" handlers; what comes before the first of them waits for it. */
  send(text: string): void;
  /** What the menu role does in a browser window: copy, reload, full screen and so on. */
  perform(role: MenuRole): Promise<void>;
  setBounds(bounds: WindowBounds): Promise<void>;
  show(): void;
  /** Also out of the minimised state. */
  focus(): void;
  minimize(): void;
  setMaximized(maximized: boolean): void;
  leaveFullScreen(): void;
  /** As if the person closed it. */
  close(): void;
  /** Without asking or telling any handler. */
  destroy(): Promise<void>;
}

export interface WindowEvents {
  shown: [];
  hidden: [];
  "full-screen": [on: boolean];
  maximized: [on: boolean];
  closed: [];
}

/** Only the top page of the application's own origin may be answered. */
export interface BridgeMessage {
  readonly window: HostWindow;
  readonly text: string;
  /** True: the page waits for the handler's answer. */
  readonly answered: boolean;
  readonly url: string;
  readonly byTopPage: boolean;
}

export interface PageRequest {
  readonly method: string;
  readonly url: string;
}

export type PageAnswer = { readonly file: string } | { readonly text: string; readonly contentType: string };

/** A host that can't draw them natively draws them in the page in front, or in a small window of its own when there is none. */
export interface HostDialogs {
  /** Index of the button pressed. */
  showMessage(options: { readonly message: string; readonly buttons: readonly string[] }): Promise<number>;
  /** Path of one existing file; nothing: cancelled. */
  openFile(options: {
    readonly title: string;
    readonly buttonLabel: string;
    readonly folder: string;
    readonly filter: { readonly name: string; readonly extensions: readonly string[] };
  }): Promise<string | undefined>;
}

export interface HostMenus {
  setApplicationMenu(items: readonly HostMenuItem[]): void;
  /** At the pointer. */
  popUp(window: HostWindow, items: readonly HostMenuItem[]): void;
  /** Right click in a page that shows no menu of its own. */
  onRightClick(window: HostWindow, items: (target: RightClickTarget) => readonly HostMenuItem[]): void;
  /** Whether the caret is in a text field of the window's page. */
  hasTextFocus(window: HostWindow): Promise<boolean>;
}

export interface HostMenuItem {
  readonly type?: "separator" | "checkbox";
  readonly label?: string;
  readonly accelerator?: string;
  readonly checked?: boolean;
  /** Path of an image file. */
  readonly icon?: string;
  readonly role?: MenuRole;
  readonly submenu?: readonly HostMenuItem[];
  /** Wins over the role. */
  readonly click?: () => void;
}

export interface RightClickTarget {
  readonly editable: boolean;
  readonly selectedText: string;
  readonly linkUrl?: string;
  readonly misspelledWord?: string;
  readonly suggestions: readonly string[];
  replaceMisspelling(word: string): void;
  addToDictionary(word: string): void;
  lookUpSelection(): void;
  inspect(): void;
}

export type MenuRole =
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "pasteandmatchstyle"
  | "delete"
  | "selectall"
  | "reload"
  | "forcereload"
  | "toggledevtools"
  | "togglefullscreen"
  | "about"
  | "services"
  | "hide"
  | "hideothers"
  | "unhide"
  | "quit"
  | "close"
  | "startspeaking"
  | "stopspeaking"
  | "window"
  | "zoom"
  | "front"
  | "help";

/** Where there is no secret service: a file that only its owner can read, in stages other than "stable". */
export interface Keychain {
  get(service: string, account: string): Promise<string | undefined>;
  set(service: string, account: string, secret: string): Promise<void>;
  delete(service: string, account: string): Promise<void>;
}

/** Installs only what checksum and signature vouch for; downloads nothing by itself. */
export interface HostUpdater {
  on<Name extends keyof UpdaterEvents>(name: Name, handler: (...args: UpdaterEvents[Name]) => void): () => void;
  check(): Promise<void>;
  download(): Promise<void>;
  quitAndInstall(): void;
}

export interface UpdaterEvents {
  "checking-for-update": [];
  "update-available": [update: { readonly version: string }];
  "update-not-available": [update: { readonly version: string }];
  /** 0 to 100. */
  "download-progress": [progress: { readonly percent: number }];
  "update-downloaded": [update: { readonly version: string }];
  error: [error: Error];
}

export interface HostOptions {
  readonly userDataPath: string;
  readonly scheme: string;
  readonly sandbox: boolean;
  readonly name: string;
  readonly iconFile: string;
  /** Program and arguments that start this application again; the system adds a link to them. */
  readonly command: readonly string[];
  /** Whether secrets may lie in a file where the system has no keychain. */
  readonly allowSecretsFile: boolean;
  /** Paths at the application's origin, for the dialogs that a host draws as pages. */
  readonly look: { readonly styleSheet: string; readonly icon: string };
  /** Those that a first start opens, for a host that has to know their places beforehand. */
  firstWindows?(): readonly WindowOptions[];
  /** The application goes on when its last window is closed. */
  readonly outlivesWindows?: boolean;
  /** Absent: the host has no updater. */
  readonly updates?: UpdateOptions;
}

export interface UpdateOptions {
  /** The one that runs. */
  readonly version: string;
  /** Asked at each check. */
  feedUrl(): string;
  /** Names the manifest in the feed; "latest" */
  readonly channel?: string;
  /** File with the publisher's public key, as PEM. Without one, updates are announced but not installed. */
  readonly publicKeyFile?: string;
}
