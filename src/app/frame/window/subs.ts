/*
 * Derives what the frame shows from the state: the window's look, the tab bar, the help menu,
 * store addresses and the document's rights. Simple values are selected straight from the state,
 * and others build on subscriptions through read. Nothing here changes the state.
 */
import { presentationUrl } from "api/rules/routes";
import { playerRoutes, publicRoutes } from "app/frame/routes";
import { systemAppearance } from "app/frame/window/core";
import { routeParam } from "lib/router";
import { regSub } from "store/subs";

regSub("app/ready", ({ select }) => select((db) => db.ready));
regSub("app/offline", ({ select }) => !select((db) => db.online));

regSub("window/size-class", ({ select }) => select((db) => db.window.sizeClass));
regSub("window/full-screen", ({ select }) => select((db) => db.window.fullScreen));
regSub("window/maximized", ({ select }) => select((db) => db.window.maximized));
// The person's choice wins; undefined means that none was made, and the system's setting counts.
regSub("window/appearance", ({ select }) => select((db) => db.window.appearance ?? systemAppearance(db.window)));
regSub("app/appearance-class", ({ read }) => `theme-${read("window/appearance")}`);

regSub("app-bar/height", ({ select }) => select((db) => db.window.appBarHeight));

// Both end with the player's page, whatever was last told there.
regSub("app-bar/hidden", ({ select }) => select((db) => db.window.appBarHidden && playerRoutes.has(db.route?.name)));
regSub("presenting/controls-hidden", ({ select, read }) => {
  return select((db) => db.window.controlsHidden) && read("page/context") === "player";
});

// Tabs lead nowhere until the person has a workspace to go to.
regSub("app-bar/suppressed", ({ select, read }) => {
  const name = select((db) => db.route?.name);
  // Without a route name this is falsy, and the account and the workspaces decide.
  const settingUp = name?.startsWith("onboarding") || name === "re-consent" || name === "invalid-session";
  return settingUp || !read("user/current") || read("workspaces/list").length === 0;
});

regSub("help-menu/hidden", ({ select, read }) => {
  const name = select((db) => db.route?.name);
  const playing = select((db) => db.presenting?.viewerPlaying);
  const presenting = playing || read("page/context") === "player" || name === "speaker-view";
  return presenting || publicRoutes.has(name) || !read("user/current") || select((db) => db.window.templateRoute);
});

regSub("app/store-urls", ({ select }) => {
  const config = select((db) => db.config);
  // One address serves both systems, and the flags decide which gets it: with only the iOS flag
  // set, android is undefined. A null address becomes undefined too.
  const url = config["mobile-app-store-url"] ?? undefined;
  return {
    ios: config["shows-download-ios-app"] ? url : undefined,
    android: config["shows-download-android-app"] ? url : undefined,
  };
});

regSub("user/number-locale", () => navigator.language);

// Without meta the set is empty, so every has() answers false.
regSub("document/permissions", ({ select }) => select((db) => db.document?.meta?.permissions) ?? new Set());

// A presentation that the backend hasn't heard of yet has no meta, and is its maker's.
regSub("document/read-only", ({ select, read }) => {
  // Read from the state and not from "document/permissions", where missing meta and no rights look
  // the same. Here undefined leaves the document writable, while an empty set makes it read-only.
  const permissions = select((db) => db.document?.meta?.permissions);
  return read("page/context") === "reader" || (permissions !== undefined && !permissions.has("document:write"));
});

regSub("document/link", ({ select }, documentId, slideId) => {
  const config = select((db) => db.config);
  // An open tab knows its document's workspace even when the route belongs to another; the route
  // is asked only when the tab has none.
  const workspaceId = select((db) => db.tabs.documents[documentId]?.workspaceId ?? routeParam(db.route, "workspaceId"));
  if (!workspaceId || config["mobile-app"]) return undefined;
  // The link leads to the other side: from the desktop application to the web, from the browser to
  // the application's own scheme.
  const base = config["desktop-app"] ? config.base_web_url : `${config["desktop-app-scheme"]}://-`;
  return presentationUrl(base, workspaceId, documentId, slideId);
});
