import type { AnalyticsEvent } from "app/services/analytics/core";
import type { AppState } from "app/state";
import type { DocumentId, WorkspaceId } from "model/types";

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
