import type { Timeframe, Viewer, Viewing, VisitsChart } from "api/endpoints";
import type { ManagedLinkId } from "api/ids";
import type { Person } from "app/collaboration/users/core";
import type { EditorId } from "model/types";

/** In the order of the side bar. "workspace": people who were signed in. */
export type AnalyticsCategory = "managed-link" | "public-link" | "workspace";

/** Without a link: the list of them. */
export interface AnalyticsSelection {
  readonly category: AnalyticsCategory;
  readonly linkId?: ManagedLinkId;
}

/** A view with the person who viewed; none when nobody was signed in. */
export type PersonView<Entry = Viewing> = Entry & { readonly person?: Person; readonly you: boolean };

export type ViewsListName = "views" | "publicViews" | "link";

/** What the older modal shows of a presentation, and its button. Lists hold the pages loaded so far. */
export interface ViewsState extends AnalyticsSelection, Readonly<Partial<Record<ViewsListName, ViewsList>>> {
  readonly timeframe: Timeframe;
  /** Of all viewings, and of those by the public link without a log-in. */
  readonly total: number;
  readonly publicTotal: number;
  readonly viewers: readonly Viewer[];
  /** Of the public link, or of the managed link opened. */
  readonly chart?: VisitsChart | "error";
}

export interface ViewsList {
  readonly entries: readonly Viewing[];
  /** How many are loaded. */
  readonly pages: number;
  readonly more: boolean;
  /** Of the next page. */
  readonly status?: "loading" | "error";
}

/** Somebody whom the workspace doesn't know is named as the backend names them, so that lists agree with their totals. */
export function joinPeople<Entry extends Pick<Viewing, "editorId" | "name" | "email">>(
  views: readonly Entry[],
  people: Readonly<Record<EditorId, Person>>,
  ownEmails: ReadonlySet<string>,
): readonly PersonView<Entry>[] {
  return views.map((view) => {
    const { editorId, name, email } = view;
    const person = editorId ? (people[editorId] ?? { editorId, name, email, color: "", retired: false }) : undefined;
    return { ...view, person, you: ownEmails.has(person?.email ?? "") };
  });
}
