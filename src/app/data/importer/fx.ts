/*
 * Brings a chosen file into the importer's dialog and the importer's result into the document. The
 * text is read and decoded first, then handed to the modal along with the target. What is applied
 * there comes back as a table's values or as a chart, which decides the event that follows the
 * closing.
 */
import { decodeText, MOST_MEGABYTES } from "app/data/importer/files";
import { t } from "app/data/importer/texts";
import { buildTable } from "app/data/importer/visualizations";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

regEventFx("chart-popover/csv-file-chosen", (_, file, target) => ({
  "chart-popover/read-file": { file, target },
  "dispatch-after": [["popover/close"], ["modal/close", "chart-popover"]],
}));

regFx("chart-popover/read-file", async ({ file, target }) => {
  const { name, size } = file;
  const refuse = (message: string) => dispatch(["alerts/show", { type: "error", message, timeout: 8000 }]);
  // Checked before reading, so that a huge file is not loaded just to be refused; exactly 5 × 2^20
  // bytes still pass.
  if (size > MOST_MEGABYTES * 2 ** 20) return refuse(t("importer/file-too-large", { name, megabytes: MOST_MEGABYTES }));
  const bytes = await file.arrayBuffer().catch(() => undefined);
  // Only a failed read ends here: the buffer of an empty file is an object too, and goes on.
  if (!bytes) return refuse(t("importer/unreadable", { name }));
  const text = decodeText(new Uint8Array(bytes));
  dispatch(["modal/open", "spreadsheet-importer", { ...target, source: "file", text, label: name }]);
});

regEventFx("spreadsheet-importer/apply", (_, made, { chartId, source }) => {
  const closing = ["modal/close", "spreadsheet-importer"] as const;
  const isTable = "values" in made;
  const visualization = isTable ? "table" : made.chartType;
  const effects = {
    "analytics/track": ["spreadsheet-importer/applied", { source, visualization, replaced: Boolean(chartId) }],
  } as const;
  // Comes before the look at `chartId`: a table becomes a block of its own even when a chart was
  // given.
  if (isTable)
    return { ...effects, "dispatch-after": [closing, ["editor/insert-block", buildTable(made.values), { source }]] };
  if (chartId) return { ...effects, "dispatch-after": [closing, ["charts/replace-data", chartId, made]] };
  return { ...effects, "dispatch-after": [closing, ["charts/insert-chart", made]] };
});

regEventFx("spreadsheet-importer/cancel", (_, source) => ({
  "dispatch-after": [["modal/close", "spreadsheet-importer"]],
  "analytics/track": ["spreadsheet-importer/cancelled", { source }],
}));
