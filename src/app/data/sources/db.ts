import type { AuthorizationState, IntegrationId } from "api/integrations";
import type { ChartSource } from "app/data/chart/data-import";
import type { Interval, Period } from "app/data/sources/chartmogul";
import type { AppState } from "app/state";
import type { WorkspaceId } from "model/types";

/** What the chart popover remembers while it is closed. */
export interface ChartSources {
  readonly category: ChartSource;
  /** Absent: not known yet. */
  readonly connected: { readonly [Id in IntegrationId]?: boolean };
  readonly asked: readonly IntegrationId[];
  /** Whose page the person last said no on. */
  readonly refused?: AuthorizationState["source"];
  /** The person's own, for Google Analytics. */
  readonly analyticsToken?: string;
  readonly lacksPermission?: boolean;
  readonly accountId?: string;
  readonly propertyId?: string;
  readonly days: number;
  readonly period: Period;
  readonly interval: Interval;
}

declare module "app/state" {
  interface AppState {
    /** Connections belong to a workspace, so each has its own. */
    readonly chartSources?: Readonly<Record<WorkspaceId, ChartSources>>;
  }
}

const untouched: ChartSources = {
  category: "charts",
  connected: {},
  asked: [],
  days: 30,
  period: "12-months",
  interval: "month",
};

export const workspaceOf = (db: AppState): WorkspaceId => db.workspaces.currentId ?? "";
export const chartSources = (db: AppState): ChartSources => db.chartSources?.[workspaceOf(db)] ?? untouched;

export function updateSources(db: AppState, changes: Partial<ChartSources>): AppState {
  return { ...db, chartSources: { ...db.chartSources, [workspaceOf(db)]: { ...chartSources(db), ...changes } } };
}
