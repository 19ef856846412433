import type { AnalyticsEvent } from "app/analytics/core";
import type { DocumentId, WorkspaceId } from "app/entities/types";
import type { AppState } from "app/state";

export { blockColors, themePreviewColors } from "app/presentation/colors";
export { documentEntity, resolveSlide } from "app/presentation/resolve";

export function documentOpenedEvent(
  state: AppState,
  opening: {
    readonly documentId: DocumentId;
    readonly workspaceId?: WorkspaceId;
    readonly method: string;
    readonly source: string;
    readonly context?: string;
  },
): AnalyticsEvent {
  const { documentId, method, source, context } = opening;
  const document = state.document?.id === documentId ? state.document : undefined;
  const root = document?.entities[documentId];
  return [
    "presentation/opened",
    {
      slideCount: root?.kind === "document" ? (root.slides?.length ?? 0) : 0,
      access: document?.meta?.permissions.has("document:write") ? "edit" : "view",
      method,
      source,
      ...(context && { context }),
    },
  ];
}
