import type { Workspaces } from "app/state";

/** A setting, or what is done to the member or invitation of that id. */
export type RequestKey =
  | "picture"
  | "name"
  | "domain"
  | "analytics-consent"
  | "sso"
  | "delete"
  | `${"role" | "remove" | "resend" | "revoke"}/${string}`;

/** Without a status: it has ended well. */
export function withRequest(db: Workspaces, key: RequestKey, status?: "loading" | "error"): Workspaces {
  return { ...db, requests: { ...db.requests, [key]: status } };
}
