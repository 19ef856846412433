/*
 * Builds the context menu for table cells: clipboard commands, then commands for the selected
 * columns, then for the rows. The items for one axis come from a function of their own, which can
 * be used without the cell menu. Choosing an item only dispatches its event; the events name the
 * axis but not the lines.
 */
import { linesOf } from "app/data/table/selection";
import { t } from "app/data/table/texts";
import { type MenuItem, separator } from "app/frame/menu/core";
import { showContextMenu } from "components/frame/context-menu/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { type Axis, dimensions, maxTableSize } from "model/table/core";
import type { CellAddress, TableBlock } from "model/types";
import type { AppEvent } from "store/registry";

/**
 * The trash icon alone marks an item as destructive and gives it the error colour and the delete
 * class.
 */
function item(label: string, icon: IconName, dispatchEvent: AppEvent, accelerator?: string): MenuItem {
  const destroys = icon === "trash";
  const iconView = <SvgIcon name={icon} className={destroys ? "error" : undefined} />;
  return { label, dispatchEvent, accelerator, iconView, itemClass: destroys ? ["action-delete"] : undefined };
}

/**
 * The order counts: the first entry of each axis moves towards the start, the second towards the
 * end, and the code below reads the direction from the index.
 */
const MOVES = {
  column: [
    ["left", "Alt+Left"],
    ["right", "Alt+Right"],
  ],
  row: [
    ["up", "Alt+Up"],
    ["down", "Alt+Down"],
  ],
} as const;

/** To add as many as are selected, to move those, or to delete them, unless they are all. */
export function lineMenuItems(axis: Axis, table: TableBlock, selected: readonly CellAddress[]): readonly MenuItem[] {
  const lines = linesOf(axis, selected);
  // Makes the key rows or columns from the axis.
  const all = dimensions(table.cells)[`${axis}s`];
  const label = (action: "add" | "delete") =>
    axis === "row"
      ? t(`table/${action}-rows`, { selected_rows_count: lines.length })
      : t(`table/${action}-columns`, { selected_cols_count: lines.length });
  // A move is left out when the selection already touches that edge. Of five columns with 0 and 1
  // selected, only the move to the right remains; with 0 and 4 selected, neither does.
  const moves = MOVES[axis].flatMap(([way, keys], onward) =>
    lines.includes(onward ? all - 1 : 0)
      ? []
      : item(t(`table/move-${way}`), `arrow-${way}`, ["table/move", axis, onward ? 1 : -1], keys),
  );
  // At the size limit adding stays visible but disabled, whereas deleting disappears when the
  // selection covers the whole axis, so a table cannot lose its last line from here.
  return [
    { ...item(label("add"), "plus", ["table/insert", axis]), enabled: all < maxTableSize },
    ...moves,
    ...(lines.length < all ? [item(label("delete"), "trash", ["table/delete", axis])] : []),
  ];
}

export function openCellMenu(
  click: Parameters<typeof showContextMenu>[0],
  table: TableBlock,
  cells: readonly CellAddress[],
): void {
  const clipboard = [
    item(t("table/cut"), "scissors-outline", ["table/copy-cells", { cut: true }], "CmdOrCtrl+X"),
    item(t("table/copy"), "copy-outline", ["table/copy-cells"], "CmdOrCtrl+C"),
    item(t("table/paste"), "paste-outline", ["editor/paste"], "CmdOrCtrl+V"),
  ];
  // Only the clipboard commands are marked for synchronous dispatch; those for columns and rows go
  // without it.
  showContextMenu(click, [
    ...clipboard.map((one) => ({ ...one, dispatchSync: true })),
    separator,
    ...lineMenuItems("column", table, cells),
    separator,
    ...lineMenuItems("row", table, cells),
  ]);
}
