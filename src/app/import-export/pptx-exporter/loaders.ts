// Pictures and fonts for the exporter, from the network.
import type { LoadedPicture, Loaders, PictureRequest } from "app/import-export/pptx-exporter/context";
import type { PaintedPicture, PaintOrder } from "app/import-export/pptx-exporter/painter";
import { isEnabled } from "app/services/feature-flags/fx";
import { textWidthIn } from "app/slides/chart/dom";
import { cachedUrl, videoUrl } from "app/slides/media/sources";
import { localAssetUrl } from "app/slides/media/uploads";
import { createQueue } from "lib/async/task-queue";
import { toCss } from "lib/color";
import { entry } from "lib/config";
import { assetUrl } from "lib/media/image-cdn";
import { ensureOk } from "lib/net/fetch";
import { MINUTE } from "lib/time";
import { filterFunctions } from "model/block/image";
import { defaultOverlay } from "model/presets";
import { fontFamilyCss } from "model/theme/core";
import type { DocumentId } from "model/types";

const JPEG_QUALITY = 0.92;
/** What every program that reads presentations can show. */
const EXTENSIONS = new Map<string, LoadedPicture["extension"]>([
  ["image/png", "png"],
  ["image/jpeg", "jpeg"],
  ["image/gif", "gif"],
]);

/**
 * The signal also covers reading the body, so a transfer that stalls midway rejects after a
 * minute.
 */
async function download(url: string): Promise<Blob> {
  const response = await fetch(url, { referrerPolicy: "no-referrer", signal: AbortSignal.timeout(MINUTE) });
  return (await ensureOk(response)).blob();
}

const bytesOf = async (blob: Blob) => new Uint8Array(await blob.arrayBuffer());

/**
 * Decodes the picture just to learn its size; closing it frees the pixels without waiting for
 * garbage collection.
 */
async function ratioOf(blob: Blob): Promise<number> {
  const picture = await createImageBitmap(blob);
  const ratio = picture.width / picture.height;
  picture.close();
  return ratio;
}

/**
 * Turns an SVG into pixels on the page. The longer side gets vectorSize: a ratio of 2 at size 2000
 * gives 2000 by 1000.
 */
async function drawVector(blob: Blob, { url, vectorSize = 2000, imageRatio }: PictureRequest): Promise<ImageBitmap> {
  const address = URL.createObjectURL(blob);
  try {
    // A sticker that moves has a still form under a fragment.
    const image = Object.assign(new Image(), { src: address + (url.endsWith("#still") ? "#still" : "") });
    await image.decode();
    // An SVG without a size of its own can give 0 / 0, which is NaN and falls through to a square.
    const ratio = imageRatio || image.naturalWidth / image.naturalHeight || 1;
    // The lower bound keeps extreme shapes drawable: at a ratio of 5000, the height of 0.4 would
    // round to 0.
    const side = (share: number) => Math.max(Math.round(vectorSize * Math.min(share, 1)), 1);
    const canvas = new OffscreenCanvas(side(ratio), side(1 / ratio));
    canvas.getContext("2d")?.drawImage(image, 0, 0, canvas.width, canvas.height);
    return canvas.transferToImageBitmap();
  } finally {
    URL.revokeObjectURL(address);
  }
}

function repaint(picture: Blob | ImageBitmap, request: PictureRequest): Promise<PaintedPicture> {
  const { filter, fillColor, overlayColor, overlayOpacity = defaultOverlay.overlayOpacity, vectorSize } = request;
  // A request with a vectorSize gets no photo quality, so the painter stores it as PNG even when
  // it is opaque.
  const order: PaintOrder = {
    picture,
    filter: filterFunctions(filter).join(" ") || "none",
    fill: toCss(fillColor),
    overlay: toCss(overlayColor),
    overlayOpacity,
    photoQuality: vectorSize ? undefined : JPEG_QUALITY,
  };
  const painter = new Worker(new URL("./painter.ts", import.meta.url), { type: "module" });
  const painted = new Promise<PaintedPicture>((resolve, reject) => {
    painter.onmessage = ({ data }) => resolve(data);
    painter.onerror = (event) => {
      event.preventDefault();
      reject(new Error(event.message || "The picture can't be painted"));
    };
    // Posted after both handlers are set. A bitmap is moved, not copied, and can't be used here
    // afterwards.
    painter.postMessage(order, picture instanceof ImageBitmap ? [picture] : []);
  });
  // Each picture has a worker of its own, which is ended on failure too and takes its memory with
  // it.
  return painted.finally(() => painter.terminate());
}

/**
 * Downloads a picture and keeps its bytes if they can go into the file as they are; anything else
 * goes through the painter.
 */
async function loadPicture(request: PictureRequest, documentId: DocumentId): Promise<LoadedPicture> {
  const { url, imageRatio, filter, overlayColor } = request;
  const removeBackground = request.removeBackground && isEnabled("remove-image-background");
  const sized = cachedUrl(assetUrl(url, "L", { aspectRatio: imageRatio, removeBackground }), documentId);
  // An upload that is still under way is known to this window only.
  const original = await download(sized).catch(() => download(localAssetUrl(url) ?? url));
  // A kept file isn't encoded again, so a JPEG loses no quality and an animated GIF keeps its
  // frames.
  const isUsable = EXTENSIONS.has(original.type) && !overlayColor && filterFunctions(filter).length === 0;
  // The painter's createImageBitmap can't be relied on to decode an SVG file, so it gets a
  // finished bitmap instead.
  const source = original.type === "image/svg+xml" ? await drawVector(original, request) : original;
  const { file, ratio } = isUsable
    ? { file: original, ratio: await ratioOf(original) }
    : await repaint(source, request);
  return { bytes: await bytesOf(file), extension: EXTENSIONS.get(file.type) ?? "png", ratio };
}

export function networkLoaders(documentId: DocumentId): Loaders {
  // One at a time: a deck's pictures, unpacked together, would fill the memory.
  const painter = createQueue();
  const widthOf = textWidthIn(document);
  return {
    // The whole load is queued, download included, so a slow picture holds up those after it.
    picture: (request) => painter.enqueue(() => loadPicture(request, documentId)),
    posterUrl: (sources) => videoUrl(sources, "still-poster"),
    async textWidth(line, font) {
      const face = `${font.style} ${font.weight} 1em ${fontFamilyCss(font.family)}`;
      // Without the wait, the width could be that of a fallback font. The line is passed so that
      // the faces covering its characters are loaded; if that fails, measuring goes on with what
      // there is.
      await document.fonts.load(face, line).catch(() => undefined);
      return widthOf(line, font);
    },
    // A failed download gives undefined instead of rejecting, so the caller must allow for a font
    // without data.
    fontFile: (name) => download(`${entry("pptx_exporter_fntdata_url")}/${name}`).then(bytesOf, () => undefined),
  };
}
