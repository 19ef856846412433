// What a right click on the canvas offers. Each menu is put together at the moment of the click.
import { alignMenuItems, arrangeMenuItems, type CommandItem, distributeMenuItems } from "app/editor/commands/menus";
import { t } from "app/editor/operations/texts";
import { isAvailable } from "app/frame/available";
import { filterMenu, type MenuItem, separator } from "app/frame/menu/core";
import { showContextMenu } from "components/frame/context-menu/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { entry } from "lib/config";
import { isLocked } from "model/block/core";
import type { BlockId, EntityId, GroupId } from "model/types";
import type { AppEvent } from "store/registry";
import { readSub } from "store/subs";

type Click = Parameters<typeof showContextMenu>[0];
/**
 * A condition in front of an item leaves false or undefined when it fails; show drops both.
 */
type Entry = CommandItem | false | undefined;

const via = { via: "context-menu" } as const;

const item = (label: string, iconName: IconName, dispatchEvent: AppEvent, accelerator?: string): CommandItem => ({
  label,
  iconName,
  dispatchEvent,
  accelerator,
});

/**
 * The class does double duty: drawn looks for it to give the icon its error colour.
 */
const destructive = (one: CommandItem): CommandItem => ({ ...one, itemClass: ["action-delete"] });
/**
 * Browsers may allow clipboard access only during a user's gesture, so these events must be
 * dispatched within the click and not later.
 */
const inGesture = (one: CommandItem): CommandItem => ({ ...one, dispatchSync: true });

/**
 * Cut, copy and paste are functions because the selection's menu and the canvas menu both use
 * them, and the labels are looked up when a menu is built.
 */
const cutItem = () =>
  inGesture(item(t("operations/cut"), "scissors-outline", ["editor/cut-selection", via], "CmdOrCtrl+X"));
const copyItem = () =>
  inGesture(item(t("operations/copy"), "copy-outline", ["editor/copy-selection", via], "CmdOrCtrl+C"));
const pasteItem = () => inGesture(item(t("operations/paste"), "paste-outline", ["editor/paste"], "CmdOrCtrl+V"));

/**
 * Swaps the icon's name for a drawn icon, going down into submenus; everything else is passed on
 * unchanged.
 */
function drawn({ iconName, submenu, ...rest }: CommandItem): MenuItem {
  const className = rest.itemClass?.includes("action-delete") ? "error" : undefined;
  return {
    ...rest,
    submenu: submenu?.map(drawn),
    iconView: iconName && <SvgIcon name={iconName} className={className} />,
  };
}

/** Without entries not even the browser's menu opens. */
function show(click: Click, entries: readonly Entry[]): void {
  const all = entries.flatMap((one) => (one ? drawn(one) : []));
  // Entries without an event, such as the parent of a submenu, pass this test. Others stay if
  // isAvailable accepts the event's name, which is the first element of the tuple.
  const items = filterMenu(all, ({ dispatchEvent }) => !dispatchEvent || isAvailable(dispatchEvent[0]));
  click.preventDefault();
  click.stopPropagation();
  if (items.length > 0) showContextMenu(click, items);
}

/**
 * None of these events carries the id: they act on the selection, so callers must first make sure
 * that the clicked entity belongs to it. The id only decides between lock and unlock.
 */
function selectionEntries(id: EntityId): readonly Entry[] {
  // Read once for the whole menu. The entry for the order has no action of its own and depends on
  // "align".
  const actions = readSub("editor/available-actions");
  const clicked = readSub("editor/block", id);
  const lockTracking = { source: "canvas", via: "click" } as const;
  return [
    actions.has("group") && item(t("operations/group"), "command-group", ["editor/group", via], "CmdOrCtrl+G"),
    actions.has("ungroup") &&
      item(t("operations/ungroup"), "command-ungroup", ["editor/ungroup", via], "CmdOrCtrl+Shift+G"),
    separator,
    cutItem(),
    copyItem(),
    pasteItem(),
    item(t("operations/duplicate"), "duplicate", ["editor/duplicate-selection", via], "CmdOrCtrl+D"),
    destructive(item(t("operations/delete"), "trash", ["editor/delete-selection", via], "Backspace")),
    separator,
    actions.has("align") && { label: t("operations/align"), iconName: "block-align-center", submenu: alignMenuItems() },
    actions.has("distribute") && {
      label: t("operations/distribute"),
      iconName: "block-distribute-horizontally",
      submenu: distributeMenuItems(),
    },
    actions.has("align") && { label: t("operations/order"), iconName: "stack", submenu: arrangeMenuItems() },
    separator,
    clicked && isLocked(clicked)
      ? item(t("operations/unlock"), "lock-unlocked", ["editor/unlock-position", lockTracking])
      : item(t("operations/lock"), "lock-locked", ["editor/lock-position", lockTracking]),
  ];
}

/**
 * The id is undefined when openGroupMenu finds no block in the selection; the entry is then false
 * and falls away.
 */
const inspectItem = (label: string, id: EntityId | undefined): Entry =>
  id !== undefined &&
  entry("context-menu-inspect-in-dev-panel") &&
  item(label, "target-outline", ["dev-panel/inspect-entity", id]);

function blockEntries(id: BlockId): readonly Entry[] {
  return [
    readSub("editor/available-actions").has("set-background") &&
      item(t("operations/set-background"), "image", ["editor/set-background-image", id, via]),
    separator,
    ...selectionEntries(id),
    separator,
    inspectItem(t("operations/inspect-block"), id),
  ];
}

/** A block that isn't selected has no menu, and one that is being edited keeps right clicks for itself. */
export function openBlockMenu(click: Click, id: BlockId): void {
  // Passes an empty list instead of returning early, so that show still stops the click.
  const state = readSub("editor/block-state", id);
  show(click, state === undefined || state === "editing" ? [] : blockEntries(id));
}

export function openGroupMenu(click: Click, id: GroupId): void {
  const { groups, blocks } = readSub("editor/selection");
  const inspecting = [
    inspectItem(t("operations/inspect-group"), id),
    inspectItem(t("operations/inspect-block"), blocks[0]),
  ];
  // Needs the group itself to be selected, by the same rule as for blocks.
  show(click, groups.includes(id) ? [...selectionEntries(id), ...inspecting] : []);
}

/** For the handles, which may have come under the pointer just now. */
export function openSelectionMenu(click: Click): void {
  const { groups, blocks } = readSub("editor/selection");
  // A group wins where both kinds are selected, and only the first one is passed on, since the
  // entries act on the whole selection anyway. With nothing selected the click is left alone, and
  // the browser's menu may open.
  if (groups[0]) openGroupMenu(click, groups[0]);
  else if (blocks[0]) openBlockMenu(click, blocks[0]);
}

function backgroundEntry(): Entry {
  // Without a current slide this also offers to add a background. Once there is one, its actions
  // move into a submenu.
  if (!readSub("editor/current-slide")?.backgroundImage)
    return item(t("operations/add-background"), "image", ["media-picker/open", "add-background", via]);
  return {
    label: t("operations/background"),
    iconName: "image",
    submenu: [
      item(t("operations/background-to-front"), "bring-front", ["editor/unset-background-image", via]),
      item(t("operations/replace-background"), "replace", ["media-picker/open", "replace-background", via]),
      destructive(item(t("operations/delete"), "trash", ["editor/delete-background-image", via])),
    ],
  };
}

export function openCanvasMenu(click: Click): void {
  // Taking the event away does more than disable the entry: without one it passes the filter in
  // show, so cut and copy keep their places in grey whatever is available.
  const off = (one: CommandItem): CommandItem => ({
    ...one,
    dispatchEvent: undefined,
    enabled: false,
    itemClass: ["disabled"],
  });
  show(click, [off(cutItem()), off(copyItem()), pasteItem(), separator, backgroundEntry()]);
}
