import type { PreloadData } from "api/exports";
import { mediaSettled } from "app/slides/media/load-tracker";
import { DocumentSlides } from "components/slides/slide/views";
import { read } from "lib/codec/transit";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { getState, setState } from "store/state";

export async function drawExportPage(data: PreloadData): Promise<void> {
  const mountPoint = document.getElementById("app");
  if (!mountPoint) throw new Error('The export page has no element "app"');
  // No flags are fetched here, and a picture has its background removed only where somebody could ask for that.
  const db = getState();
  setState({ ...db, featureFlags: { ...db.featureFlags, merged: { "remove-image-background": { enabled: true } } } });
  const root = createRoot(mountPoint);
  await draw(root, data);
  window.__ostrel_draw__ = (next) => draw(root, read(next) as PreloadData);
  window.__ostrel_ready__ = true;
}

async function draw(root: Root, { entities, canvasWidth, slideId }: PreloadData): Promise<void> {
  flushSync(() => root.render(null));
  flushSync(() =>
    root.render(<DocumentSlides entities={entities} width={canvasWidth} slideId={slideId ?? undefined} />),
  );
  // A font is asked for only once its style sheet has come and a text in it has been laid out.
  await Promise.all([...document.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]")].map(settled));
  await new Promise(requestAnimationFrame);
  for (const image of document.images) image.loading = "eager";
  await Promise.all([document.fonts.ready, mediaSettled()]);
  await Promise.allSettled([...document.images].map((image) => image.decode()));
}

function settled(link: HTMLLinkElement): Promise<unknown> {
  return new Promise((resolve) => {
    if (link.sheet) resolve(undefined);
    for (const outcome of ["load", "error"]) link.addEventListener(outcome, resolve);
  });
}
