// What the editor draws of tables and charts. Each is fetched when the first of its kind shows, or is selected.
import type { ControlId, PanelId, SelectionContext } from "app/editor/design-panel/core";
import { lazyView } from "components/frame/page/pieces";
import { ReadOnlyTable } from "components/slides/block/table/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { loadAreas } from "store/areas";
import { useSub } from "store/views";
import type { View } from "views";

const Nothing = () => null;
const tables = () => loadAreas(["tables", "text"]).then(() => import("components/data/tables"));
const charts = () => loadAreas(["charts"]).then(() => import("components/data/charts"));

export const EditableTable = lazyView<BlockViewProps<"table">>(
  async () => (await tables()).EditableTable,
  ({ failed: _failed, ...props }) => <ReadOnlyTable {...props} />,
);

const TableOverlay = lazyView(async () => (await tables()).TableOverlay, Nothing);
const CellOption = lazyView(async () => (await tables()).CellOption, Nothing);
const ChartEditUi = lazyView(async () => (await charts()).ChartEditUi, Nothing);
const ChartOption = lazyView(async () => (await charts()).ChartOption, Nothing);
const Workbench = lazyView(async () => (await charts()).Workbench, Nothing);

/** Below the canvas while a chart's data are edited. */
export const DataWorkbench: View = () => {
  const id = useSub("data-workbench/chart-id");
  return id && <Workbench id={id} />;
};

/** Over a table or chart that is selected alone. */
export const DataOverlay: View = () => {
  const [table, chart] = [useSub("editor/selected-alone", "table"), useSub("editor/selected-alone", "chart")];
  if (chart) return <ChartEditUi key={chart.id} block={chart} />;
  return table && <TableOverlay key={table.id} block={table} />;
};

export type OptionProps = SelectionContext & ({ readonly section: PanelId } | { readonly control: ControlId });

/** A section of the design panel or a control of the bar, for cells or charts. */
export const DataOption: View<OptionProps> = (props) =>
  props.types.has("table") ? <CellOption {...props} /> : <ChartOption {...props} />;
