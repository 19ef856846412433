import type { MenuItem } from "app/frame/menu/core";
import { forShell } from "app/frame/menu/fx";
import { send } from "app/services/shell-ipc";
import { MenuPopup } from "components/frame/context-menu/popup";
import { entry } from "lib/config";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export { MenuList } from "components/frame/context-menu/list";

/** At the pointer; no other menu opens for the click. `subject` can be marked while the menu is open. */
export function showContextMenu(
  event: Pick<MouseEvent, "clientX" | "clientY" | "preventDefault" | "stopPropagation">,
  items: readonly MenuItem[],
  subject?: string,
): void {
  event.preventDefault();
  event.stopPropagation();
  if (entry("native-context-menus")) send(["context-menu/show", forShell(items)]);
  else dispatch(["context-menu/open", { items, subject, x: event.clientX, y: event.clientY }]);
}

/** Draws the open menu; mounted once, and not where the system draws it. */
export const ContextMenu: View = () => {
  const menu = useSub("context-menu/state");
  return (
    menu && <MenuPopup key={`${menu.x} ${menu.y}`} {...menu} onClose={() => dispatchSync(["context-menu/close"])} />
  );
};
