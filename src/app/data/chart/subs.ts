// What the editor must know of charts before their own scripts are there.
import type { HistoryEntry } from "app/documents/undo/types";
import type { ChartPart } from "app/editor/design-panel/core";
import type { BlockId, ChartBlock } from "model/types";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    /** It counts while the charts that it was chosen for are the selection. */
    readonly chartPart?: { readonly ids: readonly BlockId[]; readonly part: ChartPart };
    /** The chart that the workbench showed last; absent: it is closed. */
    readonly workbenchChart?: BlockId;
    /** The data of a chart in which a colleague's new row or column was put before this person's. */
    readonly overtakenData?: ChartBlock["data"];
    /** The step of undo that the next letter of a series' name joins. */
    readonly namingStep?: HistoryEntry;
  }
}

regSub("chart/selected-part", ({ read, select }) => {
  const chosen = select((db) => db.chartPart);
  return chosen && String(chosen.ids) === String(read("editor/selection").blocks) ? chosen.part : undefined;
});

regSub("data-workbench/chart-id", ({ read, select }) => {
  const last = select((db) => db.workbenchChart);
  const selected = last && read("editor/selected-blocks").find(({ type }) => type === "chart");
  return last && (selected || read("editor/block", last))?.id;
});
