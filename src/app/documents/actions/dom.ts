import type { DocumentId } from "model/types";

const ZOOM_MS = 250;
/** Of the window, about what the slide has in the editor. */
const SHARE = 0.6;

/** The presentation grows out of its card. The copy goes with the dashboard, or fades where that stays. */
export function zoomFromPreview(documentId: DocumentId): void {
  const preview = document.getElementById(`pres-preview-${documentId}`);
  if (!preview || matchMedia("(prefers-reduced-motion: reduce)").matches) return;
  const { left, top, width, height } = preview.getBoundingClientRect();
  if (width === 0) return;
  const clone = preview.cloneNode(true) as HTMLElement;
  clone.id = "fake-zoom";
  clone.style.cssText = `position: fixed; inset: 0 auto auto 0; z-index: var(--z-bar); width: ${width}px; height: ${height}px; pointer-events: none`;
  preview.before(clone);
  const centred = `translate(calc(50vw - 50%), calc(50vh - 50%)) scale(${(SHARE * innerWidth) / width})`;
  const keyframes = [
    { transform: `translate(${left}px, ${top}px) scale(1)`, easing: "ease-out" },
    { transform: centred, opacity: 1, offset: 0.25 },
    { transform: centred, opacity: 1, offset: 0.8 },
    { transform: centred, opacity: 0 },
  ];
  clone.animate(keyframes, 4 * ZOOM_MS).onfinish = () => clone.remove();
}
