/*
 * Restores a presentation from a backup file that was handed over or is picked on the desktop. The
 * event finds the person's own workspace; the effect then reads the file, creates the document and
 * navigates to it. The document keeps its id if that is known to be free. Otherwise it becomes a
 * copy with a new id, beside the original if that is found. A failure ends in a dialog, even a
 * push refused for its size after the navigation.
 */
import "app/dashboard/workspace/own";
import { editorRoute } from "api/rules/routes";
import type { Place } from "app/dashboard/core";
import { currentKeyspace, direntOfDocument, privateKeyspace } from "app/documents/keyspaces/core";
import { createDocument } from "app/documents/opening";
import { request } from "app/services/api-client";
import * as shell from "app/services/shell-ipc";
import { timeout } from "lib/async/promise";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { copyDocument } from "model/entities/core";
import type { DocumentId, EditorId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { getState } from "store/state";

const log = logger("app/documents/backups/restore");

function fail(error: unknown): void {
  log.error("Error whilst restoring file", error);
  dispatch(["dialog/show", "error", "restore-failed"]);
}

function placeOf(documentId: DocumentId): Place | undefined {
  const state = getState();
  // The first hit wins, so the private space goes before the current keyspace; a missing keyspace
  // is passed over.
  for (const keyspace of [privateKeyspace(state), currentKeyspace(state)]) {
    const dirent = keyspace && direntOfDocument(state, keyspace, documentId);
    if (dirent) return { keyspace, folderId: dirent.parent };
  }
  return undefined;
}

/** Only when the backend says so: a deleted document keeps its id for a while, and offline nobody can tell. */
function isIdFree(editorId: EditorId, documentId: DocumentId): Promise<boolean> {
  const asking = request({ path: "/fetch-document-details", params: { editorId, documentId, limit: 1 } });
  // An answer means that the id is taken. A timeout or an error such as status 500 is no 404 and
  // counts as taken too, so in doubt the person gets a copy.
  return timeout(asking, 5 * SECOND).then(
    () => false,
    (error) => errorData(error).status === 404,
  );
}

interface BackupFile {
  readonly name: string;
  readonly text: string;
}

async function pickBackup(): Promise<BackupFile | undefined> {
  const picked = await shell.request(["autosave/recover"]);
  return picked && { name: picked.fileName, text: picked.content };
}

/** Of the changes that the file holds. */
function closeNotice(fileName: string): void {
  const notice = getState().alerts.queue.find(
    (alert) => alert.type === "sync/changes-set-aside" && alert.backup && fileName.startsWith(alert.backup),
  );
  if (notice) dispatch(["alerts/close", notice.id]);
}

async function restore(editorId: EditorId, to: Place, file: BackupFile): Promise<DocumentId> {
  // Loaded when a restore runs; if the loading fails, that ends in the same dialog as a damaged
  // file.
  const { readBackup } = await import("app/documents/backups/file");
  const backup = readBackup(file.text, file.name);

  const original = placeOf(backup.documentId);
  // The backend is asked only if no original was found; with one at hand the id is taken anyway.
  const keepsId = !original && (await isIdFree(editorId, backup.documentId));
  const documentId = keepsId ? backup.documentId : crypto.randomUUID();
  const entities = keepsId
    ? backup.entities
    : copyDocument(backup.entities, backup.documentId, documentId, () => crypto.randomUUID());

  const place = original ?? to;
  const { pushed } = await createDocument({
    ...place,
    editorId,
    documentId,
    entities,
    name: backup.name,
  });
  // Not awaited, so the editor can open meanwhile. The notice closes after a push and also after
  // refusals other than 413, which alone goes on to `fail`.
  pushed
    .catch((error) => {
      // Other refusals are the sync's to tell: the document stays on this device then.
      if (errorData(error).status === 413) throw error;
    })
    .then(() => closeNotice(file.name), fail);
  return documentId;
}

// A deck that lies nowhere any more goes where only the person sees it.
regEventFx("documents/recover-backup", ({ read }, file) => {
  // A guest without a workspace of their own is led to create one; anybody else without one gets
  // the error dialog.
  const own = read("workspace/own");
  if (!own) {
    const isGuest = read("workspace/current")?.guest;
    return {
      dispatch: isGuest
        ? ["modal/open", "dashboard/guest-create-workspace-modal"]
        : ["dialog/show", "error", "restore-failed"],
    };
  }
  const { workspaceId, editorId } = own;
  return { "documents/recover-backup": { workspaceId, editorId, to: { keyspace: ["private-space", editorId] }, file } };
});

regFx("documents/recover-backup", async ({ workspaceId, editorId, to, file }) => {
  try {
    const backup = file ? { name: file.name, text: await file.text() } : await pickBackup();
    // No file was picked. That is no failure, so no dialog is shown.
    if (!backup) return;
    const documentId = await restore(editorId, to, backup);
    dispatch(["router/navigate", editorRoute(workspaceId, documentId)]);
  } catch (error) {
    fail(error);
  }
});
