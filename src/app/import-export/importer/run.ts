// From a file to a stored presentation.
import type { Time } from "api/ids";
import type { Place } from "app/dashboard/core";
import { createDocument } from "app/documents/opening";
import type { ImporterState } from "app/import-export/importer/core";
import { fitTexts, usedFonts } from "app/import-export/importer/dom";
import { groupBlocks } from "app/import-export/importer/groups";
import { settleNotes } from "app/import-export/importer/notes";
import { uploadPictures } from "app/import-export/importer/pictures";
import { loadPresetDefinitions } from "app/import-export/importer/pptx/presets";
import { readPresentation } from "app/import-export/importer/pptx/read";
import type { ImportedSlide } from "app/import-export/importer/pptx/slides";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { t } from "app/services/l10n";
import { delay } from "lib/async/promise";
import { groupBy, indexBy } from "lib/collections";
import { errorData } from "lib/error";
import type { DocumentId, EditorId, Entity, FontFamily, Uuid, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { getState } from "store/state";

/**
 * All that an import needs is fixed here when it starts, and the same object comes back with the
 * events, which ties an outcome to its run.
 */
export interface ImportRun {
  readonly id: Uuid;
  readonly startedAt: Time;
  readonly file: File;
  readonly workspaceId: WorkspaceId;
  readonly editorId: EditorId;
  readonly place: Place;
  readonly locationName: string;
  /** The workspace's own. */
  readonly fonts: readonly FontFamily[];
  readonly tracking?: TrackingDetails;
}

export interface ImportResult extends Pick<ImporterState, "unsupported"> {
  readonly documentId: DocumentId;
  readonly entities: readonly Entity[];
  /** Those that the file's texts ask for. */
  readonly typefaces: readonly string[];
}

/** Without a connection the presentation is there all the same, and is sent later. */
const PATIENCE_MS = 10_000;

/**
 * Lists the entities to be stored: the document with its slide ids in order, the styles, the
 * custom fonts, and each slide with its blocks. The set compares styles by identity, so slides
 * that share one style object store it once.
 */
function entitiesOf(
  documentId: DocumentId,
  slides: readonly ImportedSlide[],
  fonts: readonly FontFamily[],
  newId: () => Uuid,
): readonly Entity[] {
  return [
    { id: documentId, kind: "document", slides: slides.map(({ slide }) => slide.id) },
    ...new Set(slides.map(({ style }) => style)),
    ...fonts.filter(({ type }) => type === "custom").map((font) => ({ ...font, kind: "font" as const })),
    ...slides.flatMap(({ slide, blocks }) => {
      // A slide names only the top of each stack as its child; all entities of the stacks are
      // stored beside it.
      const stacks = groupBlocks(blocks, newId);
      return [{ ...slide, children: stacks.map(({ top }) => top) }, ...stacks.flatMap(({ entities }) => entities)];
    }),
  ];
}

/**
 * Notes count one by one, but losses are merged by their key first: a key that three slides report
 * counts once. Kinds that don't occur are left out of the result.
 */
function countUnsupported(slides: readonly ImportedSlide[]): ImporterState["unsupported"] {
  const noted = slides.flatMap(({ blocks }) => blocks.flatMap(({ unsupported }) => unsupported ?? []));
  const lost = new Map(slides.flatMap((slide) => [...slide.lost]));
  const byKind = groupBy([...noted, ...lost.values()], (kind) => kind);
  return Object.fromEntries([...byKind].map(([kind, all]) => [kind, all.length]));
}

/**
 * The order matters: texts are fitted with the fonts in use before the pictures go up, and the
 * notes are settled on what the upload returns. Entities and counts are then both taken from these
 * final slides.
 */
async function convert({ id, file, fonts }: ImportRun, newId: () => Uuid): Promise<ImportResult> {
  const { pptx, slides: read } = await readPresentation(file, { fonts, newId, presets: await loadPresetDefinitions() });
  const used = usedFonts(read, fonts);
  const fitted = await fitTexts(read, used);
  dispatch(["importer/pptx-read", id]);
  // Made before anything is stored, since the pictures are uploaded under this id.
  const documentId = newId();
  const slides = (await uploadPictures(pptx, fitted, documentId)).map(settleNotes);
  return {
    documentId,
    entities: entitiesOf(documentId, slides, used, newId),
    unsupported: countUnsupported(slides),
    typefaces: [...new Set(slides.flatMap(({ blocks }) => blocks.flatMap(({ typefaces = [] }) => typefaces)))],
  };
}

/** Rejects also when the backend refuses the presentation after the success has been told. */
export async function runImport(run: ImportRun): Promise<void> {
  const result = await convert(run, getState().sources.newId);
  // Resolves before the backend has answered; `pushed` stands for that answer. "Plan.PPTX" is
  // named "Plan", and a file called just ".pptx" gets the untitled name.
  const { pushed } = await createDocument({
    ...run.place,
    editorId: run.editorId,
    documentId: result.documentId,
    entities: indexBy(result.entities, ({ id }) => id),
    name: run.file.name.replace(/\.pptx$/i, "").trim() || t("frame/untitled"),
  });
  // What is too large is gone again; other refusals are the sync's to tell.
  const kept = pushed.catch((error) => {
    if (errorData(error).status === 413) throw error;
  });
  // A 413 within ten seconds rejects here, so no success is told. When the answer takes longer,
  // the event goes out first and a later 413 rejects at the last line.
  await Promise.race([kept, delay(PATIENCE_MS)]);
  dispatch(["importer/pptx-imported", run, result]);
  await kept;
}
