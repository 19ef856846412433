import { entry } from "lib/config";
import { getPath, parseUrl } from "lib/net/url";

const PRESENTATION_PATH = /^\/app\/(presentation\/[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}|player\/)/i;

/** A link of the application's own scheme. */
export function isOstrel(url: string): boolean {
  return url.toLowerCase().startsWith(`${entry("desktop-app-scheme")}:`);
}

/** At the origin of the application's pages. */
export function isOwnPage(url: string): boolean {
  const parsed = parseUrl(url);
  return parsed !== undefined && `${parsed.protocol}//${parsed.host}` === entry("desktop-origin");
}

/** A presentation or player page of the product's web application. */
export function isOstrelWeb(
  url: string,
  origins: readonly string[] = [entry("base_web_url"), ...entry("related_web_urls")],
): boolean {
  const parsed = parseUrl(url);
  if (!parsed || parsed.origin === "null") return false;
  return (
    origins.some((origin) => parseUrl(origin)?.origin === parsed.origin) && PRESENTATION_PATH.test(parsed.pathname)
  );
}

/** For the person's browser or mail program. */
export function isExternal(url: string): boolean {
  return ["http:", "https:", "mailto:"].includes(parseUrl(url)?.protocol ?? "") && !isOwnPage(url);
}

/** "ostrel://abc" gives "/app/doc/abc". */
export function toAppPath(url: string): string {
  const rest = url.replace(/^[^:]*:\/*/, "/");
  if (/^\/app([/?#]|$)/.test(rest)) return rest;
  return /^\/-\/app([/?#]|$)/.test(rest) ? getPath(`link:/${rest}`) : `/app/doc${rest}`;
}

/** The address without scheme and host. */
export function pathAndQuery(url: string): string {
  const { pathname, search, hash } = new URL(url);
  return pathname + search + hash;
}

/** "?q=a%20b%26c": unlike URLSearchParams it writes no blank as "+". */
export function urlParams(params: Readonly<Record<string, string>>): string {
  const pairs = Object.entries(params).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return `?${pairs.join("&")}`;
}
