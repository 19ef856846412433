/*
 * Takes a PPTX import through the store, from the chosen file to the finished presentation or an
 * error. The import event checks the file and its target, notes a run in the state and hands it to
 * an effect, which loads the importer only then. Events for the read file, the result and a
 * failure come back with that run. Several runs can overlap while there is one state, so each of
 * these compares ids before it changes anything. An outcome that the modal can't show becomes an
 * alert.
 */
import "app/slides/fonts/subs";
import { locationOfPlace, placeOf } from "app/dashboard/places";
import { type ImporterState, initialImporter } from "app/import-export/importer/core";
import { isPptxFile } from "app/import-export/importer/file-type";
import type { ImportRun } from "app/import-export/importer/run";
import { t } from "app/import-export/importer/texts";
import { pptxImportProperties } from "app/services/analytics/core";
import { reportError } from "app/services/error-reporting";
import { reportMeasure } from "app/services/performance";
import { checkProps } from "app/services/specs/check-props";
import type { AppState } from "app/state";
import { targetPlace } from "app/templates/core";
import { askBeforeLeaving } from "lib/dom";
import { errorData } from "lib/error";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

const ALERT_MS = 20_000;

const errorAlert = (message: string): AppEvent => ["alerts/show", { type: "error", message, timeout: ALERT_MS }];
const withImporter = (db: AppState, pptxImporter: ImporterState): AppState => ({ ...db, pptxImporter });
/** Of several imports at a time, the state is that of the last. */
const isLast = (db: AppState, runId: string) => db.pptxImporter?.run?.id === runId;

regSub("importer/state", ({ select }) => select((db) => db.pptxImporter ?? initialImporter));

regEventFx("importer/import-pptx", ({ db, read }, file, tracking) => {
  // This replaces the state of an import still at work, too. That one is then no longer the last,
  // and ends with an alert.
  if (!isPptxFile(file)) return { db: withImporter(db, { ...initialImporter, status: "unsupported-file-type" }) };
  const [workspaceId, editorId] = [db.workspaces.currentId, read("workspace/current-editor-id")];
  const place = targetPlace(db, { origin: "new-presentation" }) ?? placeOf(db, "private-space");
  // Without a target the state stays untouched, since no run has begun.
  if (!workspaceId || !editorId || !place) return { dispatch: errorAlert(t("importer/no-place")) };
  const run = { id: db.sources.newId(), startedAt: db.sources.now() };
  const locationName = locationOfPlace(db, place).name;
  const fonts = read("fonts/workspace-families");
  return {
    db: withImporter(db, { ...initialImporter, status: "processing", run }),
    "importer/run": { ...run, file, workspaceId, editorId, place, locationName, fonts, tracking },
  };
});

regFx("importer/run", async (run: ImportRun) => {
  try {
    // It goes on without its dialog, but not without its window.
    await askBeforeLeaving(import("app/import-export/importer/run").then(({ runImport }) => runImport(run)));
  } catch (error) {
    // An error that is already marked as reported isn't sent twice, but the failure event follows
    // in both cases.
    if (!errorData(error).reported) reportError("[importer] Import failed", { source: "pptx-importer" }, error);
    dispatch(["importer/failed", run]);
  }
});

regEventDb("importer/pptx-read", (db, runId) => {
  const state = db.pptxImporter;
  return state?.run?.id === runId
    ? withImporter(db, { ...state, run: { ...state.run, readAt: db.sources.now() } })
    : db;
});

regEventFx("importer/pptx-imported", ({ db, read }, run, result) => {
  const { id, startedAt, workspaceId, locationName } = run;
  const { documentId, unsupported, typefaces, entities } = result;
  // Built for a run that isn't shown as well, because the statistics are taken from it. The order
  // of the spread matters: the state's run adds readAt if it is this one, and finishedAt comes
  // last.
  const finished = withImporter(db, {
    status: "success",
    presentation: { documentId, workspaceId, folderId: run.place.folderId, locationName },
    unsupported,
    run: { id, startedAt, ...(isLast(db, id) && db.pptxImporter?.run), finishedAt: db.sources.now() },
  });
  const statistics = pptxImportProperties(finished, result, run.file);
  const fonts = { typefaces, styleFont: entities.find((entity) => entity.kind === "style")?.fontFamily };
  const isShown = isLast(db, id) && read("modal/open", "pptx-importer");
  const alert = { type: "pptx-imported", timeout: ALERT_MS, documentId, workspaceId, locationName } as const;
  // The success is kept only for an open modal. If that is closed, the last run clears the state,
  // so that the modal starts afresh next time; an older run leaves the state to the newer one.
  return {
    db: isShown ? finished : isLast(db, id) ? withImporter(db, initialImporter) : db,
    "importer/measure": statistics,
    "dispatch-after": [
      isShown ? undefined : ["alerts/show", alert],
      ["analytics/track-event", "importer/import-pptx", { ...run.tracking, ...statistics, ...fonts }],
    ],
  };
});

regFx("importer/measure", (statistics) => {
  void checkProps("importStatistics", statistics);
  reportMeasure({ name: "measure/import-pptx-presentation", duration: Number(statistics.duration), data: statistics });
});

// Follows the same split as a success: the open modal shows the error of the last run, and
// otherwise an alert names the file, as the user may be elsewhere by now.
regEventFx("importer/failed", ({ db, read }, { id, file }) => {
  const offline = read("app/offline");
  if (isLast(db, id) && read("modal/open", "pptx-importer")) {
    return { db: withImporter(db, { ...initialImporter, status: "error", offline }) };
  }
  return {
    db: isLast(db, id) ? withImporter(db, initialImporter) : db,
    dispatch: errorAlert(t(offline ? "importer/offline-alert" : "importer/failed-alert", { name: file.name })),
  };
});

// A reset during an import would drop the run's id, and its result would no longer count as that
// of the last.
regEventDb("importer/reset", (db) =>
  db.pptxImporter?.status === "processing" ? db : withImporter(db, initialImporter),
);
