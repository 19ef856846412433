import { loadImage } from "app/media/asset/read";
import { focalPoint } from "app/media/smartcrop";
import { cropImage } from "app/media/smartcrop/dom";
import { localAssetUrl } from "app/slides/media/uploads";
import { delay, timeout } from "lib/async/promise";
import { createLruCache } from "lib/collections/lru-cache";
import { assetUrl } from "lib/media/image-cdn";
import type { FocalPoint } from "model/types";
import type { PictureFn } from "slide-design/layout-suggestions/types";

const PATIENCE_MS = 2000;
/** The crop is looked for in a small copy; only the ratio of this size counts. */
const CROP_HEIGHT = 100;

/** Searching a larger one would hold the page. */
const COPY_SIDE = 128;

interface Picture {
  readonly imageRatio: number;
  readonly copy: HTMLImageElement;
}

async function loadSmall(url: string): Promise<Picture> {
  const image = await loadImage(localAssetUrl(url) ?? assetUrl(url, "S"), { crossOrigin: "anonymous" });
  await image.decode();
  const imageRatio = image.naturalWidth / image.naturalHeight;
  const width = Math.ceil(COPY_SIDE * Math.min(1, imageRatio));
  const height = Math.ceil(width / imageRatio);
  const bitmap = await createImageBitmap(image, { resizeWidth: width, resizeHeight: height });
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  canvas.getContext("2d", { willReadFrequently: true })?.drawImage(bitmap, 0, 0);
  return { imageRatio, copy: await loadImage(canvas.toDataURL()) };
}

/** `isBusy`: somebody types or drags, and must not wait for a picture to be searched. */
export function createPictureReader(isBusy: () => boolean): PictureFn {
  const images = createLruCache<Picture>(10);
  const points = createLruCache<FocalPoint>(64);
  let lastSearch: Promise<unknown> = Promise.resolve();

  /** One after the other, each in a task of its own. */
  function search(image: HTMLImageElement, frameRatio: number): Promise<FocalPoint> {
    const found = lastSearch.then(async () => {
      await delay(0);
      if (isBusy()) throw new Error("The editor is busy");
      return focalPoint(await cropImage(image, { width: CROP_HEIGHT * frameRatio, height: CROP_HEIGHT }));
    });
    lastSearch = found.catch(() => {});
    return found;
  }

  async function read(url: string, frameRatio: number) {
    const { imageRatio, copy } = await images.load(url, () => timeout(loadSmall(url), PATIENCE_MS));
    const point = await points.load(`${frameRatio.toFixed(2)} ${url}`, () => search(copy, frameRatio));
    return { imageRatio, focalPoint: point };
  }

  return (url, frameRatio) => read(url, frameRatio).catch(() => undefined);
}
