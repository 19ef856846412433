import { useEventCallback } from "headless/refs";
import { useWindow } from "headless/window";
import { createContext, useContext, useEffect, useLayoutEffect, useState } from "react";

const HOVER_MS = 500;

type Collapsed = Readonly<Record<string, boolean>>;

/** By the key of a root or folder. Kept above the rows, so that a closed branch remembers what was open inside it. */
export const CollapseContext = createContext<readonly [Collapsed, (change: (old: Collapsed) => Collapsed) => void]>([
  {},
  () => {},
]);

/** A node opens by itself for the folder shown, and under a drag that rests on it; only the person closes it. */
export function useTreeExpansion(key: string, options: { collapsedByDefault: boolean; shownInside?: string }) {
  const view = useWindow();
  const [states, update] = useContext(CollapseContext);
  const [hovered, onHover] = useState(false);
  const collapsed = states[key] ?? options.collapsedByDefault;
  const set = useEventCallback((value: boolean) => update((old) => ({ ...old, [key]: value })));

  useLayoutEffect(() => {
    if (options.shownInside) update((old) => ({ ...old, [key]: false }));
  }, [options.shownInside, key, update]);

  useEffect(() => {
    if (!hovered) return;
    const timer = view.setTimeout(() => set(false), HOVER_MS);
    return () => view.clearTimeout(timer);
  }, [hovered, set, view]);

  return { collapsed, toggle: () => set(!collapsed), onHover };
}
