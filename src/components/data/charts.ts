// What the editor draws for charts, in one script.
export { ChartEditUi } from "components/data/chart-edit-ui/views";
export { ChartOption } from "components/data/chart-options/views";
export { Workbench } from "components/data/workbench/views";
