/*
 * Turns the store's state into the rows of the command palette. Callers use listOf, which has
 * plainList pick a builder by the list's id and then adds the search phrase to the rows. The two
 * root lists gather command ids in display order, resolve them to entries through offered, and add
 * searchItems. The other lists come from the subLists table, which offered consults too, so a
 * command and the list behind it can't disagree about being empty.
 */
import { alignCommands, arrangeCommands, positionCommands } from "app/editor/commands/catalogue";
import { commandEntries } from "app/editor/commands/core";
import { t } from "app/editor/commands/texts";
import type { QuickMenuEntry, QuickMenuList, QuickMenuListId } from "app/frame/quick-menu/core";
import { editorRootCommands, slideCommands, when } from "app/frame/quick-menu/editor-commands";
import {
  applyStyleEntries,
  assignEntries,
  documentEntries,
  folderEntries,
  slideEntries,
  slideStatusEntries,
  workspaceEntries,
} from "app/frame/quick-menu/entries";
import { featureFlagList } from "app/frame/quick-menu/flags";
import { entry } from "lib/config";
import { isLocked } from "model/block/core";
import { type Inputs, isRegistered, type Read } from "store/subs";

const idsOf = (rows: readonly (readonly [string, unknown])[]) => rows.map(([id]) => id);

/**
 * Closes both root lists. One slide id gives the link command, two or more give the select
 * command, and none gives neither.
 */
function generalEntries(read: Read): readonly string[] {
  const slides = read("quick-menu/slide-ids").length;
  return [
    ...when(slides === 1, "slides/copy-link"),
    ...when(slides > 1, "slides/select"),
    "shortcuts-panel/open",
    "app-theme/toggle-dark-mode",
    ...when(read("support-chat/available"), "support/contact"),
    ...when(
      entry("expose_feature_flags"),
      "sub-command/feature-flags",
      "dev-panel/toggle",
      "dev-panel/toggle-minimized",
      "app-update/simulate-available",
    ),
  ];
}

/**
 * A mixed selection gets both commands: locks of [true, false] yield lock, then unlock. An empty
 * selection yields neither, as includes finds nothing in an empty array.
 */
function lockEntries(read: Read): readonly string[] {
  const locks = read("editor/selected-entities").map(isLocked);
  return [
    ...when(locks.includes(false), "editor/lock-position"),
    ...when(locks.includes(true), "editor/unlock-position"),
  ];
}

/**
 * The first selected entity alone decides, whatever else is selected with it. With nothing
 * selected the list is empty, and a group gets only the arrange list.
 */
function blockActionEntries(read: Read): readonly string[] {
  const [first] = read("editor/selected-entities");
  if (!first) return [];
  if (first.kind === "group") return ["sub-command/arrange"];
  const isBackground = read("editor/selection-kind") === "background-image";
  // Spread in below only when the first entity is an image; for other types this choice has no
  // effect.
  const replacing = isBackground
    ? ["background/replace", "background/unset", "background/remove"]
    : ["media-picker/open"];
  return [
    "sub-command/arrange",
    ...when(first.type === "image", "background/set", "sub-command/position", ...replacing),
    ...when(first.type === "shape" && first.shapeType === "rectangle", "sub-command/position"),
    "editor/duplicate-selection",
  ];
}

/** Nothing leads to an empty list. */
function offered(read: Read, ids: readonly string[]): readonly QuickMenuEntry[] {
  // An id without a row in subLists gives undefined, which is not 0, so ordinary commands and the
  // feature flags stay. For an id with a row the whole sub-list is built just to learn its length,
  // so those builders should stay cheap and free of side effects. subLists is declared further
  // down, which works because this runs only after the module has loaded.
  return commandEntries(read, ids).filter(({ id }) => subLists[id as QuickMenuListId]?.(read).length !== 0);
}

/** What the command palette offers for the present selection. */
function editorRootList(read: Read): QuickMenuList {
  const { blocks, groups } = read("editor/selection");
  const slide = read("editor/current-slide");
  // Without a current slide both slide conditions come out false. The two subscriptions behind
  // isRegistered are read only once they are registered; otherwise the value is false.
  const ids = editorRootCommands({
    selectedSlides: read("editor/selected-slide-ids").size,
    selectedBlocks: blocks.length,
    selectedGroups: groups.length,
    styledBlocks: read("editor/styled-blocks").length,
    typing: read("editor/typing"),
    hasBackgroundImage: slide?.backgroundImage !== undefined,
    slideSkipped: slide?.visibility === "hidden",
    inCall: isRegistered("live-collab/in-call") && read("live-collab/in-call"),
    notifications: isRegistered("notifications/enabled") && read("notifications/enabled"),
    blockActions: blockActionEntries(read),
    lock: lockEntries(read),
    general: generalEntries(read),
  });
  // These can be found by searching but are not added to the visible commands. They need at least
  // one block or group, while the slide commands below are searched regardless.
  const forSelection = when(
    blocks.length + groups.length > 0,
    ...idsOf([...arrangeCommands, ...alignCommands, ...positionCommands]),
    "editor/ungroup",
    "editor/tidy",
    "editor/duplicate-selection",
    "editor/delete-selection",
  );
  return {
    commands: offered(read, ids),
    searchItems: [
      ...offered(read, [...forSelection, ...slideCommands]),
      ...workspaceEntries(read),
      ...folderEntries(read),
      ...slideEntries(read),
      ...slideStatusEntries(read, { showAction: true }),
      ...assignEntries(read),
      ...applyStyleEntries(read),
      ...documentEntries(read),
    ],
    hint: t("palette/hint"),
  };
}

function dashboardRootList(read: Read): QuickMenuList {
  const workspace = read("workspace/current");
  // The strict comparison matters: without a workspace the value is undefined, so the person
  // counts as no member and gets none of the creating commands.
  const isMember = workspace?.guest === false;
  const ids = [
    ...when(isMember, "dashboard/create-presentation", "templates/new-presentation", "importer/open"),
    "sub-command/open-folder",
    ...when(isMember, "private-space/open"),
    "sub-command/open-document",
    ...when(isMember, "templates/create-template", "library/open"),
    "sub-command/switch-workspace",
    ...when(isMember, "dashboard/create-folder", "dashboard/create-private-folder"),
    "account-settings/open",
    ...when(workspace?.role === "owner" || workspace?.role === "admin", "workspace/members"),
    ...generalEntries(read),
  ];
  return {
    commands: offered(read, ids),
    searchItems: [
      ...documentEntries(read),
      ...workspaceEntries(read),
      ...folderEntries(read),
      ...commandEntries(read, ["shared-folder/invite", "shared-folder/leave"]),
    ],
    hint: t("palette/dashboard-hint"),
  };
}

/**
 * A builder here both fills its list and lets offered hide the command that leads to it, so a new
 * sub-list that can be empty belongs in this table. The feature flags have no row because their
 * builder takes the whole state instead of read; plainList handles them.
 */
const subLists: Partial<Record<QuickMenuListId, (read: Read) => readonly QuickMenuEntry[]>> = {
  "sub-command/assign": assignEntries,
  "sub-command/slide-status": slideStatusEntries,
  "sub-command/go-to-slide": slideEntries,
  "sub-command/apply-style": applyStyleEntries,
  "sub-command/align": (read) => commandEntries(read, idsOf(alignCommands)),
  "sub-command/arrange": (read) => commandEntries(read, idsOf(arrangeCommands)),
  "sub-command/position": (read) => commandEntries(read, idsOf(positionCommands)),
  "sub-command/open-document": documentEntries,
  "sub-command/open-folder": folderEntries,
  "sub-command/switch-workspace": workspaceEntries,
};

/**
 * The root lists and the flags are matched before the table is asked. An undefined id, or one
 * without a row, ends as an empty list rather than an error.
 */
function plainList({ read, select }: Inputs, id: QuickMenuListId | undefined): QuickMenuList {
  if (id === "document") return editorRootList(read);
  if (id === "dashboard") return dashboardRootList(read);
  if (id === "sub-command/feature-flags") return featureFlagList(select((db) => db));
  return { commands: (id && subLists[id]?.(read)) ?? [] };
}

/**
 * An entry with action "Open" and label "Sales" gets the phrase "Open Sales". One without an
 * action is returned as the same object.
 */
const withPhrase = (entry: QuickMenuEntry): QuickMenuEntry =>
  entry.action ? { ...entry, phrase: `${entry.action} ${entry.label}` } : entry;

/**
 * Other fields, such as the hint, pass through untouched. searchItems stays undefined for a list
 * that has none, which keeps it distinct from an empty search.
 */
export function listOf(inputs: Inputs, id: QuickMenuListId | undefined): QuickMenuList {
  const { commands, searchItems, ...list } = plainList(inputs, id);
  return { ...list, commands: commands.map(withPhrase), searchItems: searchItems?.map(withPhrase) };
}
