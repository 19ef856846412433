import { isFlippedX, isFlippedY, minX, minY, rectHeight, rectWidth, roundTo } from "lib/geometry";
import { isVectorImage } from "lib/media";
import { provider } from "lib/media/asset";
import { parseUrl } from "lib/net/url";
import type { CanvasRect, ImageBlock, MediaFilter } from "model/types";

export type Box = readonly [left: number, top: number, width: number, height: number];
type Cropped = Pick<ImageBlock, "focalPoint" | "imageRatio" | "scale"> & { readonly frame: CanvasRect };

/** The smallest size of the image's proportions that covers the frame, times its crop zoom. */
function drawnSize({ frame, imageRatio, scale = 1 }: Cropped): readonly [width: number, height: number] {
  const [width, height] = [rectWidth(frame), rectHeight(frame)];
  const zoom = Math.max(scale, 1);
  if (!imageRatio || imageRatio < 0) return [width * zoom, height * zoom];
  return [Math.max(width, height * imageRatio) * zoom, Math.max(height, width / imageRatio) * zoom];
}

/** Where the whole image lies when its crop fills the frame. */
export function imageCropRect(image: Cropped, options?: { readonly mirrorFocalPoint?: boolean }): Box {
  const { frame, focalPoint: { x, y } = { x: 50, y: 50 } } = image;
  const [width, height] = drawnSize(image);
  const share = (percent: number, flipped: boolean) =>
    (options?.mirrorFocalPoint && flipped ? 100 - percent : percent) / 100;
  return [
    minX(frame) - (width - rectWidth(frame)) * share(x, isFlippedX(frame)),
    minY(frame) - (height - rectHeight(frame)) * share(y, isFlippedY(frame)),
    width,
    height,
  ];
}

/** The part seen through the frame, as the `rect` of the image CDN. */
export function imageVisibleRegion(image: Cropped): string {
  const { frame } = image;
  const [left, top, width, height] = imageCropRect(image);
  return [
    (minX(frame) - left) / width,
    (minY(frame) - top) / height,
    rectWidth(frame) / width,
    rectHeight(frame) / height,
  ]
    .map((fraction) => roundTo(fraction || 0, 5))
    .join(",");
}

const LOGO_AND_ICON_HOSTS = /(?:^|\.)(?:icons8\.com|brandfetch\.(?:io|com))$/;

/** Logos and icons keep their proportions. */
export function isFixedAspectSource(url: string): boolean {
  const { hostname = "", pathname = "" } = parseUrl(url) ?? {};
  return (
    LOGO_AND_ICON_HOSTS.test(hostname) || (provider(url) === "imgix-app-asset" && /\/(?:icons|logos)\//.test(pathname))
  );
}

/** A vector image that takes fillColor. */
export function isRecolorable({ url }: Pick<ImageBlock, "url">): boolean {
  return isVectorImage(url);
}

const FILTER_FUNCTIONS: readonly (readonly [key: keyof MediaFilter, name: string, unit?: string])[] = [
  ["grayscale", "grayscale"],
  ["sepia", "sepia"],
  ["hueRotate", "hue-rotate", "deg"],
  ["saturate", "saturate"],
  ["brightness", "brightness"],
  ["contrast", "contrast"],
  ["invert", "invert"],
];

/** As CSS and a canvas take them. */
export function filterFunctions(filter: MediaFilter | undefined): string[] {
  return FILTER_FUNCTIONS.filter(([key]) => Number.isFinite(filter?.[key])).map(
    ([key, name, unit = ""]) => `${name}(${filter?.[key]}${unit})`,
  );
}
