/** Encodes a URI unless it holds escapes already. */
export function ensureUriEncoded(text: string): string {
  try {
    if (decodeURIComponent(text) !== text) return text;
  } catch {
    // A lone "%" is no escape: the text is still to be encoded.
  }
  return encodeURI(text);
}

const INLINE_TAG = /<\/?(?:abbr|acronym|address|b|em|i|small|strong|sub|sup|u)(?:\s[^>]*)?>/gi;
const ENTITIES: Readonly<Record<string, string>> = { amp: "&", lt: "<", gt: ">", quot: '"', apos: "'", nbsp: "\u00a0" };

function unescapeEntity(entity: string, name: string): string {
  if (!name.startsWith("#")) return Object.hasOwn(ENTITIES, name) ? (ENTITIES[name] ?? entity) : entity;
  const code = Number(name.replace(/^#x/i, "0x").replace("#", ""));
  return code <= 0x10ffff ? String.fromCodePoint(code) : entity;
}

/** The text without tags and entities, blanks folded. */
export function stripHtmlTags(html: string): string {
  return html
    .replace(INLINE_TAG, "")
    .replace(/<[^>]*>/g, " ")
    .replace(/[\t\n ]+/g, " ")
    .trim()
    .replace(/&(#?\w+);/g, unescapeEntity);
}

/** First letter upper-case, the rest lower-case. */
export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();
}
