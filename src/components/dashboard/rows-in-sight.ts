import { listen } from "headless/listen";
import { windowOf } from "headless/window";
import { useLayoutEffect, useState } from "react";

/** px around what is in sight. */
const MARGIN = 500;

type Rows = readonly [first: number, end: number];

/** Of a list of equal rows somewhere in the page's scrolling column: those in sight or near it. */
export function useRowsInSight(list: HTMLElement | null, rowHeight: number): Rows {
  const [rows, setRows] = useState<Rows>([0, 0]);
  // After every rendering, since what stands above the list may have come or gone.
  useLayoutEffect(() => {
    const column = list?.closest<HTMLElement>(".dashboard");
    if (!list || !column) return;
    const measure = () => {
      const top = column.getBoundingClientRect().top - list.getBoundingClientRect().top;
      const first = Math.max(0, Math.floor((top - MARGIN) / rowHeight));
      const end = Math.max(first, Math.ceil((top + column.clientHeight + MARGIN) / rowHeight));
      setRows((old) => (old[0] === first && old[1] === end ? old : [first, end]));
    };
    measure();
    const stops = [listen(column, { scroll: measure }), listen(windowOf(list), { resize: measure })];
    return () => {
      for (const stop of stops) stop();
    };
  });
  return rows;
}
