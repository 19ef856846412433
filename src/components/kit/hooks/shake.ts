import { useRef } from "react";

const OFFSETS = { 0: 0, 8: -10, 25: 10, 41: -10, 58: 10, 75: -5, 92: 5, 100: 0 };
const KEYFRAMES = Object.entries(OFFSETS).map(([at, px]) => ({ offset: Number(at) / 100, translate: `${px}px` }));

/** For a field that refuses what it holds: it shakes, and takes the focus back. */
export function useShake() {
  const ref = useRef<HTMLInputElement>(null);
  function shake(): void {
    const field = ref.current;
    field?.focus();
    if (field?.ownerDocument.defaultView?.matchMedia("(prefers-reduced-motion)").matches) return;
    field?.animate(KEYFRAMES, { duration: 500, easing: "cubic-bezier(0.36, 0.07, 0.19, 0.97)" });
  }
  return [ref, shake] as const;
}
