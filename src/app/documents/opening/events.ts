// What the application makes of a document manager's events.
import type { DocumentMeta } from "api/endpoints";
import { keepBackups, setAside } from "app/documents/backups/write";
import { forgetEntities } from "app/documents/entities/previews";
import type { DocumentManager } from "app/documents/manager";
import type { SyncAction, SyncFailure } from "app/documents/sync/core";
import { reportSyncStatus } from "app/documents/sync/managers";
import { withdrawFromHistory } from "app/documents/undo/history";
import { endEditing, notifyFeatures } from "app/frame/page/lifecycle/visit";
import { reportError } from "app/services/error-reporting";
import { delay } from "lib/async/promise";
import type { DocumentId, EntityId } from "model/types";
import { dispatch, dispatchSync, isHandled } from "store/events";
import { getState, setState } from "store/state";
import { isRegistered, readSub } from "store/subs";

const mayWrite = (meta: DocumentMeta | undefined) => meta?.permissions.has("document:write") === true;

function reportFailure(documentId: DocumentId, action: SyncAction, reason: SyncFailure, error: unknown): void {
  if (reason === "unknown") reportError("A document failed to sync", { documentId, action }, error);
  reportSyncStatus({ key: ["document-manager", documentId, action], status: "error", reason });
}

/** From before the start on. A start that fails is told of by whoever asked for the document. */
export function wireStorageEvents(documentId: DocumentId, manager: DocumentManager): void {
  const id = ["document-manager", documentId] as const;
  manager.listen("storage-initialized", (storage) => dispatch(["sync/storage-initialized", id, storage]));
  manager.listen("write-queue-error", ({ reason, error }) => reportFailure(documentId, "push", reason, error));
  manager.listen("set-aside", (changes, transactions) => {
    setState(forgetEntities(transactions.reduceRight(withdrawFromHistory, getState()), documentId));
    setAside(documentId, changes);
  });
  manager.listen("closed", () => {
    reportSyncStatus({ key: [...id, "pull"], status: "closed" });
    reportSyncStatus({ key: [...id, "push"], status: "closed" });
    dispatch(["sync/manager-closed", id]);
  });
}

export function wireEvents(documentId: DocumentId, manager: DocumentManager): void {
  // Managers also run for documents that no page shows.
  const isShown = () => getState().document?.id === documentId;
  /** What others have written in, too. Until all is settled, own changes hide where the others have put it. */
  const merged = new Set<EntityId>();

  function refitMerged(): void {
    if (merged.size > 0 && isHandled("editor/refit-texts")) dispatch(["editor/refit-texts", [...merged]]);
    merged.clear();
  }

  function showSeqId(): void {
    if (isShown() && getState().document?.seqId !== manager.seqId())
      dispatch(["document/set-seq-id", documentId, manager.seqId()]);
  }

  keepBackups(documentId, manager);
  manager.listen("update", ({ entities }, written = [], changes, overtaken = [], others = []) => {
    if (!isShown()) return;
    for (const id of written) merged.add(id);
    if (changes) notifyFeatures(["editor/tell-losses", entities, changes], ["table/tell-losses", entities, changes]);
    if (overtaken.length > 0) notifyFeatures(["data-workbench/overtaken", entities, overtaken]);
    notifyFeatures(
      ["history/others-changed", entities],
      ["table/others-changed", entities, overtaken],
      ["editor/others-changed", entities, overtaken, others],
      ["text-editor/others-wrote", entities, overtaken],
    );
    dispatchSync(["entities/document-changed", documentId, entities]);
    // Words that are being typed need their room at once: later, it would part them into several steps to undo.
    if (isRegistered("editor/typing") && readSub("editor/typing")) refitMerged();
    if (overtaken.length > 0) notifyFeatures(["editor/overtaken", overtaken]);
    showSeqId();
  });
  manager.listen("meta-changed", async (meta) => {
    if (!isShown()) return;
    if (mayWrite(getState().document?.meta) && !mayWrite(meta)) {
      // What is being typed can't be stored any more once the page knows.
      endEditing();
      await delay(0);
    }
    if (isShown()) dispatchSync(["document/set-meta", documentId, manager.meta() ?? meta]);
  });
  manager.listen("interrupted", ({ action, reason, error }) => reportFailure(documentId, action, reason, error));
  manager.listen("succeeded", ({ action }) => {
    reportSyncStatus({ key: ["document-manager", documentId, action], status: "ok" });
    // A push whose answer was lost may have come back with this pull: then none follows to take its error away.
    if (action === "pull" && manager.isSynced()) withdrawPushError();
    showSeqId();
  });
  manager.listen("settled", () => {
    if (!isShown()) return;
    notifyFeatures(["editor/settled"]);
    refitMerged();
  });
  manager.listen("switchover", withdrawPushError);

  function withdrawPushError(): void {
    const isFailing = getState().syncErrors.some(({ key }) => key[1] === documentId && key[2] === "push");
    if (isFailing) reportSyncStatus({ key: ["document-manager", documentId, "push"], status: "closed" });
  }
}
