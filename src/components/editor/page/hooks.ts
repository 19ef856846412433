import { cursorReporter } from "app/collaboration/presence/manager";
import { neighbourOf } from "app/editor/slides/deletion";
import { listen } from "headless/listen";
import { editLayerRect } from "lib/dom";
import { useEffect, useLayoutEffect, useRef } from "react";
import { dispatch } from "store/events";
import { isRegistered, readSub } from "store/subs";
import { useSub } from "store/views";
import type { RefObject } from "views";

/** Tells the others where the pointer is, and ends a drag whose release the window would never hear of. */
export function usePointer(): RefObject<HTMLDivElement> {
  const page = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const reportCursor = cursorReporter(editLayerRect);
    function pointermove(event: PointerEvent): void {
      if (!isRegistered("live-collab/cursors-reported") || !readSub("live-collab/cursors-reported")) return;
      if (page.current?.contains(event.target as Node)) reportCursor(event);
    }
    // A drag keeps its moves from the page.
    return listen(window, { pointermove }, { capture: true });
  }, []);
  useEffect(() => listen(window, { blur: () => dispatch(["interaction/cancel"]) }), []);
  return page;
}

/** When somebody else deletes the slide shown, its neighbour takes its place. */
export function useSurvivingSlide(): void {
  const order = useSub("document/slide-ids");
  const before = useRef(order);
  useLayoutEffect(() => {
    const shown = readSub("editor/current-slide-id") ?? "";
    const stays = (id: string) => order.includes(id);
    const next = stays(shown) ? undefined : (neighbourOf(before.current, shown, stays) ?? order[0]);
    if (next) dispatch(["slides/fall-back-to", next]);
    before.current = order;
  }, [order]);
}
