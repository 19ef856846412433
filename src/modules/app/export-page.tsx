import type { PreloadData } from "api/exports";
import { DocumentSlides } from "components/slides/slide/views";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { getState, setState } from "store/state";

export async function drawExportPage({ entities, canvasWidth, slideId }: PreloadData): Promise<void> {
  const mountPoint = document.getElementById("app");
  if (!mountPoint) throw new Error('The export page has no element "app"');
  // No flags are fetched here, and a picture has its background removed only where somebody could ask for that.
  const db = getState();
  setState({ ...db, featureFlags: { ...db.featureFlags, merged: { "remove-image-background": { enabled: true } } } });
  const slides = <DocumentSlides entities={entities} width={canvasWidth} slideId={slideId ?? undefined} />;
  flushSync(() => createRoot(mountPoint).render(slides));
  // A font is asked for only once its style sheet has come and a text in it has been laid out.
  await Promise.all([...document.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]")].map(settled));
  await new Promise(requestAnimationFrame);
  await Promise.allSettled([document.fonts.ready, ...[...document.images].map(loaded)]);
  window.__ostrel_ready__ = true;
}

function settled(link: HTMLLinkElement): Promise<unknown> {
  return new Promise((resolve) => {
    if (link.sheet) resolve(undefined);
    for (const outcome of ["load", "error"]) link.addEventListener(outcome, resolve);
  });
}

function loaded(image: HTMLImageElement): Promise<void> {
  image.loading = "eager";
  return image.decode();
}
