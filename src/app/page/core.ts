import type { DocumentId, EditorId, SlideId, WorkspaceId } from "app/entities/types";

/** Kind of page shown; alerts depend on it. */
export type PageContext = "workspace" | "reader" | "editor" | "player";

/** A document open in the window. */
export interface DocumentTab {
  readonly documentId: DocumentId;
  readonly workspaceId: WorkspaceId;
  readonly editorId: EditorId;
  readonly slideId?: SlideId;
  /** Where it opens again. */
  readonly mode: Exclude<PageContext, "workspace">;
}
