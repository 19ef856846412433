import { createSearch, groupItems, moveHighlight, toRows } from "components/kit/controls/list/core";
import type { ListProps } from "components/kit/controls/list/list";
import { useMemo, useState } from "react";

/** The query, what it leaves of the items, and the row that pointer and arrow keys have chosen. */
export function useListState<Item>({ items, id, section, selected, startsAtFirst, search }: ListProps<Item>) {
  const [ownQuery, setOwnQuery] = useState("");
  const query = search?.value ?? ownQuery;
  const hidden = search?.items;
  const keyNames = search?.keys.join();

  // biome-ignore lint/correctness/useExhaustiveDependencies: callers write the keys in place, so their names stand for them
  const find = useMemo(() => {
    if (!search) return undefined;
    const listed = new Set(hidden && items.map(id));
    return createSearch([...items, ...(hidden ?? []).filter((item) => !listed.has(id(item)))], search.keys);
  }, [items, hidden, keyNames]);
  const found = useMemo(() => (find && query.trim() ? find(query) : items), [find, query, items]);
  const { shown, rows } = useMemo(() => toRows(groupItems(found, section)), [found, section]);

  const selectedId = selected === undefined ? undefined : id(selected);
  // After typing, Enter takes the best match.
  const unselected = startsAtFirst ? 0 : -1;
  const start = query.trim()
    ? 0
    : selectedId === undefined
      ? unselected
      : shown.findIndex((item) => id(item) === selectedId);
  const idAt = (index: number) => (shown[index] === undefined ? undefined : id(shown[index]));
  const fresh = () => ({ query, start, index: start, item: idAt(start), reveal: { index: start } });
  const [highlight, setHighlight] = useState(fresh);
  const { index, item } = highlight;
  if (highlight.query !== query || highlight.start !== start) setHighlight(fresh());
  else if (item === undefined && idAt(index) !== undefined) setHighlight({ ...highlight, item: idAt(index) });
  const place = item === undefined || item === idAt(index) ? index : shown.findIndex((one) => id(one) === item);
  // A better match may still come to the top. But Enter must not take what has come into the place of a row that is gone.
  const current = Math.min(index === start && place >= 0 ? index : place, shown.length - 1);

  return {
    query,
    shown,
    rows,
    selectedId,
    current,
    reveal: highlight.reveal,
    setQuery(next: string): void {
      setOwnQuery(next);
      search?.onChange?.(next);
    },
    point: (index: number) => setHighlight((old) => (old.index === index ? old : { ...old, index, item: idAt(index) })),
    move(step: 1 | -1): void {
      const index = moveHighlight(current, step, shown.length);
      setHighlight({ ...highlight, index, item: idAt(index), reveal: { index } });
    },
    /** Taking one may take it out of the list: the next one is marked then. */
    take: () => setHighlight((old) => ({ ...old, item: undefined })),
  };
}
