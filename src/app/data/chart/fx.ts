/*
 * Handles the events by which charts are selected, opened in the data workbench, renamed, inserted
 * and given new data. The handlers that change a chart don't write to it themselves: they dispatch
 * editor events afterwards, while what concerns the workbench or the selected part is kept
 * directly in the state.
 */
import { namesOf, withData } from "app/data/chart/series";
import { entityById } from "app/documents/entities/core";
import { editorState } from "app/editor/db";
import { slideHolding } from "app/editor/operations/edit";
import { joinNewest } from "app/text/writing/steps";
import { changeLinesOf } from "model/table/overtaken";
import { regEventDb, regEventFx } from "store/events";

regEventDb("chart/select-part", (db, part) => {
  const ids = editorState(db)?.selection.blocks ?? [];
  // With nothing chosen and nothing to clear, the same db goes back, so the state doesn't change.
  return part || db.chartPart ? { ...db, chartPart: part && { ids, part } } : db;
});

regEventFx("data-workbench/set-open", ({ db, read }, open) => {
  const selected = open ? read("editor/selected-blocks").find(({ type }) => type === "chart") : undefined;
  // Opening without a chart selected keeps the chart that was there before; closing clears it.
  return { db: { ...db, workbenchChart: open ? (selected?.id ?? db.workbenchChart) : undefined } };
});

regEventFx("data-workbench/rename-series", ({ db }, id, series, name, goesOn) => {
  const chart = entityById(db, id);
  if (chart?.kind !== "block" || chart.type !== "chart") return undefined;
  // Works on a copy: with names A and B, series 1 and name C give A and C.
  const seriesNames = namesOf(chart).toSpliced(series, 1, name);
  return {
    "dispatch-after": [
      ["editor/set-attributes", [id], { seriesNames }, { source: "data-workbench", via: "input" }],
      ["data-workbench/series-renamed", goesOn ? db.namingStep : undefined],
    ],
  };
});

regEventDb("data-workbench/series-renamed", (db, open) => {
  const [joined, namingStep] = joinNewest(db, open);
  return { ...joined, namingStep };
});

regEventDb("data-workbench/overtaken", (db, next, changes) => {
  // Looked up in the incoming entities, so the data noted below are those that came with the
  // change.
  const chart = next[db.workbenchChart ?? ""];
  const isMeant = chart?.kind === "block" && chart.type === "chart" && changeLinesOf(chart.id, changes);
  return isMeant ? { ...db, overtakenData: chart.data } : db;
});

regEventFx("charts/insert-chart", (_, chart, { title, fromPreview } = {}) => ({
  "dispatch-after": [["editor/insert-block", { ...chart, type: "chart" }, { source: "chart-popover", via: "click" }]],
  "analytics/track": ["chart/inserted", { chartType: chart.chartType, title, fromPreview }],
}));

regEventFx("charts/replace-data", ({ db }, id, given) => {
  const chart = slideHolding(db, [id]) && entityById(db, id);
  if (chart?.kind === "block" && chart.type === "chart")
    return { "dispatch-after": [["editor/set-attributes", [id], withData(chart, given), { source: "chart-popover" }]] };
  // Somebody has deleted it while its data were being chosen.
  return { "dispatch-after": [["charts/insert-chart", { chartType: "bar", ...given }]] };
});
