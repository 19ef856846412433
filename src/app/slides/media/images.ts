import { isEnabled } from "app/services/feature-flags/fx";
import { isPreloaded, preloadUrl } from "app/slides/media/loading";
import { isFreshUploadPending, localAssetUrl } from "app/slides/media/uploads";
import { entry } from "lib/config";
import { scaleRect } from "lib/geometry";
import { desktopAssetUrl, isAnimatedGif, isVectorImage, mediaAddress, storedAssetId } from "lib/media";
import { provider } from "lib/media/asset";
import { assetUrl, type ImagePreset, type ImageUrlOptions } from "lib/media/image-cdn";
import { isPhone } from "lib/navigator";
import { imageVisibleRegion } from "model/block/image";
import type { DocumentId, ImageBlock } from "model/types";

/** What a view shows for an image now, and what later. */
export interface DisplaySources {
  readonly url: string;
  /** Of a file just uploaded in this window. */
  readonly localUrl?: string;
  /** An animated GIF as a video. */
  readonly videoUrl?: string;
  readonly cdnUrl: string;
  readonly hasPreview: boolean;
  /** Absent while an upload isn't served yet. */
  readonly displayUrl?: string;
  readonly pending: boolean;
}

export type ImageOptions = ImageUrlOptions & { readonly documentId?: DocumentId };

const isOnImageCdn = (url: string) => storedAssetId(url) !== undefined || provider(url) === "imgix";

/** While presenting, the CDN cuts out what shows; it can't for animations and vector images. */
function cdnCropRect(image: ImageBlock): string | undefined {
  const { url, imageRatio, frame } = image;
  const croppable = (isOnImageCdn(url) || provider(url) === "unsplash") && !isAnimatedGif(url) && !isVectorImage(url);
  return croppable && imageRatio ? imageVisibleRegion({ ...image, frame: scaleRect(frame, 1000) }) : undefined;
}

/** Views and preloading both ask with these, so they come to the very same addresses. */
export function imageOptions(
  image: ImageBlock,
  {
    documentId,
    presenting,
    background,
  }: { readonly documentId?: DocumentId; readonly presenting?: boolean; readonly background: boolean },
): ImageOptions {
  return {
    documentId,
    presenting,
    aspectRatio: image.imageRatio,
    backgroundImage: background,
    blockFrame: image.frame,
    cropRect: presenting && !background ? cdnCropRect(image) : undefined,
    removeBackground: image.removeBackground && isEnabled("remove-image-background"),
  };
}

/** The size at which this device shows images, and the small one that it loads first. */
export function devicePresets(url: string): { readonly small: ImagePreset; readonly full: ImagePreset } {
  if (isPhone() && !entry("mobile-app")) return { small: "XS", full: "M" };
  return { small: provider(url) === "giphy" ? "XS" : "S", full: "L" };
}

const playsAsVideo = (url: string, preset: ImagePreset) =>
  (preset === "L" || preset === "M") && isAnimatedGif(url) && isOnImageCdn(url);

/** Through the desktop's cache, where the picture belongs to a document. */
export function cachedUrl(url: string, documentId: DocumentId | undefined): string {
  return documentId ? desktopAssetUrl(url, documentId) : url;
}

export function imageUrl(url: string, preset: ImagePreset, { documentId, ...options }: ImageOptions): string {
  return cachedUrl(assetUrl(url, preset, playsAsVideo(url, preset) ? { format: "mp4" } : options), documentId);
}

/** The whole picture, as stored and as the editor loads it: without network, only those may be at hand. */
export function wholeUrls(
  image: ImageBlock,
  url: string,
  { documentId, background }: { readonly documentId?: DocumentId; readonly background: boolean },
): readonly string[] {
  const options = imageOptions(image, { documentId, background });
  const sizes = [devicePresets(url).full, "S"] as const;
  return [cachedUrl(url, documentId), ...sizes.map((preset) => imageUrl(url, preset, options))];
}

export function displaySources(
  image: Pick<ImageBlock, "url" | "frame" | "createdAt">,
  preset: ImagePreset,
  { progressiveOff, ...options }: ImageOptions & { readonly progressiveOff?: boolean },
): DisplaySources | undefined {
  const url = mediaAddress(image.url);
  if (!url) return undefined;
  const localUrl = localAssetUrl(url);
  const pending = localUrl !== undefined || isFreshUploadPending(image, options.documentId);
  const cdnUrl = imageUrl(url, preset, options);
  const smallUrl = imageUrl(url, provider(url) === "giphy" ? "XS" : "S", options);
  const hasPreview = preset === "L" && !progressiveOff && !pending && smallUrl !== cdnUrl && !isPreloaded(cdnUrl);
  if (hasPreview && Object.values(image.frame).every(Number.isFinite)) void preloadUrl(cdnUrl, "high");
  return {
    url,
    localUrl,
    videoUrl: playsAsVideo(url, preset) && !pending && !hasPreview ? cdnUrl : undefined,
    cdnUrl,
    hasPreview,
    displayUrl: pending ? localUrl : hasPreview ? smallUrl : cdnUrl,
    pending,
  };
}
