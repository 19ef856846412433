/*
 * Measures its own width, derives a column count and column width from it, and hands both to the
 * views inside through a context. Children are first rendered once the width is known, so
 * `useGrid` has a layout from their first rendering on.
 */
import { useResizeObserver } from "components/kit/hooks/size";
import { classes } from "headless/attributes";
import { createContext, useContext, useMemo } from "react";
import type { Children, ClassName, View } from "views";
import "./styles.css";

type Breakpoints = readonly (readonly [columns: number, below: number])[];

interface GridLayout {
  readonly gridWidth: number;
  readonly columnCount: number;
  readonly columnWidth: number;
}

const GAP = 24;
const BREAKPOINTS: Breakpoints = [
  [1, 369],
  [2, 769],
  [3, 1169],
  [4, 1569],
  [5, 2169],
];

const GridContext = createContext<GridLayout | undefined>(undefined);

/**
 * Breakpoints must ascend, since the first match wins, and the limit itself is excluded: 369 px
 * already gives 2 columns. A width of 1000 gives 3 columns of (1000 - 48) / 3, rounded to 317.
 * From 2169 on nothing matches and the last entry's 5 columns stay; an empty list gives one.
 */
function layOut(gridWidth: number, breakpoints: Breakpoints): GridLayout {
  const [columnCount] = breakpoints.find(([, below]) => gridWidth < below) ?? breakpoints.at(-1) ?? [1];
  return { gridWidth, columnCount, columnWidth: Math.round((gridWidth - GAP * (columnCount - 1)) / columnCount) };
}

/** The first breakpoint that is wider than the grid gives the number of columns, which stand 24 px apart. */
export const ResponsiveGrid: View<{
  breakpoints?: Breakpoints;
  className?: ClassName;
  testId?: string;
  children: Children;
}> = ({ breakpoints = BREAKPOINTS, className, testId, children }) => {
  const [ref, size] = useResizeObserver();
  const width = size?.[0];
  // Keeps the same object while only the height changes, so readers of the context don't render
  // again. A breakpoints array written inline by the caller would defeat this.
  const layout = useMemo(() => (width === undefined ? undefined : layOut(width, breakpoints)), [width, breakpoints]);
  return (
    <div
      ref={ref}
      className={classes("grid", layout && `grid--col-${layout.columnCount}`, className)}
      style={layout && { gridTemplateColumns: `repeat(${layout.columnCount}, minmax(0, 1fr))` }}
      data-test-id={testId}
    >
      {layout && <GridContext value={layout}>{children}</GridContext>}
    </div>
  );
};

/** The grid that the view stands in, in px. */
export function useGrid(): GridLayout {
  const layout = useContext(GridContext);
  if (!layout) throw new Error("useGrid needs a ResponsiveGrid around the view.");
  return layout;
}
