// The lists of the older modal. The first of them is loaded with the presentation, for the button in the title bar.
import { request } from "app/services/api-client";
import "app/sharing/calls";
import { askingFor } from "app/sharing/db";
import type { ViewsList, ViewsListName, ViewsState } from "app/sharing/presentation-analytics/core";
import type { AppState } from "app/state";
import type { DocumentId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    /** Absent: not asked for yet. */
    readonly views?: Readonly<Record<DocumentId, ViewsState>>;
  }
}

const unloaded: ViewsState = { category: "workspace", timeframe: "all-time", total: 0, publicTotal: 0, viewers: [] };
/**
 * Stands for the state before the first page: `loadingPage` starts from it when it is given no
 * list.
 */
const noPages: ViewsList = { entries: [], pages: 0, more: true };

export const viewsOf = (db: AppState, documentId = db.document?.id ?? ""): ViewsState =>
  db.views?.[documentId] ?? unloaded;

/**
 * Merges into this document's views only, beginning with `unloaded` if there are none yet. A key
 * given as undefined overwrites the old value.
 */
export function withViews(db: AppState, documentId: DocumentId, change: Partial<ViewsState>): AppState {
  return { ...db, views: { ...db.views, [documentId]: { ...viewsOf(db, documentId), ...change } } };
}

/** The page after `before`; without that the first one. */
export function loadingPage(db: AppState, documentId: DocumentId, name: ViewsListName, before = noPages): EffectMap {
  const asking = askingFor(db, documentId);
  // Taken from the state, so the selection must be stored in `db` before a page of a link's views
  // is asked for.
  const { linkId = "" } = viewsOf(db, documentId);
  // This very object goes into the state and into the answer's event, where it identifies the
  // request.
  const asked: ViewsList = { ...before, status: "loading" };
  async function fetchPage() {
    if (name === "link") {
      // A link's pages count from 0, the others from 1: with two pages loaded, this asks for page
      // 2 and the request below for page 3.
      const params = { ...asking, linkId, pageNumber: before.pages };
      const { views, more } = await request({ path: "/presentation-analytics/fetch-managed-link-views", params });
      // Narrowed to these two, because whatever else a page holds is written into the state as
      // totals.
      return { views, more };
    }
    const params = { ...asking, public: name === "publicViews", pageNumber: before.pages + 1 };
    return request({ path: "/presentation-analytics/fetch-views", params });
  }
  return {
    db: withViews(db, documentId, { [name]: asked }),
    "sharing/call": {
      send: async () => [["views-modal/page-loaded", { documentId, name, asked }, await fetchPage()]],
      failed: [["views-modal/page-loaded", { documentId, name, asked }]],
    },
  };
}

regEventFx("presentation-analytics/load-views", ({ db }, documentId) => loadingPage(db, documentId, "views"));

regEventDb("views-modal/page-loaded", (db, { documentId, name, asked }, page) => {
  // Compared by identity: if the list was asked for anew meanwhile, another object stands there
  // and this answer is stale. Copying `asked` on its way would make every answer look stale.
  if (viewsOf(db, documentId)[name] !== asked) return db;
  // Entries and page count stay, so loading more asks for the same page again.
  if (!page) return withViews(db, documentId, { [name]: { ...asked, status: "error" } });
  const { views, more, ...totals } = page;
  // Viewings that came meanwhile have pushed known ones onto this page.
  const fresh = views.filter(({ id }) => !asked.entries.some((known) => known.id === id));
  // With a and b known and a page of b and c, the list becomes a, b, c and still counts one more
  // page. Leaving out `status` ends the loading.
  const list: ViewsList = { entries: [...asked.entries, ...fresh], pages: asked.pages + 1, more };
  return withViews(db, documentId, { ...totals, [name]: list });
});

regSub("views-modal/state", ({ select }) => select((db) => viewsOf(db)));
