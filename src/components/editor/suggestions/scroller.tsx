/*
 * Scrolls a row of cards sideways, by the wheel or by arrows shown only on sides where more is
 * hidden. The strip measures its element after each scroll and each change in the number of cards,
 * and keeps just the two answers. An arrow exists only while its side has more, and follows the
 * mouse itself to know when it is near.
 */
import { t } from "app/editor/suggestions/texts";
import { IconButton } from "components/kit/controls/button/views";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { scrollHorizontally } from "lib/dom";
import { distance } from "lib/geometry";
import { useCallback, useEffect, useRef, useState } from "react";
import type { Children, View } from "views";

const NEAR = 90;
/**
 * Offsets for scrollBy in pixels. The browser stops at either end, so one larger than the way left
 * simply goes to the end.
 */
const WAYS = { previous: -2000, next: 2000 } as const;

const ScrollArrow: View<{ side: keyof typeof WAYS; onClick: () => void }> = ({ side, onClick }) => {
  const ref = useRef<HTMLDivElement>(null);
  const { document } = useWindow();
  const [near, setNear] = useState(false);
  useEffect(() => {
    function mousemove({ clientX, clientY }: MouseEvent): void {
      const box = ref.current?.querySelector("button")?.getBoundingClientRect();
      // Measured from the button's top left corner, not its middle. With the corner at (300, 40)
      // and the mouse at (330, 80) the distance is 50, which is near.
      setNear(box !== undefined && distance([clientX, clientY], [box.left, box.top]) < NEAR);
    }
    // On the document, because nearness begins outside the arrow's own element.
    return listen(document, { mousemove }, { passive: true });
  }, [document]);
  return (
    <div ref={ref} className={classes("scroll-arrow", side, near && "mouse-close-to-arrow")}>
      {/* The keyboard walks the cards, which scroll along. */}
      <IconButton name={`arrow-${side}-large`} aria-label={t(`ideas/${side}`)} tabIndex={-1} onClick={onClick} />
    </div>
  );
};

/** `count`: of the cards in it. */
export const StripScroller: View<{ count: number; children: Children }> = ({ count, children }) => {
  const ref = useRef<HTMLDivElement>(null);
  const [arrows, setArrows] = useState({ previous: false, next: false });
  const updateArrows = useCallback(() => {
    // Without an element all three are 0 and no arrow shows, as neither 0 > 0 nor 0 < -1 holds.
    const { scrollLeft = 0, scrollWidth = 0, clientWidth = 0 } = ref.current ?? {};
    // scrollLeft can be a fraction while the two widths are rounded. At 599.5 of 1000 - 400 the
    // end is reached, yet without the 1 the next arrow would stay.
    setArrows({ previous: scrollLeft > 0, next: scrollLeft < scrollWidth - clientWidth - 1 });
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other cards take other room
  useEffect(updateArrows, [count]);
  // A wheel event with a sideways part is left to the browser; only a purely vertical turn is made
  // to scroll the strip.
  return (
    <>
      <div
        ref={ref}
        className="strip-scroller"
        onScroll={updateArrows}
        onWheel={(event) => event.deltaX === 0 && scrollHorizontally(event.currentTarget, event)}
      >
        {children}
      </div>
      {(["previous", "next"] as const)
        .filter((side) => arrows[side])
        .map((side) => (
          <ScrollArrow
            key={side}
            side={side}
            onClick={() => ref.current?.scrollBy({ left: WAYS[side], behavior: "smooth" })}
          />
        ))}
    </>
  );
};
