// What the manager of transactions and the manager of snapshots do alike.

import type { DocumentMeta, DocumentSnapshot } from "api/endpoints";
import type { DocumentManagerEvents } from "app/documents/manager";
import type { SyncAction } from "app/documents/sync/core";
import { classifyFailure } from "app/documents/sync/failures";
import { isTransient } from "app/services/api-client/errors";
import type { Emitter } from "lib/async/emitter";
import { timeout } from "lib/async/promise";
import { logger } from "lib/logging";
import type { Crate } from "lib/storage/crate";
import { applyTransaction } from "model/entities/apply";
import type { DocumentId, DocumentValue } from "model/types";
import { firstOutcome } from "sync/runs";

export type ManagerEmitter = Emitter<DocumentManagerEvents>;

const log = logger("app/documents/manager", "sync");
/** How long a local copy waits for what is newer before it is shown as it is. */
const PATIENCE = 300;

export function watchStorage(crate: Pick<Crate, "listen">, emitter: ManagerEmitter): void {
  crate.listen("write-error", (error) => {
    log.info("The local store failed", error);
    emitter.trigger("write-queue-error", { reason: classifyFailure(error), error });
  });
  crate.listen("write-delay", (statistics) => {
    log.info("The local store is slow", statistics);
    emitter.trigger("write-queue-error", { reason: "write-delayed", error: statistics });
  });
}

export function seesHistory(meta: DocumentMeta | undefined): boolean {
  return meta?.permissions.has("document:transaction-read") ?? false;
}

export function succeeded(emitter: ManagerEmitter, action: SyncAction): void {
  emitter.trigger("succeeded", { action, at: Date.now() });
}

/** Tells of the step's failure, and fails with it. */
export async function reporting(emitter: ManagerEmitter, action: SyncAction, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    log.debug(`The ${action} failed`, error);
    emitter.trigger("interrupted", { action, at: Date.now(), reason: classifyFailure(error), error });
    throw error;
  }
}

/** Ends with the run, or with its first failure even when the run goes on to try again. */
export function untilInterrupted(emitter: ManagerEmitter, action: SyncAction, run: Promise<void>): Promise<void> {
  return firstOutcome((resolve, reject) => {
    run.then(resolve, reject);
    return [
      emitter.listen("interrupted", (interruption) => interruption.action === action && reject(interruption.error)),
    ];
  });
}

/** For a document that has a local copy: only a refusal keeps it from opening, no slow or absent network. */
export async function catchUpBriefly(pull: Promise<void>): Promise<void> {
  await timeout(pull, PATIENCE).catch((error) => {
    if (!isTransient(error)) throw error;
  });
}

/** Throws for a document of a newer application, just as its transactions would. */
export function readSnapshot(documentId: DocumentId, { data }: Pick<DocumentSnapshot, "data">): DocumentValue {
  applyTransaction(data, { documentId, ops: [], meta: {}, schemaVersion: data.schemaVersion ?? 0, createdAt: 0 });
  return data;
}
