/** Kinds of match, the best first. */
const RANKS = ["equal", "prefix", "word", "initials", "part", "scattered"] as const;
type Rank = (typeof RANKS)[number];

const SEPARATORS = /[\s\-_]+/g;
const BEYOND_ASCII = /[^ -~]/;

/** Without case and accents. */
function fold(text: string): string {
  const lower = text.toLowerCase();
  return BEYOND_ASCII.test(lower) ? lower.normalize("NFD").replace(/[\u0300-\u036f]/g, "") : lower;
}

const isSeparator = (character: string | undefined) => character === " " || character === "-" || character === "_";

function holdsInOrder(text: string, query: string): boolean {
  let at = 0;
  for (const character of query) {
    if (character === " ") continue;
    at = text.indexOf(character, at) + 1;
    if (at === 0) return false;
  }
  return true;
}

function initialsOf(text: string): string {
  let letters = "";
  for (let at = 0; at < text.length; at++) {
    if (!isSeparator(text[at]) && (at === 0 || isSeparator(text[at - 1]))) letters += text[at];
  }
  return letters;
}

function rankOf(text: string, query: string): Rank | undefined {
  // The cheap test first: it drops most of a long list.
  if (!holdsInOrder(text, query)) return undefined;
  const words = /[-_]/.test(text) ? text.replace(SEPARATORS, " ") : text;
  if (words === query) return "equal";
  if (words.startsWith(query)) return "prefix";
  if (words.includes(` ${query}`)) return "word";
  if (initialsOf(words).includes(query)) return "initials";
  return words.includes(query) ? "part" : "scattered";
}

/** Best match first; initials beat parts of words. Among equals the earlier key wins, then the earlier item. */
export function filterItems<Item>(
  items: readonly Item[],
  keys: readonly Extract<keyof Item, string>[],
  query: string,
): readonly Item[] {
  const wanted = fold(query).replace(SEPARATORS, " ").trim();
  if (!wanted) return items;
  // Sorted by dealing into one pile for each rank and key, which keeps ten thousand items within a frame.
  const piles = Array.from({ length: RANKS.length * keys.length }, (): Item[] => []);
  for (const item of items) {
    let best = piles.length;
    keys.forEach((key, weight) => {
      const rank = rankOf(fold(String(item[key] ?? "")), wanted);
      if (rank) best = Math.min(best, RANKS.indexOf(rank) * keys.length + weight);
    });
    piles[best]?.push(item);
  }
  return ([] as Item[]).concat(...piles);
}

export interface Section<Item> {
  readonly title?: string;
  readonly items: readonly Item[];
}

/** Sections in the order in which they first come; items without one stand in front. */
export function groupItems<Item>(
  items: readonly Item[],
  section?: (item: Item) => string | undefined,
): readonly Section<Item>[] {
  if (!section) return [{ items }];
  const groups = new Map<string, Item[]>([["", []]]);
  for (const item of items) {
    const title = section(item) ?? "";
    if (!groups.get(title)?.push(item)) groups.set(title, [item]);
  }
  return [...groups]
    .filter(([, members]) => members.length > 0)
    .map(([title, members]) => ({ title: title || undefined, items: members }));
}

/** A heading, or the position of an item among those shown. */
export type Row = string | number;

/** The items in the order in which they are shown, and the rows that show them. */
export function toRows<Item>(sections: readonly Section<Item>[]): {
  readonly shown: readonly Item[];
  readonly rows: readonly Row[];
} {
  const shown: Item[] = [];
  const rows: Row[] = [];
  for (const { title, items } of sections) {
    if (title) rows.push(title);
    for (const item of items) rows.push(shown.push(item) - 1);
  }
  return { shown, rows };
}

/** Round the ends; from no row (-1) down is the first and up the last. */
export function moveHighlight(index: number, step: 1 | -1, count: number): number {
  if (count === 0) return index;
  return index < 0 && step < 0 ? count - 1 : (index + step + count) % count;
}
