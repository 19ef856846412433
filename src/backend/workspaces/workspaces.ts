import type { CompanySize, PrimaryUse, Workspace } from "api/objects";
import type { Backend } from "backend/context";
import type { WorkspaceId } from "model/types";

export interface WorkspaceRow {
  readonly workspaceId: WorkspaceId;
  readonly name: string;
  readonly picture?: string;
  readonly color: string;
  readonly plan: Workspace["plan"];
  readonly primaryUse?: PrimaryUse;
  readonly companySize?: CompanySize;
  /** 0 or 1. */
  readonly consentCollection: number;
  readonly createdAt: number;
  readonly deletedAt?: number;
}

/** Deleted ones too. For ids that come from our own tables. */
export function getWorkspace({ db }: Backend, workspaceId: WorkspaceId): WorkspaceRow {
  const workspace = db.get<WorkspaceRow>("SELECT * FROM workspaces WHERE workspaceId = ?", workspaceId);
  if (!workspace) throw new Error(`There is no workspace ${workspaceId}.`);
  return workspace;
}

/** Nothing for a deleted one. */
export function findWorkspace({ db }: Backend, workspaceId: WorkspaceId): WorkspaceRow | undefined {
  return db.get<WorkspaceRow>("SELECT * FROM workspaces WHERE workspaceId = ? AND deletedAt IS NULL", workspaceId);
}

/** People with a verified address at one of these may join by themselves. */
export function discoverableDomains({ db }: Backend, workspaceId: WorkspaceId): readonly string[] {
  const sql = "SELECT domain FROM discoverableDomains WHERE workspaceId = ? ORDER BY domain";
  return db.all<{ domain: string }>(sql, workspaceId).map(({ domain }) => domain);
}
