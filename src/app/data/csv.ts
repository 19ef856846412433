import { plainToRichText } from "app/editor/clipboard/foreign-text";
import type { RichTextHtml } from "model/types";
import Papa from "papaparse";

export function parseRows(text: string, delimiter: string): string[][] {
  // Files that were put together from others mix their line ends.
  const body = text.replace(/\r\n?/g, "\n").replace(/\n$/, "");
  const options = { delimiter, newline: "\n" } as const;
  const { data, errors } = Papa.parse<string[]>(body, options);
  // Spreadsheets copy "Faust" by Goethe as it is, which would take the cells after it for part of a quoted one.
  const isUnquoted = delimiter === "\t" && errors.some(({ type }) => type === "Quotes");
  return isUnquoted ? Papa.parse<string[]>(body, { ...options, fastMode: true }).data : data;
}

/** As spreadsheets put rows on the clipboard. */
export function printRows(rows: readonly (readonly string[])[]): string {
  return Papa.unparse(rows as string[][], { delimiter: "\t", newline: "\n" });
}

/** A value as the text of a table's cell: whatever it holds is words, never markup. */
export const cellHtml = (value: string): RichTextHtml | "" => (value.trim() ? plainToRichText(value) : "");
