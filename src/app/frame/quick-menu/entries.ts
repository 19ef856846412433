// Entries for the things that a person can name: workspaces, folders, presentations, slides, people and styles.
import type { FolderNode } from "app/dashboard/core";
import { t } from "app/editor/commands/texts";
import { slideStatusKeys } from "app/editor/shortcuts";
import { slideStatusIcon, slideStatusLabel } from "app/editor/subs";
import type { QuickMenuEntry } from "app/frame/quick-menu/core";
import type { SlideStatus } from "model/types";
import type { Read } from "store/subs";

type Entries = readonly QuickMenuEntry[];

/** Without the one whose dashboard shows. */
export function workspaceEntries(read: Read): Entries {
  const route = read("router/current-route")?.name;
  // On other pages this stays undefined, so the current workspace is listed too and leads back to
  // its dashboard.
  const shown = route === "dashboard" || route === "guest-workspace" ? read("workspace/current-id") : undefined;
  return read("workspaces/list")
    .filter(({ workspaceId }) => workspaceId !== shown)
    .map(({ workspaceId, guest, name, picture, color }) => ({
      id: [guest ? "switch-guest-workspace" : "switch-workspace", workspaceId],
      action: t("command/switch-to"),
      label: name,
      type: "workspace",
      avatar: { name, picture, color },
    }));
}

/**
 * Each folder comes before what lies in it: a with the children b and d, where b holds c, gives a,
 * b, c, d.
 */
const withDescendants = (folder: FolderNode): readonly FolderNode[] => [
  folder,
  ...folder.children.flatMap(withDescendants),
];

/**
 * The workspace's folders come first, then the private and the shared ones; a space whose tree
 * isn't there counts as empty. A folder's emoji takes the place of the icon.
 */
export function folderEntries(read: Read): Entries {
  return (["workspace", "private", "shared"] as const)
    .flatMap((space) => read("dashboard/folder-tree", space) ?? [])
    .flatMap(withDescendants)
    .map(({ id, emoji, displayName }) => ({
      id: ["open-folder", id],
      action: t("command/open"),
      label: displayName,
      type: "folder",
      emoji,
      iconName: emoji ? undefined : "command-folder",
    }));
}

/** The last changed first. */
export function documentEntries(read: Read): Entries {
  const open = read("document/current-id");
  // `filter` makes a new array, so sorting in place doesn't disturb the subscription's value. A
  // presentation without a date counts as 0 and goes to the end.
  return read("dashboard/location-entries", "dashboard")
    .filter(({ documentId }) => documentId !== open)
    .sort((a, b) => (b.updatedAt ?? 0) - (a.updatedAt ?? 0))
    .map(({ documentId, name }) => ({
      id: ["open-document", documentId],
      action: t("command/open"),
      label: name || t("frame/untitled"),
      type: "presentation",
      iconName: "command-presentation",
    }));
}

/**
 * Slides are counted from 1 for people: the one at index 2 is labelled "3" and is also found by
 * "#3".
 */
export function slideEntries(read: Read): Entries {
  return read("document/slide-ids").map((id, index) => ({
    id: ["slide", id],
    action: t("command/go-to"),
    label: String(index + 1),
    searchAlias: `#${index + 1}`,
    iconName: "command-presentation",
  }));
}

/**
 * The event carries the slides as they are when the list is built, and not when the entry is
 * chosen.
 */
export function slideStatusEntries(read: Read, options: { readonly showAction?: boolean } = {}): Entries {
  return (Object.keys(slideStatusKeys) as SlideStatus[]).map((status) => ({
    id: ["slide-status", status],
    action: options.showAction ? t("command/set-status") : undefined,
    label: slideStatusLabel(status),
    iconName: slideStatusIcon(status),
    shortcut: `! ${slideStatusKeys[status]}`,
    event: ["slides/set-status", status, read("quick-menu/slide-ids")],
  }));
}

/** Whoever has all of the slides already isn't offered again. */
export function assignEntries(read: Read): Entries {
  const slideIds = read("quick-menu/slide-ids");
  // A slide that nobody has adds `undefined` to the set. If Ada has one of two slides and nobody
  // the other, the size is 2 and she is still offered, since she can take the rest. If she has
  // both, the size is 1 and she is left out.
  const assigned = new Set(slideIds.map((id) => read("slide/resolved", id)?.assignee));
  const entries = read("slide/assignee-options")
    .filter((person) => person !== undefined)
    .filter(({ editorId }) => assigned.size > 1 || !assigned.has(editorId))
    .map(
      ({ editorId, name, picture, color }): QuickMenuEntry => ({
        id: ["assign", editorId],
        action: t("command/assign"),
        label: name,
        avatar: { name, picture, color },
        event: ["slides/set-assignee", editorId, slideIds],
      }),
    );
  // Without the `undefined` of free slides, what remains are the people who can be unassigned; if
  // there are none, the entry for it is left out.
  const assignees = [...assigned].filter((id) => id !== undefined);
  if (assignees.length === 0) return entries;
  const [first = ""] = assignees;
  // The person is looked up only if a single one is assigned. With two or more, the entry speaks
  // of all of them and its label stays empty.
  const only = assignees.length === 1 ? read("slide/assignee", first) : undefined;
  const name = only?.name ?? "";
  const unassign: QuickMenuEntry = {
    id: "unassign",
    iconName: "unassigned",
    action: t(only ? "command/unassign" : "command/unassign-all"),
    label: only && only.editorId === read("workspace/current-editor-id") ? t("command/you", { name }) : name,
    event: ["slides/set-assignee", undefined, slideIds],
  };
  // Unassigning stands above the people to choose from.
  return [unassign, ...entries];
}

/** The presentation's own, then those of the workspace that it hasn't taken yet. */
export function applyStyleEntries(read: Read): Entries {
  const slideIds = read("quick-menu/slide-ids");
  const own = read("styles/all");
  // Holds the ids of the presentation's styles and those of the workspace styles they are linked
  // to. An own style s1 with the `workspaceStyleId` w1 thus keeps w1 from being listed a second
  // time.
  const taken = new Set(own.flatMap(({ id, workspaceStyleId }) => [id, workspaceStyleId]));
  const published = read("styles/workspace").filter(({ id }) => !taken.has(id));
  // The event depends on whether the very same object is in `own`, so the styles mustn't be copied
  // before this point.
  return [...own, ...published].map((style) => ({
    id: ["apply-style", style.id],
    action: t("command/apply"),
    label: style.name ?? "",
    type: "style",
    style,
    event: [own.includes(style) ? "styles/apply" : "styles/apply-workspace-style", style.id, slideIds],
  }));
}
