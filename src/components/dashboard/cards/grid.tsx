import type { DashboardEntry } from "app/dashboard/core";
import { PresentationCard, ReaderCard, SkeletonCard } from "components/dashboard/cards/views";
import { useRowsInSight } from "components/dashboard/rows-in-sight";
import { useResizeObserver } from "components/kit/hooks/size";
import { useWindow } from "headless/window";
import { isEqual } from "lib/equal";
import { memo, useEffect, useLayoutEffect, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

const MIN_WIDTH = 264;
const GAP = 24;
const FOOTER = 48;
const PHONE_ROW = 77;
/** A longer list shows its outline for one paint, so that the page answers a click at once. */
const SHOWN_AT_ONCE = 12;
/** Up to here all cards are in the page, where the browser's search finds them. */
const KEPT_WHOLE = 60;

// A change to one presentation makes every entry anew.
const Card = memo(PresentationCard, isEqual);
const PhoneCard = memo(ReaderCard, isEqual);

function layoutFor(width: number, phone: boolean) {
  const columns = phone ? 1 : Math.max(1, Math.floor((width + GAP) / (MIN_WIDTH + GAP)));
  const cardWidth = (width - GAP * (columns - 1)) / columns;
  return { columns, cardWidth, rowHeight: phone ? PHONE_ROW : Math.ceil((cardWidth * 9) / 16) + FOOTER + GAP };
}

/** Nobody clicked for the window's first list, which has been waited for already. */
let isFirstList = true;

function useSkeletonFirst(count: number): boolean {
  const view = useWindow();
  const [skeleton, setSkeleton] = useState(count > SHOWN_AT_ONCE && !isFirstList);
  useEffect(() => {
    if (count > 0) isFirstList = false;
    const timer = view.setTimeout(() => setSkeleton(false));
    return () => view.clearTimeout(timer);
  }, [view, count]);
  return skeleton;
}

/** Lays `count` cards out; of a long list only those near what is in sight are made. Without a count: two rows. */
export function useCardGrid(count: number | undefined, asRows = false) {
  const [grid, setGrid] = useState<HTMLElement | null>(null);
  const [width, setWidth] = useState(0);
  const [observe] = useResizeObserver(setWidth);
  // The observer's first answer would come a frame late.
  useLayoutEffect(() => {
    observe(grid);
    setWidth(grid?.getBoundingClientRect().width ?? 0);
  }, [grid, observe]);

  const { columns, cardWidth, rowHeight } = layoutFor(width, asRows);
  const total = count ?? 2 * columns;
  const rows = Math.ceil(total / columns);
  // Without a width the rows are low: too many would be in sight, with their pictures.
  const [firstRow, endRow] = useRowsInSight(width > 0 ? grid : null, rowHeight);
  const [first, end] = [firstRow * columns, Math.min(endRow * columns, total)];
  const [from, to] = total > KEPT_WHOLE ? [first, end] : [0, total];
  const style = {
    gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
    gridAutoRows: rowHeight,
    height: rows * rowHeight,
    paddingTop: Math.min(from / columns, rows) * rowHeight,
  };
  return {
    attributes: { ref: setGrid, style: width > 0 ? style : undefined },
    cardWidth,
    indexes: Array.from({ length: width > 0 ? to - from : 0 }, (_, place) => from + place),
    isDistant: (index: number) => index < first || index >= end,
  };
}

/** Cards, on a phone rows. Without entries: the outlines of some that are loading. */
export const CardGrid: View<{ entries?: readonly DashboardEntry[]; showsPlace?: boolean }> = ({
  entries,
  showsPlace,
}) => {
  const phone = useSub("window/size-class") === "phone";
  const { attributes, cardWidth, indexes, isDistant } = useCardGrid(entries?.length, phone);
  const skeleton = useSkeletonFirst(entries?.length ?? 0);
  const Shown = phone ? PhoneCard : Card;
  return (
    <div className="dashboard-grid" {...attributes}>
      {indexes.map((index) => {
        const entry = skeleton ? undefined : entries?.[index];
        if (!entry) return <SkeletonCard key={index} />;
        return (
          <Shown key={entry.id} entry={entry} width={cardWidth} distant={isDistant(index)} showsPlace={showsPlace} />
        );
      })}
    </div>
  );
};
