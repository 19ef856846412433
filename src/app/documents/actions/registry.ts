import type { Place } from "app/dashboard/core";
import type { EditorId, WorkspaceId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** On the desktop: lets the person pick a backup file, restores it and opens it. */
    "documents/recover-backup": [];
  }

  interface Effects {
    "documents/recover-backup": { readonly workspaceId: WorkspaceId; readonly editorId: EditorId; readonly to: Place };
  }
}
