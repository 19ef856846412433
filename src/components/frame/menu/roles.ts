import { filterMenu, type MenuItem } from "app/frame/menu/core";
import { isTyping } from "app/frame/shortcuts/dom";
import { t } from "app/services/l10n";
import { send } from "app/services/shell-ipc";
import type { MenuRole } from "host/types";
import { dispatch } from "store/events";

/** Only the system's own menu can do these. */
const systemRoles = ["services", "hide", "hideothers", "unhide", "startspeaking", "stopspeaking"] as const;

function isDrawn(role: MenuRole): role is Exclude<MenuRole, (typeof systemRoles)[number]> {
  return !systemRoles.some((other) => other === role);
}

function drawn(item: MenuItem): MenuItem {
  const { role, dispatchEvent, submenu } = item;
  const label = item.label ?? (role && isDrawn(role) ? t(`menu/${role}`) : undefined);
  if (submenu) return { ...item, label, submenu: submenu.map(drawn) };
  if (!role) return item;
  // Undo and redo have an event too: it is theirs unless a field is being typed in.
  const onChoose = () => (dispatchEvent && !isTyping() ? dispatch(dispatchEvent) : send(["menu/perform-role", role]));
  return { ...item, label, dispatchEvent: undefined, onChoose };
}

/** The template as the page can draw it: with a label and an action for every role. */
export function drawnMenu(template: readonly MenuItem[]): readonly MenuItem[] {
  const possible = filterMenu(template, ({ role }) => !role || isDrawn(role));
  return filterMenu(possible, ({ submenu }) => submenu?.length !== 0).map(drawn);
}
