import type { PreloadData } from "api/exports";
import { DocumentSlides } from "components/slide/views";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";

export async function drawExportPage({ entities, canvasWidth, slideId }: PreloadData): Promise<void> {
  const mountPoint = document.getElementById("app");
  if (!mountPoint) throw new Error('The export page has no element "app"');
  const slides = <DocumentSlides entities={entities} width={canvasWidth} slideId={slideId ?? undefined} />;
  flushSync(() => createRoot(mountPoint).render(slides));
  // A font is asked for only once a text in it has been laid out.
  await new Promise(requestAnimationFrame);
  await Promise.allSettled([document.fonts.ready, ...[...document.images].map(loaded)]);
  window.__ostrel_ready__ = true;
}

function loaded(image: HTMLImageElement): Promise<void> {
  image.loading = "eager";
  return image.decode();
}
