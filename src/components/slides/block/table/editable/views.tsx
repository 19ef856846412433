import "./styles.css";
import { putUpdatesHere } from "app/collaboration/presence/manager";
import { t } from "app/data/table/texts";
import { CellEditor } from "components/slides/block/table/editable/cell-editor";
import { pointerProps, useCellKeys } from "components/slides/block/table/editable/input";
import { ReadOnlyTable } from "components/slides/block/table/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { useWindow } from "headless/window";
import type { BlockId } from "model/types";
import { type RefObject, useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

type Container = RefObject<HTMLDivElement | null>;

/** The strips and marks around a table lie where its lines are drawn, whatever its sizes say. */
function useMeasures(id: BlockId, container: Container, shape: string): void {
  const window = useWindow();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another shape has other cells to watch
  useEffect(() => {
    const rows = [...(container.current?.querySelector("table")?.rows ?? [])];
    const [across, down] = [[...(rows[0]?.cells ?? [])], rows.flatMap((row) => row.cells[0] ?? [])];
    const length = (side: "width" | "height") => (cell: Element) =>
      Number.parseFloat(window.getComputedStyle(cell)[side]);
    const observer = new window.ResizeObserver(() =>
      dispatch(["table/measured", id, { columns: across.map(length("width")), rows: down.map(length("height")) }]),
    );
    for (const cell of [...across, ...down]) observer.observe(cell);
    return () => observer.disconnect();
  }, [window, id, container, shape]);
}

/** There while the table is selected; the table itself isn't drawn anew when other cells are chosen. */
const Editing: View<{ table: BlockViewProps<"table">; container: Container }> = ({ table, container }) => {
  const { id, cells } = table.block;
  const { selected, editing, writing, wantsFocus } = useSub("table/edit-state", id);
  const isInCells = selected.length > 0 && !editing;
  useMeasures(id, container, cells.map((row) => row.length).join());
  useCellKeys(id, container, isInCells);
  useEffect(() => putUpdatesHere({ cell: editing }), [editing]);
  // No layout effect: in a table that has just come, the container isn't known by then.
  useEffect(() => {
    if (!isInCells || !wantsFocus) return;
    container.current?.focus({ preventScroll: true });
    dispatch(["table/request-focus", false]);
  }, [container, isInCells, wantsFocus]);
  return editing && writing && <CellEditor key={writing.key} {...{ table, container, writing }} cell={editing} />;
};

const WhileSelected: typeof Editing = (props) =>
  useSub("editor/block-state", props.table.block.id) && <Editing {...props} />;

/** A table on the canvas. */
export const EditableTable: View<BlockViewProps<"table">> = (props) => {
  const container = useRef<HTMLDivElement>(null);
  const [handlers] = useState(() => pointerProps(props.block.id));
  return (
    // biome-ignore lint/a11y/useSemanticElements: it holds no form
    <div
      ref={container}
      className="editable-table"
      role="group"
      aria-label={t("table/name")}
      tabIndex={-1}
      {...handlers}
    >
      <ReadOnlyTable {...props} />
      <WhileSelected table={props} container={container} />
    </div>
  );
};
