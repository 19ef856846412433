// From the bytes or the text of a file to its rows.
import { type FilledRows, fillRows, isEmptyRow, type Rows, trimEmptyEdges, widthOf } from "app/data/chart/data-import";
import { parseRows } from "app/data/csv";

export const MOST_MEGABYTES = 5;
const MOST_CELLS = 1_000_000;
const SAMPLE_LENGTH = 50_000;

/** Of two that fit equally the earlier: commas stand inside numbers and words, the others hardly ever. */
export const delimiters = { tab: "\t", semicolon: ";", bar: "|", comma: "," } as const;
export type Delimiter = keyof typeof delimiters;

export type Unusable = "too-large" | "no-table";

/** Spreadsheets save as UTF-8, as UTF-16 behind its mark, or in the old Windows encoding. */
export function decodeText(bytes: Uint8Array): string {
  const mark = bytes.subarray(0, 2).join();
  const encoding = { "255,254": "utf-16le", "254,255": "utf-16be" }[mark] ?? "utf-8";
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder("windows-1252").decode(bytes);
  }
}

/** A first line with which some programs name their separator. */
const NAMED = /^\uFEFF?(?:sep=(.)\r?\n)?/;

export function mostFrequent<Item>(items: readonly Item[]): readonly [item: Item | undefined, count: number] {
  const counts = new Map<Item, number>();
  for (const item of items) counts.set(item, (counts.get(item) ?? 0) + 1);
  return [...counts].reduce<readonly [Item | undefined, number]>(
    (best, one) => (one[1] > best[1] ? one : best),
    [undefined, 0],
  );
}

/** The one that cuts most rows into equally many cells. Title rows have none, and so don't count. */
export function detectDelimiter(text: string): Delimiter {
  const names = Object.keys(delimiters) as Delimiter[];
  const named = names.find((name) => delimiters[name] === NAMED.exec(text)?.[1]);
  const fits = names.map((name) => {
    const widths = parseRows(text.slice(0, SAMPLE_LENGTH), delimiters[name]).map((row) => row.length);
    const split = widths.filter((width) => width > 1);
    return split.length + mostFrequent(split)[1];
  });
  const best = Math.max(...fits);
  return named ?? (best > 0 ? names[fits.indexOf(best)] : undefined) ?? "comma";
}

export function normalRows(given: Rows): FilledRows | Unusable {
  const rows = trimEmptyEdges(given);
  return rows.length * widthOf(rows) > MOST_CELLS ? "too-large" : fillRows(rows);
}

export function readRows(text: string, delimiter: Delimiter): FilledRows | Unusable {
  if (text.length > MOST_MEGABYTES * 2 ** 20) return "too-large";
  // biome-ignore lint/suspicious/noControlCharactersInRegex: pictures, archives and workbooks hold them, text doesn't
  if (/[\0-\x08]/.test(text)) return "no-table";
  const rows = parseRows(text.replace(NAMED, ""), delimiters[delimiter]);
  return rows.every(isEmptyRow) ? "no-table" : normalRows(rows);
}
