import type { ObjectId } from "api/ids";
import { hasRight } from "api/rules/workspace";
import type { DashboardEntry, FolderNode } from "app/dashboard/core";
import { changeDirent, deleteDirents } from "app/dashboard/writes";
import type { AppState } from "app/state";
import { DAY } from "lib/time";
import type { EffectEntry } from "store/effects";

export const TRASH_DAYS = 30;

export function daysLeft(trashedAt: number, now: number): number {
  return Math.min(TRASH_DAYS, Math.max(0, Math.ceil(TRASH_DAYS - (now - trashedAt) / DAY)));
}

/** Whether this person may take it from its place: to move it, to delete it, to bring it back. */
export function canTakeEntry({ workspaces }: Pick<AppState, "workspaces">, entry: DashboardEntry): boolean {
  if (entry.shared || entry.access !== "edit") return false;
  const { role, editorId } = workspaces.byId[workspaces.currentId ?? ""] ?? {};
  return entry.documentType !== "template" || hasRight(role, "manage-templates", entry.createdBy === editorId);
}

/** Into the trash, or without one for good. `contents`: all that is in a folder. */
export function discard(
  db: AppState,
  entry: DashboardEntry | FolderNode,
  trash: boolean,
  contents: readonly ObjectId[] = [],
): EffectEntry | undefined {
  if (!trash) return deleteDirents(db, entry.keyspace, [entry.id, ...contents]);
  const trashedBy = db.workspaces.byId[db.workspaces.currentId ?? ""]?.editorId;
  return changeDirent(db, entry, { trashedAt: db.sources.now(), trashedBy });
}
