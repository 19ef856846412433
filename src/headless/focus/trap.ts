import { holdsFocus, loopTab, tabStops } from "headless/focus/elements";
import { useFocusLost } from "headless/focus/lost";
import { useReturnFocus } from "headless/focus/return";
import { listen } from "headless/listen";
import { useElementEffect, useEventCallback } from "headless/refs";
import { useCallback, useRef } from "react";
import { isFocusable } from "tabbable";
import type { RefObject } from "views";

interface Trap {
  readonly element: HTMLElement;
  readonly over: boolean;
  readonly bringBack: () => void;
}

/** In the order of opening. Only a document's top one holds the focus. */
const traps = new Set<Trap>();

function topTrap(document: Document): Trap | undefined {
  const here = [...traps].filter(({ element }) => element.ownerDocument === document);
  return here.findLast(({ over }) => over) ?? here.at(-1);
}

export interface TrapOptions {
  /** true */
  readonly enabled?: boolean;
  readonly initialFocus?: RefObject;
  /** What counts as inside elsewhere in the page. So does everything in an element with "data-floating". */
  readonly containers?: readonly RefObject[];
  /** It lies over those that open later too. */
  readonly over?: boolean;
}

/** A trap that leaves it to `enter` where the focus goes, at first and whenever it has slipped out. */
export function useTrap(container: RefObject, enter: (container: HTMLElement) => void, options: TrapOptions): void {
  const { enabled = true, initialFocus, containers = [], over = false } = options;
  const start = useEventCallback(enter);
  const loop = useEventCallback((element: HTMLElement, event: KeyboardEvent) =>
    loopTab(element, event, initialFocus?.current),
  );
  const bringBack = useEventCallback(() => {
    const element = container.current;
    if (!element || [container, ...containers].some(({ current }) => current && holdsFocus(current))) return;
    if (!element.ownerDocument.activeElement?.closest("[data-floating]")) enter(element);
  });

  useFocusLost(container, bringBack);
  useElementEffect(
    container,
    useCallback(
      (element: HTMLElement) => {
        if (!enabled) return undefined;
        const trap = { element, over, bringBack };
        const isOnTop = () => topTrap(element.ownerDocument) === trap;
        traps.add(trap);
        if (!isFocusable(element)) element.tabIndex = -1;
        if (isOnTop()) start(element);
        const stops = [
          listen(element, { keydown: (event) => loop(element, event) }),
          listen(element.getRootNode(), { focus: () => isOnTop() && bringBack() }, { capture: true }),
        ];
        return () => {
          traps.delete(trap);
          for (const stop of stops) stop();
          // One that opened beneath it had to wait.
          if (over) queueMicrotask(() => topTrap(element.ownerDocument)?.bringBack());
        };
      },
      [enabled, over, start, loop, bringBack],
    ),
  );
  // After the trap has let go.
  useReturnFocus(container, enabled);
}

export function focusFirst(container: HTMLElement, preferred?: HTMLElement | null): void {
  (preferred ?? tabStops(container)[0] ?? container).focus();
}

/** Keeps the focus inside, and gives it back afterwards. */
export function useFocusTrap(container: RefObject, options: TrapOptions = {}): void {
  const honoursAutofocus = useRef(options.enabled ?? true);
  if (options.enabled === false) honoursAutofocus.current = false;

  function enter(element: HTMLElement): void {
    // React's autoFocus leaves no attribute, only the focus.
    if (honoursAutofocus.current && holdsFocus(element)) return;
    const marked = honoursAutofocus.current ? element.querySelector<HTMLElement>("[autofocus]") : null;
    focusFirst(element, marked ?? options.initialFocus?.current);
  }

  useTrap(container, enter, options);
}
