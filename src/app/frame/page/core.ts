import { editorRoute, playerRoute, readerRoute } from "api/rules/routes";
import { restingEditor } from "app/editor/db";
import { returnRoute } from "app/frame/page/return-route";
import type { AppState } from "app/state";
import type { Route, RouteName, RouteState } from "lib/router";
import type { DocumentId, EditorId, SlideId, WorkspaceId } from "model/types";
import type { AreaId } from "store/areas";
import type { EffectMap } from "store/effects";

export interface PageDefinition<Result = unknown> {
  /** Rejects with `redirect` to lead elsewhere. Ask `isCurrent` before each step that others see. */
  activate?(route: RouteState, isCurrent: () => boolean): Promise<Result>;
  /** Only while the page is still the one wanted. */
  onActivated?(result: Result): void;
  /** A rejection keeps the old page and brings its address back. */
  deactivate?(left: RouteState, entered: RouteState): Promise<void>;
  /** Are there before `activate`. */
  readonly areas?: readonly AreaId[];
  /** Fetched once the page is idle, so that they open at once, and also when the network has gone since. */
  readonly later?: readonly AreaId[];
  /** Needs no log-in. */
  readonly public?: boolean;
  /** A public page that takes up a stored session. */
  readonly restoreSession?: boolean;
}

export interface Redirect {
  readonly redirect: Route;
}

/** A promise rejected with the way to go instead; every catch lets it pass. */
export function redirect(route: Route, options: { readonly returnTo?: Route } = {}): Promise<never> {
  const { returnTo } = options;
  if (returnTo) returnRoute.current = { name: returnTo.name, params: returnTo.params } as Route;
  return Promise.reject({ redirect: route } satisfies Redirect);
}

export function isRedirect(error: unknown): error is Redirect {
  return typeof error === "object" && error !== null && "redirect" in error;
}

/** Kind of page shown; alerts depend on it. */
export type PageContext = "workspace" | "reader" | "editor" | "player";

/** A document open in the window. */
export interface DocumentTab {
  readonly documentId: DocumentId;
  readonly workspaceId: WorkspaceId;
  readonly editorId: EditorId;
  readonly slideId?: SlideId;
  /** Where it opens again. */
  readonly mode: Exclude<PageContext, "workspace">;
}

const contexts: { readonly [Name in RouteName]?: PageContext } = {
  document: "editor",
  slide: "editor",
  comment: "editor",
  "document-analytics": "editor",
  "theme-builder": "editor",
  "theme-builder-theme": "editor",
  "reader-document": "reader",
  "reader-slide": "reader",
  "reader-comment": "reader",
  player: "player",
  "player-slide": "player",
  "speaker-view": "player",
  "public-document": "player",
  "public-slide": "player",
  embed: "player",
  "public-player": "player",
  "public-player-slide": "player",
  "public-player-beta": "player",
  "public-player-beta-slide": "player",
};

export function pageContext(route: Route | undefined): PageContext {
  return (route && contexts[route.name]) ?? "workspace";
}

/** The tab to show when the document's closes: the next, else the one before. */
export function nextAndPrevious({ tabs }: AppState, documentId: DocumentId): DocumentTab | undefined {
  const index = tabs.order.indexOf(documentId);
  const neighbour = index < 0 ? undefined : (tabs.order[index + 1] ?? tabs.order[index - 1]);
  return neighbour ? tabs.documents[neighbour] : undefined;
}

const routeOfMode = { editor: editorRoute, player: playerRoute, reader: readerRoute };

export function switchToDocumentTab(
  { tabs }: AppState,
  documentId: DocumentId,
  options: { readonly skipTracking?: boolean } = {},
): EffectMap | undefined {
  const tab = tabs.documents[documentId];
  if (!tab) return undefined;
  return {
    "dispatch-n": [
      options.skipTracking ? undefined : ["analytics/track-event", "tabs/switched", { openCount: tabs.order.length }],
      ["router/navigate", routeOfMode[tab.mode](tab.workspaceId, documentId, tab.slideId)],
    ],
  };
}

/** Gestures, previews and selections end with the visit; only the slide is remembered. */
export function withCurrentDocument(state: AppState, id: DocumentId | undefined): AppState {
  if (state.document?.id === id) return state;
  if (!id) return { ...state, document: undefined };
  const editor = { ...restingEditor, currentSlideId: state.editors[id]?.currentSlideId };
  return { ...state, document: { id, entities: {} }, editors: { ...state.editors, [id]: editor } };
}

export function withCurrentSlide(state: AppState, currentSlideId: SlideId | undefined): AppState {
  const id = state.document?.id;
  if (!id || state.editors[id]?.currentSlideId === currentSlideId) return state;
  return { ...state, editors: { ...state.editors, [id]: { ...(state.editors[id] ?? restingEditor), currentSlideId } } };
}
