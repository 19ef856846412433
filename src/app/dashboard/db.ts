import type { DragItem, DropTarget, SortKey, SpaceRoot } from "app/dashboard/core";
import type { AppState } from "app/state";
import type { RouteState } from "lib/router";
import type { DocumentId, FolderId } from "model/types";
import type { Events } from "store/registry";

export interface DashboardState {
  readonly dragItem?: DragItem;
  readonly dropTarget?: DropTarget;
  /** Absent: by last change. */
  readonly sortKeys?: { readonly [List in Events["dashboard/set-sort-key"][0]]?: SortKey };
  readonly scroll?: Events["dashboard/save-scroll-position"][0];
  readonly picked?: FolderId | SpaceRoot;
  readonly renamingId?: DocumentId;
  /** A request to leave a workspace is on its way. */
  readonly leaving?: boolean;
  /** Where single sign-on is set up, while the settings show. */
  readonly ssoLink?: string;
  /** The page on which a presentation was made last, and when. */
  readonly created?: { readonly on?: RouteState; readonly at: number };
}

declare module "app/state" {
  interface AppState {
    readonly dashboard?: DashboardState;
  }
}

export function withDashboard(db: AppState, changes: DashboardState): AppState {
  return { ...db, dashboard: { ...db.dashboard, ...changes } };
}
