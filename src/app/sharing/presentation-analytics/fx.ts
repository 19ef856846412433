/*
 * Opens and closes the analytics modals, and decides what the older one loads. Choosing a category
 * or a link leads to "views-modal/show", which first stores the selection and then builds the
 * requests for a page of views and a chart from that new state. A chart's answer returns with the
 * document and the subject it was asked for, so that a late one can be told from the current one.
 */
import type { SharingCall } from "app/sharing/calls";
import type { ViewsState } from "app/sharing/presentation-analytics/core";
import { analyticsLoaders } from "app/sharing/presentation-analytics/loaders";
import { loadingPage, viewsOf, withViews } from "app/sharing/presentation-analytics/views-lists";
import type { AppState } from "app/state";
import { regEventDb, regEventFx } from "store/events";

const openId = (db: AppState) => db.document?.id ?? "";

regEventFx("presentation-analytics/open", ({ db, read }, { category, linkId } = {}, details) => {
  // Somebody who may not see the analytics gets no modal, no request and no tracking.
  if (!read("presentation-analytics/available")) return undefined;
  const isNewer = read("feature-flags/enabled", "advanced-analytics-mvp");
  return {
    "dispatch-after": [
      ["popover/close"],
      ["managed-links/load", openId(db)],
      isNewer
        ? ["modal/open", "presentation-analytics-modal", { category, linkId }]
        : ["modal/open", "presentation-analytics"],
      isNewer ? undefined : ["views-modal/show", { category: category ?? "workspace", linkId }],
    ],
    "analytics/track": ["presentation-analytics/opened", { category, linkId, ...details }],
  };
});

regEventFx("presentation-analytics/close-modal", (_, details) => ({
  "dispatch-after": [
    ["modal/close", "presentation-analytics"],
    ["modal/close", "presentation-analytics-modal"],
  ],
  "analytics/track": ["presentation-analytics/closed", { ...details }],
}));

// The older modal

/** What a chart is of. */
const subjectOf = ({ category, linkId, timeframe }: ViewsState) => [category, linkId, timeframe].join();

function loadingChart(db: AppState): SharingCall {
  // The state is captured when the chart is asked for, so the answer names the old subject even if
  // the selection has changed since.
  const [documentId, state] = [openId(db), viewsOf(db)];
  const { visits } = analyticsLoaders(documentId, db.session.user?.userId ?? "");
  const loaded = (chart: NonNullable<ViewsState["chart"]>) =>
    [["views-modal/chart-loaded", documentId, subjectOf(state), chart]] as const;
  return {
    send: async () => loaded((await visits({ linkId: state.linkId, timeframe: state.timeframe })).visitsChart),
    failed: loaded("error"),
  };
}

// A chart asked for as "public-link,,all-time" is dropped if the category, link or timeframe
// differs by the time it arrives. Without this check a slow answer would overwrite a newer chart.
regEventDb("views-modal/chart-loaded", (db, documentId, subject, chart) =>
  subjectOf(viewsOf(db, documentId)) === subject ? withViews(db, documentId, { chart }) : db,
);

regEventFx("views-modal/show", ({ db }, { category, linkId }) => {
  const documentId = openId(db);
  // `withViews` merges, so the old chart has to be cleared explicitly or it would stand under the
  // new selection.
  const shown = withViews(db, documentId, { category, linkId, chart: undefined });
  if (category === "workspace") return loadingPage(shown, documentId, "views");
  // The list of managed links comes from "managed-links/load", so neither views nor a chart are
  // needed until one is opened.
  if (category === "managed-link" && !linkId) return { db: shown };
  // `loadingPage` already fills the "sharing/call" key with the page's request. The chart's
  // request goes through `fx`, as a second such key would replace the first.
  return {
    ...loadingPage(shown, documentId, linkId ? "link" : "publicViews"),
    fx: [["sharing/call", loadingChart(shown)]],
  };
});

regEventFx("views-modal/select-category", ({ db }, category) => ({
  dispatch: ["views-modal/show", { category }],
  "analytics/track": ["presentation-analytics/category-changed", { source: viewsOf(db).category, target: category }],
}));

regEventFx("views-modal/show-managed-link", ({ db, read }, linkId) => {
  const links = read("managed-link/links", openId(db))?.data ?? [];
  const viewsCount = links.find((link) => link.linkId === linkId)?.views;
  const opened = { linkId, viewsCount, linkIds: links.map((link) => link.linkId) };
  return {
    dispatch: ["views-modal/show", { category: "managed-link", linkId }],
    "analytics/track": linkId ? ["presentation-analytics/managed-link-opened", opened] : undefined,
  };
});

regEventFx("views-modal/load-more-views", ({ db }, name) => {
  const list = viewsOf(db)[name];
  // The check for "loading" keeps a page from being requested twice. After an error the same page
  // may be asked for again.
  return list?.more && list.status !== "loading" ? loadingPage(db, openId(db), name, list) : undefined;
});

regEventFx("views-modal/set-timeframe", ({ db }, timeframe, details) => {
  // Only the chart depends on the timeframe, so the loaded views stay.
  const chosen = withViews(db, openId(db), { timeframe, chart: undefined });
  return {
    db: chosen,
    "sharing/call": loadingChart(chosen),
    "analytics/track": ["presentation-analytics/timeframe-changed", { timeframe, ...details }],
  };
});
