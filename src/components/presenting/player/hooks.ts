import { useSwipe } from "components/kit/hooks";
import { listen } from "headless/listen";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { useWindow } from "headless/window";
import { isFilm } from "lib/media/embeds";
import { clamp } from "lib/number";
import { useEffect, useRef, useState } from "react";
import type { RefObject } from "views";

/** A presenter's clicker sends the page keys, or the arrows up and down. */
export const navigationKeys = {
  next: ["ArrowRight", "ArrowDown", "PageDown"],
  previous: ["ArrowLeft", "ArrowUp", "PageUp"],
  first: "Home",
  last: "End",
} as const;

const CLOSED_BUTTON = "button:not([aria-expanded=true])";
const FIELDS = "input, textarea, select, [contenteditable]:not([contenteditable=false])";

/** A clicker's page keys get through a field too. */
function staysInTarget(event: KeyboardEvent, passesPress: boolean): boolean {
  // No `instanceof`: the element may belong to a second window.
  const isIn = (selector: string) => Boolean((event.target as Partial<Element>).closest?.(selector));
  if (isIn(FIELDS)) return !event.key.startsWith("Page");
  return [" ", "Enter"].includes(event.key) && !passesPress && isIn("button, [role=button]");
}

interface KeyOptions {
  readonly enabled?: boolean;
  readonly allowSpaceOnButtons?: boolean;
  /** The key is meant for something else. */
  readonly rests?: (event: KeyboardEvent) => boolean;
}

/** A foreign page that was clicked gets all keys. A film needs none, any other only while the pointer is there. */
function useKeysOfPages(byPointer: RefObject<boolean>): void {
  const window = useWindow();
  useEffect(() => {
    const takeBackIf = (isFree: (frame: HTMLIFrameElement) => boolean) => {
      const frame = window.document.activeElement as HTMLIFrameElement | null;
      if (byPointer.current && frame?.localName === "iframe" && isFree(frame)) frame.blur();
    };
    return listen(window, {
      mousemove: ({ target }) => takeBackIf((frame) => frame !== target),
      // The frame keeps the focus if it is taken back before "blur" has ended.
      blur: () => setTimeout(takeBackIf, 0, ({ src }: HTMLIFrameElement) => isFilm(src)),
    });
  }, [window, byPointer]);
}

/** Binds keys: action, then its keys as the DOM names them. Keys typed into a field stay there. */
export function useKeyboardShortcuts<Action extends string>(
  target: Document | RefObject,
  shortcuts: Readonly<Partial<Record<Action, string | readonly string[]>>>,
  onAction: (action: Action, event: KeyboardEvent) => void,
  { enabled = true, allowSpaceOnButtons = false, rests }: KeyOptions = {},
): void {
  // A button that has the focus only because it was clicked must not take Space from the slides, nor, once keys turn
  // them, wear the focus's frame before the audience, or leave full screen at Enter. An open panel needs it for Escape.
  const byPointer = useRef(true);
  useKeysOfPages(byPointer);
  const keydown = useEventCallback((event: KeyboardEvent) => {
    if (event.key === "Tab") byPointer.current = false;
    if (event.ctrlKey || event.metaKey || event.altKey || rests?.(event)) return;
    if (staysInTarget(event, allowSpaceOnButtons || byPointer.current)) return;
    const action = (Object.keys(shortcuts) as Action[]).find((name) =>
      ([shortcuts[name]].flat() as string[]).includes(event.key),
    );
    if (!action) return;
    event.preventDefault();
    if (byPointer.current) (event.target as Partial<Element>).closest?.<HTMLElement>(CLOSED_BUTTON)?.blur();
    onAction(action, event);
  });
  useEffect(() => {
    const node = "current" in target ? target.current : target;
    const pointerdown = () => {
      byPointer.current = true;
    };
    return enabled && node ? listen(node, { keydown, pointerdown }) : undefined;
  }, [target, enabled, keydown]);
}

/** px of a full swipe. */
const SWIPE_LENGTH = 80;

interface SwipeOptions {
  readonly next: () => void;
  readonly previous: () => void;
  readonly disabled?: boolean;
}

/** With two fingers, to read something small. */
function useEnlargedPage(): boolean {
  const { visualViewport } = useWindow();
  const [enlarged, setEnlarged] = useState(false);
  useEffect(() => {
    if (!visualViewport) return;
    return listen(visualViewport, { resize: () => setEnlarged(visualViewport.scale > 1.01) });
  }, [visualViewport]);
  return enlarged;
}

/** progress: -1 to the left, 1 to the right; only a full swipe calls. distance: the px behind it. */
export function useSwipeNavigation({ next, previous, disabled }: SwipeOptions) {
  const [distance, setDistance] = useState(0);
  const element = useRef<HTMLElement>(null);
  const enlarged = useEnlargedPage();
  // One finger moves an enlarged page, also to the side.
  useEffect(() => element.current?.style.setProperty("touch-action", enlarged ? "manipulation" : ""), [enlarged]);
  const rests = disabled || enlarged;
  const across = ([x, y]: readonly [number, number]) => (rests || Math.abs(y) > Math.abs(x) ? 0 : x);
  const ref = useSwipe({
    delta: 5,
    onSwiping: (_, delta) => setDistance(across(delta)),
    onSwiped(_, delta) {
      setDistance(0);
      if (across(delta) <= -SWIPE_LENGTH) next();
      if (across(delta) >= SWIPE_LENGTH) previous();
    },
  });
  // The library hands out a new ref with every rendering.
  const attach = useMergedRefs(element, useEventCallback(ref));
  return { ref: attach, distance, progress: clamp(distance / SWIPE_LENGTH, -1, 1) };
}
