/*
 * Names one direction of one manager's syncing by a tuple key and tells whether it is ok, closed
 * or failed, and why.
 */
import type { Keyspace } from "api/objects";
import type { ErrorKind } from "app/api-client";
import type { DocumentId } from "app/entities/types";

export type SyncAction = "pull" | "push";

export type SyncKey =
  | readonly [type: "document-manager", id: DocumentId, action: SyncAction]
  | readonly [type: "object-manager", id: Keyspace, action: SyncAction]
  | readonly [type: "remote-data-manager", name: string, action: SyncAction];

/**
 * `reason` is declared as undefined where there is no error, so that it can be read before
 * `status` is checked.
 */
export type SyncStatus =
  | { readonly key: SyncKey; readonly status: "ok" | "closed"; readonly reason?: undefined }
  | { readonly key: SyncKey; readonly status: "error"; readonly reason: SyncFailure };

/** write-delayed, storage-failed, storage-invalid: the local store. */
export type SyncFailure = ErrorKind | "bad-request" | "write-delayed" | "storage-failed" | "storage-invalid";
