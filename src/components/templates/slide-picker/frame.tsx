/*
 * Lays out a picker's header, scrolling cards and footer, and moves the focus through the cards by
 * key. Focus and the shared "slide-picker/state" feed each other: a key focuses a card, the focus
 * event stores that card's index and turns keyboard navigation on, and an effect then focuses and
 * centres the card at the stored index. Pointer presses and the wheel turn keyboard navigation off
 * again. The helpers `change`, `leaveKeyboardNavigation` and `addEmptySlide` write to the store,
 * and `useScrollRoot` hands the scrolling element down to what is drawn inside.
 */
import type { SlidePickerState } from "app/templates/slide-picker/core";
import { useScrollState } from "components/kit/hooks/scroll-state";
import { steppedIndex } from "components/templates/steps";
import { classes } from "headless/attributes";
import { createContext, type FocusEvent, type KeyboardEvent, useContext, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Children, RefObject, View } from "views";

/**
 * Up and down use this only when no card stands at the index; otherwise they go by measured
 * positions.
 */
const COLUMNS = 3;

const ScrollRoot = createContext<RefObject>({ current: null });
/** What the cards scroll in. */
export const useScrollRoot = () => useContext(ScrollRoot);

export const change = (changes: Partial<SlidePickerState>) => dispatch(["slide-picker/change", changes]);

export function leaveKeyboardNavigation(): void {
  // The wheel calls this over and over, so nothing is dispatched once the flag is off.
  if (readSub("slide-picker/state").keyboardNavigation) change({ keyboardNavigation: false });
}

export function addEmptySlide(via: "click" | "keyboard"): void {
  dispatch(["editor/add-slide", { via, source: "slide-picker" }]);
  dispatch(["popover/close", "slide-picker"]);
}

/**
 * A card's index is its place in this array, in document order, and not the value of its data-idx.
 * Without a list the array is empty.
 */
const cardsIn = (list: Element | null) => [...(list?.querySelectorAll<HTMLElement>("[data-idx]") ?? [])];

/** Up and down go by what is seen, since a section's last row may be short. */
function cardInNextRow(cards: readonly HTMLElement[], from: HTMLElement, direction: 1 | -1): HTMLElement {
  const here = from.getBoundingClientRect();
  // `rows` is positive for cards that lie in the wanted direction: going up, a card 200 px higher
  // gives -200 * -1 = 200.
  const away = (card: HTMLElement) => {
    const { left, top } = card.getBoundingClientRect();
    return { rows: (top - here.top) * direction, aside: Math.abs(left - here.left) };
  };
  // A difference of up to 1 px still counts as the same row, so that rounding in the layout can't
  // pass for a new one.
  const beyond = cards.filter((card) => away(card).rows > 1);
  // The nearest row comes first, then the nearest left edge. From a card at left 400, a short row
  // with cards at 0 and 200 has asides of 400 and 200, so the second wins. With no row beyond, the
  // card itself is returned and the focus stays.
  return beyond.toSorted((a, b) => away(a).rows - away(b).rows || away(a).aside - away(b).aside)[0] ?? from;
}

function nextIndex(key: string, cards: readonly HTMLElement[], index: number): number | undefined {
  const from = cards[index];
  if (from && (key === "ArrowDown" || key === "ArrowUp")) {
    return cards.indexOf(cardInNextRow(cards, from, key === "ArrowDown" ? 1 : -1));
  }
  // End on index 2 of 7 cards gives 2 + 7 = 9, clamped to 6. Keys that don't navigate give
  // undefined.
  return steppedIndex(key, { index, count: cards.length, columns: COLUMNS });
}

interface FrameProps {
  /** Names the list: another one starts at its top. */
  readonly list: string;
  readonly header?: Children;
  readonly footer?: Children;
  readonly testId: string;
  readonly children: Children;
}

/** Header, scrolling cards and footer, with the keys that walk through the cards. */
export const ContentFrame: View<FrameProps> = ({ list, header, footer, testId, children }) => {
  const { focusedIndex, keyboardNavigation } = useSub("slide-picker/state");
  const { scrolled, onScroll, ref } = useScrollState();
  const frame = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `list` stands for the cards
  useEffect(() => void ref.current?.scrollTo({ top: 0 }), [list, ref]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    const card = cardsIn(ref.current)[focusedIndex];
    // Without keyboard navigation the frame takes the focus from outside the picker or from a
    // card, but a focused button or field inside the picker keeps it.
    const active = frame.current?.ownerDocument.activeElement;
    if (keyboardNavigation && card) {
      // This runs `follow`, which stores the same index again; the effect's dependencies stay
      // equal, so it doesn't loop.
      card.focus({ preventScroll: true });
      card.scrollIntoView({ block: "center" });
    } else if (!active?.closest(".slide-picker-content") || active.matches("[data-idx]")) {
      // Outside the picker the arrows would move on through the presentation.
      frame.current?.focus();
    }
  }, [list, focusedIndex, keyboardNavigation, ref]);

  function keyDown(event: KeyboardEvent): void {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const cards = cardsIn(ref.current);
    const index = cards.indexOf(event.target as HTMLElement);
    // The target is no card when, say, the frame itself has the focus; the stored index then
    // stands in.
    const next = nextIndex(event.key, cards, index < 0 ? focusedIndex : index);
    if (next === undefined) return;
    event.preventDefault();
    // The first key only shows where the selection is.
    const to = index < 0 ? Math.min(focusedIndex, cards.length - 1) : next;
    // Only the focus moves here; `follow` brings the state up to date. A stored index of 4 among 3
    // cards becomes 2, and in an empty list -1 finds nothing to focus.
    cards[to]?.focus({ preventScroll: true });
  }

  // React's focus events bubble, so this hears of everything focused inside. Focus on the frame
  // itself leaves the state as it is.
  function follow({ target }: FocusEvent): void {
    const index = cardsIn(ref.current).indexOf(target as HTMLElement);
    if (index >= 0) change({ focusedIndex: index, keyboardNavigation: true });
    else if (target !== frame.current) leaveKeyboardNavigation();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the events come from the cards inside
    <div
      ref={frame}
      className={classes("slide-picker-frame", keyboardNavigation ? "keyboard" : "pointer")}
      tabIndex={-1}
      onKeyDown={keyDown}
      onFocus={follow}
      onPointerDown={leaveKeyboardNavigation}
    >
      {header && <div className={classes("slide-picker-top", scrolled && "scrolled")}>{header}</div>}
      <div
        ref={ref}
        className="slide-picker-v2-scroll-container"
        data-test-id="slide-picker-vertical-scroll-container"
        onScroll={onScroll}
        onWheel={leaveKeyboardNavigation}
      >
        <ScrollRoot value={ref}>
          <div data-test-id={testId}>{children}</div>
        </ScrollRoot>
      </div>
      {footer}
    </div>
  );
};
