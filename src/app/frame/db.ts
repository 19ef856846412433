import type { QueuedAlert } from "app/frame/alerts/core";
import type { ErrorDialog, Question } from "app/frame/dialogs/types";
import type { ErrorPage } from "app/frame/error-page/core";
import type { OpenContextMenu } from "app/frame/menu/core";
import type { DocumentTab } from "app/frame/page/core";
import type { RouteState } from "lib/router";
import type { DocumentId } from "model/types";

export type SizeClass = "phone" | "desktop";
export type Appearance = "light" | "dark";
export type UpdateStatus = "checking-for-update" | "download-progress" | "update-downloaded" | "update-not-available";

export interface WindowState {
  readonly sizeClass: SizeClass;
  readonly fullScreen: boolean;
  readonly maximized: boolean;
  /** What the system prefers. */
  readonly systemDark: boolean;
  /** Chosen by hand; nothing: the system's. */
  readonly appearance?: Appearance;
  /** px */
  readonly appBarHeight: number;
  /** While presenting, the pointer has left the top of the window. */
  readonly appBarHidden: boolean;
  readonly controlsHidden: boolean;
  readonly templateRoute: boolean;
}

/** What frames every page. */
export interface FrameState {
  readonly ready: boolean;
  readonly window: WindowState;
  readonly alerts: { readonly queue: readonly QueuedAlert[]; readonly bottomOffset?: number };
  /** For tabs whose workspace is no longer open. */
  readonly tabTitles: Readonly<Record<DocumentId, string>>;
  /** The tab of the page shown, closed last, and its place: the person may yet stay on the page. */
  readonly closedTab?: { readonly tab: DocumentTab; readonly index: number };
  readonly question?: Question;
  /** The first one shows; none is lost to a later one. */
  readonly errorDialogs: readonly ErrorDialog[];
  readonly contextMenu?: OpenContextMenu;
  /** `from`: the page that failed. */
  readonly errorPage?: { readonly page: ErrorPage; readonly from?: RouteState };
  readonly documentOpenError?: ErrorPage;
  readonly update: {
    readonly shown: boolean;
    readonly status?: UpdateStatus;
    readonly progress: number;
    /** Downloaded, and told of. */
    readonly waitingVersion?: string;
  };
  readonly supportChat: { readonly connected: boolean; readonly unreadCount?: number };
  readonly shortcutsQuery: string;
}

export const initialFrameState: FrameState = {
  ready: false,
  window: {
    sizeClass: "desktop",
    fullScreen: false,
    maximized: false,
    systemDark: false,
    appBarHeight: 0,
    appBarHidden: false,
    controlsHidden: false,
    templateRoute: false,
  },
  alerts: { queue: [] },
  tabTitles: {},
  errorDialogs: [],
  update: { shown: false, progress: 0 },
  supportChat: { connected: false },
  shortcutsQuery: "",
};
