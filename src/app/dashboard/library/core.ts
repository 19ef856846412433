import type { AssetId, ObjectId } from "api/ids";
import type { LibraryAsset, LibraryImage, LibraryVideo } from "api/objects";
import type { VideoRecord } from "api/uploads";
import { compareNames } from "app/dashboard/catalogue";
import type { DashboardEntry, SortKey } from "app/dashboard/core";
import type { WithId } from "app/documents/objects/core";
import type { Route } from "lib/router";
import type { EditorId, FontFamily, WorkspaceId } from "model/types";

/** In the routes "library" and "library-details". */
export type LibraryFolder = "templates" | "fonts" | "images" | "videos";

export interface LibraryItems {
  /** Elsewhere a template's id is its documentId. */
  template: DashboardEntry;
  font: FontFamily;
  image: WithId<LibraryImage>;
  video: WithId<LibraryVideo>;
}

/** unusable: unreadable, or not of the kind asked for. */
export type UploadStatus = "not-started" | "unusable" | "uploading" | "processing" | "failed" | "success" | "aborted";

/** A chosen file on its way into the library; the asset keeps the id. */
export interface LibraryUpload {
  readonly id: ObjectId;
  /** It ends there, wherever the person is by then. */
  readonly workspaceId: WorkspaceId;
  readonly editorId: EditorId;
  readonly file: File;
  readonly name: string;
  readonly contentType: string;
  readonly mediaKind: "image" | "video";
  readonly status: UploadStatus;
  /** 0..1 */
  readonly progress: number;
  readonly order: number;
  /** previewUrl: of the local file. */
  readonly image?: { readonly width: number; readonly height: number; readonly previewUrl: string };
}

export type UploadResult = { readonly assetId: AssetId; readonly url: string } | { readonly video: VideoRecord };

/** More at once would take the connections that the page's other requests need. */
const TRANSFERS_AT_ONCE = 4;

export const withoutExtension = (fileName: string): string => fileName.replace(/\.[^.]*$/, "") || fileName;

export const isRunning = ({ status }: LibraryUpload): boolean =>
  status === "not-started" || status === "uploading" || status === "processing" || status === "success";

/** Those that wait and have room now, the oldest first. */
export function dueUploads(uploads: readonly LibraryUpload[]): readonly LibraryUpload[] {
  const room = TRANSFERS_AT_ONCE - uploads.filter(({ status }) => status === "uploading").length;
  return uploads.filter(({ status }) => status === "not-started").slice(0, Math.max(0, room));
}

export function libraryAsset(upload: LibraryUpload, result: UploadResult, now: number): LibraryAsset {
  const shared = { name: upload.name, contentType: upload.contentType, createdAt: now, updatedAt: now };
  if ("video" in result) {
    const { assetId: videoId, playbackId, duration, width, height, aspectRatio, frameRate } = result.video;
    return { ...shared, mediaKind: "video", videoId, playbackId, duration, width, height, aspectRatio, frameRate };
  }
  const { width = 1, height = 1 } = upload.image ?? {};
  return { ...shared, mediaKind: "image", url: result.url, width, height, aspectRatio: width / height };
}

export type LibraryItem = LibraryItems[keyof LibraryItems];

export const itemName = (item: LibraryItem): string => ("fontFamily" in item ? item.fontFamily : item.name);

/** By name, or the newest first; what has no time yet was made a moment ago. */
export function sortItems<Item extends LibraryItem>(key: SortKey, items: readonly Item[]): readonly Item[] {
  if (key === "name") return items.toSorted((a, b) => compareNames(itemName(a), itemName(b)));
  const timeOf = (item: Item) => (key === "created-at" ? item.createdAt : item.updatedAt) ?? Number.MAX_SAFE_INTEGER;
  return items.toSorted((a, b) => timeOf(b) - timeOf(a));
}

/** The details of an item lie over its folder. */
export function libraryRoute(workspaceId: WorkspaceId, libraryFolderKey: string, libraryItemId?: string): Route {
  const params = { workspaceId, libraryFolderKey };
  return libraryItemId
    ? { name: "library-details", params: { ...params, libraryItemId } }
    : { name: "library", params };
}
