// Transit replaces a key, keyword or tag that it has written before by "^" and one or two digits of this base.
const BASE = 44;
const ZERO = 48;

export const CACHE_SIZE = BASE * BASE;
export const MAP_MARK = "^ ";

export function isCacheable(text: string, asKey: boolean): boolean {
  return text.length > 3 && (asKey || /^~[:$#]/.test(text));
}

export function cacheCode(index: number): string {
  const digit = (value: number) => String.fromCharCode(value + ZERO);
  return `^${index < BASE ? "" : digit(Math.floor(index / BASE))}${digit(index % BASE)}`;
}

export function cacheIndex(code: string): number {
  return [...code.slice(1)].reduce((index, digit) => index * BASE + digit.charCodeAt(0) - ZERO, 0);
}
