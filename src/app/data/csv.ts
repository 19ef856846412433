import { plainToRichText } from "app/editor/clipboard/foreign-text";
import type { RichTextHtml } from "model/types";
import Papa from "papaparse";

export function parseRows(text: string, delimiter: string): string[][] {
  // Files that were put together from others mix their line ends.
  const body = text.replace(/\r\n?/g, "\n").replace(/\n$/, "");
  return Papa.parse<string[]>(body, { delimiter, newline: "\n" }).data;
}

/** As spreadsheets put rows on the clipboard. */
export function printRows(rows: readonly (readonly string[])[]): string {
  return Papa.unparse(rows as string[][], { delimiter: "\t", newline: "\n" });
}

/** A value as the text of a table's cell: whatever it holds is words, never markup. */
export const cellHtml = (value: string): RichTextHtml | "" => (value.trim() ? plainToRichText(value) : "");
