import type { PageFailure } from "app/frame/page/db";
import { classifyError, isTransient } from "app/services/api-client";
import { dispatch } from "store/events";
import { getState } from "store/state";

/** What to tell the person of an error that kept a page from opening. */
export function failureOf(error: unknown): PageFailure {
  const kind = classifyError(error);
  if (kind === "invalid-session") return "sign-in";
  if (!isTransient(error)) return "unknown";
  if (!getState().online) return "offline";
  return kind === "network" || kind === "timed-out" ? "unreachable" : "backend";
}

/** For a form whose request failed: sending it again can't help once the session is over, so the page offers the sign-in. */
export function tellIfSessionEnded(error: unknown): void {
  if (classifyError(error) === "invalid-session") dispatch(["page/failed", "sign-in"]);
}
