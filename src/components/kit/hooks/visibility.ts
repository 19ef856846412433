import { windowOf } from "headless/window";
import { debounce } from "lib/async/debounce";
import { startTransition, useEffect, useState } from "react";

type Padding = readonly [vertical: number, horizontal: number];
type Report = (near: boolean, inSight: boolean) => void;

/** One observer serves all elements of a kind in a container. */
interface Watch {
  readonly observer: IntersectionObserver;
  readonly reports: Map<Element, Report>;
  readonly turns: ReturnType<typeof frameTurns>;
}

/** Runs what it is given one a frame: drawn together, a row that comes near would hold up the scrolling that brings it. */
function frameTurns(view: Window) {
  /** Of each element only its latest wish. */
  const waiting = new Map<Element, () => void>();
  let isDue = false;
  function schedule(): void {
    if (!isDue && waiting.size > 0) view.requestAnimationFrame(runNext);
    isDue = waiting.size > 0;
  }
  function runNext(): void {
    isDue = false;
    const [next] = waiting;
    if (!next) return;
    const [element, run] = next;
    waiting.delete(element);
    run();
    schedule();
  }
  return {
    take(element: Element, run: () => void): void {
      waiting.set(element, run);
      schedule();
    },
    leave: (element: Element) => waiting.delete(element),
  };
}

const watches = new WeakMap<Element, Map<string, Watch>>();

/** By what the observer has measured anyway: asking the element would lay the page out once more. */
function isInSight({ boundingClientRect: box, rootBounds: around }: IntersectionObserverEntry, padding: Padding) {
  const [vertical, horizontal] = padding;
  return (
    around !== null &&
    box.bottom > around.top + vertical &&
    box.top < around.bottom - vertical &&
    box.right > around.left + horizontal &&
    box.left < around.right - horizontal
  );
}

function sharedWatch(container: Element, key: string, padding: Padding): Watch {
  const byKey = watches.get(container) ?? new Map<string, Watch>();
  watches.set(container, byKey);
  const rootMargin = `${padding[0]}px ${padding[1]}px`;
  const known = byKey.get(`${key} ${rootMargin}`);
  if (known) return known;
  function notify(entries: readonly IntersectionObserverEntry[]): void {
    for (const entry of entries) reports.get(entry.target)?.(entry.isIntersecting, isInSight(entry, padding));
  }
  // The document as root, so that the margin holds in a frame or a second window too.
  const root = container.matches("html") ? container.ownerDocument : container;
  const observer = new (windowOf(container).IntersectionObserver)(notify, { root, rootMargin });
  const reports = new Map<Element, Report>();
  const watch: Watch = { observer, reports, turns: frameTurns(windowOf(container)) };
  byKey.set(`${key} ${rootMargin}`, watch);
  return watch;
}

interface VisibilityOptions {
  /** Of the scroll container among the element's ancestors; the page */
  readonly selector?: string;
  /** Elements of the same kind in the container. */
  readonly key?: string;
  /** ms, 200 */
  readonly delay?: number;
  /** px, 500 */
  readonly padding?: Padding;
}

/** Whether it lies in view, or within the padding around it, of the scroll container. */
export function useVisibleInContainer(
  options: VisibilityOptions = {},
): readonly [visible: boolean, ref: (node: HTMLElement | null) => void] {
  const { selector = "html", key = "", delay = 200, padding: [vertical, horizontal] = [500, 500] } = options;
  const [node, setNode] = useState<HTMLElement | null>(null);
  const [visible, setVisible] = useState(false);
  useEffect(() => {
    if (!node) return;
    if (!windowOf(node).IntersectionObserver) return setVisible(true);
    const container = node.closest(selector) ?? node.ownerDocument.documentElement;
    const watch = sharedWatch(container, key, [vertical, horizontal]);
    const show = (near: boolean) => startTransition(() => setVisible(near));
    const settle = debounce((near: boolean) => watch.turns.take(node, () => show(near)), delay);
    function leaveTurns(): void {
      settle.cancel();
      watch.turns.leave(node as HTMLElement);
    }
    watch.reports.set(node, (near, inSight) => {
      if (!inSight) return settle(near);
      leaveTurns();
      show(near);
    });
    watch.observer.observe(node);
    return () => {
      leaveTurns();
      watch.reports.delete(node);
      watch.observer.unobserve(node);
    };
  }, [node, selector, key, delay, vertical, horizontal]);
  return [visible, setNode];
}
