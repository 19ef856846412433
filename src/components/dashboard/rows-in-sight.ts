import { observeSize } from "components/kit/hooks/size";
import { listen } from "headless/listen";
import { useLayoutEffect, useState } from "react";

/** px around what is in sight. */
const MARGIN = 500;

type Rows = readonly [first: number, end: number];

/** What scrolls in the column, with the list in it. */
function contentWith(list: HTMLElement, column: HTMLElement): HTMLElement {
  let content = list;
  while (content.parentElement && content.parentElement !== column) content = content.parentElement;
  return content;
}

/** Of a list of equal rows somewhere in the page's scrolling column: those in sight or near it. */
export function useRowsInSight(list: HTMLElement | null, rowHeight: number): Rows {
  const [rows, setRows] = useState<Rows>([0, 0]);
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
    // What stands above the list may come or go. Measuring after each rendering would lay new rows out twice.
    const stops = [
      listen(column, { scroll: measure }),
      observeSize(column, measure),
      observeSize(contentWith(list, column), measure),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [list, rowHeight]);
  return rows;
}

/** A long list of equal rows, of which only those near what is in sight are made. */
export function useLongList<Entry>(entries: readonly Entry[], rowHeight: number) {
  const [list, setList] = useState<HTMLElement | null>(null);
  const [first, end] = useRowsInSight(list, rowHeight);
  const style = { height: entries.length * rowHeight, paddingTop: Math.min(first, entries.length) * rowHeight };
  return { attributes: { ref: setList, style }, made: entries.slice(first, end) };
}
