// What is pressed stays under the pointer when the bar gets longer by it, or what the bar stands at larger.
import { MARGIN, type Place, type Viewport } from "components/editor/inline-editor/positioning";
import { type HTMLAttributes, useEffect, useState } from "react";
import { useSub } from "store/views";

/** Else its end would be hidden. */
export function hasRoomAt({ x }: Place, { area, slide, editor }: Viewport): boolean {
  return x + editor.width <= (slide.width + area.width) / 2 - MARGIN;
}

/** Until the pointer and the bar's menus have gone. */
export function useHeldPlace() {
  const [held, hold] = useState<Place & { readonly bar: Element }>();
  const menu = useSub("popover/open-name");
  useEffect(() => {
    if (!menu && !held?.bar.matches(":hover")) hold(undefined);
  }, [menu, held]);
  const handlers: HTMLAttributes<HTMLElement> = {
    onPointerDownCapture({ currentTarget: bar }) {
      const { e: x, f: y } = new DOMMatrix(bar.style.transform);
      hold({ bar, x, y });
    },
    onPointerLeave: () => menu || hold(undefined),
  };
  return { held, handlers };
}
