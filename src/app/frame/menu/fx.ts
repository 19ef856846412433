/*
 * Gathers the config, the open document and what the editor has in hand into one MenuState, from
 * which menuTemplate builds the application menu. A menu handed to "menu/set-template" loses the
 * items that can't be chosen, is cut to the shell's fields and goes out as an effect. What the
 * context menu shows is held in the state beside it.
 */
import { filterMenu, type MenuItem } from "app/frame/menu/core";
import { shellMenuTemplate } from "app/frame/menu/native";
import { menuTemplate } from "app/frame/menu/template";
import { routeParam } from "lib/router";
import { regEventDb, regEventFx } from "store/events";
import { isRegistered, regSub } from "store/subs";

/**
 * An item that says nothing of `enabled` counts as one that can be chosen.
 */
export const canChoose = ({ enabled = true }: MenuItem): boolean => enabled;

/** The shell has no way to show an item as off, so it never hears of one that can't be chosen. */
export const forShell = (items: readonly MenuItem[]) => shellMenuTemplate(filterMenu(items, canChoose));

regEventFx("menu/set-template", (_, menu) => ({ "shell/send": ["menu/set-template", forShell(menu)] }));

regEventDb("context-menu/open", (db, contextMenu) => ({ ...db, contextMenu }));
// With nothing open the same state object comes back, so closing twice changes nothing.
regEventDb("context-menu/close", (db) => (db.contextMenu ? { ...db, contextMenu: undefined } : db));

regSub("context-menu/state", ({ select }) => select((db) => db.contextMenu));

regSub("menu/template", ({ select, read }) => {
  const config = select((db) => db.config);
  const documentOpen = select((db) => db.document !== undefined);
  const editing = documentOpen && read("page/context") === "editor";
  // The subscription may not be registered yet, so that is asked before it is read.
  const editsChart =
    editing && isRegistered("data-workbench/chart-id") && read("data-workbench/chart-id") !== undefined;
  return menuTemplate({
    appName: config.app_name,
    platform: config.platform,
    autoUpdating: config.auto_updating,
    documentOpen,
    editorDeletes: editsChart || (editing && read("editor/current-slide-id") !== undefined),
    onDashboard: select((db) => routeParam(db.route, "documentId") === undefined),
    helpUrls: { centre: config.help_center_uri, basics: config.learn_the_basics_uri, whatsNew: config.whats_new_uri },
  });
});
