import { isKnownSticker, stickerUrl } from "app/slides/block/sticker/core";
import { preloadUrl } from "app/slides/media/loading";
import { devicePresets, imageOptions, imageUrl, isFreshUploadPending, videoUrl } from "app/slides/media/sources";
import { localAssetUrl } from "app/slides/media/uploads";
import { entry } from "lib/config";
import { mediaAddress } from "lib/media";
import type { ImagePreset } from "lib/media/image-cdn";
import type { DocumentId, ImageBlock, ResolvedBlock, ResolvedSlide, VideoSource } from "model/types";

export type PreloadPriority = "high" | "medium" | "low";

export type PreloadItem =
  | { readonly type: "image"; readonly url: string; readonly priority: PreloadPriority }
  | {
      readonly type: "video";
      readonly sources: readonly VideoSource[];
      readonly kind?: "poster";
      readonly priority: PreloadPriority;
    };

interface Options {
  readonly documentId: DocumentId;
  readonly presenting: boolean;
  readonly shown: boolean;
  /** Only as the slide list shows them. */
  readonly small?: boolean;
}

function presetsOf(url: string): readonly ImagePreset[] {
  const { small, full } = devicePresets(url);
  // The desktop keeps a still too, for when there is no network.
  return entry("desktop-app") ? [small, full, "L-still"] : [small, full];
}

function imageItems(
  image: ImageBlock,
  background: boolean,
  { shown, small, ...context }: Options,
): readonly PreloadItem[] {
  const url = mediaAddress(image.url);
  if (!url || localAssetUrl(url) || isFreshUploadPending(image, context.documentId)) return [];
  const presets = small ? (["S"] as const) : presetsOf(url);
  const options = imageOptions(image, { ...context, background });
  return presets.map((preset) => ({
    type: "image",
    url: imageUrl(url, preset, options),
    priority: shown ? "high" : preset === "M" ? "medium" : "low",
  }));
}

function blockItems(block: ResolvedBlock, background: boolean, options: Options): readonly PreloadItem[] {
  switch (block.type) {
    case "image":
      return block.frame ? imageItems(block, background, options) : [];
    case "sticker": {
      const { stickerCategory: category, stickerName: name } = block;
      return isKnownSticker(category, name)
        ? [{ type: "image", url: stickerUrl(category, name), priority: "medium" }]
        : [];
    }
    case "video": {
      const item = { type: "video", sources: block.sources, priority: options.shown ? "high" : "low" } as const;
      // One that starts by itself shows no poster.
      return [block.autoplay ? item : { ...item, kind: "poster" }];
    }
    default:
      return [];
  }
}

/** The very addresses that the slide's images, stickers and videos will ask for; shown: before everything else. */
export function preloadItems(slide: ResolvedSlide, options: Options): readonly PreloadItem[] {
  return slide.children
    .flatMap((child) => (child.kind === "group" ? child.children : child))
    .flatMap((block) => blockItems(block, block.id === slide.backgroundImage, options));
}

/** By priority, six at a time from each host, each address once; waits for nothing. */
export function preloadMedia(items: readonly PreloadItem[]): void {
  for (const item of items) {
    if (item.type === "image") void preloadUrl(item.url, item.priority);
    // The video's view asks again, and shows a failure.
    else
      videoUrl(item.sources, item.kind).then(
        (url) => url && preloadUrl(url, item.priority),
        () => undefined,
      );
  }
}
