// A document can hold any number and any count, and some of them would keep a page drawing for ever.
import { clamp } from "lib/number";
import { readableSizes } from "model/table/core";
import type { Block } from "model/types";

/** Far beyond what the editor lets people set. */
const RANGES: Readonly<Record<string, readonly [min: number, max: number]>> = {
  blur: [0, 100],
  scale: [0, 100],
  imageRatio: [0, 10_000],
  zoom: [0.05, 20],
  borderWidth: [0, 1000],
  lineWidth: [0, 200],
  dotRadius: [0, 200],
  barWidth: [0, 2000],
  scaleSteps: [0, 100],
  "value-labels/font-size": [0, 100],
  "category-labels/font-size": [0, 100],
  "scale-labels/font-size": [0, 100],
};
/** In slides, from the slide's corner. */
const FARTHEST = 100;
const CHART = { columns: 51, cells: 5000 };
const TABLE = { columns: 100, cells: 5000 };

function boundedRows<Rows>(rows: Rows, most: typeof CHART): Rows {
  if (!Array.isArray(rows)) return rows;
  const widest = rows.reduce((width, row) => Math.max(width, Array.isArray(row) ? row.length : 0), 1);
  const count = Math.floor(most.cells / Math.min(widest, most.columns));
  if (widest <= most.columns && rows.length <= count) return rows;
  return rows.slice(0, count).map((row) => (Array.isArray(row) ? row.slice(0, most.columns) : row)) as Rows;
}

function boundedCounts(block: Block): object | undefined {
  if (block.type === "chart") {
    const data = boundedRows(block.data, CHART);
    return data === block.data ? undefined : { data };
  }
  if (block.type !== "table") return undefined;
  const cells = boundedRows(block.cells, TABLE);
  const sizes = readableSizes(block);
  const { columns = [], rows = [] } = sizes ?? {};
  if (cells === block.cells && columns.length <= TABLE.columns && columns.length * rows.length <= TABLE.cells)
    return undefined;
  const shown = columns.slice(0, TABLE.columns);
  return { cells, sizes: sizes && { columns: shown, rows: rows.slice(0, TABLE.cells / (shown.length || 1)) } };
}

function outOfRange(values: object, rangeOf: (key: string) => readonly [number, number] | undefined) {
  return Object.entries(values).flatMap(([key, value]) => {
    const range = rangeOf(key);
    const number = range && typeof value !== "object" ? Number(value) : Number.NaN;
    return range && (number < range[0] || number > range[1]) ? [[key, clamp(number, ...range)] as const] : [];
  });
}

/** For drawing only, never to be stored. Nearly always the very block. */
export function boundedBlock<Drawn extends Block>(block: Drawn): Drawn {
  const numbers = outOfRange(block, (key) => (Object.hasOwn(RANGES, key) ? RANGES[key] : undefined));
  const edges = outOfRange(block.frame ?? {}, () => [-FARTHEST, FARTHEST]);
  const counts = boundedCounts(block);
  if (numbers.length === 0 && edges.length === 0 && !counts) return block;
  return {
    ...block,
    ...Object.fromEntries(numbers),
    ...counts,
    frame: { ...block.frame, ...Object.fromEntries(edges) },
  };
}
