/*
 * Draws a row of filter buttons that becomes an endless carousel when it doesn't fit. A single
 * whole number, the position, counts filters through repeated laps of the same list; measured
 * button edges turn it into the pixels by which the strip is shifted. Arrows, swipes and keyboard
 * focus all work by setting that position, and the laps on both sides of the current one are drawn
 * too, so the row stays filled as it moves. Which filter is chosen is the parent's to keep.
 */
import type { TemplateCategory } from "api/endpoints";
import { IconButton } from "components/kit/controls/button/views";
import { useSwipe } from "components/kit/hooks/pointer";
import { useResizeObserver } from "components/kit/hooks/size";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { useLayoutEffect, useRef, useState } from "react";
import type { View } from "views";

interface FiltersProps {
  readonly categories: readonly Pick<TemplateCategory, "categoryKey" | "name">[];
  /** Absent: all. */
  readonly selectedKey?: string;
  readonly onSelect: (key?: string) => void;
}

/** Turns in a circle when the categories are wider than the row. */
export const CategoryFilters: View<FiltersProps> = ({ categories, selectedKey, onSelect }) => {
  // The added first filter has no key, so choosing it calls onSelect with undefined, which stands
  // for all. A selectedKey that belongs to no filter marks none.
  const filters = [{ categoryKey: undefined, name: t("picker/all") }, ...categories];
  // Counts on through the laps, so that no step ever jumps back.
  const [position, setPosition] = useState(0);
  /** px by which a finger has moved the row. */
  const [swiped, setSwiped] = useState(0);
  const [rowRef, rowSize] = useResizeObserver(() => setPosition(0));
  const [starts, setStarts] = useState<readonly number[]>([]);
  const measured = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the chosen filter is bold, and so wider
  useLayoutEffect(() => {
    const lap = measured.current;
    // The left edge of each filter, then the width of the whole lap as the last entry: filters 50,
    // 80 and 60 px wide, without gaps, give [0, 50, 130, 190].
    if (lap) setStarts([...[...lap.children].map((filter) => (filter as HTMLElement).offsetLeft), lap.offsetWidth]);
  }, [categories, selectedKey, rowSize]);

  // Zero until the first measurement. Nothing overflows then, so a single lap is drawn, and that
  // lap is what gets measured.
  const width = starts.at(-1) ?? 0;
  const overflows = rowSize !== undefined && width > rowSize[0];
  const current = Math.floor(position / filters.length);
  // Rounding down keeps positions left of zero right. With 5 filters, position -1 is in lap -1,
  // and -1 + 5 = 4 is its last filter, so the result is starts[4] less one width.
  const startOf = (filter: number) => {
    const lap = Math.floor(filter / filters.length);
    return lap * width + (starts[filter - lap * filters.length] ?? 0);
  };
  const offset = startOf(position) - swiped;
  const swipeRef = useSwipe({
    onSwiping: (_, [x]) => overflows && setSwiped(x),
    onSwiped(_, [x]) {
      // A quick finger has gone before the row is drawn where it led.
      const end = startOf(position) - (overflows ? x : 0);
      // A swipe can lead at most one filter short of a whole lap either way: from position 2 with
      // 4 filters the candidates run from -1 to 5. The one that starts nearest to where the finger
      // let go wins, and on a tie the one listed first stays.
      const near = filters.flatMap((_, index) => [position - index, position + index]);
      setPosition(near.reduce((a, b) => (Math.abs(startOf(b) - end) < Math.abs(startOf(a) - end) ? b : a)));
      setSwiped(0);
    },
  });
  const arrow = (name: "arrow-left" | "arrow-right", label: string, step: number) =>
    overflows && <IconButton name={name} aria-label={label} onClick={() => setPosition(position + step)} />;
  const drawLap = (lap: number) => (
    <div
      key={lap}
      ref={lap === current ? measured : undefined}
      className="categories-carousel-lap"
      style={{ left: lap * width }}
      aria-hidden={lap !== current}
    >
      {filters.map(({ categoryKey, name }, index) => (
        <button
          key={categoryKey ?? ""}
          type="button"
          className={classes("category-filter", categoryKey === selectedKey && "active")}
          aria-current={categoryKey === selectedKey && "page"}
          tabIndex={lap === current ? 0 : -1}
          onFocus={({ target }) =>
            overflows && target.matches(":focus-visible") && setPosition(lap * filters.length + index)
          }
          onClick={() => categoryKey !== selectedKey && onSelect(categoryKey)}
        >
          {name}
        </button>
      ))}
    </div>
  );
  return (
    <nav ref={rowRef} className="category-filters-row" aria-label={t("picker/categories")}>
      {arrow("arrow-left", t("picker/earlier"), -1)}
      <div ref={swipeRef} className={classes("categories-carousel", overflows && "overflows")}>
        <div
          key={rowSize?.[0]}
          className={classes("categories-carousel-strip", swiped !== 0 && "swiped")}
          style={{ translate: overflows ? -offset : 0 }}
        >
          {(overflows ? [current - 1, current, current + 1] : [current]).map(drawLap)}
        </div>
      </div>
      {arrow("arrow-right", t("picker/later"), 1)}
    </nav>
  );
};
