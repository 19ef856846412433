/*
 * Describes an address for embedding, as a player or as a page with title, site and pictures. The
 * endpoint lets embedAddress turn the given text into an address or nothing. An embeddable one is
 * described from its player's host without a request; for another, the page is fetched,
 * declarations collects what its head elements say, and pageMetadata picks from that. Both ways
 * end in the same shape, where rel holds "player" or stays empty.
 */
import type { EmbedMetadata } from "api/media";
import { endpoint } from "backend/http/endpoint";
import { fetchPage } from "backend/media/web-page";
import { wrongAddress } from "backend/refusal";
import { embedAddress, isEmbeddableUrl } from "lib/media/embeds";
import sanitizeHtml from "sanitize-html";
import { z } from "zod";

/** By the host of their player. Their pages are made by scripts, or behind a log-in, and would tell nothing. */
const KNOWN_SITES: readonly (readonly [host: string, site: string, aspectRatio: number])[] = [
  ["www.youtube.com", "YouTube", 16 / 9],
  ["player.vimeo.com", "Vimeo", 16 / 9],
  ["www.loom.com", "Loom", 16 / 9],
  ["w.soundcloud.com", "SoundCloud", 3],
  ["sketchfab.com", "Sketchfab", 4 / 3],
  ["airtable.com", "Airtable", 3 / 2],
  ["gist.github.com", "GitHub Gist", 3 / 2],
  ["go.gliffy.com", "Gliffy", 4 / 3],
  ["datastudio.google.com", "Google Data Studio", 4 / 3],
  ["lookerstudio.google.com", "Google Data Studio", 4 / 3],
  ["maps.google.com", "Google Maps", 4 / 3],
  ["www.google.com", "Google Maps", 4 / 3],
  ["www.instagram.com", "Instagram", 4 / 5],
  ["lucid.app", "Lucidchart", 4 / 3],
  ["public.tableau.com", "Tableau", 4 / 3],
  ["platform.twitter.com", "Twitter", 1],
];

function knownMetadata(player: URL): EmbedMetadata {
  // Hosts must match exactly. An unlisted one falls back to the empty list, so its host name
  // serves as the site and the aspect ratio stays undefined.
  const [, site = player.hostname, aspectRatio] = KNOWN_SITES.find(([host]) => host === player.hostname) ?? [];
  // The last part of the path is the video's id: "/embed/abc" gives "abc". For other sites, or an
  // empty last part, this is falsy and no thumbnail is added.
  const video = site === "YouTube" && player.pathname.split("/").at(-1);
  const still = { href: `https://i.ytimg.com/vi/${video}/hqdefault.jpg`, media: { width: 480, height: 360 } };
  const links = { player: [{ href: player.href, media: { aspectRatio } }], ...(video && { thumbnail: [still] }) };
  return { rel: ["player"], links, meta: { site } };
}

const LONGEST_TEXT = 300;

/** The values of its meta and link elements by their names, and its title. */
function declarations(html: string): ReadonlyMap<string, string> {
  const found = new Map<string, string>();
  const note = (name: string | undefined, value: string | undefined) => {
    // The first value for a name wins, and blank ones are skipped so that a later one can still
    // count.
    if (name && value?.trim() && !found.has(name.toLowerCase())) found.set(name.toLowerCase(), value.trim());
  };
  // The sanitizer serves as a parser here and its output is dropped. The filter sees the allowed
  // elements, notes what they hold and discards them.
  sanitizeHtml(html, {
    allowedTags: ["title", "meta", "link"],
    exclusiveFilter({ tag, attribs, text }) {
      if (tag === "title") note("title", text);
      // Open Graph names usually stand in property, the others in name.
      if (tag === "meta") note(attribs.property ?? attribs.name, attribs.content);
      // "shortcut icon" is noted as "icon", so one lookup finds both spellings.
      if (tag === "link") note(attribs.rel?.replace(/^shortcut /i, ""), attribs.href);
      return true;
    },
    allowedAttributes: false,
  });
  return found;
}

export function pageMetadata(url: URL, html: string): EmbedMetadata {
  const declared = declarations(html);
  // The order of the names asked for decides, not their order in the page.
  const first = (...names: string[]) => names.map((name) => declared.get(name)).find(Boolean);
  const picture = (...names: string[]) => {
    const given = first(...names);
    const address = given && URL.canParse(given, url) ? new URL(given, url) : undefined;
    return address && /^https?:$/.test(address.protocol) && address.href.length < 2000 ? [{ href: address.href }] : [];
  };
  return {
    rel: [],
    links: { thumbnail: picture("og:image", "twitter:image"), icon: picture("icon", "apple-touch-icon") },
    meta: {
      site: (first("og:site_name") ?? url.hostname).slice(0, LONGEST_TEXT),
      title: first("og:title", "title")?.replace(/\s+/g, " ").slice(0, LONGEST_TEXT),
    },
  };
}

export const embedMetadata = endpoint({
  path: "/media/embed-metadata",
  params: z.object({ url: z.string().max(4000) }),
  async handle(_, { url }) {
    // One answer for every failure: it must not tell which names exist inside the network.
    const refusal = () => wrongAddress("No public web page answers at this address.");
    const address = embedAddress(url);
    if (!address) throw refusal();
    if (isEmbeddableUrl(url)) return knownMetadata(new URL(address));
    // The address in the answer, page.url, is where redirects ended, so relative pictures resolve
    // against the right page.
    const page = await fetchPage(new URL(address)).catch(() => undefined);
    if (!page) throw refusal();
    return { ...pageMetadata(page.url, page.html), ...(page.forbidsFraming && { forbidsFraming: true }) };
  },
});
