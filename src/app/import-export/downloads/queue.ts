/*
 * Keeps the list of exports in the state and lets people start, retry, cancel and remove them.
 * "pdf/export" adds a pending entry and hands the same task to the "downloads/queue" effect;
 * runTask then does the slow work and reports back through the events here. One id ties together
 * the list entry, its alert and the running work.
 */
import { currentEditorId } from "app/account/auth";
import { fileName, offerLinkInstead, withdrawOffer } from "app/import-export/core";
import type { Download, DownloadTask } from "app/import-export/downloads/core";
import { abortTask, runTask } from "app/import-export/downloads/tasks";
import { t } from "app/import-export/downloads/texts";
import { t as presentingText } from "app/presenting/texts";
import type { AppState } from "app/state";
import { regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    /** Absent: none. */
    readonly downloads?: readonly Download[];
  }
}

/**
 * One shared array, so that "downloads/all" gives the same value each time while there is no list.
 */
const NONE: readonly Download[] = [];

function changed(db: AppState, id: string, changes: Partial<Download>): AppState {
  // An id that is no longer listed changes no entry, so a late report can't bring a removed
  // download back.
  return { ...db, downloads: db.downloads?.map((each) => (each.id === id ? { ...each, ...changes } : each)) };
}

const removed = (db: AppState, id: string) => ({ ...db, downloads: db.downloads?.filter((each) => each.id !== id) });

regEventFx("pdf/export", ({ db, read }, tracking) => {
  const [documentId, editorId] = [db.document?.id, currentEditorId(db)];
  // Without a document nothing happens at all; a missing account or a presentation without slides
  // is told in an alert.
  if (!documentId) return undefined;
  if (!editorId) return { dispatch: ["alerts/show", { type: "pdf/needs-account", timeout: 5000 }] };
  if (read("slides/numbered-ids").length === 0) {
    return {
      dispatch: ["alerts/show", { type: "error", message: presentingText("player/nothing-text"), timeout: 6000 }],
    };
  }
  const task: DownloadTask = {
    id: crypto.randomUUID(),
    type: "pdf-export",
    filename: fileName(read("document/title") || t("frame/untitled"), "pdf"),
    mimeType: "application/pdf",
    params: { editorId, documentId, format: "pdf", includeSkippedSlides: false },
  };
  return {
    db: { ...db, downloads: [...(db.downloads ?? NONE), { ...task, state: "pending" }] },
    "downloads/queue": task,
    "dispatch-n": [
      ["alerts/show", { type: "download", id: task.id }],
      ["analytics/track-event", "pdf/export-started", { ...tracking, documentId }],
    ],
    fx: [offerLinkInstead(db, "pdf")],
  };
});

regEventFx("downloads/retry", ({ db }, id) => {
  // Only a failed entry can be retried. The first retry makes it pending, so a second click finds
  // nothing and starts no second run.
  const failed = db.downloads?.find((each) => each.id === id && each.state === "failed");
  return failed && { db: changed(db, id, { state: "pending" }), "downloads/queue": failed };
});

// An aborted run dispatches "downloads/remove" itself as well; whichever comes second finds no
// entry.
regEventFx("downloads/cancel", (_, id) => ({ dispatch: ["downloads/remove", id], "downloads/abort": id }));
regEventFx("downloads/remove", ({ db }, id) => {
  // Looked up before the entry goes. The offer stays after a saved file, and is withdrawn when
  // none came.
  const isSaved = db.downloads?.some((each) => each.id === id && each.state === "saved");
  return { db: removed(db, id), dispatch: ["alerts/close", id], fx: [isSaved ? undefined : withdrawOffer] };
});
regEventFx("downloads/set-state", ({ db }, id, state, progress) => ({
  db: changed(db, id, { state, progress }),
  fx: [state === "failed" ? withdrawOffer : undefined],
}));
// The name chosen in the save dialog may differ from the suggested one.
regEventDb("downloads/set-filename", (db, id, filename) => changed(db, id, { filename }));

regFx("downloads/queue", (task) => void runTask(task));
regFx("downloads/abort", abortTask);

regSub("downloads/all", ({ select }) => select((db) => db.downloads ?? NONE));
