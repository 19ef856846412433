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
    function pointerdown({ clientX: left, clientY: top, target }: PointerEvent): void {
      isHeld = true;
      press.current = { left, top, block: (target as Element).closest?.(".position") };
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
