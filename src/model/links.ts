import { isUuid } from "lib/id";
import { parseUrl } from "lib/net/url";
import { isValidEmail } from "lib/text/email";
import type { BlockLink, SlideId } from "model/types";

/** Where an address leads; only `href` may be opened or written into a page or file. */
export type Link =
  | { readonly kind: "slide"; readonly slideId: SlideId; readonly href: string }
  | { readonly kind: "url" | "email" | "phone"; readonly href: string };

const SLIDE_PREFIX = "#slide-";
const KINDS = new Map<string, "url" | "email" | "phone">([
  ["http:", "url"],
  ["https:", "url"],
  ["mailto:", "email"],
  ["tel:", "phone"],
]);
/** "example.org/a" and "localhost:3000", as people type them. */
const BARE_HOST = /^(?:localhost|[\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+)(?::\d+)?(?:[/?#]|$)/u;

function toAddress(link: string | BlockLink | undefined): string {
  if (typeof link === "string") return link.trim();
  if (link?.slideId) return SLIDE_PREFIX + link.slideId;
  if (link?.email) return `mailto:${String(link.email).replace(/^mailto:/i, "")}`;
  return typeof link?.url === "string" ? link.url.trim() : "";
}

function withScheme(address: string): string {
  if (BARE_HOST.test(address)) return `https://${address}`;
  return !/[/<]/.test(address) && isValidEmail(address) ? `mailto:${address}` : address;
}

/** The gate for links: http, https, mailto, tel and "#slide-<id>"; a typed address gets its scheme; anything else leads nowhere. */
export function readLink(link: string | BlockLink | undefined): Link | undefined {
  const address = toAddress(link);
  if (address.startsWith(SLIDE_PREFIX)) {
    const slideId = address.slice(SLIDE_PREFIX.length);
    return isUuid(slideId) ? { kind: "slide", slideId, href: address } : undefined;
  }
  const url = parseUrl(withScheme(address));
  const kind = url?.pathname ? KINDS.get(url.protocol) : undefined;
  return url && kind ? { kind, href: url.href } : undefined;
}

/** What a block stores for a typed link; nothing for blank or refused text. */
export function toBlockLink(text: string): BlockLink | undefined {
  const link = readLink(text);
  if (link?.kind === "slide") return { slideId: link.slideId };
  return link && (link.kind === "email" ? { email: link.href.slice("mailto:".length) } : { url: link.href });
}

/** The link as link fields show it, and take it back. */
export function linkText(link: string | BlockLink | undefined): string {
  return toAddress(link).replace(/^mailto:/i, "");
}
