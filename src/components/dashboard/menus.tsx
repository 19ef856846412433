/*
 * Builds the menus for folders and presentations as plain data, and draws them behind an options
 * button. The builders turn what is allowed into items that each carry an event, and a common
 * filter drops those that don't apply. Since the items are data, other kinds of menu can use the
 * same lists. In the popover, the items are built when the rows are rendered, and a click sends
 * the item's event either at once or deferred.
 */
import { editorRoute } from "api/rules/routes";
import { hasRight } from "api/rules/workspace";
import type { DashboardEntry, FolderNode, SpaceRoot } from "app/dashboard/core";
import { type FolderAction, folderActions } from "app/dashboard/folders/core";
import { canTakeEntry } from "app/dashboard/trash/core";
import { notice } from "app/dashboard/writes";
import { isAvailable } from "app/frame/available";
import type { MenuItem } from "app/frame/menu/core";
import { canChoose } from "app/frame/menu/fx";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { canOpenExternally } from "app/services/platform";
import { t } from "components/dashboard/texts";
import { IconButton } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry as config } from "lib/config";
import type { DocumentId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { readSub } from "store/subs";
import type { Children, ClassName, View } from "views";

/**
 * The extra fields are spread last, so they can replace the label, icon or event as well as add to
 * them.
 */
export function menuItem(label: string, icon: IconName, dispatchEvent: AppEvent, more?: Partial<MenuItem>): MenuItem {
  return { label, iconView: <SvgIcon name={icon} />, dispatchEvent, ...more };
}

export const DESTROYS = { itemClass: ["action-delete"] };
/**
 * Copying has to happen within the click itself, because browsers may refuse the clipboard outside
 * a user's gesture. A deferred event could come too late.
 */
export const COPIES = { dispatchSync: true };

/**
 * The builders write their conditions inline, which leaves false or undefined in the list. Those
 * go first, so the check for whether an item can be chosen sees only real items.
 */
const offered = (items: readonly (MenuItem | false | undefined)[]) =>
  items.filter((item): item is MenuItem => !!item && canChoose(item));

/** For popovers and context menus alike. */
export function folderMenu(folder: FolderNode | SpaceRoot, details: TrackingDetails): readonly MenuItem[] {
  // A space root is a plain string and serves as its own id.
  const id = typeof folder === "string" ? folder : folder.id;
  const { source = "" } = details;
  // Moving to the top level keeps a private folder in the private space; anything else goes to
  // "home".
  const root = typeof folder !== "string" && folder.space === "private" ? "private-space" : "home";
  // Yields false for an action the folder doesn't allow. The test id follows the action's name
  // unless the extra fields override it, as sharing does.
  const item = (action: FolderAction, icon: IconName, event: AppEvent, more?: Partial<MenuItem>) =>
    folderActions(folder).includes(action) &&
    menuItem(t(`folder/${action}`), icon, event, { testId: `folder-menu-${action}`, ...more });
  // The order written here is the order in the menu, with the destructive actions last.
  return offered([
    item("create-presentation", "plus-small", ["dashboard/create-presentation", id, details]),
    item("create-subfolder", "add-folder-outline-small", ["dashboard/create-folder", id, details]),
    item("share-folder", "folder-share", ["modal/open", "share-folder", { folderId: id }], {
      testId: "folder-menu-share-subfolder",
    }),
    item("copy-folder-link", "link", ["dashboard/copy-folder-link", id], COPIES),
    item("edit-folder-name", "edit", ["dashboard/rename-folder", id, details]),
    item("move-folder", "folder-move", ["modal/open", "dashboard/move-folder-modal", { folderId: id, source }]),
    item("move-folder-top-level", "move", ["dashboard/request-move", { type: "folder", id, source }, root]),
    item("delete-folder", "trash", ["dashboard/delete-folder", id, details], DESTROYS),
    item("leave-shared-folder", "leave", ["shared-folder/request-leave", id], DESTROYS),
  ]);
}

/** By where the presentation lies and what this person may do. */
export function presentationMenu(entry: DashboardEntry, details: TrackingDetails): readonly MenuItem[] {
  const { documentId, shared, inSharedFolder } = entry;
  // Workspaces where this person is only a guest are left out, as they aren't offered as a
  // destination.
  const memberships = readSub("workspaces/list").filter(({ guest }) => !guest);
  const mayTake = canTakeEntry(getState(), entry);
  const isOwn = entry.space !== "shared";
  // Saving as a template needs all four: an own presentation, not already a template, the feature
  // available, and the right to manage templates.
  const mayConvert =
    isOwn &&
    entry.documentType !== "template" &&
    isAvailable("templates/convert") &&
    hasRight(readSub("workspace/current")?.role, "manage-templates", true);
  // One modal serves both uses, and the flag tells it whether to move the presentation or copy it.
  const toWorkspace = (copy: boolean): AppEvent => [
    "modal/open",
    "dashboard/change-workspace-modal",
    { documentId, copy },
  ];
  const moving: AppEvent = ["modal/open", "dashboard/move-presentation-modal", { documentId, source: details.source }];
  // The copy comes first in the list, which may be far from here.
  const onDone = (copyId: DocumentId) =>
    dispatch(
      notice({
        icon: "duplicate",
        message: t("card/duplicated", { name: entry.name || t("frame/untitled") }),
        target: editorRoute(readSub("workspace/current-id") ?? "", copyId),
      }),
    );
  // The callback travels inside the event and receives the copy's id, from which the notice builds
  // its link. Two items below use this same event under different labels.
  const duplicating: AppEvent = ["document/duplicate", { documentId, onDone }, details];
  // The label names the other side: the browser from within the desktop app, the app from within
  // the browser.
  const externally = t(config("desktop-app") ? "card/open-in-browser" : "card/open-in-app");
  // Changing workspace needs more than one membership, as there must be somewhere else to go.
  // Copying a shared presentation needs just one to receive it.
  return offered([
    isOwn && mayTake && menuItem(t("card/rename"), "rename", ["document/start-renaming", documentId]),
    mayTake && menuItem(t("card/move"), "folder-move", moving),
    isOwn && mayTake && memberships.length > 1 && menuItem(t("card/change-workspace"), "move", toWorkspace(false)),
    isOwn && menuItem(t("card/duplicate"), "duplicate", duplicating),
    inSharedFolder && mayTake && menuItem(t("card/duplicate-here"), "duplicate", duplicating),
    shared && memberships.length > 0 && menuItem(t("card/duplicate-shared"), "duplicate", toWorkspace(true)),
    mayConvert &&
      menuItem(t("card/save-template"), "save-template", [
        "modal/open",
        "convert-template",
        { documentId, ...details },
      ]),
    menuItem(
      t(inSharedFolder ? "card/copy-shared-link" : "card/copy-link"),
      "link",
      ["document/copy-link", documentId],
      COPIES,
    ),
    canOpenExternally() && menuItem(externally, "arrow-next", ["dashboard/open-externally", documentId]),
    mayTake &&
      menuItem(t("card/delete"), "trash", ["dashboard/request-delete-document", documentId, details], DESTROYS),
    shared && menuItem(t("card/leave"), "leave", ["dashboard/leave-presentation", documentId], DESTROYS),
  ]);
}

/**
 * An item's event takes precedence; its callback runs only when there is no event.
 */
function choose({ dispatchEvent, dispatchSync: atOnce, onChoose }: MenuItem): void {
  if (dispatchEvent) (atOnce ? dispatchSync : dispatch)(dispatchEvent);
  else onChoose?.();
}

/**
 * Labels serve as keys, so no two items of one menu may carry the same label. The function is
 * called on each render, which lets the items follow the current state and not the state when the
 * button was drawn.
 */
const MenuRows: View<{ items: () => readonly MenuItem[] }> = ({ items }) =>
  items().map((item) => (
    <Item
      key={item.label}
      className={item.itemClass}
      testId={item.testId}
      icon={item.iconView}
      title={item.label}
      onClick={() => choose(item)}
    />
  ));

interface OptionsMenuProps {
  /**
   * The prefix is part of the type, so a name without it doesn't compile.
   */
  readonly name: `dashboard/${string}`;
  /** Asked when it opens. */
  readonly items: () => readonly MenuItem[];
  /**
   * Drawn above the items, inside the same popover.
   */
  readonly header?: Children;
  /**
   * Changes both the icon and the size of the button.
   */
  readonly small?: boolean;
  readonly className?: ClassName;
  readonly testId: string;
}

/** The "…" button with its menu. */
export const OptionsMenu: View<OptionsMenuProps> = ({ name, items, header, small, className, testId }) => (
  <NamedPopover
    name={name}
    align="right"
    closeOnClick
    targetClassName={className}
    content={
      <>
        {header}
        <MenuRows items={items} />
      </>
    }
    trigger={
      <Tooltip label={t("action/more")} placement="top">
        <IconButton
          name={small ? "options-small-horizontal" : "dots"}
          className={[small && "small"]}
          testId={testId}
          aria-label={t("action/more")}
        />
      </Tooltip>
    }
  />
);

/** `source` tells the triggers of one folder apart. */
export const FolderOptionsTrigger: View<{ folder: FolderNode | SpaceRoot; source: string; small?: boolean }> = ({
  folder,
  source,
  small,
}) => (
  <OptionsMenu
    name={`dashboard/${source}/${typeof folder === "string" ? folder : folder.id}`}
    items={() => folderMenu(folder, { source, via: "menu" })}
    small={small}
    testId="folder-options-trigger"
  />
);
