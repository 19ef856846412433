import type { LibraryAsset } from "api/objects";
import type { WithId } from "app/documents/objects/core";
import type { MediaItem } from "app/editor/operations/media";
import { t } from "app/media/picker/texts";
import type { IconName } from "components/kit/icon/types";
import type { MediaSource } from "model/types";

export interface FoundMedia extends MediaItem {
  /** Of videos: their playback id, which gives an address only with a token. */
  readonly thumbnailUrl: string;
  /** Name, or what it shows. */
  readonly description: string;
  /** Of icons. */
  readonly category?: string;
  /** Of videos, in seconds. */
  readonly duration?: number;
}

export interface Question {
  readonly source: MediaSource;
  readonly query: string;
  readonly category?: string;
  readonly offset: number;
}

export interface Found {
  readonly items: readonly FoundMedia[];
  /** There is a further page. */
  readonly more: boolean;
}

export interface MediaSearch {
  readonly source: MediaSource;
  /** As typed. */
  readonly query: string;
  readonly category?: string;
  /** Of this source and category; absent before the first answer. Those of the last query stay while the next is asked. */
  readonly results?: readonly FoundMedia[];
  /** What the source shows without a query. */
  readonly examples?: readonly FoundMedia[];
  readonly loading: boolean;
  /** The question for the next page, where there is one. */
  readonly next?: Question;
  /** The question that got no answer. */
  readonly failed?: Question;
  /** Offered when nothing is found. */
  readonly nextSource: MediaSource;
}

export interface MediaSourceEntry {
  readonly id: MediaSource;
  readonly label: string;
  readonly icon: IconName;
  readonly group: "library" | "online";
  /** Fit for a slide's background. */
  readonly background: boolean;
}

/** In the picker's order. */
export const mediaSources: readonly MediaSourceEntry[] = [
  { id: "library-images", label: t("media/images"), icon: "image", group: "library", background: true },
  { id: "library-videos", label: t("media/videos"), icon: "video", group: "library", background: false },
  { id: "unsplash", label: t("media/photos"), icon: "image", group: "online", background: true },
  { id: "giphy", label: t("media/animations"), icon: "video", group: "online", background: true },
  { id: "icons8", label: t("media/icons"), icon: "sticker", group: "online", background: false },
  { id: "brandfetch", label: t("media/logos"), icon: "target-outline", group: "online", background: false },
];

export const iconCategories: readonly { readonly id: string; readonly label: string }[] = [
  { id: "line", label: t("media/icons-line") },
  { id: "badge", label: t("media/icons-badge") },
  { id: "color", label: t("media/icons-color") },
];

export const isLibrary = (source: MediaSource): boolean => source.startsWith("library-");

export const sourceLabel = (source: MediaSource): string => mediaSources.find(({ id }) => id === source)?.label ?? "";

function libraryItem(asset: WithId<LibraryAsset>): FoundMedia {
  const { id, name, width, height } = asset;
  const shared = { id, description: name, width, height };
  return asset.mediaKind === "video"
    ? { ...shared, mediaSource: "library-videos", url: "", thumbnailUrl: asset.playbackId, duration: asset.duration }
    : { ...shared, mediaSource: "library-images", url: asset.url, thumbnailUrl: asset.url };
}

/** Those of the source whose name holds every word, the latest first. */
export function searchLibrary(
  assets: readonly WithId<LibraryAsset>[],
  source: MediaSource,
  query: string,
): readonly FoundMedia[] {
  const words = query.toLowerCase().split(/\s+/);
  return assets
    .filter(({ name }) => words.every((word) => name.toLowerCase().includes(word)))
    .sort((a, b) => b.updatedAt - a.updatedAt)
    .map(libraryItem)
    .filter(({ mediaSource }) => mediaSource === source);
}
