// Backup files: now and then while a document is edited, and for changes that will never be sent.

import type { DocumentManager, SetAside } from "app/documents/manager";
import { isEnabled } from "app/services/feature-flags/fx";
import { t } from "app/services/l10n";
import { send } from "app/services/shell-ipc";
import * as edn from "lib/codec/edn";
import { entry } from "lib/config";
import { isPlainObject } from "lib/equal";
import type { DocumentId, DocumentValue } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

const DEFAULT_AUTOSAVE_DELAY = 15_000;

/** The variant of the flag "background-autosave" may set these. */
function autosaveSettings(): {
  readonly intervalMs: number;
  readonly fileCount?: number;
  readonly filenameLength?: number;
} {
  const payload = getState().featureFlags.merged["background-autosave"]?.variant?.value;
  const setting = (key: string) =>
    isPlainObject(payload) && typeof payload[key] === "number" ? payload[key] : undefined;
  return {
    intervalMs: setting("intervalMs") ?? DEFAULT_AUTOSAVE_DELAY,
    fileCount: setting("fileCount"),
    filenameLength: setting("filenameLength"),
  };
}

function backupText(documentId: DocumentId, { entities, schemaVersion }: DocumentValue, title: string): string {
  return edn.write({ documentId, title, entities, schemaVersion });
}

/** `series`: the shell keeps the newest few files of each. */
export function writeBackup(documentId: DocumentId, document: DocumentValue, title: string, series = documentId): void {
  const { fileCount, filenameLength } = autosaveSettings();
  const content = backupText(documentId, document, title);
  send([
    "autosave/save",
    { documentId: series, documentTitle: title, content, featureFlagConfig: { fileCount, filenameLength } },
  ]);
}

export interface DueBackup {
  readonly documentId: DocumentId;
  readonly document: DocumentValue;
  readonly title: string;
}

/** Some time after the last change, or sooner when the document is closed. */
export function keepBackups(documentId: DocumentId, manager: DocumentManager): void {
  let due: { readonly timer: ReturnType<typeof setTimeout>; readonly title: string } | undefined;
  function write(): void {
    if (!due) return;
    clearTimeout(due.timer);
    dispatch(["document/autosave", { documentId, document: manager.document(), title: due.title }]);
    due = undefined;
  }
  manager.listen("local-change", () => {
    if (!entry("desktop-app") || !isEnabled("background-autosave")) return;
    const { document } = getState();
    const title = (document?.id === documentId ? document.meta?.title : due?.title) ?? "";
    clearTimeout(due?.timer);
    due = { title, timer: setTimeout(write, autosaveSettings().intervalMs) };
  });
  manager.listen("closed", write);
}

function download(name: string, text: string): void {
  const href = URL.createObjectURL(new Blob([text], { type: "application/edn" }));
  Object.assign(document.createElement("a"), { href, download: name }).click();
  URL.revokeObjectURL(href);
}

/** The desktop writes the file itself, in a series of its own that no later backup pushes out; a browser offers it. */
export function setAside(documentId: DocumentId, changes: SetAside): void {
  const title = changes.title || t("sync/untitled");
  const isDesktop = entry("desktop-app");
  const series = crypto.randomUUID();
  if (isDesktop) writeBackup(documentId, changes.document, title, series);
  dispatch([
    "alerts/show",
    {
      type: "sync/changes-set-aside",
      // A download that is on offer must not give way to a later one, which lacks its changes.
      id: `sync/changes-set-aside/${isDesktop ? documentId : series}`,
      cause: changes.cause,
      title,
      backup: isDesktop ? series : undefined,
      download: isDesktop
        ? undefined
        : () => download(`${title}.ostrel`, backupText(documentId, changes.document, title)),
    },
  ]);
}
