import { windowOf } from "headless/window";
import { debounce } from "lib/async/debounce";
import { useEffect, useState } from "react";

/** One observer serves all elements of a kind in a container. */
interface Watch {
  readonly observer: IntersectionObserver;
  readonly reports: Map<Element, (visible: boolean) => void>;
  /** One of them has been seen, so the container is in view and laid out. */
  seen: boolean;
}

const watches = new WeakMap<Element, Map<string, Watch>>();

function sharedWatch(container: Element, key: string, rootMargin: string): Watch {
  const byKey = watches.get(container) ?? new Map<string, Watch>();
  watches.set(container, byKey);
  const known = byKey.get(`${key} ${rootMargin}`);
  if (known) return known;
  function notify(entries: readonly IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting } of entries) {
      watch.seen ||= isIntersecting;
      watch.reports.get(target)?.(isIntersecting);
    }
  }
  // The document as root, so that the margin holds in a frame or a second window too.
  const root = container.matches("html") ? container.ownerDocument : container;
  const observer = new (windowOf(container).IntersectionObserver)(notify, { root, rootMargin });
  const watch: Watch = { observer, reports: new Map(), seen: false };
  byKey.set(`${key} ${rootMargin}`, watch);
  return watch;
}

function overlaps(container: Element, element: Element): boolean {
  const outer = container.getBoundingClientRect();
  const inner = element.getBoundingClientRect();
  return inner.bottom > outer.top && inner.top < outer.bottom && inner.right > outer.left && inner.left < outer.right;
}

interface VisibilityOptions {
  /** Of the scroll container among the element's ancestors; the page */
  readonly selector?: string;
  /** Elements of the same kind in the container. */
  readonly key?: string;
  /** ms, 200 */
  readonly delay?: number;
  /** px, 500 */
  readonly padding?: readonly [vertical: number, horizontal: number];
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
    const watch = sharedWatch(container, key, `${vertical}px ${horizontal}px`);
    if (watch.seen && overlaps(container, node)) setVisible(true);
    const report = debounce(setVisible, delay);
    watch.reports.set(node, report);
    watch.observer.observe(node);
    return () => {
      report.cancel();
      watch.reports.delete(node);
      watch.observer.unobserve(node);
    };
  }, [node, selector, key, delay, vertical, horizontal]);
  return [visible, setNode];
}
