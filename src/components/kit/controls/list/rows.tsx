/*
 * Draws the rows of a list in two ways: every row in the DOM, or just the slice that
 * useVirtualList returns, placed absolutely. Both leave the drawing to rowView, and both scroll
 * when the reveal object changes identity, even if its index stays the same. That index counts
 * options, not rows, so one looks up the nth option element and the other searches rows for the
 * number.
 */
import type { Row } from "components/kit/controls/list/core";
import { useVirtualList } from "components/kit/hooks/scroll";
import { attributes } from "headless/attributes";
import { useLayoutEffect, useRef } from "react";
import type { Attributes, Children, Style, View } from "views";

/** Sizes in px. */
export interface VirtualOptions {
  readonly itemSize: number;
  readonly width: number;
  readonly maxHeight?: number;
  readonly height?: number;
  readonly bottomGap?: number;
  readonly overscan?: number;
}

interface RowsProps extends Attributes<HTMLDivElement> {
  readonly rows: readonly Row[];
  readonly rowView: (row: Row, place?: Style) => Children;
  /** Each new object brings the row of that position into view. */
  readonly reveal: { readonly index: number };
}

export const AllRows: View<RowsProps> = ({ rows, rowView, reveal, ...rest }) => {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const list = box.current;
    const row = list?.querySelectorAll("[role=option]")[reveal.index];
    // For 0 or -1 the box goes to its very top, so whatever stands above the first option shows
    // too.
    if (reveal.index <= 0 || !row) list?.scrollTo({ top: 0 });
    // Only for someone who is using it: this may scroll the page too.
    if (list?.closest(".list:focus-within, .popover-layer")) row?.scrollIntoView({ block: "nearest" });
  }, [reveal]);
  return (
    <div {...attributes(rest, "list-items")} ref={box}>
      {rows.map((row) => rowView(row))}
    </div>
  );
};

export const VirtualRows: View<RowsProps & VirtualOptions> = (props) => {
  const { rows, rowView, reveal, itemSize, width, maxHeight, height, bottomGap, overscan = 0, ...rest } = props;
  const { items, outerRef, innerRef, scrollTo, scrollToItem } = useVirtualList({
    itemCount: rows.length,
    itemSize,
    overscan,
  });
  const revealed = useRef<typeof reveal>(undefined);
  useLayoutEffect(() => {
    // The effect runs after every render; without this check, each render would undo the user's
    // own scrolling.
    if (revealed.current === reveal) return;
    revealed.current = reveal;
    if (reveal.index <= 0) scrollTo(0);
    else scrollToItem({ index: rows.indexOf(reveal.index) });
  });
  // With rows of 30 px and maxHeight 320, 5 rows give 150 and 20 rows give 320.
  const size = { width, height: maxHeight === undefined ? height : Math.min(maxHeight, itemSize * rows.length) };
  return (
    <div {...attributes(rest, "list-items virtual")} ref={outerRef} style={size}>
      <div ref={innerRef} role="none" style={{ paddingBottom: bottomGap, boxSizing: "content-box" }}>
        {items.map(({ index, start }) =>
          rowView(rows[index] ?? "", { position: "absolute", top: start, height: itemSize }),
        )}
      </div>
    </div>
  );
};
