import { loadImage } from "app/media/asset/read";
import { type Crop, focalPoint } from "app/media/smartcrop";
import { timeout } from "lib/async/promise";
import { AppError } from "lib/error";
import type { FocalPoint } from "model/types";

/** Only the ratio of the size counts. */
export interface CropTarget {
  readonly width: number;
  readonly height: number;
}

const PATIENCE_MS = 750;

/** The best crop, in fractions of the picture; rejects while that isn't loaded. */
export async function cropImage(image: HTMLImageElement, target: CropTarget): Promise<Crop> {
  const { naturalWidth, naturalHeight, complete } = image;
  if (!complete || naturalWidth === 0 || naturalHeight === 0) {
    throw new AppError("image not loaded or empty", { reason: "not-loaded", naturalWidth, naturalHeight, complete });
  }
  const { default: smartcrop } = await import("smartcrop");
  const { topCrop } = await smartcrop.crop(image, { ...target, minScale: 1, ruleOfThirds: false });
  return {
    x: topCrop.x / naturalWidth,
    y: topCrop.y / naturalHeight,
    width: topCrop.width / naturalWidth,
    height: topCrop.height / naturalHeight,
  };
}

/** The middle when the picture can't be read, or not in time. */
export function detectFocalPoint(url: string, target: CropTarget): Promise<FocalPoint> {
  const crop = loadImage(url, { crossOrigin: "anonymous" }).then((image) => cropImage(image, target));
  return timeout(crop.then(focalPoint), PATIENCE_MS).catch(() => ({ x: 50, y: 50 }));
}
