/*
 * Opens the help menu when it has a place on the screen, and keeps the text typed in the search of
 * the shortcuts panel. The menu needs a desktop-sized window, must not be hidden, and gives way to
 * a question that waits for an answer; otherwise the event has no effects.
 */
import { isAsking } from "app/frame/modal/core";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

regEventFx("help-menu/open", ({ db, read }) => {
  const offered = read("window/size-class") === "desktop" && !read("help-menu/hidden") && !isAsking(db);
  return offered ? { dispatch: ["popover/open", "help-menu"] } : undefined;
});

regEventDb("shortcuts-panel/set-query", (db, shortcutsQuery) => ({ ...db, shortcutsQuery }));
regSub("shortcuts-panel/query", ({ select }) => select((db) => db.shortcutsQuery));
