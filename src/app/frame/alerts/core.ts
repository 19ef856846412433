/*
 * Describes notices as a union over their types and holds the two rules for them: on which kinds
 * of page a type may show, and how a notice enters the queue. Both functions are pure and leave
 * the state to their callers. A notice enters the queue whatever page is shown and is filtered
 * only when the queue is read, so one that is hidden now can appear after a change of page.
 */
import type { PageContext } from "app/frame/page/core";
import type { Alerts } from "store/registry";

/**
 * A short notice. `id` is the type unless given, and a second one takes the first one's place.
 * timeout: ms; without it the notice stays until it is closed.
 */
export type Alert = {
  /**
   * Each type is mapped to its own shape, and indexing by all the keys turns the map into a union.
   * A check of `type` therefore narrows the other fields to those that Alerts declares for it.
   */
  [Type in keyof Alerts]: { readonly type: Type; readonly id?: string; readonly timeout?: number } & Readonly<
    Alerts[Type]
  >;
}[keyof Alerts];

/**
 * The queue finds its notices by id, so the id has to be settled before a notice gets in.
 */
export type QueuedAlert = Alert & { readonly id: string };

/**
 * These sets are shared between the entries of the table below, so changing one changes every type
 * that uses it.
 */
const editor = new Set<PageContext>(["editor"]);
const workspace = new Set<PageContext>(["workspace"]);
const player = new Set<PageContext>(["player"]);
const documents = new Set<PageContext>(["reader", "editor"]);
const inDocument = new Set<PageContext>(["reader", "editor", "player"]);
const working = new Set<PageContext>(["workspace", "editor"]);
const outsidePlayer = new Set<PageContext>(["workspace", "reader", "editor"]);

/** The kinds of page on which a type may show. A type that isn't listed shows everywhere, even over a talk. */
export const alertContexts: { readonly [Type in keyof Alerts]?: ReadonlySet<PageContext> } = {
  "group/contains-groups": editor,
  "group/locked-blocks": editor,
  "group/partly-grouped": editor,
  "group/unsupported-block": editor,
  "ungroup/locked-groups": editor,
  "group/created-notice": editor,
  "duplicate/refused": editor,
  "embed/resolve-failed": editor,
  "blocks/clip-deleted": editor,
  "blocks/taken-away": editor,
  "slides/taken-away": editor,
  "history/not-undone": editor,
  "history/not-redone": editor,
  "live-session/member-joined": editor,
  "camera-error": editor,
  "live-collab/live-link-copied": editor,
  "live-collab/leave": editor,
  "live-collab/network-connection": editor,
  "template-check": editor,
  "template-exported": editor,

  "slide-not-found": documents,
  "dashboard/open-in-trash": documents,
  "presence/follow": inDocument,
  "multipresenter/following": player,
  "presence/stop-following": inDocument,
  "presence/followed-user-left": inDocument,

  "sync-interrupted": working,
  "invitations-sent": working,
  "dashboard/document-moved-alert": working,
  "fonts/uploaded": working,
  "chart-data/columns-cut": working,
  "chart-data/rows-cut": working,
  "google/authorization-failed": working,
  "google/popup-blocked": working,
  "google/spreadsheet-failed": working,
  "google/analytics-failed": working,

  "dashboard/folder-deleted-alert": workspace,
  "folder/shared": workspace,
  "workspace/removed": workspace,

  "dashboard/folder-link-copied": outsidePlayer,
  "dashboard/private-folder-link-copied": outsidePlayer,
  "dashboard/shared-folder-link-copied": outsidePlayer,
  "dashboard/moved-to-workspace-alert": outsidePlayer,
  "dashboard/moved-to-workspace-private-alert": outsidePlayer,
  "dashboard/duplicated-to-workspace-alert": outsidePlayer,
  "take/saved": outsidePlayer,
  "take/slide-gone": outsidePlayer,
  "take/failed": outsidePlayer,
  "pptx-imported": outsidePlayer,
  download: outsidePlayer,
  "pptx/export-running": outsidePlayer,
  "pptx/exporting": outsidePlayer,
  "pptx/exported": outsidePlayer,
  "pptx/export-failed": outsidePlayer,
  "slack-install-succeeded": outsidePlayer,
  "slack-install-failed": outsidePlayer,
  "embed-copied": outsidePlayer,
  "share/invite-failed": outsidePlayer,
  "share-link-revoked": outsidePlayer,
  "notifications/received": outsidePlayer,
};

export function canShowAlert(alert: Alert, context: PageContext): boolean {
  // A type without an entry yields undefined here and so counts as allowed. "group/locked-blocks"
  // has just "editor" in its set, which gives false for "reader".
  return alertContexts[alert.type]?.has(context) ?? true;
}

/**
 * A notice with a known id is replaced where it stands, so the others don't move: a, b, c with a
 * new b becomes a, new b, c. An unknown id goes to the end. The given queue isn't changed, as both
 * ways make a copy.
 */
export function withAlert(queue: readonly QueuedAlert[], alert: QueuedAlert): readonly QueuedAlert[] {
  const index = queue.findIndex(({ id }) => id === alert.id);
  // The check for a negative index can't be left out: `with(-1, alert)` counts from the end and
  // would overwrite the last notice, or throw on an empty queue.
  return index < 0 ? [...queue, alert] : queue.with(index, alert);
}
