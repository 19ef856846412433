// Putting a family together from files; "fonts/confirm-upload" stores it.
import { tellFailure } from "app/dashboard/failures";
import { translator } from "app/services/l10n";
import { defaultFonts, webFontCatalogue } from "app/slides/fonts/core";
import { type FontUpload, type FontUploadFile, uploadProblems } from "app/slides/fonts/upload";
import { uploadFontFile } from "app/slides/fonts/upload-file";
import type { AppState } from "app/state";
import { firstBytes } from "lib/dom";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Events {
    "font-upload/add-files": [files: readonly File[]];
    "font-upload/rejected": [names: readonly string[]];
    "font-upload/dismiss-rejected": [];
    "font-upload/set-family-name": [name: string];
    "font-upload/change-file": [key: string, changes: Partial<Pick<FontUploadFile, "label" | "weight" | "style">>];
    "font-upload/remove-file": [key: string];
    "font-upload/cancel-uploads": [];
    /** The dialog is gone, whatever closed it: the next one starts afresh. */
    "font-upload/closed": [];
  }
  interface Effects {
    "font-upload/send": readonly File[];
    "font-upload/abort": true;
  }
  interface Subs {
    "font-upload/problems": [[], ReturnType<typeof uploadProblems>];
  }
}

const t = translator({ "font-upload/failed": "“{name}” wasn’t added. {message}" });

export const EMPTY_UPLOAD: FontUpload = { familyName: "", files: [], uploading: [], rejected: [] };

/** By the first four bytes. */
const FONT_TYPES = new Map([
  ["\0\u0001\0\0", "font/ttf"],
  ["true", "font/ttf"],
  ["OTTO", "font/otf"],
  ["wOFF", "font/woff"],
  ["wOF2", "font/woff2"],
]);

const uploadOf = (db: AppState) => db.fontUpload ?? EMPTY_UPLOAD;

/**
 * Merges into the upload at hand, or into the empty one if there is none yet, so the first event
 * of a dialog needs no setup.
 */
function changed(db: AppState, changes: Partial<FontUpload>): AppState {
  return { ...db, fontUpload: { ...uploadOf(db), ...changes } };
}

/**
 * Undefined if the bytes match no known signature. The file's name and the type that the browser
 * reports play no part, so a renamed picture is still rejected.
 */
async function fontType(file: File): Promise<string | undefined> {
  return FONT_TYPES.get(await firstBytes(file, 4));
}

/**
 * Shared by all uploads of the dialog. An aborted controller stays aborted for good, so each abort
 * must put a new one in its place, or later files would be stopped at once.
 */
let controller = new AbortController();

regFx("font-upload/send", async (files) => {
  // Taken before the first await. Read afterwards, it could belong to the controller that replaced
  // an aborted one, and files cancelled during the type check would go up all the same.
  const { signal } = controller;
  const types = await Promise.all(files.map(fontType));
  if (signal.aborted) return;
  // Only names without a recognised type go here; the list may be empty, which then adds nothing.
  dispatch(["font-upload/rejected", files.filter((_, index) => !types[index]).map(({ name }) => name)]);
  for (const [index, file] of files.entries()) {
    const contentType = types[index];
    // Not awaited, so the files go up side by side, all under the same signal.
    if (contentType) void uploadFontFile(crypto.randomUUID(), { file, contentType }, signal);
  }
});

regFx("font-upload/abort", () => {
  controller.abort();
  controller = new AbortController();
});

regEventFx("font-upload/add-files", (_, files) => ({ "font-upload/send": files }));
regEventDb("font-upload/rejected", (db, names) => changed(db, { rejected: [...uploadOf(db).rejected, ...names] }));
regEventDb("font-upload/dismiss-rejected", (db) => changed(db, { rejected: [] }));
regEventDb("font-upload/set-family-name", (db, familyName) => changed(db, { familyName }));

regEventDb("font-upload/change-file", (db, key, changes) =>
  changed(db, { files: uploadOf(db).files.map((file) => (file.key === key ? { ...file, ...changes } : file)) }),
);

regEventDb("font-upload/remove-file", (db, key) => {
  const files = uploadOf(db).files.filter((file) => file.key !== key);
  // With the last file the family name goes too, so that the next file processed can supply its
  // own through `familyOverride`.
  return changed(db, files.length > 0 ? { files } : { files, familyName: "" });
});

// Emptying the list matters as much as the abort: a report that still arrives finds no entry
// through `ended` and changes nothing.
regEventFx("font-upload/cancel-uploads", ({ db }) => ({
  db: changed(db, { uploading: [] }),
  "font-upload/abort": true,
}));

regEventFx("font-upload/closed", ({ db }) => ({ db: { ...db, fontUpload: undefined }, "font-upload/abort": true }));

regEventDb("fonts/upload-started", (db, key, name) =>
  changed(db, { uploading: [...uploadOf(db).uploading, { key, name }] }),
);

/** Nothing for one that was cancelled meanwhile. */
function ended(db: AppState, key: string) {
  const { uploading } = uploadOf(db);
  const file = uploading.find((one) => one.key === key);
  return file && { name: file.name, uploading: uploading.filter((one) => one !== file) };
}

regEventDb("fonts/upload-processed", (db, key, variant) => {
  const end = ended(db, key);
  if (!end) return db;
  const { familyName, files } = uploadOf(db);
  // The name comes from the entry made when the upload started, as the variant does not bring the
  // file's name. For the family, a name that is already there wins; only an empty one is filled
  // from the variant. Weight sorts first and style second, in reverse alphabet: 700 normal, 400
  // italic, 400 normal become 400 normal, 400 italic, 700 normal.
  const added = [...files, { ...variant, key, name: end.name }];
  return changed(db, {
    uploading: end.uploading,
    familyName: familyName || variant.familyOverride,
    // They arrive in any order: light before bold, upright before italic.
    files: added.toSorted((a, b) => a.weight - b.weight || b.style.localeCompare(a.style)),
  });
});

regEventFx("fonts/upload-failed", ({ db }, key, message) => {
  const end = ended(db, key);
  // A cancelled upload also ends without an alert.
  if (!end) return undefined;
  const { name, uploading } = end;
  return { db: changed(db, { uploading }), ...tellFailure(t("font-upload/failed", { name, message })) };
});

// Undefined while no upload has been begun, whereas the problems below are worked out from the
// empty upload in that case.
regSub("font-upload/state", ({ select }) => select((db) => db.fontUpload));

regSub("font-upload/problems", ({ select, read }) => {
  const known = [...defaultFonts, ...webFontCatalogue, ...read("fonts/workspace-families")];
  return uploadProblems(
    select(uploadOf),
    known.map(({ fontFamily }) => fontFamily),
  );
});
