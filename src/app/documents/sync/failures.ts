import type { SyncFailure } from "app/documents/sync/core";
import { classifyError } from "app/services/api-client/errors";
import { errorData } from "lib/error";

/** For what a connector or the local store throws at a document manager. */
export function classifyFailure(error: unknown): SyncFailure {
  const { reason, code } = errorData(error);
  if (reason === "storage-failed" || reason === "storage-invalid") return reason;
  return code === "unsupported-schema-version" ? code : classifyError(error);
}

/** For the errors of an object manager, which hold the failure itself as their cause. */
export function classifyObjectFailure(error: Error): SyncFailure {
  if (errorData(error).reason === "crate-write-delayed") return "write-delayed";
  if (errorData(error.cause).status === 400) return "bad-request";
  const kind = classifyFailure(error.cause);
  return kind === "too-large" ? "client-error" : kind;
}

/** The backend will never take this transaction. */
export function isRefusal(error: unknown): boolean {
  const { status } = errorData(error);
  return status === 400 || status === 413;
}
