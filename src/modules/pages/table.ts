/*
 * Maps route names to the pages they open, and builds the pages that differ from a shared
 * definition in their areas or in a check made on activation. A page's `activate` gets the route
 * and an `isCurrent` callback, and either prepares the page or gives a redirect that leads
 * elsewhere. Pages without a document or workspace go through `releasePage`. The dashboard
 * variants are spread from `dashboard`, so a change to its activation or its `later` list reaches
 * them too. The constants read one another while the module loads, so a base has to stand above
 * what is spread from it.
 */
import { type PageDefinition, redirect } from "app/frame/page/core";
import { clearDocumentState } from "app/frame/page/lifecycle/document-state";
import { hasLegalConsent } from "app/frame/page/lifecycle/guards";
import { shareLinkPage } from "app/frame/page/lifecycle/joining";
import { documentByIdPage, documentLinkPage, slackInstallPage } from "app/frame/page/lifecycle/redirects";
import {
  dashboardPage,
  editorPage,
  ensureWorkspacesLoaded,
  guestWorkspacePage,
  integrationCallbackPage,
  invitationPage,
  playerPage,
  publicPage,
  readerPage,
  returnRoute,
  workspaceRedirectPage,
} from "app/frame/page/lifecycle/util";
import { holdForPage } from "app/frame/page/lifecycle/visit";
import { entry } from "lib/config";
import { type Route, type RouteName, type RouteState, routeParam } from "lib/router";
import { paths } from "lib/router/paths";
import { stored } from "lib/storage/local";
import { loginRoute } from "modules/login/core";
import { getState } from "store/state";
import { readSub } from "store/subs";

/** For pages that show neither a document nor a workspace. */
async function releasePage(route: RouteState, isCurrent: () => boolean): Promise<void> {
  // The document state is cleared after the hold has resolved. If the hold rejects, that state
  // stays as it was and the activation fails.
  await holdForPage({ route, isCurrent }, []);
  clearDocumentState();
}

/**
 * Serves onboarding, subscribing and the routes that create or join a workspace. The workspaces
 * are awaited first, so a failed load rejects before the document state is touched.
 */
const setUpPage: PageDefinition = {
  areas: ["workspace"],
  async activate(route, isCurrent) {
    await ensureWorkspacesLoaded();
    await releasePage(route, isCurrent);
  },
};

/** The shell signs in by itself, so its window never comes back through the log-in route, where new people are welcomed. */
const startPage: PageDefinition = {
  async activate(route, isCurrent) {
    // All three must hold: the desktop entry is set, the sign-in is fresh, and the log-in route
    // has not been entered. The last one ends the detour: once `entered` is set, the same fresh
    // sign-in goes on to the workspace redirect.
    const isDue = entry("desktop-app") && getState().session.freshSignIn && !loginRoute.entered;
    return isDue ? redirect({ name: "login" }) : workspaceRedirectPage.activate?.(route, isCurrent);
  },
};

/** A wider window has these in the dashboard itself. */
function onPhonesOnly(page: PageDefinition): PageDefinition {
  // Areas and the other fields are kept, and `activate` alone is replaced, so the wrapped page
  // behaves the same on a phone.
  return {
    ...page,
    async activate(route, isCurrent) {
      // The size class is read at activation and not watched, so widening the window afterwards
      // does not by itself cause this redirect.
      if (readSub("window/size-class") === "phone") return page.activate?.(route, isCurrent);
      return redirect({ name: "dashboard", params: { workspaceId: routeParam(route, "workspaceId") ?? "" } });
    },
  };
}

// The last three tell of something that holds only for a while: a reload or the way back finds it gone, and leads on.

const isRoute = (value: unknown): value is Route =>
  typeof value === "object" && value !== null && "name" in value && Object.hasOwn(paths, String(value.name));

/**
 * Session storage outlives a reload of the tab, which the store does not. `isRoute` checks that
 * the stored name is still a key of `paths`, but it doesn't look at the params.
 */
const failedRoute = stored("ostrel/failed-route", isRoute, () => sessionStorage);

/** The error has an address of its own. Whoever reloads it wants to try what failed once more. */
const errorPage: PageDefinition = {
  public: true,
  activate(route, isCurrent) {
    const { errorPage } = getState();
    // After a reload the store holds no error, so the visit leads to the route remembered below,
    // or to the app when there is none.
    if (!errorPage) return redirect(failedRoute.current ?? { name: "app" });
    const { name, params } = errorPage.from ?? {};
    // Name and params are enough to build the route again, so the rest of the route state is left
    // out. An error without `from` stores undefined, which also forgets the route of an earlier
    // error; a reload then leads to the app.
    failedRoute.current = name && ({ name, params } as Route);
    return releasePage(route, isCurrent);
  },
};

/**
 * Shown while the session still has a user. Once the user is gone there is nothing left to tell,
 * and the log-in page takes over.
 */
const invalidSessionPage: PageDefinition = {
  public: true,
  activate: (route, isCurrent) =>
    getState().session.user ? releasePage(route, isCurrent) : redirect({ name: "login" }),
};

/**
 * With consent given, the person goes back to the remembered return route, or to the app if none
 * is remembered. Until then the page stays open.
 */
const consentPage: PageDefinition = {
  activate: (route, isCurrent) =>
    hasLegalConsent() ? redirect(returnRoute.current ?? { name: "app" }) : releasePage(route, isCurrent),
};

/**
 * The base is spread first so that the lists here win over its own. The `later` list is also
 * copied into the dashboard's, so a name added here reaches the dashboard and its variants.
 */
const editor: PageDefinition = {
  ...editorPage,
  areas: ["editor"],
  later: [
    "undo",
    "text",
    "filing",
    "slide-picker",
    "comment-panel",
    "pickers",
    "media",
    "styles",
    "tables",
    "charts",
    "chart-sources",
    "filing-dialogs",
    "presenting",
    "talk",
    "sharing",
    "editor-views",
    "outline",
    "quick-menu",
    "slack",
  ],
};
/**
 * The comment panel is not among the first areas here but follows in `later`, as it does for the
 * reader.
 */
const player: PageDefinition = { ...playerPage, areas: ["presenting", "talk"], later: ["comment-panel"] };
const reader: PageDefinition = { ...readerPage, areas: ["presenting", "talk"], later: ["comment-panel"] };
const publicView: PageDefinition = { ...publicPage, areas: ["presenting"] };
/**
 * `editor.later` is optional in the type, hence the fallback to an empty list, which would add
 * nothing to the spread.
 */
const dashboard: PageDefinition = {
  ...dashboardPage,
  areas: ["dashboard"],
  // With all that an editor fetches: a presentation may be begun without a network.
  later: ["icons", "filing-dialogs", "workspace", "trash", "editor", "template-gallery", ...(editor.later ?? [])],
};
/**
 * Its `later` list is shorter than the dashboard's: it has no trash, template gallery or editor,
 * nor what the editor fetches later.
 */
const guestWorkspace: PageDefinition = {
  ...guestWorkspacePage,
  areas: ["dashboard"],
  later: ["icons", "filing-dialogs", "workspace"],
};
/**
 * An `areas` list replaces the inherited one instead of adding to it, so "dashboard" has to be
 * repeated here and in the variants below.
 */
const templatePicker: PageDefinition = { ...dashboard, areas: ["dashboard", "template-gallery"] };
const library: PageDefinition = { ...dashboard, areas: ["dashboard", "library"] };
const trash: PageDefinition = { ...dashboard, areas: ["dashboard", "trash"] };
const members: PageDefinition = { ...dashboard, areas: ["dashboard", "members"] };
const settings: PageDefinition = { ...dashboard, areas: ["dashboard", "workspace-settings"] };
/**
 * This is the dashboard with the workspace area, for inviting members. Those who follow an
 * invitation get `invitationPage` instead.
 */
const invitation: PageDefinition = { ...dashboard, areas: ["dashboard", "workspace"] };
const generator: PageDefinition = { ...dashboard, areas: ["dashboard", "template-generator"] };

/** Which page a route opens. */
export const pages: { [Name in RouteName]?: PageDefinition } = {
  document: editor,
  slide: editor,
  comment: editor,
  "document-analytics": editor,
  "theme-builder": editor,
  "theme-builder-theme": editor,
  player: player,
  "player-slide": player,
  "speaker-view": player,
  "reader-document": reader,
  "reader-slide": reader,
  "reader-comment": reader,
  "public-document": publicView,
  "public-slide": publicView,
  // Nobody is signed in inside another site's page, which could lead their clicks.
  embed: { ...publicView, restoreSession: false },
  "public-player": publicView,
  "public-player-slide": publicView,
  "public-player-beta": publicView,
  "public-player-beta-slide": publicView,
  "document-by-id": documentByIdPage,
  "document-link": documentLinkPage,
  "slide-link": documentLinkPage,
  "comment-link": documentLinkPage,

  dashboard: dashboard,
  home: dashboard,
  folder: dashboard,
  "private-space": dashboard,
  "private-folder": dashboard,
  "shared-space": dashboard,
  "shared-folder": dashboard,
  library: library,
  "library-details": library,
  trash: trash,
  welcome: dashboard,
  generate: generator,
  "new-in-workspace": dashboard,
  "template-picker": templatePicker,
  "template-details": templatePicker,
  "invite-members": invitation,
  "workspace-editors": members,
  "workspace-settings": settings,
  sidebar: onPhonesOnly(dashboard),
  settings: onPhonesOnly(settings),
  "workspace-notifications": onPhonesOnly(dashboard),
  "guest-workspace": guestWorkspace,
  "guest-workspace-sidebar": guestWorkspace,

  root: startPage,
  app: startPage,
  "last-workspace": workspaceRedirectPage,
  "first-workspace-redirect": workspaceRedirectPage,
  new: workspaceRedirectPage,
  "new-presentation-from-template": workspaceRedirectPage,
  notifications: workspaceRedirectPage,
  "email-preferences": workspaceRedirectPage,
  "notifications-preferences": workspaceRedirectPage,
  "slack-install": slackInstallPage,
  "google-import-auth-code": integrationCallbackPage,
  "google-import-spreadsheet": integrationCallbackPage,
  "google-import-callback": integrationCallbackPage,

  "workspace-join": invitationPage,
  "workspace-join-document": invitationPage,
  "share-join": shareLinkPage,
  onboarding: setUpPage,
  subscribe: setUpPage,
  "new-workspace": setUpPage,
  "create-required-workspace": setUpPage,
  "join-workspace": setUpPage,
  "join-required-workspace": setUpPage,
  "join-discoverable-workspace": setUpPage,

  "app-error": errorPage,
  "invalid-session": invalidSessionPage,
  "re-consent": consentPage,
};
