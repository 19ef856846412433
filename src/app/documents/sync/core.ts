import type { Keyspace } from "api/objects";
import type { ErrorKind } from "app/services/api-client";
import { isEqual } from "lib/equal";
import type { ResourceId } from "lib/resource-proxy";
import type { DocumentId } from "model/types";

export type SyncAction = "pull" | "push";

export type SyncKey =
  | readonly [type: "document-manager", id: DocumentId, action: SyncAction]
  | readonly [type: "object-manager", id: Keyspace, action: SyncAction]
  | readonly [type: "remote-data-manager", name: string, action: SyncAction];

export type SyncStatus =
  | { readonly key: SyncKey; readonly status: "ok" | "closed"; readonly reason?: undefined }
  | {
      readonly key: SyncKey;
      readonly status: "error";
      readonly reason: SyncFailure;
      /** Nothing on the screen shows what the manager keeps: it is open only to send what is left. */
      readonly background?: boolean;
    };

/** write-delayed, storage-failed, storage-invalid: the local store. */
export type SyncFailure =
  ErrorKind | "bad-request" | "unsupported-schema-version" | "write-delayed" | "storage-failed" | "storage-invalid";

export type SyncIndicator =
  | { readonly state: "ok" }
  | { readonly state: "offline"; readonly reason?: SyncFailure }
  | { readonly state: "sync-failed"; readonly reason: SyncFailure };

/** What a sync indicator stands for. */
export interface SyncSubject {
  readonly documentId?: DocumentId;
  readonly keyspaces: readonly Keyspace[];
}

export type ManagerId = ResourceId<"document-manager" | "object-manager">;

/** Of the manager that a status tells of; nothing for other resources. */
export function managerIdOf([type, id]: SyncKey): ManagerId | undefined {
  if (type === "document-manager") return [type, id];
  return type === "object-manager" ? [type, ...id] : undefined;
}

export function syncKey(id: ManagerId, action: SyncAction): SyncKey {
  if (id[0] === "document-manager") return [...id, action];
  const [type, ...keyspace] = id;
  return [type, keyspace, action];
}

export function managerIdsOf({ documentId, keyspaces }: SyncSubject): readonly ManagerId[] {
  const ofKeyspaces = keyspaces.map((keyspace): ManagerId => ["object-manager", ...keyspace]);
  return documentId ? [["document-manager", documentId], ...ofKeyspaces] : ofKeyspaces;
}

/** A status takes the place of the last one of its key; only errors are kept. */
export function withStatus(errors: readonly SyncStatus[], status: SyncStatus): readonly SyncStatus[] {
  const index = errors.findIndex(({ key }) => isEqual(key, status.key));
  if (status.status !== "error") return index < 0 ? errors : errors.toSpliced(index, 1);
  if (index < 0) return [...errors, status];
  return errors[index]?.reason === status.reason ? errors : errors.with(index, status);
}

/** A failure that a connection won't mend comes first. */
export function syncIndicator(statuses: readonly SyncStatus[], online: boolean): SyncIndicator {
  const reasons = statuses.flatMap(({ reason }) => reason ?? []);
  const lasting = reasons.find((reason) => reason !== "network");
  if (lasting) return { state: "sync-failed", reason: lasting };
  return reasons.length > 0 || !online ? { state: "offline", reason: reasons[0] } : { state: "ok" };
}
