import { t } from "app/data/chart/texts";
import type { GridProps } from "components/data/grid/types";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { between, clamp } from "lib/number";
import { memo, type RefObject, useEffect, useState } from "react";
import type { View } from "views";

/** Px; the style sheet is told it. */
export const ROW_HEIGHT = 32;
/** Rows drawn beyond the edges, so that a fast scroll shows no gap. */
const MARGIN = 8;
/** So many characters fit into any column, however wide they are. */
const FITTING = 8;

interface Columns extends Pick<GridProps, "look"> {
  readonly first: number;
  readonly last: number;
}

interface RowProps extends Columns {
  readonly row: number;
  readonly cells?: readonly string[];
  readonly active: boolean;
}

const Row = memo(({ row, cells, first, last, active, look }: RowProps) => (
  <tr aria-rowindex={row + 2} style={{ top: (row + 1) * ROW_HEIGHT }}>
    <th scope="row" className={active ? "active" : undefined}>
      {row + 1}
    </th>
    {between(first, last).map((column) => {
      const stored = cells?.[column] ?? "";
      const { text = stored, className, style, invalid } = look(row, column, stored);
      return (
        <td
          key={column}
          className={classes(className, text.length > FITTING && "long", invalid && "workbench-cell-invalid")}
          style={style}
          title={invalid ? t("grid/not-a-number") : undefined}
          aria-colindex={column + 2}
        >
          {text}
        </td>
      );
    })}
  </tr>
));

interface RowsProps extends Columns, Pick<GridProps, "rows"> {
  readonly scroller: RefObject<HTMLElement | null>;
  /** Of the scroller, px. */
  readonly height: number;
  readonly count: number;
  readonly selected: readonly [top: number, bottom: number];
}

/** A row that comes into sight takes the elements of one that has left: styling new ones is most of a scroll's cost. */
export const Rows: View<RowsProps> = ({ scroller, height, count, rows, selected: [top, bottom], ...columns }) => {
  const [topmost, setTopmost] = useState(0);
  useEffect(() => {
    const box = scroller.current;
    return box ? listen(box, { scroll: () => setTopmost(Math.floor(box.scrollTop / ROW_HEIGHT)) }) : undefined;
  }, [scroller]);
  const places = Math.min(count, Math.ceil(height / ROW_HEIGHT) + 2 * MARGIN);
  const start = clamp(topmost - MARGIN, 0, count - places);
  return (
    <tbody>
      {Array.from({ length: places }, (_, place) => {
        const row = place + places * Math.ceil((start - place) / places);
        return <Row key={place} {...columns} row={row} cells={rows[row]} active={row >= top && row <= bottom} />;
      })}
    </tbody>
  );
};
