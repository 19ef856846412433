/*
 * Turns the address of a web page into the address that a frame loads to show it. An address is
 * first parsed and filtered, then the first provider whose host pattern fits builds the player's
 * address from the path and query, and last the autoplay parameter is set if the caller asked for
 * one. The exported functions differ in what they make of a page without a player: one falls back
 * to the page itself, the others answer false.
 */
import { parseUrl, setQueryParams } from "lib/net/url";

interface Provider {
  readonly host: RegExp;
  /** The player for a page of the provider; nothing where it has none. */
  readonly player: (page: URL) => string | undefined;
  /** The player's parameter for starting by itself. */
  readonly autoplay?: string;
}

/** A player whose address is made from what the pattern finds in the page's path and query. */
const from =
  (pattern: RegExp, player: (found: string, page: URL) => string) =>
  (page: URL): string | undefined => {
    // The host and the fragment are not searched, and the first group is what counts:
    // "/watch?v=abcdefghijk&t=42s" gives "abcdefghijk".
    const found = pattern.exec(page.pathname + page.search)?.[1];
    return found === undefined ? undefined : player(found, page);
  };

function youtube(id: string, page: URL): string {
  // parseInt stops at the first character that is no digit, so "42s" gives 42. Without either
  // parameter it gives NaN, which is not above 0, and no start is added.
  const start = Number.parseInt(page.searchParams.get("t") ?? page.searchParams.get("start") ?? "", 10);
  return `https://www.youtube.com/embed/${id}?enablejsapi=1${start > 0 ? `&start=${start}` : ""}`;
}

/**
 * The first entry with a fitting host decides, even if its player finds nothing. Each pattern is
 * tied to the end of the host name and to its beginning or a dot, so "notvimeo.com" doesn't pass
 * for "vimeo.com".
 */
const PROVIDERS: readonly Provider[] = [
  {
    host: /(?:^|\.)(?:youtube\.com|youtube-nocookie\.com|youtu\.be)$/,
    player: from(/(?:[?&]v=|^\/(?:embed\/|shorts\/|live\/)?)([\w-]{11})(?:[?&/]|$)/, youtube),
    autoplay: "autoplay",
  },
  {
    host: /(?:^|\.)vimeo\.com$/,
    player: from(/\/(\d+)(?:[/?]|$)/, (id) => `https://player.vimeo.com/video/${id}`),
    autoplay: "autoplay",
  },
  {
    host: /(?:^|\.)loom\.com$/,
    player: from(/^\/(?:share|embed)\/(\w+)/, (id) => `https://www.loom.com/embed/${id}`),
    autoplay: "autoplay",
  },
  {
    host: /^(?:www\.|m\.)?soundcloud\.com$/,
    player: from(
      /^\/([\w-]+\/[\w/-]+)/,
      (track) => `https://w.soundcloud.com/player/?url=https://soundcloud.com/${track}`,
    ),
    autoplay: "auto_play",
  },
  {
    host: /(?:^|\.)sketchfab\.com$/,
    player: from(/([0-9a-f]{32})/, (id) => `https://sketchfab.com/models/${id}/embed`),
    autoplay: "autostart",
  },
  { host: /(?:^|\.)airtable\.com$/, player: from(/\/(shr\w+)/, (id) => `https://airtable.com/embed/${id}`) },
  {
    host: /^gist\.github\.com$/,
    player: from(/^\/([\w-]+\/[0-9a-f]+)/, (gist) => `https://gist.github.com/${gist}.pibb`),
  },
  {
    host: /(?:^|\.)gliffy\.com$/,
    player: from(/^\/go\/(?:publish|view)\/(\w+)/, (id) => `https://go.gliffy.com/go/view/${id}`),
  },
  {
    host: /^(?:datastudio|lookerstudio)\.google\.com$/,
    player: from(/\/reporting\/([\w/-]+)/, (report, page) => `${page.origin}/embed/reporting/${report}`),
  },
  {
    host: /^(?:www\.|maps\.)?google\.com$/,
    // An address that is already for embedding is kept whole, since its query says what the map
    // shows. Otherwise "/maps/place/Berlin/" becomes "?q=Berlin&output=embed".
    player: (page) =>
      page.pathname.startsWith("/maps/embed")
        ? page.href
        : from(
            /^\/maps(?:\/place\/|\/search\/|\/@|\/?\?q=)([^/?&]+)/,
            (place) => `https://maps.google.com/maps?q=${place}&output=embed`,
          )(page),
  },
  {
    host: /(?:^|\.)instagram\.com$/,
    player: from(/^\/(?:p|reel|tv)\/([\w-]+)/, (id) => `https://www.instagram.com/p/${id}/embed`),
  },
  {
    host: /(?:^|\.)(?:lucid\.app|lucidchart\.com)$/,
    player: from(/\/([0-9a-f-]{36})/, (id) => `https://lucid.app/documents/embedded/${id}`),
  },
  {
    host: /^public\.tableau\.com$/,
    player: from(
      /\/(?:views|viz)\/([^/?]+\/[^/?]+)/,
      (view) => `https://public.tableau.com/views/${view}?:embed=y&:showVizHome=no`,
    ),
  },
  {
    host: /^(?:www\.|mobile\.)?(?:twitter|x)\.com$/,
    player: from(/\/status\/(\d+)/, (id) => `https://platform.twitter.com/embed/Tweet.html?id=${id}`),
  },
];

function webPage(url: string): URL | undefined {
  // The type is checked at run time too, because trim would throw on a value that is no string.
  const page = typeof url === "string" ? parseUrl(url.trim()) : undefined;
  return page && /^https?:$/.test(page.protocol) && !page.username && !page.password ? page : undefined;
}

function playerAddress(page: URL, autoplay?: boolean): string | undefined {
  const provider = PROVIDERS.find(({ host }) => host.test(page.hostname));
  const player = provider?.player(page);
  // An undefined autoplay leaves the player's address as it was built, while false writes an
  // explicit 0.
  if (!player || !provider?.autoplay || autoplay === undefined) return player;
  return setQueryParams(player, { [provider.autoplay]: autoplay ? 1 : 0 });
}

/**
 * The gate for embedded pages: what the frame loads for an address, the provider's player where it has one;
 * http and https only; undefined: refused.
 */
export function embedAddress(url: string, options: { readonly autoplay?: boolean } = {}): string | undefined {
  const page = webPage(url);
  return page && (playerAddress(page, options.autoplay) ?? page.href);
}

/** One of the providers has a player for it. */
export function isEmbeddableUrl(url: string): boolean {
  const page = webPage(url);
  return page !== undefined && playerAddress(page) !== undefined;
}

/** Its provider's player can start by itself. */
export function isFilm(url: string): boolean {
  // The two answers differ only where a player was found and its provider names an autoplay
  // parameter. A refused address gives undefined twice, and so false.
  return embedAddress(url, { autoplay: true }) !== embedAddress(url);
}
