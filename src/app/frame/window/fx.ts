/*
 * Registers the events and effects through which the page and the shell's window act on each
 * other. Reports from the shell and from the page's own listeners end in the window slice of the
 * state, while requests go the other way: an event returns a map of effects, and an effect touches
 * the document, the browser or the shell. Handlers under regWindowDb see only the window slice;
 * those under regEventDb and regEventFx get the whole state. An event that returns undefined asks
 * for nothing.
 */
import { editorRoute } from "api/rules/routes";
import { regEventDbIn, slice } from "app/events";
import { updateBadge } from "app/frame/window/badge";
import { withOtherAppearance } from "app/frame/window/core";
import { send } from "app/services/shell-ipc";
import { entry } from "lib/config";
import { routeParam } from "lib/router";
import { readLink } from "model/links";
import { regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";

const regWindowDb = regEventDbIn(slice("window"));

regEventDb("app/set-ready", (db, ready) => ({ ...db, ready }));
// An unchanged value gives back the same state object, as watchNetwork reports once at the start
// and again at each browser event.
regEventDb("app/set-online", (db, online) => (db.online === online ? db : { ...db, online }));

regWindowDb("window/set-size-class", (db, sizeClass) => ({ ...db, sizeClass }));
regWindowDb("window/set-system-dark", (db, systemDark) => ({ ...db, systemDark }));
regWindowDb("window/set-appearance", (db, appearance) => ({ ...db, appearance }));
// With a dark system and no choice made, the first toggle stores "light"; the second stores
// undefined, and the window follows the system again.
regWindowDb("app-theme/toggle-dark-mode", withOtherAppearance);

// What the shell tells of its window

regWindowDb("app/full-screen-entered", (db) => ({ ...db, fullScreen: true }));
// The page's own "fullscreenchange" listener dispatches this pair too, so the flag covers full
// screen begun by either side.
regWindowDb("app/full-screen-left", (db) => ({ ...db, fullScreen: false }));
regWindowDb("app/window-maximized", (db, maximized) => ({ ...db, maximized }));
regEventFx("app/app-window-shown", () => ({ "analytics/track": ["app/window-shown"] }));
regEventFx("app/app-window-hidden", () => ({ "dispatch-n": [["context-menu/close"], ["popover/close"]] }));

// What the page asks of it

regFx("shell/send", send);
regEventFx("window/minimize", () => ({ "shell/send": ["window/minimize"] }));
regEventFx("window/set-maximized", (_, maximized) => ({ "shell/send": ["window/set-maximized", maximized] }));
regEventFx("window/close", () => ({ "shell/send": ["window/close"] }));
regEventFx("app-bar/title-bar-double-click", () => ({ "shell/send": ["app-bar/title-bar-double-click"] }));

regFx("badge/update", updateBadge);
regEventFx("badge/set-count", (_, count) => ({ "badge/update": count }));

regFx("window/set-title", (title) => {
  document.title = title;
});
// Event and effect share a name but not a registry: the key in the returned map names the effect,
// so the event doesn't call itself.
regEventFx("window/set-title", (_, title) => ({ "window/set-title": title }));

regFx("window/reload", ({ href }) => {
  // The address must be replaced before the reload, which loads whatever address stands there;
  // without href the present page loads again.
  if (href) history.replaceState(null, "", href);
  location.reload();
});

regFx("window/open", (url) => {
  if (entry("desktop-app")) send(["app/open-url", url]);
  else window.open(url, "_blank", "noopener,noreferrer");
});
regEventFx("app/open-url", (_, url) => {
  const link = readLink(url);
  // Only what readLink takes for a web or mail address is opened, in the form readLink gives it.
  // Other kinds, and text it can't read, open nothing.
  return link?.kind === "url" || link?.kind === "email" ? { "window/open": link.href } : undefined;
});

// The tab bar, and how it gives way to a talk

regWindowDb("app-bar/set-height", (db, appBarHeight) => ({ ...db, appBarHeight }));
regWindowDb("app-bar/set-template-route", (db, templateRoute) => ({ ...db, templateRoute }));
// Both pointer events give back the same slice when the bar is already as wanted, so repeated ones
// change nothing.
regWindowDb("presenting/pointer-near-top", (db) => (db.appBarHidden ? { ...db, appBarHidden: false } : db));
regWindowDb("presenting/pointer-left-top", (db) => (db.appBarHidden ? db : { ...db, appBarHidden: true }));

/** It takes a moment to come, in which a talk may have ended. */
let fullScreenWanted = false;

regFx("window/set-full-screen", async (on) => {
  fullScreenWanted = on;
  if (on) await document.documentElement.requestFullscreen();
  if (!fullScreenWanted && document.fullscreenElement) await document.exitFullscreen();
});
regEventFx("presenting/enter-full-screen", () => ({ "window/set-full-screen": true }));
regEventFx("presenting/leave-full-screen", () => ({ "window/leave-full-screen": true }));

/** Also the one that the window's own key or menu began, of which the document knows nothing. */
regFx("window/leave-full-screen", async () => {
  if (document.fullscreenElement) await document.exitFullscreen();
  else send(["window/leave-full-screen"]);
});

regFx("presenting/open-speaker-view", (open) => open());
regEventFx("presenting/toggle-controls", ({ db }, { openSpeakerView, fullScreen, input }) => {
  // This is the value after the toggle; the state, the speaker view and the tracking all go by it.
  const controlsHidden = !db.window.controlsHidden;
  return {
    db: { ...db, window: { ...db.window, controlsHidden } },
    // Without its controls, the talk is steered from the speaker view.
    "presenting/open-speaker-view": controlsHidden ? openSpeakerView : undefined,
    "analytics/track": ["player/controls-toggled", { hidden: controlsHidden, fullScreen, input }],
  };
});

regEventFx("document/open-in-editor", ({ db }, details) => {
  // The route's workspace comes before the one in the document's meta. The document's id comes
  // from the route alone, and without either id nothing is tracked or opened; a missing slide
  // doesn't stop it.
  const workspaceId = routeParam(db.route, "workspaceId") ?? db.document?.meta?.workspaceId;
  const documentId = routeParam(db.route, "documentId");
  const slideId = routeParam(db.route, "slideId");
  if (!workspaceId || !documentId) return undefined;
  return {
    "analytics/track": ["presentation/opened-in-editor", { ...details }],
    "router/navigate": editorRoute(workspaceId, documentId, slideId),
  };
});
