import { entry } from "lib/config";
import { parseUrl } from "lib/net/url";

export type AssetProvider = "giphy" | "unsplash" | "google" | "imgix-app-asset" | "imgix" | "other";

const BY_BASE = [
  ["gif_service_endpoint", "giphy"],
  ["photo_service_endpoint", "unsplash"],
  ["app_asset_endpoint", "imgix-app-asset"],
  ["publish_user_assets_endpoint", "imgix"],
] as const;

const BY_DOMAIN = new Map<string, AssetProvider>([
  ["giphy.com", "giphy"],
  ["unsplash.com", "unsplash"],
  ["googleusercontent.com", "google"],
  ["imgix.net", "imgix"],
]);

/** Whose picture service sizes it: by the configured bases, then by the host. */
export function provider(url: string | undefined): AssetProvider {
  if (typeof url !== "string") return "other";
  const based = BY_BASE.find(([key]) => entry(key) && url.startsWith(entry(key)));
  if (based) return based[1];
  const parsed = parseUrl(url);
  if (!parsed || !/^https?:$/.test(parsed.protocol)) return "other";
  return BY_DOMAIN.get(parsed.hostname.replace(/^[^.]*\.?/, "")) ?? "other";
}

const FILE_BASES = ["user_assets_endpoint", "document_preview_endpoint", ...BY_BASE.map(([key]) => key)] as const;
const ON_THIS_MACHINE = /^http:\/\/localhost:\d+\//;

/**
 * A backend on this machine moves to other ports when its own are taken, but what is stored keeps the port of its day.
 * Gives an address below one of the bases as it is now, and every other address as it is.
 */
export function atPresentPort(url: string, bases: readonly string[] = FILE_BASES.map((key) => entry(key))): string {
  for (const base of bases) {
    const origin = ON_THIS_MACHINE.exec(base)?.[0];
    const moved = origin && ON_THIS_MACHINE.test(url) ? url.replace(ON_THIS_MACHINE, origin) : undefined;
    if (moved?.startsWith(base)) return moved;
  }
  return url;
}

/** The rest of an address that begins with the base, without its query; nothing for other addresses. */
export function urlToAssetId(baseUrl: string, storedUrl: string): string | undefined {
  const url = atPresentPort(storedUrl, [baseUrl]);
  if (!url.startsWith(baseUrl)) return undefined;
  return url.slice(baseUrl.length).replace(/^\/|[?#].*$/g, "") || undefined;
}
