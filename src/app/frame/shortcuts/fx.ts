import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

regEventFx("help-menu/open", ({ db, read }) => {
  const offered = read("window/size-class") === "desktop" && !read("help-menu/hidden") && db.modals.length === 0;
  return offered ? { dispatch: ["popover/open", "help-menu"] } : undefined;
});

regEventDb("shortcuts-panel/set-query", (db, shortcutsQuery) => ({ ...db, shortcutsQuery }));
regSub("shortcuts-panel/query", ({ select }) => select((db) => db.shortcutsQuery));
