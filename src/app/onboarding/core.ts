import type { JoinableWorkspace } from "api/endpoints";
import type { PrimaryUse, UserInfo } from "api/objects";

export type Role = NonNullable<UserInfo["role"]>;

export interface NewWorkspace {
  readonly workspaceName: string;
  readonly primaryUse?: PrimaryUse;
  readonly logoType: "brand" | "initials" | "file";
  readonly logoFile?: File;
  readonly brandLogo?: string;
}

/** workspacesCount: how many there were to choose from. */
export interface WorkspaceChoice extends Pick<JoinableWorkspace, "workspaceId" | "invitation"> {
  readonly workspaceName: string;
  readonly workspacesCount: number;
}
