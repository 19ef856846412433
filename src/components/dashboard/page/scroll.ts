import { windowOf } from "headless/window";
import { useLayoutEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";

/** Every page begins at its top; the one that was left for a presentation is found where it was. */
export function useScrollMemory(page: string) {
  const ref = useRef<HTMLElement>(null);
  const offset = useRef(0);
  useLayoutEffect(() => {
    const column = ref.current;
    if (!column) return;
    const saved = readSub("dashboard/saved-scroll");
    const wanted = saved?.page === page ? saved.offset : 0;
    const view = windowOf(column);
    offset.current = wanted;
    column.scrollTop = 0;
    // By then the list has measured itself and has its length.
    const frame = view.requestAnimationFrame(() => wanted > 0 && column.scrollTo({ top: wanted }));
    return () => {
      view.cancelAnimationFrame(frame);
      dispatch(["dashboard/save-scroll-position", { page, offset: offset.current }]);
    };
  }, [page]);

  function onScroll(): void {
    offset.current = ref.current?.scrollTop ?? 0;
  }
  return { ref, onScroll };
}
