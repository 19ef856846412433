import { entry } from "lib/config";

/** Nothing for a text that is no absolute address. */
export function parseUrl(url: string): URL | undefined {
  return URL.canParse(url) ? new URL(url) : undefined;
}

/** Replaces those of the same name. */
export function setQueryParams(url: string, params: Readonly<Record<string, string | number | boolean>>): string {
  const parsed = new URL(url);
  for (const [name, value] of Object.entries(params)) parsed.searchParams.set(name, String(value));
  return parsed.href;
}

export function deleteQueryParams(url: string, names: readonly string[]): string {
  const parsed = new URL(url);
  for (const name of names) parsed.searchParams.delete(name);
  return parsed.href;
}

/** With exactly one slash between the two. */
export function appendPath(baseUrl: string, path?: string): string {
  return path ? `${baseUrl.replace(/\/$/, "")}/${path.replace(/^\//, "")}` : baseUrl;
}

export function getPath(url: string): string {
  return new URL(url).pathname;
}

/** One of the origins that the application's scripts come from. */
export function isOwnOrigin(origin: string): boolean {
  const addresses = [entry("base_web_url"), entry("desktop-origin"), ...(entry("related_web_urls") ?? [])];
  return origin !== "null" && addresses.some((address) => parseUrl(address)?.origin === origin);
}

/** For logs and reports: invitations and shared links hold their token in the path. */
export function withoutJoinTokens(text: string): string {
  return text.replace(/(\/join\/)[^\s/"]+/g, "$1…");
}
