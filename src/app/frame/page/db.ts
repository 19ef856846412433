import type { Route, RouteState } from "lib/router";

/** Why no page can be shown, where trying again may help. */
export type PageFailure = "offline" | "unreachable" | "backend" | "sign-in" | "unknown";

/** How the person reached what the page shows. */
export interface LocationFlags {
  readonly guest: boolean;
  readonly sharedSpace: boolean;
  readonly sharedFolder: boolean;
  readonly privateSpace: boolean;
}

export interface PageState {
  readonly location: LocationFlags;
  /** The document is read without a log-in. */
  readonly publicMode: boolean;
  /** The route whose page is ready; nothing while one takes its time. */
  readonly shownRoute?: RouteState;
  readonly failure?: PageFailure;
  /** How often the network, or the server, has come back. */
  readonly reconnections: number;
  /** Where the way back from a presentation leads. */
  readonly lastDashboard?: Route;
}

export const initialPageState: PageState = {
  location: { guest: false, sharedSpace: false, sharedFolder: false, privateSpace: false },
  publicMode: false,
  reconnections: 0,
};
