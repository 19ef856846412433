let graphemes: Intl.Segmenter | undefined;

/** The range of emoji holds letters too: a Chinese or Korean name keeps its first one. */
function startsWithEmoji(text: string): boolean {
  const first = text.codePointAt(0) ?? 0;
  return first === 0x2139 || (first > 0x2139 && first <= 0x1fffd && !/^[\p{L}\p{Nd}\p{P}]/u.test(text));
}

/** A folder's stored name is its emoji, if it has one, a blank and the words. */
export function splitLeadingEmoji(name: string): { readonly emoji?: string; readonly displayName: string } {
  const text = name.trim();
  if (!startsWithEmoji(text)) return { displayName: text };
  graphemes ??= new Intl.Segmenter();
  const first = graphemes.segment(text).containing(0)?.segment ?? "";
  const words = text.slice(first.length).trim();
  // An emoji alone is all the name that the folder has.
  return words ? { emoji: first, displayName: words } : { displayName: text };
}

export const joinFolderName = (words: string, emoji = ""): string => `${emoji} ${words.trim()}`;
