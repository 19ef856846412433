/*
 * Turns viewer and presenting events into state changes and effects. A move between slides goes
 * through goToSlide, which changes the current slide and replaces the address in one step.
 * Starting a talk either puts the player in the viewer's place by a flag or navigates to the
 * player route, after noting in returnTo what kind of page it came from. "presenting/exit" picks
 * its target from returnTo, so it has to run before "presenting/left" clears that.
 */
import { editorRoute, playerRoute, readerRoute } from "api/rules/routes";
import { pageContext, withCurrentSlide } from "app/frame/page/core";
import { playerRoutes, publicViewerRoutes, routeAtSlide } from "app/frame/routes";
import { withPresenting } from "app/presenting/db";
import { runMediaStep } from "app/presenting/player/steps";
import { shareLink } from "app/presenting/share-link";
import { t } from "app/presenting/texts";
import { presentingModeProperties } from "app/services/analytics/core";
import type { AppState } from "app/state";
import { entry } from "lib/config";
import { type Route, type RouteState, routeParam } from "lib/router";
import type { SlideId } from "model/types";
import type { EffectMap } from "store/effects";
import { type Context, regEventDb, regEventFx } from "store/events";

const NOTICE_MS = 6000;

/** The state moves at once, so that the next key counts from here and not from where the address still is. */
function goToSlide(db: AppState, slideId: SlideId | undefined): EffectMap | undefined {
  // Drops the move when the address names another document than the loaded one, since the slide id
  // would otherwise land in the wrong document's address. A missing slide id ends here too, which
  // is what makes stepping past either end do nothing.
  if (!slideId || !db.route || routeParam(db.route, "documentId") !== db.document?.id) return undefined;
  return { db: withCurrentSlide(db, slideId), "router/navigate-replace": routeAtSlide(db.route, slideId) };
}

function neighbour({ read }: Context, step: number): SlideId | undefined {
  const slideIds = read("viewer/slides");
  // With slides a, b, c and c shown, step 1 looks at index 3 and finds nothing. If no slide is
  // shown, indexOf gives -1, so a step forward lands on index 0, the first slide, and a step back
  // finds nothing.
  return slideIds[slideIds.indexOf(read("presenting/shown-slide-id") ?? "") + step];
}

regEventFx("viewer/go-to-slide", ({ db }, slideId) => goToSlide(db, slideId));
regEventFx("viewer/previous-slide", (context) => goToSlide(context.db, neighbour(context, -1)));
regEventFx("viewer/next-slide", (context) => {
  const slideId = context.read("presenting/shown-slide-id");
  // A waiting video takes the key press and the slide stays. The effect marks that video as
  // stepped, so a slide with two such videos needs three presses to leave.
  return (slideId && runMediaStep(context.db, slideId)) || goToSlide(context.db, neighbour(context, 1));
});

regEventDb("viewer/slide-shown", (db, slideOnScreen) => withPresenting(db, { slideOnScreen }));
regEventDb("viewer/set-sidebar-open", (db, sidebarOpen) => withPresenting(db, { sidebarOpen }));
regEventDb("reader/set-comments-open", (db, commentsOpen) => withPresenting(db, { commentsOpen }));

regEventFx("viewer/copy-link", ({ db }) => ({
  "clipboard/write": {
    text: shareLink(db),
    event: ["alerts/show", { type: "viewer/link-copied", timeout: NOTICE_MS }],
  },
}));

regEventFx("viewer/stop-playing", ({ db }) =>
  db.presenting?.viewerPlaying
    ? { db: withPresenting(db, { viewerPlaying: false }), "window/set-full-screen": false }
    : undefined,
);

// The player or speaker view may report a move in a document that is no longer the open one; such
// a report must not move this one.
regEventFx("presenting/slide-changed", ({ db }, { slideId, documentId }) =>
  db.document?.id === documentId ? goToSlide(db, slideId) : undefined,
);

// playsClip is taken out of the options so that it stays out of the tracked details.
regEventFx("presenting/start", ({ db, read }, { speakerView, playsClip: clipWanted, ...details } = {}) => {
  const [workspaceId, documentId] = [routeParam(db.route, "workspaceId"), routeParam(db.route, "documentId")];
  if (!documentId) return undefined;
  if (read("presenting/disabled")) {
    return { dispatch: ["alerts/show", { type: "error", message: t("player/nothing-text"), timeout: NOTICE_MS }] };
  }
  const started: EffectMap = {
    // A second window would take the first out of full screen again.
    "window/set-full-screen": speakerView ? undefined : true,
    "analytics/track": [
      "player/started",
      { ...details, ...presentingModeProperties({ ...details, fullScreen: !speakerView, on: true }), speakerView },
    ],
  };
  if (read("viewer/compact-layout") || publicViewerRoutes.has(db.route?.name)) {
    return { ...started, db: withPresenting(db, { viewerPlaying: true, clipWanted }) };
  }
  // On a player route there is nowhere to navigate to, so only full screen and tracking apply, and
  // returnTo keeps the page noted earlier.
  if (!workspaceId || playerRoutes.has(db.route?.name)) return started;
  return {
    ...started,
    db: withPresenting(db, { speakerViewWanted: speakerView, clipWanted, returnTo: pageContext(db.route) }),
    "router/navigate": playerRoute(workspaceId, documentId, read("presenting/shown-slide-id")),
  };
});

regEventDb("presenting/speaker-view-offered", (db) => withPresenting(db, { speakerViewWanted: false }));

// The keys are passed as undefined on purpose: withPresenting spreads them over the old values,
// whereas leaving them out would keep those.
regEventFx("presenting/left", ({ db }) => ({
  db: {
    ...withPresenting(db, { returnTo: undefined, clipWanted: undefined }),
    window: { ...db.window, controlsHidden: false },
  },
  "window/set-full-screen": false,
}));

function exitRoute({ db, read }: Context, route: RouteState): Route {
  const workspaceId = routeParam(route, "workspaceId") ?? "";
  const documentId = routeParam(route, "documentId") ?? "";
  const slideId = read("presenting/shown-slide-id");
  const dashboard: Route = { name: "dashboard", params: { workspaceId } };
  const returnTo = db.presenting?.returnTo;
  // The order decides: a read-only document leads to the dashboard wherever the talk began, and
  // the desktop app goes to the editor even when returnTo is "reader".
  if (read("document/read-only")) return dashboard;
  if (entry("desktop-app") || returnTo === "editor") return editorRoute(workspaceId, documentId, slideId);
  if (returnTo === "reader") return readerRoute(workspaceId, documentId, slideId);
  return read("dashboard/remembered-location") ?? dashboard;
}

regEventFx("presenting/exit", (context) => {
  const { route } = context.db;
  return route && playerRoutes.has(route.name) ? { "router/navigate": exitRoute(context, route) } : undefined;
});
