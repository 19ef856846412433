import type { NativeMenuItem } from "api/shell";
import type { Children } from "views";

/** Item of every menu: application menu, context menus, popovers. A separator has only its type. */
export interface MenuItem extends Omit<NativeMenuItem, "submenu"> {
  readonly submenu?: readonly MenuItem[];
  /** In place of `icon`, where the page draws the menu. */
  readonly iconView?: Children;
  /** The event runs inside the person's gesture, as the clipboard needs it. */
  readonly dispatchSync?: boolean;
  /** For items without event, where the page draws the menu. */
  readonly onChoose?: () => void;
  /** "action-delete": it destroys something. */
  readonly itemClass?: readonly string[];
  readonly testId?: string;
}
