// Runs as a worker: unpacking and repainting a large photo would hold the page.

export interface PaintedPicture {
  readonly file: Blob;
  /** Width / height. */
  readonly ratio: number;
}

export interface PaintOrder {
  /** A file, unless only the page can draw it. */
  readonly picture: Blob | ImageBitmap;
  /** CSS, as the paints are. */
  readonly filter: string;
  /** In the place of the picture's own colours. */
  readonly fill?: string;
  readonly overlay?: string;
  readonly overlayOpacity: number;
  /** A photo is stored as JPEG, of this quality, unless one can see through it. */
  readonly photoQuality?: number;
}

function isOpaque({ data }: ImageData): boolean {
  for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha] !== 255) return false;
  return true;
}

async function paint(order: PaintOrder): Promise<PaintedPicture> {
  const { filter, fill, overlay, overlayOpacity, photoQuality } = order;
  const picture = order.picture instanceof Blob ? await createImageBitmap(order.picture) : order.picture;
  const { width, height } = picture;
  const canvas = new OffscreenCanvas(width, height);
  const pen = canvas.getContext("2d", { willReadFrequently: true });
  if (!pen) throw new Error("The picture can't be drawn");
  pen.filter = filter;
  pen.drawImage(picture, 0, 0);
  if (fill) {
    Object.assign(pen, { globalCompositeOperation: "source-in", fillStyle: fill });
    pen.fillRect(0, 0, width, height);
  }
  if (overlay) {
    const look = { fillStyle: overlay, globalAlpha: overlayOpacity };
    Object.assign(pen, { filter: "none", globalCompositeOperation: "source-over", ...look });
    pen.fillRect(0, 0, width, height);
  }
  const isPhoto = photoQuality !== undefined && isOpaque(pen.getImageData(0, 0, width, height));
  const file = await canvas.convertToBlob({ type: isPhoto ? "image/jpeg" : "image/png", quality: photoQuality });
  return { file, ratio: width / height };
}

self.onmessage = async ({ data }: MessageEvent<PaintOrder>) => self.postMessage(await paint(data));
// A rejection isn't told to whoever waits for the worker, but an error is.
self.onunhandledrejection = ({ reason }) => reportError(reason);
