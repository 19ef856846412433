import type { Timeframe, Viewer, Viewing, VisitsChart } from "api/endpoints";
import type { ManagedLinkId } from "api/ids";
import type { Person } from "app/collaboration/users/core";

/** In the order of the side bar. "workspace": people who were signed in. */
export type AnalyticsCategory = "managed-link" | "public-link" | "workspace";

/** A view with the person who viewed; none when nobody was signed in. */
export type PersonView<Entry = Viewing> = Entry & { readonly person?: Person; readonly you: boolean };

/** What the older modal shows of a presentation, and the views button always. Lists hold the pages loaded so far. */
export interface ViewsState {
  readonly status: "loading" | "loaded" | "error";
  readonly category: AnalyticsCategory;
  readonly timeframe: Timeframe;
  /** Of signed-in people, all pages. */
  readonly total: number;
  readonly views: ViewsList;
  readonly viewers: readonly PersonView<Viewer>[];
  readonly publicViews: ViewsList;
  /** Of the public link, or of the managed link opened. */
  readonly chart?: VisitsChart;
  /** The managed link opened. */
  readonly link?: ViewsList & { readonly linkId: ManagedLinkId };
}

export interface ViewsList {
  readonly entries: readonly PersonView[];
  readonly more: boolean;
  /** Of the next page. */
  readonly status?: "loading" | "error";
}
