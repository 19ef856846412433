import { focusableAround, focusedElement, tabStops } from "headless/focus/elements";
import { listen } from "headless/listen";
import { useElementEffect } from "headless/refs";
import { useWindow } from "headless/window";
import { useCallback, useMemo } from "react";
import type { RefObject } from "views";

const WRITTEN_IN = "input, textarea, [contenteditable]:not([contenteditable=false])";

/** What the last click met, until the next key or press, or until the focus moves. */
let clicked: Element | undefined;

/** A field that was left for good, until the focus is somewhere again. */
let left: HTMLElement | undefined;

/** Many buttons leave the focus where it is, so it doesn't tell which one opens something. */
export function watchClicks(document: Document): () => void {
  const forget = () => {
    clicked = undefined;
  };
  const click = ({ target }: MouseEvent) => {
    clicked = focusableAround(target as Element);
  };
  const focusin = () => {
    forget();
    left = undefined;
  };
  return listen(document, { click, keydown: forget, pointerdown: forget, focusin }, { capture: true });
}

/** Who writes goes on writing. */
function clickedControl(document: Document): HTMLElement | undefined {
  const isHere = clicked?.ownerDocument === document && !focusedElement(document)?.matches(WRITTEN_IN);
  return isHere ? (clicked as HTMLElement) : undefined;
}

/** For each open container, where its focus goes back to. */
const origins = new WeakMap<Element, readonly HTMLElement[]>();

let releases = 0;

/** From now on the keys are for the page: a focused button lets go, and what is open now gives the focus back to none. */
export function releaseFocus(document: Document): void {
  releases++;
  const focused = focusedElement(document);
  if (focused?.matches("button")) focused.blur();
}

/** Whoever is done with a field isn't to get back into it when its list closes. */
export function leaveField(document: Document): void {
  const focused = focusedElement(document);
  if (!focused?.matches("input")) return;
  left = focused;
  focused.blur();
}

/** The element, then the origins of the container around it: a menu's row is gone when the dialog it opened closes. */
function withOrigins(element: HTMLElement | undefined): readonly HTMLElement[] {
  if (!element) return [];
  let container: Element | null = element;
  while (container && !origins.has(container)) container = container.parentElement;
  return [element, ...((container && origins.get(container)) ?? [])];
}

let returning = false;

/** Whether the focus is going back by itself just now, and not by a key. */
export const isFocusReturning = (): boolean => returning;

/** Within this, the focus stays near when what had it is deleted. Elsewhere the keys are for the page then. */
const LISTS = "[data-keeps-focus]";

/** From the element outwards, to the edge of the lists around it. */
type Way = readonly (readonly [parent: Element, index: number])[];

function wayOut(element: Element): Way {
  const lists = element.closest(LISTS);
  const way: (readonly [Element, number])[] = [];
  for (let at = element; at !== lists && at.parentElement && lists; at = at.parentElement)
    way.push([at.parentElement, [...at.parentElement.children].indexOf(at)]);
  return way;
}

/** What has moved up to the place of something deleted, else what stands before it. */
function neighbourOn(way: Way): HTMLElement | undefined {
  return way
    .filter(([parent]) => parent.isConnected)
    .flatMap(([{ children }, index]) => [children[index], children[index - 1]])
    .flatMap((near) => (near ? tabStops(near).slice(0, 1) : []))[0];
}

/**
 * When the container closes with the focus inside, the focus goes back to the button that has opened it; when none has,
 * to its usual `trigger`, or to where it was. In a list it goes to the neighbour of one that was deleted meanwhile.
 */
export function useReturnFocus(container: RefObject, open: boolean, trigger?: HTMLElement): void {
  const { document } = useWindow();
  // Read while rendering: by the time effects run, a field inside may have taken the focus.
  const origin = useMemo(() => {
    const focused = focusedElement(document);
    const opener = focused?.isContentEditable ? focused : (trigger ?? focused);
    return open ? [clickedControl(document), opener].flatMap(withOrigins) : [];
  }, [open, trigger, document]);
  useElementEffect(
    container,
    useCallback(
      (element: HTMLElement) => {
        const ways = origin.map(wayOut);
        origins.set(element, origin);
        const releasesBefore = releases;
        return () => {
          if (left && origin.includes(left)) return;
          const focused = focusedElement(element.ownerDocument);
          if (focused && !element.contains(focused)) return;
          const near = origin.map((candidate, place) =>
            candidate.isConnected ? candidate : neighbourOn(ways[place] ?? []),
          );
          const back = near.find(Boolean);
          returning = true;
          back?.focus({ preventScroll: true });
          // Tab goes on from there, though all other keys are for the page.
          if (releases !== releasesBefore) back?.blur();
          returning = false;
        };
      },
      [origin],
    ),
  );
}
