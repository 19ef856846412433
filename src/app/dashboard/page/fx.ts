/*
 * Handles small matters of the dashboard page: sort order, scroll position, reloading, and hints
 * that are shown until dismissed. Sort keys and scroll lie in the dashboard state, while dismissed
 * hints go through the preferences.
 */
import { withDashboard } from "app/dashboard/db";
import { WELCOME_HINT } from "app/dashboard/workspace/list";
import { syncAll } from "app/documents/objects/fx";
import { dashboardRoute } from "app/frame/tabs/core";
import { regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

// The key is set for one list, and the spread keeps those of the others.
regEventFx("dashboard/set-sort-key", ({ db }, list, key) => ({
  db: withDashboard(db, { sortKeys: { ...db.dashboard?.sortKeys, [list]: key } }),
  "analytics/track":
    list === "presentations"
      ? ["dashboard/sorted", { list, key }]
      : ["library/sort-key", { sortKey: key, libraryFolderKey: list }],
}));

regEventDb("dashboard/save-scroll-position", (db, scroll) => withDashboard(db, { scroll }));
regSub("dashboard/saved-scroll", ({ select }) => select((db) => db.dashboard?.scroll));

// The event and the effect share a name but not a registry: the event returns the effect, which
// runs syncAll.
regEventFx("dashboard/reload", () => ({ "dashboard/reload": true }));
regFx("dashboard/reload", syncAll);

regEventFx("dashboard/dismiss-welcome", ({ db }) => ({
  dispatch: ["preferences/dismiss-hint", WELCOME_HINT],
  "router/navigate-replace": db.route?.name === "welcome" ? dashboardRoute(db) : undefined,
}));

const PROFILE_HINT = "public-profile";

// While no user is loaded the comparison gives false, so "public-profile/new" is false too.
regSub("public-profile/link-enabled", ({ read }) => read("user/current")?.publishingBeta === true);
regSub(
  "public-profile/new",
  ({ read }) => read("public-profile/link-enabled") && !read("preferences/all").dismissedHints.includes(PROFILE_HINT),
);
regEventFx("public-profile/link-opened", () => ({ dispatch: ["preferences/dismiss-hint", PROFILE_HINT] }));
