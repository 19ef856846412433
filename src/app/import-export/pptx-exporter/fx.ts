/*
 * Takes one PowerPoint export from click to outcome as a chain of store events. The first event
 * copies what the export needs from the document into a request and sets pptxExport in the state;
 * an effect then builds and stores the file, and a last event clears the entry and reports the
 * outcome. That entry is the lock against a second export and also carries the title and tracking
 * values along the chain. A run therefore has to end in "pptx/export-finished", or later exports
 * would be refused.
 */
import { fileName, offerLinkInstead, withdrawOffer } from "app/import-export/core";
import { chooseFile, removeIfEmpty, storeIn } from "app/import-export/downloads/place";
import { PPTX_TYPE } from "app/import-export/pptx-exporter/archive";
import type { PptxExport, PptxExportResult } from "app/import-export/pptx-exporter/core";
import { networkLoaders } from "app/import-export/pptx-exporter/loaders";
import { exportPresentation } from "app/import-export/pptx-exporter/presentation";
import { isEnabledIn } from "app/services/feature-flags/subs";
import { t } from "app/services/l10n";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { entitiesOfKind, reachableEntities, slideIdsOf } from "model/entities/read";
import type { BlockType, EntityMap, SlideId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

declare module "app/state" {
  interface AppState {
    /** There while an export runs. */
    readonly pptxExport?: { readonly title: string; readonly tracking: Readonly<Record<string, unknown>> };
  }
}

const log = logger("app/import-export/pptx-exporter");
/** A short export is over before its notice would show. */
const NOTICE_DELAY = 500;
const NOTICE_TIME = 5000;
/** The notice of the outcome takes the place of that of the work. */
const NOTICE = "pptx-export";
const BLOCK_TYPES: readonly BlockType[] = [
  "text",
  "image",
  "shape",
  "video",
  "sticker",
  "clip",
  "table",
  "chart",
  "embed",
];

/**
 * Counts just the blocks reachable from the slides. Types without blocks still give 0, so the keys
 * stay the same: two slides with three texts give slideCount 2, text 3, image 0 and so on.
 */
function contentCounts(entities: EntityMap, slideIds: readonly SlideId[]) {
  const blocks = entitiesOfKind(reachableEntities(entities, slideIds), "block");
  const counts = BLOCK_TYPES.map((type) => [type, blocks.filter((block) => block.type === type).length]);
  return { slideCount: slideIds.length, ...Object.fromEntries(counts) };
}

regEventFx("pptx/export", ({ db, read }, tracking) => {
  if (db.pptxExport) return { dispatch: ["alerts/show", { type: "pptx/export-running", timeout: NOTICE_TIME }] };
  if (!db.document) return undefined;
  const { id: documentId, entities } = db.document;
  const slideIds = slideIdsOf(entities, documentId);
  if (slideIds.length === 0) return undefined;
  const title = read("document/title") || t("frame/untitled");
  const clientContext = entry("desktop-app") ? "desktop" : "web";
  // The order of the spreads matters: the event's own values replace clientContext and via, but
  // can't replace the counts.
  const properties = { clientContext, via: "click", ...tracking, ...contentCounts(entities, slideIds) };
  return {
    db: { ...db, pptxExport: { title, tracking: properties } },
    fx: [offerLinkInstead(db, "pptx")],
    "dispatch-debounce": { key: NOTICE, ms: NOTICE_DELAY, dispatch: ["pptx/export-lasts"] },
    "pptx/write-file": {
      documentId,
      entities,
      title,
      fonts: read("fonts/workspace-families"),
      embedFonts: isEnabledIn(db.featureFlags.merged, "pptx-embedded-fonts"),
    },
  };
});

// The export may end before the delay does. The state entry is then gone, and no notice of work
// covers that of the outcome.
regEventFx("pptx/export-lasts", ({ db: { pptxExport } }) =>
  pptxExport
    ? { dispatch: ["alerts/show", { type: "pptx/exporting", id: NOTICE, title: pptxExport.title }] }
    : undefined,
);

regEventFx("pptx/export-finished", ({ db }, { written, errors, unsupported = 0 }) => {
  const tracking = { ...db.pptxExport?.tracking, errorCount: errors.length };
  // One failed block and two unsupported ones make 3. Only at 0 does the notice get a timeout.
  const missing = errors.length + unsupported;
  const timeout = missing === 0 ? NOTICE_TIME : undefined;
  return {
    db: { ...db, pptxExport: undefined },
    fx: [written ? undefined : withdrawOffer],
    "dispatch-n": [
      ["alerts/close", "pptx/export-running"],
      written
        ? ["alerts/show", { type: "pptx/exported", id: NOTICE, missing, timeout }]
        : ["alerts/show", { type: "pptx/export-failed", id: NOTICE }],
      ["analytics/track-event", written ? "pptx/export-succeeded" : "pptx/export-failed", tracking],
    ],
  };
});

async function writeFile(request: PptxExport): Promise<PptxExportResult> {
  const name = fileName(request.title, "pptx");
  // Asked for before the slow work and not awaited yet, so choosing a place and building the file
  // overlap.
  const place = chooseFile(name, PPTX_TYPE);
  // Names the step under way, so that the one catch below can tell which of them failed.
  let message = "Export PowerPoint failed";
  try {
    const { file, ...outcome } = await exportPresentation(request, networkLoaders(request.documentId));
    message = "Write PowerPoint file failed";
    await storeIn(await place, file, name);
    return { written: true, ...outcome };
  } catch (cause) {
    // Not awaited, so the failure is reported at once. An error here is dropped because the first
    // cause is already in the result.
    place.then(removeIfEmpty).catch(() => undefined);
    return { written: false, errors: [{ message, cause }] };
  }
}

regFx("pptx/write-file", async (request) => {
  const result = await writeFile(request);
  // With a file written, errors concern parts left out and are warnings.
  for (const { message, cause } of result.errors) log[result.written ? "warn" : "error"](message, cause);
  dispatch(["pptx/export-finished", result]);
});
