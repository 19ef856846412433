import type { WorkspaceId } from "model/types";

/** What a full-page error tells. */
export type ErrorPageCode =
  /** A document doesn't open: no network; no right or no such document; made by a newer version. */
  | "offline"
  | "no-access"
  | "document-deleted"
  | "document-moved"
  | "unsupported-schema-version"
  /** The same with its owner named when known, and a way to log in as somebody else. */
  | "access-error"
  | "public-document-unavailable"
  /** Sync stopped. */
  | "sync-bad-request"
  | "sync-write-delayed"
  | "sync-storage-invalid"
  /** The local database fails. */
  | "storage-failed"
  /** A right was taken away. */
  | "document-access-lost"
  | "keyspace-access-lost";

export interface ErrorPage {
  readonly code: ErrorPageCode;
  /** The one button: reload the window, to the workspace's dashboard, to "/app". */
  readonly action: "reload" | "dashboard" | "home";
  readonly owner?: { readonly name: string; readonly email: string };
  readonly workspace?: { readonly workspaceId: WorkspaceId; readonly name: string; readonly picture?: string };
}

/** The document is gone, or isn't for this person. */
export function isRefusal(page: ErrorPage | undefined): boolean {
  return page !== undefined && ["no-access", "access-error", "document-deleted", "document-moved"].includes(page.code);
}
