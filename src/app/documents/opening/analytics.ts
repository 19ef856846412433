/*
 * Sends one analytics event for a document that was opened. `trackOpening` waits for the next page
 * shown, asks its callback what was opened, and builds the event from the state at that moment.
 */
import type { AnalyticsEvent } from "app/services/analytics/core";
import type { AppState } from "app/state";
import type { RouteState } from "lib/router";
import type { DocumentId } from "model/types";
import { afterEvent, dispatch } from "store/events";
import { getState } from "store/state";

export interface Opening {
  readonly documentId: DocumentId;
  readonly method: string;
  readonly source: string;
  readonly context?: string;
}

function documentOpenedEvent(state: AppState, opening: Opening): AnalyticsEvent {
  const { documentId, method, source, context } = opening;
  // If the state holds another document or none, the event says 0 slides and `view`.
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

/** Once the next page shows: only then are its slides and the person's rights known, and the trackers running. */
export function trackOpening(openingOf: (shown: RouteState) => Opening | undefined): void {
  const stop = afterEvent((event) => {
    const route = event[0] === "page/shown" ? event[1] : undefined;
    if (!route) return;
    // Comes first, so that a later page can't be tracked for this call, even if `openingOf` gives
    // nothing now.
    stop();
    const opening = openingOf(route);
    if (opening) dispatch(["analytics/track-event", ...documentOpenedEvent(getState(), opening)]);
  });
}
