/** Kinds of match, the best first. */
const RANKS = ["equal", "prefix", "word", "initials", "part", "scattered"] as const;
type Rank = (typeof RANKS)[number];

/** Without case and accents, and with single blanks between the words. */
function fold(text: string): string {
  return text
    .toLowerCase()
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .replace(/[\s\-_]+/g, " ")
    .trim();
}

/** Behind the letters, which the text has one after the other, with whatever between them; 0 where it hasn't. */
function endInOrder(text: string, letters: readonly string[], from = 0): number {
  let at = from;
  for (const letter of letters) {
    at = text.indexOf(letter, at) + 1;
    if (at === 0) return 0;
  }
  return at;
}

/** A long name has almost any word's letters somewhere; only near each other are they meant. */
function holdsTogether(text: string, letters: readonly string[]): boolean {
  for (let from = 0, end = 1; end > 0; from++) {
    from = text.indexOf(letters[0] ?? "", from);
    end = from < 0 ? 0 : endInOrder(text, letters, from);
    if (end > 0 && end - from < 2 * letters.length) return true;
  }
  return false;
}

interface Searched {
  readonly text: string;
  readonly initials: string;
}

function prepare(value: unknown): Searched {
  const text = fold(String(value ?? ""));
  return { text, initials: text.replace(/(\S)\S* ?/g, "$1") };
}

function ranker(query: string): (searched: Searched) => Rank | undefined {
  const letters = [...query.replaceAll(" ", "")];
  const asWord = ` ${query}`;
  return ({ text, initials }) => {
    if (text.startsWith(query)) return text === query ? "equal" : "prefix";
    if (endInOrder(text, letters) === 0) return undefined;
    if (text.includes(asWord)) return "word";
    if (initials.includes(query)) return "initials";
    if (text.includes(query)) return "part";
    return holdsTogether(text, letters) ? "scattered" : undefined;
  };
}

type Keys<Item> = readonly Extract<keyof Item, string>[];

/** Reads the items once, so that each key typed afterwards costs a small part of a frame, for ten thousand too. */
export function createSearch<Item>(items: readonly Item[], keys: Keys<Item>): (query: string) => readonly Item[] {
  const records = items.map((item) => ({ item, fields: keys.map((key) => prepare(item[key])) }));
  return (query) => {
    const wanted = fold(query);
    if (!wanted) return items;
    const rankOf = ranker(wanted);
    // Sorted by dealing into one pile for each rank and key.
    const piles = Array.from({ length: RANKS.length * keys.length }, (): Item[] => []);
    for (const { item, fields } of records) {
      let best = piles.length;
      fields.forEach((field, weight) => {
        const rank = rankOf(field);
        if (rank) best = Math.min(best, RANKS.indexOf(rank) * keys.length + weight);
      });
      piles[best]?.push(item);
    }
    return ([] as Item[]).concat(...piles);
  };
}

/** Best match first; initials beat parts of words. Among equals the earlier key wins, then the earlier item. */
export function filterItems<Item>(items: readonly Item[], keys: Keys<Item>, query: string): readonly Item[] {
  return createSearch(items, keys)(query);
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
