/*
 * Derives from the store what the controls for text need to know: formats, lists, links and where
 * the selection is. The questions about looks all go through "text-editor/formats", which has an
 * entry for each distinct run of the active editor or, without one, for the selected blocks.
 * `common` and `throughout` then reduce these entries to one value or to yes or no.
 */
import { fontSizeOf, holdsText, textAttributesOf } from "app/editor/operations/formats";
import type { RunFormats } from "app/text/editor/core";
import { activeReport, textEditors } from "app/text/editor/db";
import { over } from "lib/collections";
import { isEqual } from "lib/equal";
import { wholeSlide } from "model/slide-size";
import type { TextAttributes } from "model/types";
import { type Inputs, isRegistered, type Read, regSub } from "store/subs";

/**
 * Size 1 is neutral: run sizes are multiplied by it and stay as they are.
 */
const PLAIN: TextAttributes = { fontSize: 1, fontWeight: 400, fontStyle: "normal", textTransform: "none" };

// All in one place: a drag changes nothing of how they are written.
regSub("text-editor/selected-texts", ({ read }) =>
  read("editor/selected-blocks")
    .filter(holdsText)
    .map((block) => ({ ...block, frame: wholeSlide })),
);

/** Notes are written on pages that have no canvas too. */
function blockFormats(read: Read, sizeOf?: typeof fontSizeOf): readonly TextAttributes[] {
  const theme = isRegistered("editor/settled-slide") ? read("editor/settled-slide")?.theme : undefined;
  const blocks = theme ? read("text-editor/selected-texts") : [];
  // Only the first block is asked. If it is a table with cells selected or being edited, the
  // formats of its cells stand for the whole selection.
  const [table] = blocks;
  if (table?.type === "table" && ["cells", "editing"].includes(read("editor/block-state", table.id) ?? ""))
    return read("table/cell-formats", table.id);
  if (!theme) return [];
  return blocks.map((block) => over(textAttributesOf(block, theme), { fontSize: sizeOf?.(block, theme) }));
}

/** What the text of the active editor is drawn with where it has no marks. */
export function baseFormats(read: Read, inNotes: boolean): TextAttributes {
  // Notes skip the selected blocks, whose looks have nothing to do with them. With no block to go
  // by, the plain look applies too.
  return (inNotes ? undefined : blockFormats(read)[0]) ?? PLAIN;
}

regSub("text-editor/formats", ({ read, select }) => {
  const own = select((db) => activeReport(db)?.formats);
  const inNotes = select((db) => activeReport(db)?.kind === "speaker-notes");
  // Writing notes ends the selection, so blocks that are selected have been chosen since.
  if (!own || (inNotes && blockFormats(read).length > 0)) return blockFormats(read, fontSizeOf);
  const base = baseFormats(read, inNotes);
  // What a run sets wins over the base, except for size, which is a factor: a base of 24 and a run
  // of 1.5 give 36. Either one counts as 1 when missing.
  return own.map((run) => ({ ...base, ...run, fontSize: (base.fontSize ?? 1) * (run.fontSize ?? 1) }));
});

/**
 * The value that all entries share. Undefined can mean that they differ, as with sizes 24 and 36,
 * that none sets it, or that there are no entries.
 */
const common =
  <Key extends keyof RunFormats>(key: Key) =>
  ({ read }: Inputs): RunFormats[Key] | undefined => {
    const [first, ...others] = read("text-editor/formats");
    return others.every((one) => isEqual(one[key], first?.[key])) ? first?.[key] : undefined;
  };

const throughout =
  (test: (formats: RunFormats) => boolean | undefined) =>
  ({ read }: Inputs) => {
    // `every` is true of an empty list, so without the length check a control would show as on
    // with nothing selected.
    const formats = read("text-editor/formats");
    return formats.length > 0 && formats.every(test);
  };

regSub("text-editor/font-size", common("fontSize"));
regSub("text-editor/color", common("textColor"));
// Unlike size and colour, a link needn't be shared: the first one found counts, even if only a
// part of the selection has it.
regSub("text-editor/link", ({ read }) => read("text-editor/formats").find(({ href }) => href)?.href);
regSub(
  "text-editor/bold",
  throughout(({ fontWeight = 400 }) => fontWeight >= 600),
);
regSub(
  "text-editor/italic",
  throughout(({ fontStyle }) => fontStyle === "italic"),
);
// One value can name several lines, such as "underline line-through", so it is searched rather
// than compared.
regSub(
  "text-editor/underline",
  throughout(({ textDecoration }) => textDecoration?.includes("underline")),
);
regSub(
  "text-editor/strikethrough",
  throughout(({ textDecoration }) => textDecoration?.includes("line-through")),
);
regSub(
  "text-editor/uppercase",
  throughout(({ textTransform }) => textTransform === "uppercase"),
);

regSub("text-editor/list-types", ({ select }) => select((db) => activeReport(db)?.selection.listTypes) ?? []);
regSub("text-editor/selection", ({ select }, id) => select((db) => db.textEditors?.reports[id]?.selection));
regSub("text-editor/selection-bounds", ({ select }, id) =>
  select((db) => db.textEditors?.reports[id]?.selection.bounds),
);
regSub("text-editor/active-id", ({ select }) => select((db) => db.textEditors?.activeId));

// The first editor with a report that isn't for notes, whether or not it is the active one.
regSub("text-editor/current", ({ select }) =>
  select((db) => Object.entries(textEditors(db).reports).find(([, { kind }]) => kind !== "speaker-notes")?.[0]),
);

// Nothing unless an editor has the focus and has already reported a selection. Bounds and list
// types are left out of the result.
regSub("text-editor/focus", ({ read, select }) => {
  const id = select((db) => (db.textEditors?.focused ? db.textEditors.activeId : undefined));
  const selection = id === undefined ? undefined : read("text-editor/selection", id);
  return id && selection ? { id, index: selection.index, length: selection.length } : undefined;
});
