import { entry } from "lib/config";
import type { Uuid } from "lib/id";
import { atPresentPort, urlToAssetId } from "lib/media/asset";
import { parseUrl } from "lib/net/url";

/** Where an uploaded asset is stored for good. */
export function storedAssetUrl(assetId: Uuid): string {
  return entry("user_assets_endpoint") + assetId;
}

/** Nothing for pictures that lie elsewhere. */
export function storedAssetId(url: string): Uuid | undefined {
  return urlToAssetId(entry("user_assets_endpoint"), url);
}

/** What a page loads for an address: the shell's cache in the desktop application, else the address itself. */
export function desktopAssetUrl(storedUrl: string, scope: Uuid | "avatars"): string {
  const url = atPresentPort(storedUrl);
  const base = entry("desktop-app") && entry("base-desktop-assets-url");
  if (!base || !/^https?:/.test(url)) return url;
  return `${base}ostrel-assets/${encodeURIComponent(scope)}/${encodeURIComponent(url)}`;
}

/** The gate for the addresses of pictures and videos in documents: the web, this window's own files, inline pictures. */
export function mediaAddress(url: string | undefined): string | undefined {
  return typeof url === "string" && /^(?:https?:\/\/|blob:|data:image\/|\/[^/\\\s])/i.test(url)
    ? atPresentPort(url)
    : undefined;
}

export function isAnimatedGif(url: string): boolean {
  return parseUrl(url)?.searchParams.has("ostrel-gifm") ?? false;
}

export function isVectorImage(url: string): boolean {
  const parsed = parseUrl(url);
  if (parsed?.protocol === "data:") return parsed.pathname.startsWith("image/svg+xml");
  // An unescaped "+" in a query reads as a blank.
  const type = parsed?.searchParams.get("ostrel-content-type")?.replace(" ", "+");
  return type ? type === "image/svg+xml" : /\.svg$/i.test(parsed?.pathname ?? url);
}

/** Of uploads. */
export const acceptedMimeTypes: { readonly image: readonly string[]; readonly video: readonly string[] } = {
  image: ["image/jpeg", "image/png", "image/gif", "image/webp", "image/svg+xml", "image/bmp", "image/tiff"],
  video: ["video/mp4", "video/quicktime", "video/webm"],
};

/** What an upload takes the file for. */
export function mediaKind(mimeType: string): "image" | "video" | undefined {
  return (["image", "video"] as const).find((kind) => acceptedMimeTypes[kind].includes(mimeType));
}

const MIME_TYPES = new Map([
  ["jpg", "image/jpeg"],
  ["jpeg", "image/jpeg"],
  ["bmp", "image/bmp"],
  ["gif", "image/gif"],
  ["png", "image/png"],
  ["svg", "image/svg+xml"],
  ["tif", "image/tiff"],
  ["tiff", "image/tiff"],
]);

export function extensionToMimeType(fileName: string | undefined): string {
  const extension = /\.([a-z]+)$/i.exec(fileName ?? "")?.[1] ?? "";
  return MIME_TYPES.get(extension.toLowerCase()) ?? "application/octet-stream";
}
