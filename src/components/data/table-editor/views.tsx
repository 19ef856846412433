/*
 * Lays the editing controls over a table on the canvas. TableOverlay takes the measures and the
 * edit state from the store, turns the measures into pixels of the screen, and hands the same
 * sizes to marks, border handles and strips, so that they line up. Hovering over a border is sent
 * to the store, and the border to highlight comes back with the edit state. A locked table, or one
 * in a locked group that has been entered, shows its marks but neither handles nor strips.
 */
import "./styles.css";
import { holds } from "app/data/table/selection";
import { t } from "app/data/table/texts";
import { Strip } from "components/data/table-editor/strips";
import { gestureDrag } from "components/editor/canvas/gesture";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { TextEditorOverlay } from "components/editor/canvas/selection/text-toolbar";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { SelectionToggles } from "components/text/toolbar/toggles";
import { isEqual } from "lib/equal";
import { REFERENCE_WIDTH } from "lib/geometry";
import { sum } from "lib/number";
import { isLocked } from "model/block/core";
import type { TableBorder, TableMeasures } from "model/table/core";
import type { BlockId, CellAddress, TableBlock } from "model/types";
import { memo, useEffect, useMemo } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";

/**
 * The distance from the start of the table to the line of this index: for sizes of 100, 50 and 80,
 * index 2 gives 150. An index equal to the number of lines gives the far edge.
 */
const upTo = (sizes: readonly number[], index: number) => sum(sizes.slice(0, index));

/** A line around the selected cells, on each side where the neighbour isn't one of them. */
const SelectionMarks: View<{ selected: readonly CellAddress[]; sizes: TableMeasures }> = ({ selected, sizes }) => {
  const isSelected = holds(selected);
  return selected.map(([row, column]) => {
    // biome-ignore format: clockwise from above
    const neighbours: readonly CellAddress[] = [[row - 1, column], [row, column + 1], [row + 1, column], [row, column - 1]];
    // A cell with selected ones on all four sides has no line to draw. Of a selected block of 3 by
    // 3, that is the middle one.
    if (neighbours.every(isSelected)) return null;
    // CSS reads four border styles as top, right, bottom, left, which is the order of the
    // neighbours. With [0, 0] and [0, 1] selected, the first gets "solid none solid solid", so no
    // line parts the two.
    const style = {
      left: upTo(sizes.columns, column),
      top: upTo(sizes.rows, row),
      width: sizes.columns[column],
      height: sizes.rows[row],
      borderStyle: neighbours.map((cell) => (isSelected(cell) ? "none" : "solid")).join(" "),
    };
    const name = `${row}-${column}`;
    return <div key={name} className="cell" style={style} data-test-id={`table-edit-ui-cell-selection-${name}`} />;
  });
};

/**
 * The sizes keep their identity while measures and canvas stay the same, so a change of the
 * selected cells alone doesn't draw the handles again.
 */
const ResizeHandles = memo((props: { id: BlockId; sizes: TableMeasures; highlighted?: TableBorder }) => {
  const { id, sizes, highlighted } = props;
  // Deselected by a key, the table takes its border from under the pointer, which then never leaves it.
  useEffect(() => () => dispatch(["table/highlight-border"]), []);
  const handles = (["row", "column"] as const).flatMap((axis) => {
    const lines = sizes[`${axis}s`].length;
    // A border is numbered by the line before it, and -1 is the outer edge before the first. Three
    // columns have the borders -1 to 2, and border 1 lies at the sum of the first two widths.
    return [-1, ...sizes[`${axis}s`].keys()].map((index) => {
      // Hovering, dragging and the comparison with the highlighted border all use this one
      // description. Entering with a button held down highlights nothing, so a drag across other
      // borders doesn't light them up.
      const border = { axis, index };
      return (
        <div
          key={`${axis}-${index}`}
          className={axis}
          style={{ [axis === "row" ? "top" : "left"]: upTo(sizes[`${axis}s`], index + 1) }}
          data-test-id={`table-edit-ui-resize-handle-${axis === "row" ? "row" : "col"}-${index}`}
          onPointerEnter={({ buttons }) => buttons === 0 && dispatch(["table/highlight-border", border])}
          onPointerLeave={() => dispatch(["table/highlight-border"])}
          {...dragHandlerProps(gestureDrag(() => ({ mode: "table-border", id, lines, ...border })))}
        >
          {isEqual(highlighted, border) && <div className="highlight-handler" />}
        </div>
      );
    });
  });
  return <div className="table-resize-handlers">{handles}</div>;
});

const CellSelectionToolbar: View<{ id: BlockId }> = ({ id }) => (
  <TextEditorOverlay blockId={id}>
    <div className="inline-editor table-inline-editor" role="toolbar" aria-label={t("table/text-toolbar")}>
      <SelectionToggles source="table-inline-editor" underline />
    </div>
  </TextEditorOverlay>
);

/** Over a table that is selected alone: strips, the marks of selected cells, and handles on its borders. */
export const TableOverlay: View<{ block: TableBlock }> = ({ block }) => {
  const { id } = block;
  const { width } = useSub("canvas/size");
  const mode = useSub("canvas/mode");
  const measures = useSub("table/measures", id);
  const { selected, editing, border } = useSub("table/edit-state", id);
  const group = useSub("editor/entered-group");
  // Memoised for ResizeHandles, which compares its props by identity. Without measures there are
  // no sizes, and nothing is drawn.
  const sizes = useMemo(() => {
    // Lengths are stored for a slide of the reference width: a quarter of it becomes 200 px on a
    // canvas 800 px wide.
    const onScreen = (length: number) => (length * width) / REFERENCE_WIDTH;
    return measures && { columns: measures.columns.map(onScreen), rows: measures.rows.map(onScreen) };
  }, [measures, width]);
  // It has to stay below the hooks, which must run on every rendering. The mode of a border drag
  // is let through, or the handle would vanish from under the pointer while it is dragged.
  if (!sizes || (mode !== "idle" && mode !== "table-border")) return null;
  const { columns, rows } = sizes;
  // The full width and height in pixels, handed to the stylesheet as custom properties.
  const extent = { "--table-width": `${sum(columns)}px`, "--table-height": `${sum(rows)}px` };
  return (
    <>
      <div className="table-edit-ui" style={{ ...outlineStyle(block, width), ...extent } as Style}>
        <div className="table-borders">
          <SelectionMarks selected={selected} sizes={sizes} />
        </div>
        {!isLocked(block) && !(group && isLocked(group)) && (
          <>
            <ResizeHandles id={id} sizes={sizes} highlighted={border} />
            <Strip id={id} axis="column" sizes={columns} across={rows.length} selected={selected} />
            <Strip id={id} axis="row" sizes={rows} across={columns.length} selected={selected} />
          </>
        )}
      </div>
      {editing && <CellSelectionToolbar id={id} />}
    </>
  );
};
