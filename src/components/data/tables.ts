// What the editor draws for tables, in one script.
export { CellOption } from "components/data/table-editor/options";
export { TableOverlay } from "components/data/table-editor/views";
export { EditableTable } from "components/slides/block/table/editable/views";
