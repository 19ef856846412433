import { mkdir, readFile, rm } from "node:fs/promises";
import path from "node:path";
import type { Backup, BackupRequest } from "api/shell";
import { isUuid } from "lib/id";
import { logger } from "lib/logging";
import { listByAge, removeUnfinishedFiles, writeFileAtomically } from "lib/system/files/node";
import { state } from "shell/state";

const log = logger("shell/autosave");

const EXTENSION = "ostrel";
/** File systems take 255 bytes, and a character may need four. */
const LONGEST_TITLE = 45;

const backupFolder = () => path.join(state.host.userDataPath, "backups");

export async function ensureAutosaveDirectoryExists(): Promise<void> {
  await mkdir(backupFolder(), { recursive: true });
  await removeUnfinishedFiles(backupFolder());
}

/** Local time with its offset, as in "2026-12-21T18_57_47+01_00". */
function timeStamp(date: Date): string {
  const offset = -date.getTimezoneOffset();
  const local = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  const zone = new Date(Math.abs(offset) * 60_000).toISOString().slice(11, 16);
  return `${local}${offset === 0 ? "Z" : (offset > 0 ? "+" : "-") + zone}`.replaceAll(":", "_");
}

function sanitizeTitle(title: string, length: number): string {
  return [...title.replace(/[\p{Cc}/\\:*?"<>|]/gu, "_")].slice(0, Math.min(length, LONGEST_TITLE)).join("");
}

/** By the files' times: the local times in their names go backwards when the clock is set back. */
async function removeOldBackups(documentId: string, keep: number, justWritten: string): Promise<void> {
  const others = await listByAge(backupFolder(), (name) => name.startsWith(documentId) && name !== justWritten);
  const surplus = others.slice(0, Math.max(0, others.length - (keep - 1)));
  await Promise.all(surplus.map((name) => rm(path.join(backupFolder(), name), { force: true })));
}

/** Writes a backup file and deletes the document's oldest beyond the count. */
export async function saveBackup(backup: BackupRequest): Promise<void> {
  const { documentId, documentTitle, content, featureFlagConfig } = backup;
  const { fileCount = 5, filenameLength = 20 } = featureFlagConfig ?? {};
  if (!isUuid(documentId)) throw new Error("A backup was refused: its document id is no UUID.");
  const title = sanitizeTitle(documentTitle ?? "", filenameLength);
  const name = `${documentId}--${timeStamp(new Date())}--${title}.${EXTENSION}`;
  await writeFileAtomically(path.join(backupFolder(), name), content);
  await removeOldBackups(documentId, fileCount, name).catch((error) =>
    log.error("Error while trying to clean up old autosave files for", documentId, "\n", error),
  );
}

/** Lets the person pick a backup file; nothing: cancelled. */
export async function recoverBackup(): Promise<Backup | undefined> {
  const file = await state.host.dialogs.openFile({
    title: "Select backup file to be recovered",
    buttonLabel: "Recover file",
    folder: backupFolder(),
    filter: { name: "Ostrel Backup files", extensions: [EXTENSION] },
  });
  return file ? { fileName: path.basename(file), content: await readFile(file, "utf8") } : undefined;
}
