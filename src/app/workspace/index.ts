import type { EditorRole, Workspace } from "api/objects";

/** A workspace that the person is a member or a guest of. */
export interface ListedWorkspace
  extends Pick<Workspace, "workspaceId" | "editorId" | "name" | "picture" | "color" | "members"> {
  readonly guest: boolean;
  /** Absent for guests. */
  readonly role?: EditorRole;
  /** For guests: new presentations. */
  readonly badgeCount?: number;
}
