// Every command that has a name of its own: how it shows in the palette, and what it sends.
import "app/dashboard/preferences/subscriptions";
import { insertions } from "app/editor/commands/insertions";
import { alignMenuItems, arrangeMenuItems, type CommandItem } from "app/editor/commands/menus";
import { t } from "app/editor/commands/texts";
import type { PlacementArea } from "app/editor/operations/arrange";
import type { SelectionAction } from "app/editor/subs";
import type { QuickMenuEntry } from "app/frame/quick-menu/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { IconName } from "components/kit/icon/types";
import { routeParam } from "lib/router";
import { isLocked } from "model/block/core";
import type { BlockId, DocumentId, SlideId } from "model/types";
import type { EventId } from "store/events";
import type { AppEvent } from "store/registry";
import type { Read } from "store/subs";

/** What a command acts on. Commands of the editor are only asked for while that shows. */
export interface Scene {
  readonly read: Read;
  readonly tracking: TrackingDetails;
  readonly documentId: DocumentId;
  /**
   * Can be empty. Most slide commands pass the list on as it is; "slides/copy-link" takes its
   * first id and sends nothing when there is none.
   */
  readonly slideIds: readonly SlideId[];
}

/**
 * A palette entry's `id` and `event` are left out: the id is the key in `commands`, and the events
 * are worked out from a scene each time they are asked for.
 */
export interface Command extends Omit<QuickMenuEntry, "id" | "event"> {
  /** None: it can't run now. */
  readonly events: (scene: Scene) => readonly AppEvent[];
  /** The feature behind an event that any modal or panel shares. */
  readonly needs?: EventId;
}

/**
 * The pair that the Map constructor takes, so that the lists below can be spread straight into
 * `commands`.
 */
type Row = readonly [id: string, Command];
type Label = Parameters<typeof t>[0];

/**
 * Builds the common kind of row, where one key is both the id and the label's key, and at most one
 * event is sent. `more` is spread last, so it can add a shortcut or `needs`, or replace `events`
 * altogether, as `onBackground` does.
 */
function row(
  id: Exclude<Label, "command/you">,
  iconName: IconName,
  event: (scene: Scene) => AppEvent | false | undefined,
  more?: Partial<Command>,
): Row {
  function events(scene: Scene): readonly AppEvent[] {
    const one = event(scene);
    // Anything falsy becomes an empty list, which means that the command can't run now. That is
    // why rows can write `condition && [event]`.
    return one ? [one] : [];
  }
  return [id, { label: (t as (key: Label) => string)(id), iconName, events, ...more }];
}

/**
 * The icon, then the shortcut if there is one. `satisfies` checks the icon names but keeps the
 * exact keys, which `row` needs as label keys.
 */
const subLists = {
  "sub-command/assign": ["assign-outline", "a"],
  "sub-command/slide-status": ["status", "!"],
  "sub-command/go-to-slide": ["command-presentation"],
  "sub-command/apply-style": ["new-style"],
  "sub-command/align": ["block-align-center"],
  "sub-command/arrange": ["stack"],
  "sub-command/position": ["move"],
  "sub-command/open-document": ["command-presentation", "o"],
  "sub-command/open-folder": ["command-folder", "g"],
  "sub-command/switch-workspace": ["command-workspace"],
  "sub-command/feature-flags": ["feature-flags"],
} satisfies Record<string, readonly [IconName, string?]>;

const subCommands = (Object.keys(subLists) as (keyof typeof subLists)[]).map((id) => {
  // The tuples have one or two members; the cast gives them one type, with the shortcut undefined
  // where it is missing.
  const [iconName, shortcut] = subLists[id] as readonly [IconName, string?];
  // The id is also the name of the list to push. `commandToEvents` looks for this event in first
  // place and then leaves the palette open.
  return row(id, iconName, () => ["quick-menu/push", id], { shortcut });
});

/**
 * The events take the slides before the tracking, except those that set a flag, which take its new
 * value first. Deleting also hands over an event for afterwards, within the tracking details. The
 * number toggle sends the opposite of what is shown at the time of asking.
 */
const slideCommands: readonly Row[] = [
  row("slides/duplicate", "duplicate", ({ slideIds, tracking }) => ["slides/duplicate", slideIds, tracking]),
  row("slides/delete", "trash", ({ slideIds, tracking }) => [
    "slides/delete",
    slideIds,
    { ...tracking, afterDelete: ["slides/offer-undo"] },
  ]),
  row("slides/copy", "copy-outline", ({ slideIds, tracking }) => ["slides/copy", slideIds, tracking]),
  row("slides/cut", "scissors-outline", ({ slideIds, tracking }) => ["slides/cut", slideIds, tracking]),
  row("slides/copy-link", "link", ({ slideIds: [id] }) => id !== undefined && ["slides/copy-link", id]),
  row("slides/select", "revoke", () => ["slides/select", new Set()]),
  row("slide/skip", "eye-off-outline", ({ slideIds, tracking }) => ["slides/set-skipped", true, slideIds, tracking]),
  row("slide/unskip", "eye", ({ slideIds, tracking }) => ["slides/set-skipped", false, slideIds, tracking]),
  row("slide-number/toggle", "list-generic", ({ read, slideIds }) => [
    "slides/set-number-shown",
    !read("slides/slide-numbers-shown"),
    slideIds,
  ]),
  row("slide-picker/open", "slide-plus", ({ tracking }) => ["slide-picker/open", tracking], { shortcut: "n" }),
  row("editor/add-slide", "slide-plus", ({ tracking }) => ["editor/add-slide", tracking], { shortcut: "shift n" }),
];

/**
 * The ids are "insert/" and the insertion's key, so "bar-chart" becomes "insert/bar-chart". A
 * chart has to name its feature in `needs`: all insertions send the same event, whose name alone
 * doesn't tell a chart from a text.
 */
const insertCommands = [...insertions].map(
  ([key, { label, iconName, block }]): Row => [
    `insert/${key}`,
    {
      action: t("command/add"),
      label,
      iconName,
      events: ({ tracking }) => [["editor/insert-block", block, tracking]],
      needs: block.type === "chart" ? "charts/insert-chart" : undefined,
    },
  ],
);

/**
 * Undefined both when there is no current slide and when the slide has no background image.
 */
const backgroundOf = ({ read }: Scene): BlockId | undefined => read("editor/current-slide")?.backgroundImage;
const selectedImages = ({ read }: Scene) => read("editor/selected-blocks").filter(({ type }) => type === "image");
const can = ({ read }: Scene, action: SelectionAction) => read("editor/available-actions").has(action);

/**
 * For rows that run only while the slide has a background image. The event given to `row` is a
 * dummy that `more` replaces, because `row` itself can send one event at most and unsetting sends
 * two.
 */
function onBackground(id: Label & `background/${string}`, iconName: IconName, events: Command["events"]): Row {
  return row(id, iconName, () => undefined, { events: (scene) => (backgroundOf(scene) ? events(scene) : []) });
}

/**
 * In "background/unset" both events are built before either is sent. The id of the background is
 * therefore read while the slide still has it, and the second event can select the block that the
 * first one sets free.
 */
const backgroundCommands: readonly Row[] = [
  row("background/set", "image", (scene) => {
    // With several images selected, the first is the one to become the background, provided that
    // the action is available for the selection.
    const [image] = selectedImages(scene);
    return image && can(scene, "set-background") && ["editor/set-background-image", image.id, scene.tracking];
  }),
  row("background/add", "bg-image-empty", ({ tracking }) => ["media-picker/open", "add-background", tracking]),
  onBackground("background/unset", "bg-image-detach", (scene) => [
    ["editor/unset-background-image", scene.tracking],
    ["editor/select", { blocks: [backgroundOf(scene) ?? ""] }],
  ]),
  onBackground("background/replace", "replace", ({ tracking }) => [
    ["media-picker/open", "replace-background", tracking],
  ]),
  onBackground("background/remove", "bg-image-remove", ({ tracking }) => [
    ["editor/delete-background-image", tracking],
  ]),
];

/**
 * Four halves, six thirds, four quarters and two full spans: 16 areas. `as const` keeps each name
 * a literal, such as "left-half", so that the compiler can check it against `PlacementArea`.
 */
const areas: readonly PlacementArea[] = [
  ...(["left", "right", "top", "bottom"] as const).map((side) => `${side}-half` as const),
  ...(["top", "middle", "bottom", "left", "center", "right"] as const).map((side) => `${side}-third` as const),
  ...(["topleft", "topright", "bottomleft", "bottomright"] as const).map((corner) => `${corner}-quarter` as const),
  "full-width",
  "full-height",
];

/** For one image or a rectangle; the slide's background is made a block again first. */
function placing(scene: Scene, area: PlacementArea): readonly AppEvent[] {
  const images = selectedImages(scene);
  const [first] = scene.read("editor/selected-blocks");
  const isRectangle = first?.type === "shape" && first.shapeType === "rectangle";
  // A single image wins even if other blocks are selected with it. With no image or several, only
  // the first selected block counts, and only if it is a rectangle: a rectangle followed by two
  // images gives the rectangle, two images followed by a rectangle give nothing.
  const block = images.length === 1 ? images[0] : isRectangle ? first : undefined;
  // No events for a locked block, so the palette doesn't offer to place it.
  if (!block || isLocked(block)) return [];
  const place: AppEvent = ["editor/place-in-area", [block.id], area];
  // Both events are built from the same id, so placing relies on the image keeping its id when it
  // stops being the background.
  return block.id === backgroundOf(scene) ? [["editor/unset-background-image", scene.tracking], place] : [place];
}

/**
 * Each area's name is part of the id and of the label's key, so a new area needs a text under
 * "position/" as well.
 */
export const positionCommands = areas.map(
  (area): Row => [
    `position/${area}`,
    {
      action: t("command/place"),
      label: t(`position/${area}`),
      iconName: "move",
      events: (scene) => placing(scene, area),
    },
  ],
);

/** The last argument of these events says how they were started. */
function fromMenu(items: readonly CommandItem[]): readonly Row[] {
  return items.flatMap(({ label, iconName, accelerator, dispatchEvent }): readonly Row[] => {
    // Menu items without a label or an event have nothing to show or send, and the empty list
    // makes `flatMap` drop them.
    if (!label || !dispatchEvent) return [];
    // Cuts off the menu's own last argument, for which the scene's tracking is put in below. An
    // item whose event ended in real data would lose it here.
    const plain = dispatchEvent.slice(0, -1);
    // "CmdOrCtrl+Shift+G" becomes "mod+Shift+G", then "mod+shift+g", then "mod shift g". The
    // replacement comes before the lower-casing because it matches the exact case.
    const shortcut = accelerator?.replace("CmdOrCtrl", "mod").toLowerCase().replaceAll("+", " ");
    // Arranging waits on the action "align" too, as both menus go through here.
    const events: Command["events"] = (scene) =>
      can(scene, "align") ? [[...plain, scene.tracking] as unknown as AppEvent] : [];
    // The id is the event's name and its remaining arguments joined by slashes: a name "x/y" with
    // the argument "left" gives "x/y/left". Two items that differ only in their last argument
    // would get the same id.
    return [[plain.join("/"), { label, iconName, shortcut, events }]];
  });
}

/**
 * The menu items are read once, when the module loads. Only whether a command can run, and with
 * which tracking, is worked out for each scene.
 */
export const arrangeCommands = fromMenu(arrangeMenuItems());
export const alignCommands = fromMenu(alignMenuItems());

/**
 * Grouping, ungrouping and tidying look at the selection first and send nothing when it doesn't
 * suit. The other rows send their event whatever is selected. An id needn't be the event's name:
 * "click-to-add/text" sends "interaction/insert-on-click".
 */
const blockCommands: readonly Row[] = [
  row("click-to-add/text", "text", () => ["interaction/insert-on-click", "text"]),
  row("click-to-add/shape", "shape", () => ["interaction/insert-on-click", "shape"]),
  row("editor/group-selection", "command-group", (scene) => can(scene, "group") && ["editor/group", scene.tracking], {
    shortcut: "mod g",
  }),
  row("editor/ungroup", "command-ungroup", (scene) => can(scene, "ungroup") && ["editor/ungroup", scene.tracking], {
    shortcut: "mod shift g",
  }),
  row("editor/tidy", "tidy-new", ({ read, tracking }) => read("editor/tidy-state") && ["editor/tidy", tracking], {
    shortcut: "space",
  }),
  row("editor/lock-position", "lock-locked", ({ tracking }) => ["editor/lock-position", tracking]),
  row("editor/unlock-position", "lock-unlocked", ({ tracking }) => ["editor/unlock-position", tracking]),
  row("editor/duplicate-selection", "duplicate", ({ tracking }) => ["editor/duplicate-selection", tracking], {
    shortcut: "mod d",
  }),
  row("editor/delete-selection", "trash", ({ tracking }) => ["editor/delete-selection", tracking], {
    shortcut: "backspace",
  }),
  row("text-style/reset-blocks", "reset-style", ({ read }) => [
    "text-style/reset-blocks",
    read("editor/styled-blocks").map(({ id }) => id),
    "quick-menu",
  ]),
  row("media-picker/open", "replace", ({ tracking }) => ["media-picker/open", "replace-media", tracking]),
];

const isFollowed = ({ read, documentId }: Scene) => read("subscriptions/subscribed", documentId);

/**
 * `change` completes the event's name. The two rows that use this test `isFollowed` in opposite
 * ways, so for one scene just one of them has an event to send.
 */
const following = (change: "subscribe" | "unsubscribe", { documentId, tracking }: Scene): AppEvent => [
  `subscriptions/${change}`,
  documentId,
  tracking,
];

/**
 * Undo and redo are offered only while their count for this document is above 0; at 0 the
 * comparison gives false and `row` turns that into no events. Most of the others need nothing but
 * the document's id or the tracking.
 */
const documentCommands: readonly Row[] = [
  row("presenting/start", "play", ({ tracking }) => ["presenting/start", tracking], { shortcut: "mod shift f" }),
  row("share-dialog/open", "shared", ({ documentId, tracking }) => ["share-dialog/open", { ...tracking, documentId }]),
  row("comments/open", "comments-bubble", () => ["comments/open"], { shortcut: "alt c" }),
  row(
    "history/undo",
    "undo-arrow",
    ({ read, documentId, tracking }) => read("undo/count", documentId) > 0 && ["history/undo", tracking],
    { shortcut: "mod z" },
  ),
  row(
    "history/redo",
    "arrow-round-right",
    ({ read, documentId, tracking }) => read("redo/count", documentId) > 0 && ["history/redo", tracking],
    { shortcut: "mod shift z" },
  ),
  row("document/start-renaming", "rename", ({ documentId }) => ["document/start-renaming", documentId]),
  row("document/duplicate", "duplicate", ({ documentId, tracking }) => [
    "document/duplicate",
    { documentId },
    tracking,
  ]),
  row("document/copy-link", "link", ({ documentId }) => ["document/copy-link", documentId]),
  row("live-collab/leave", "phone-call", ({ documentId }) => ["live-collab/leave", documentId]),
  row("tabs/go-to-dashboard", "dashboard-inactive", () => ["tabs/go-to-dashboard"]),
  row("pdf/export", "export-pdf", ({ tracking }) => ["pdf/export", tracking]),
  row("pptx/export", "ppt-file", ({ tracking }) => ["pptx/export", tracking]),
  row("subscriptions/subscribe", "bell", (scene) => !isFollowed(scene) && following("subscribe", scene)),
  row("subscriptions/unsubscribe", "bell-inactive", (scene) => isFollowed(scene) && following("unsubscribe", scene)),
];

/**
 * The folder's id if the current route has the given name, otherwise undefined. Inviting asks for
 * a private folder and leaving for a shared one, so the two are never offered on the same route.
 */
function folderShown({ read }: Scene, routeName: "private-folder" | "shared-folder") {
  const route = read("router/current-route");
  return route?.name === routeName ? routeParam(route, "folderId") : undefined;
}

/**
 * "n" and "shift n" are also the shortcuts of two slide commands, so a list with the ids of both
 * groups would show the same shortcut twice. Rows that open a modal or go to a route name their
 * feature in `needs` where the event's name alone says too little.
 */
const workspaceCommands: readonly Row[] = [
  row(
    "dashboard/create-presentation",
    "plus",
    ({ tracking }) => ["dashboard/create-presentation", undefined, tracking],
    {
      shortcut: "n",
    },
  ),
  row(
    "templates/new-presentation",
    "templates",
    ({ tracking }) => ["templates/new-presentation", undefined, tracking],
    {
      shortcut: "shift n",
    },
  ),
  row("importer/open", "ppt-file", () => ["modal/open", "pptx-importer", {}], { needs: "importer/import-pptx" }),
  row("templates/create-template", "save-template", ({ tracking }) => ["modal/open", "create-template", tracking], {
    shortcut: "t",
    needs: "templates/create-template",
  }),
  row(
    "library/open",
    "library",
    ({ read }) => {
      // Read when the command is asked for, not when the module loads, so the route follows a
      // change of workspace.
      const params = { workspaceId: read("workspace/current-id") ?? "", libraryFolderKey: "templates" };
      return ["router/navigate", { name: "library", params }];
    },
    { needs: "library/upload-files" },
  ),
  row("private-space/open", "private-folder-outline-medium", () => ["router/navigate-to-route", "private-space"]),
  row("dashboard/create-folder", "folder", ({ tracking }) => ["dashboard/create-folder", undefined, tracking], {
    shortcut: "f",
  }),
  row("dashboard/create-private-folder", "private-folder-outline-medium", ({ tracking }) => [
    "dashboard/create-folder",
    "private-space",
    tracking,
  ]),
  row("account-settings/open", "settings", () => ["modal/open", "account-settings", {}], {
    needs: "account-settings/delete-account",
  }),
  row("workspace/members", "members", () => ["router/navigate-to-route", "workspace-editors"], {
    needs: "workspace/invite-editor",
  }),
  row("shared-folder/invite", "add-members", (scene) =>
    folderShown(scene, "private-folder") ? ["shared-folder/open-invite"] : undefined,
  ),
  row("shared-folder/leave", "leave", (scene) => {
    // The folder on screen is the one to leave; its id goes along with the request.
    const folderId = folderShown(scene, "shared-folder");
    return folderId ? ["shared-folder/request-leave", folderId] : undefined;
  }),
];

/**
 * None of these looks at the scene to decide whether it can run, so in the palette only the
 * availability of their events matters.
 */
const generalCommands: readonly Row[] = [
  row("shortcuts-panel/open", "keyboard", ({ tracking }) => ["popover/open", "shortcuts-panel", tracking]),
  row("app-theme/toggle-dark-mode", "design", () => ["app-theme/toggle-dark-mode"]),
  row("support/contact", "contact-us", () => ["support/contact"]),
  row("dev-panel/toggle", "target-outline", () => ["dev-panel/toggle"]),
  row("dev-panel/toggle-minimized", "target-outline", () => ["dev-panel/toggle-minimized"]),
  row("app-update/simulate-available", "update", () => ["app-update/simulate-available"]),
];

/**
 * The ids have to differ across all the lists: with a repeated key, a Map keeps the later command
 * and drops the earlier one without a word.
 */
export const commands: ReadonlyMap<string, Command> = new Map([
  ...subCommands,
  ...slideCommands,
  ...insertCommands,
  ...backgroundCommands,
  ...positionCommands,
  ...arrangeCommands,
  ...alignCommands,
  ...blockCommands,
  ...documentCommands,
  ...workspaceCommands,
  ...generalCommands,
]);
