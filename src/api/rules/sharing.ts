/** Characters of a link's name, and of its code. */
export const MAX_LINK_TEXT = 100;

/** 32 of them, so that each is as likely as the others; none can be misread as another. */
const CODE_CHARACTERS = "abcdefghijkmnpqrstuvwxyz23456789";

export function suggestAccessCode(): string {
  const random = crypto.getRandomValues(new Uint8Array(8));
  return Array.from(random, (byte) => CODE_CHARACTERS[byte % CODE_CHARACTERS.length]).join("");
}

/** In menu order; the last is the initial one. */
export const TIMEFRAMES = ["last-day", "last-week", "last-month", "last-quarter", "last-year", "all-time"] as const;
