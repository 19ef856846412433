// What is pressed stays under the pointer when the bar gets longer by it, or what the bar stands at larger. What comes and
// goes stands near the bar's start, so its end is held.
import { MARGIN, type Place, type Viewport } from "components/editor/inline-editor/positioning";
import { type HTMLAttributes, useEffect, useState } from "react";
import { useSub } from "store/views";

interface HeldPlace {
  readonly right: number;
  readonly y: number;
}

/** Nothing where its start would be hidden. */
export function heldPosition({ right, y }: HeldPlace, { area, slide, editor }: Viewport): Place | undefined {
  const x = right - editor.width;
  return x >= (slide.width - area.width) / 2 + MARGIN ? { x, y } : undefined;
}

/** Until the pointer and the bar's menus have gone, or the slide gets another size or the bar another `subject`. */
export function useHeldPlace(subject?: string) {
  const [held, hold] = useState<HeldPlace & { readonly bar: Element }>();
  const menu = useSub("popover/open-name");
  const canvas = useSub("canvas/size");
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what calls for it
  useEffect(() => hold(undefined), [canvas, subject]);
  useEffect(() => {
    if (!menu && !held?.bar.matches(":hover")) hold(undefined);
  }, [menu, held]);
  const handlers: HTMLAttributes<HTMLElement> = {
    onPointerDownCapture({ currentTarget: bar }) {
      const { e: x, f: y } = new DOMMatrix(bar.style.transform);
      hold({ bar, right: x + bar.getBoundingClientRect().width, y });
    },
    onPointerLeave: () => menu || hold(undefined),
  };
  return { held, handlers };
}
