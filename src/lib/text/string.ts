/** Encodes a URI unless it holds escapes already. */
export function ensureUriEncoded(text: string): string {
  try {
    if (decodeURIComponent(text) !== text) return text;
  } catch {
    // A lone "%" is no escape: the text is still to be encoded.
  }
  return encodeURI(text);
}

/** First letter upper-case, the rest lower-case. */
export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();
}
