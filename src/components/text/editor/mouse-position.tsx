import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { createContext, useContext, useEffect, useRef } from "react";
import { readSub } from "store/subs";
import type { Children, View } from "views";

/** Client coordinates, and the wrapper of the block that was pressed. */
export interface Press {
  readonly left: number;
  readonly top: number;
  readonly block: Element | null;
}

function hasWordsAt(text: Element, x: number, y: number): boolean {
  const words = text.ownerDocument.createTreeWalker(text, NodeFilter.SHOW_TEXT);
  const range = text.ownerDocument.createRange();
  while (words.nextNode()) {
    range.selectNode(words.currentNode);
    const lines = [...range.getClientRects()];
    if (lines.some(({ left, right, top, bottom }) => left <= x && x <= right && top <= y && y <= bottom)) return true;
  }
  return false;
}

/**
 * Its wrapper. A line takes presses from far around, a text where its frame is empty, and a handle beside its block: what
 * is written below can still be written in.
 */
export function coveredText({ target, clientX, clientY }: MouseEvent): HTMLElement | undefined {
  const pressed = target as Element;
  const cover = pressed.closest?.(".position");
  const isLine = cover && pressed.matches(".clickable-line");
  const isHandle = Boolean(pressed.closest?.(".rotation-handler, .bottom-handler"));
  if (!isLine && !isHandle && !(cover?.matches(".text") && !hasWordsAt(cover, clientX, clientY))) return undefined;
  const wrappers = pressed.ownerDocument
    .elementsFromPoint(clientX, clientY)
    .map((element) => element.closest<HTMLElement>(".position"));
  const under = wrappers.find((wrapper) => wrapper !== cover);
  return under?.matches(".text") && (isLine || hasWordsAt(under, clientX, clientY)) ? under : undefined;
}

const PressContext = createContext<{ current?: Press }>({});

/**
 * Remembers where the person clicked to start writing, until a key starts something else; around the canvas's slide. Who
 * types before the button is up, or the text open, writes there too, and not over the whole text.
 */
export const MousePositionProvider: View<{ children: Children }> = ({ children }) => {
  const view = useWindow();
  const press = useRef<Press>(undefined);
  useEffect(() => {
    let isHeld = false;
    function pointerdown(event: PointerEvent): void {
      const { clientX: left, clientY: top, target } = event;
      isHeld = true;
      press.current = { left, top, block: coveredText(event) ?? (target as Element).closest?.(".position") };
    }
    function letGo(): void {
      isHeld = false;
    }
    function keydown(): void {
      if (!isHeld && readSub("editor/editing-block") === undefined) press.current = undefined;
    }
    return listen(view, { pointerdown, pointerup: letGo, pointercancel: letGo, keydown }, { capture: true });
  }, [view]);
  return <PressContext value={press}>{children}</PressContext>;
};

export const useMousePosition = (): { readonly current?: Press } => useContext(PressContext);
