import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { useLayoutEffect } from "react";

/** From the lowest up. Of two of a kind, the one opened later is on top. */
const KINDS = ["dialog", "popover", "nested-popover"] as const;

interface Layer {
  readonly kind: (typeof KINDS)[number];
  readonly document: Document;
  readonly dismiss: () => void;
}

const layers = new Set<Layer>();

/** The page's single keys rest while something lies over it; they read this mark. */
function tellShortcuts(document: Document): void {
  document.documentElement.toggleAttribute(
    "data-layer-open",
    [...layers].some((layer) => layer.document === document),
  );
}

/** One press of Escape closes one thing, the one on top; the page's shortcuts never hear of it. */
export function dismissTopLayer(event: KeyboardEvent, document: Document): void {
  if (event.key !== "Escape") return;
  const top = [...layers]
    .filter((layer) => layer.document === document)
    .sort((a, b) => KINDS.indexOf(a.kind) - KINDS.indexOf(b.kind))
    .at(-1);
  if (!top) return;
  event.stopImmediatePropagation();
  if (!event.defaultPrevented && !event.repeat && !event.isComposing) top.dismiss();
}

/** While active, Escape dismisses it when nothing lies above, wherever the focus is. Views inside get the key first. */
export function useDismissLayer(active: boolean, onDismiss: () => void, kind: Layer["kind"], within?: Document): void {
  const own = useWindow().document;
  const document = within ?? own;
  const dismiss = useEventCallback(onDismiss);
  useLayoutEffect(() => {
    if (!active) return;
    const layer = { kind, document, dismiss };
    layers.add(layer);
    tellShortcuts(document);
    // The root element comes after React's handlers and before those of document and window.
    const stop = listen(document.documentElement, { keydown: (event) => dismissTopLayer(event, document) });
    return () => {
      layers.delete(layer);
      tellShortcuts(document);
      stop();
    };
  }, [active, kind, document, dismiss]);
}
