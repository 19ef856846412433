/*
 * Sorts route names into sets that are asked with has, and rebuilds a route so that it points at
 * another slide. routeAtSlide relies on three of these sets, so adding a name to one of them can
 * change where moving between slides leads.
 */
import { type Route, type RouteName, type RouteState, routeParam } from "lib/router";
import type { SlideId } from "model/types";

/**
 * The element type admits undefined, so a route name that may be missing can be asked for
 * directly; the answer is then false.
 */
const group = (...names: readonly RouteName[]): ReadonlySet<RouteName | undefined> => new Set(names);

export const editorRoutes = group("document", "slide", "comment");
export const readerRoutes = group("reader-document", "reader-slide", "reader-comment");
export const playerRoutes = group("player", "player-slide");
/** About the person, so a guest has them too. Phones only. */
export const personalRoutes = group("settings", "workspace-notifications");
export const templatePickerRoutes = group("template-picker", "template-details");
export const publicViewerRoutes = group("public-document", "public-slide");
export const publicRoutes = group(
  "public-document",
  "public-slide",
  "embed",
  "public-player",
  "public-player-slide",
  "public-player-beta",
  "public-player-beta-slide",
);

/** The same kind of page, at another slide of its document. */
export function routeAtSlide(route: RouteState, slideId: SlideId): Route {
  // A route without a document id still gives a route, with an empty id in it.
  const documentId = routeParam(route, "documentId") ?? "";
  const workspaceId = routeParam(route, "workspaceId");
  if (publicViewerRoutes.has(route.name)) return { name: "public-slide", params: { documentId, slideId } };
  if (route.name === "embed") return { name: "embed", params: { documentId, slideId } };
  if (!workspaceId) {
    // Without its visit, a managed link would close on the second slide.
    return { name: "public-player-slide", params: { documentId, slideId, visit: routeParam(route, "visit") } };
  }
  // From here on a workspace id is certain. Names in neither set fall through to "slide", so
  // "comment" leads to "slide", while "speaker-view" keeps its name.
  const params = { workspaceId, documentId, slideId };
  if (readerRoutes.has(route.name)) return { name: "reader-slide", params };
  if (playerRoutes.has(route.name)) return { name: "player-slide", params };
  return { name: route.name === "speaker-view" ? "speaker-view" : "slide", params };
}
