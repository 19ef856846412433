import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { createContext, useContext, useEffect, useRef } from "react";
import type { Children, View } from "views";

/** Client coordinates, and the wrapper of the block that was pressed. */
export interface Press {
  readonly left: number;
  readonly top: number;
  readonly block: Element | null;
}

const PressContext = createContext<{ current?: Press }>({});

/** Remembers where the person clicked to start writing, until a key is pressed; around the canvas's slide. */
export const MousePositionProvider: View<{ children: Children }> = ({ children }) => {
  const view = useWindow();
  const press = useRef<Press>(undefined);
  useEffect(() => {
    function pointerdown({ clientX: left, clientY: top, target }: PointerEvent): void {
      press.current = { left, top, block: (target as Element).closest?.(".position") };
    }
    function keydown(): void {
      press.current = undefined;
    }
    return listen(view, { pointerdown, keydown }, { capture: true });
  }, [view]);
  return <PressContext value={press}>{children}</PressContext>;
};

export const useMousePosition = (): { readonly current?: Press } => useContext(PressContext);
