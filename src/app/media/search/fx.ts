/*
 * Runs the media search and keeps its results in the `mediaSearch` part of the app state. Events
 * become a `Question`, which `search` drops, answers from the state or hands to the effect
 * "media-search/ask"; that effect reports back through "media-search/answered", with a page or
 * without. `asked` holds the one open question, and answers to others are ignored, so a slow one
 * can't overwrite a newer. Library sources ask nothing: their items are filtered from the
 * workspace's objects when "media-search/state" is read.
 */
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { regEventDbIn, regEventFxIn } from "app/events";
import { type Found, isLibrary, type Question, searchLibrary } from "app/media/search/core";
import { noSearch, type SearchState } from "app/media/search/db";
import { ask } from "app/media/search/sources";
import type { AppState } from "app/state";
import { withAbortSignalTimeout } from "lib/async/promise";
import { isEqual } from "lib/equal";
import { errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { regFx } from "store/effects";
import { dispatch } from "store/events";
import { regSub } from "store/subs";

const log = logger("app/media/search");
const PATIENCE = 10 * SECOND;

/**
 * Events registered with this get the `SearchState` as their `db`, not the whole app state; before
 * the first change that is `noSearch`.
 */
const place = {
  get: (db: AppState) => db.mediaSearch ?? noSearch,
  set: (db: AppState, mediaSearch: SearchState) => ({ ...db, mediaSearch }),
};
const regSearchFx = regEventFxIn(place);
const regSearchDb = regEventDbIn(place);

const isBrowsing = ({ query, category }: Question) => query === "" && category === undefined;

/**
 * Returns the new state and, where one must be sent, the question. With undefined nothing changes.
 */
function search(before: SearchState, question: Question) {
  const { source, category, offset, query } = question;
  if (isEqual(before.asked, question)) return undefined;
  const isSameList = before.source === source && before.category === category;
  // Results of an earlier query stay in view while the same source and category are asked again.
  // After a change of either they would belong to another list.
  const found = isSameList ? before.found : undefined;
  // A further page must join on exactly, and nothing else may be open. With 40 items found for
  // "cat", offset 40 with "cat" passes; once that page has brought them to 80, a repeated 40 is
  // dropped.
  if (offset > 0 && (before.asked || found?.query !== query || found.items.length !== offset)) return undefined;
  const state: SearchState = { ...before, source, category, found, asked: undefined, failed: undefined };
  // `asked` is already cleared in `state`, so an answer still on its way from an online source
  // will be ignored.
  if (isLibrary(source)) return { db: state };
  // What a source shows without query and category is asked once and then reused from the state.
  const browsed = isBrowsing(question) && offset === 0 ? state.browsed[source] : undefined;
  if (browsed) return { db: { ...state, found: { ...browsed, query } } };
  return { db: { ...state, asked: question }, "media-search/ask": question };
}

// Changes the typed text alone; asking is left to "media-search/search".
regSearchDb("media-search/set-query", (state, query) => ({ ...state, query }));

regSearchFx("media-search/select-source", ({ db }, source) =>
  search(db, { source, query: db.query.trim(), category: undefined, offset: 0 }),
);

regSearchFx("media-search/search", ({ db }, query, source, { offset = 0, category } = {}) =>
  search(db, { source, query: query.trim(), category, offset }),
);

regFx("media-search/ask", async (question) => {
  // An error becomes an answer without a page. Without that answer `asked` would stay set and the
  // picker would go on loading.
  const found = await withAbortSignalTimeout((signal) => ask(question, signal), PATIENCE).catch((error) => {
    log.warn(`Failed to search media: ${errorMessage(error)}:`, errorData(error));
    return undefined;
  });
  dispatch(["media-search/answered", question, found]);
});

regSearchDb("media-search/answered", (state, question, page) => {
  if (!isEqual(state.asked, question)) return state;
  const earlier = question.offset > 0 ? state.found : undefined;
  // A failed further page leaves the items found so far, a failed first page leaves none. `failed`
  // keeps the question, so it can be asked again.
  if (!page) return { ...state, asked: undefined, failed: question, found: earlier };
  // An empty page ends the list even if the source reports more: the offset wouldn't grow, and the
  // same page would be asked for again.
  const found: Found = { items: [...(earlier?.items ?? []), ...page.items], more: page.more && page.items.length > 0 };
  // Holds all the pages loaded so far, so coming back to the source shows them together.
  const browsed = isBrowsing(question) ? { ...state.browsed, [question.source]: found } : state.browsed;
  return { ...state, asked: undefined, found: { ...found, query: question.query }, browsed };
});

regSearchDb("media-search/remember", (state, search, blockIds) => ({
  ...state,
  remembered: { ...state.remembered, ...Object.fromEntries(blockIds.map((id) => [id, search])) },
}));

regSub("media-search/remembered", ({ select }, blockId) => select((db) => db.mediaSearch?.remembered[blockId]));

regSub("media-search/state", ({ select }) => {
  const { source, query, category, asked, failed, found, browsed } = select(place.get);
  const nextSource = source === "unsplash" ? "giphy" : source === "giphy" ? "icons8" : "unsplash";
  const shared = { source, query, category, failed, loading: asked !== undefined, nextSource } as const;
  if (isLibrary(source)) {
    const objects = select((db) => keyspaceObjects(db, ["workspace", db.workspaces.currentId ?? ""]));
    const assets = objectsOfKind(objects, "library-asset");
    return { ...shared, results: searchLibrary(assets, source, query), examples: searchLibrary(assets, source, "") };
  }
  // Uses the query of the results, not the text typed since: `search` refuses a further page whose
  // query differs from theirs.
  const next = found?.more ? { source, category, query: found.query, offset: found.items.length } : undefined;
  return { ...shared, results: found?.items, examples: browsed[source]?.items, next };
});
