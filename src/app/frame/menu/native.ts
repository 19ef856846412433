import type { NativeMenuItem } from "api/shell";
import type { MenuItem } from "app/frame/menu/core";

function shellItem({
  type,
  label,
  accelerator,
  checked,
  role,
  dispatchEvent,
  submenu,
  icon,
}: MenuItem): NativeMenuItem {
  const item = {
    type,
    label,
    accelerator,
    checked,
    role,
    dispatchEvent,
    submenu: submenu && shellMenuTemplate(submenu),
    // Only the statuses of slides have pictures that the shell can load.
    icon: dispatchEvent?.[0] === "slides/set-status" ? icon : undefined,
  };
  return Object.fromEntries(Object.entries(item).filter(([, value]) => value !== undefined));
}

/** The part of a menu that the shell reads. */
export function shellMenuTemplate(items: readonly MenuItem[]): readonly NativeMenuItem[] {
  return items.map(shellItem);
}
