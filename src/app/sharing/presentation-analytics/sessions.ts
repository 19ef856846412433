import type { Time } from "api/ids";
import type { RouteName } from "lib/router";
import { MINUTE } from "lib/time";
import type { DocumentId } from "model/types";

/** One sitting with a presentation in this window; the backend makes one visit of it. */
export interface ViewerSession {
  readonly id: string;
  readonly expiresAt: Time;
}

declare module "app/state" {
  interface AppState {
    /** Absent: nothing has been viewed. */
    readonly viewerSessions?: Readonly<Record<DocumentId, ViewerSession>>;
  }
}

/** What each does to the session. Their property `slideId` is the slide shown then. */
const viewerEvents: Readonly<Record<string, "starts" | "continues" | "ends">> = {
  "presentation/opened": "starts",
  "slide/navigated": "continues",
  "presentation/closed": "ends",
};

const IDLE_MS = 30 * MINUTE;

/** The session that an event belongs to, as the event leaves it. */
export function sessionAfter(
  event: string,
  stored: ViewerSession | undefined,
  { now, newId, route }: { readonly now: Time; readonly newId: () => string; readonly route?: RouteName },
): ViewerSession | undefined {
  const effect = viewerEvents[event];
  const live = stored && stored.expiresAt > now ? stored : undefined;
  if (!effect) return undefined;
  // The talk goes on in the other window.
  if (effect === "ends") return live && route !== "speaker-view" ? { ...live, expiresAt: now } : undefined;
  return { id: (effect === "continues" && live?.id) || newId(), expiresAt: now + IDLE_MS };
}
