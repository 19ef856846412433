import { decode } from "lib/codec/decode";
import { parseEdn } from "lib/codec/edn-parser";
import { printEdn } from "lib/codec/edn-printer";
import { encode } from "lib/codec/encode";

/** Plain data as EDN text, for backup files and the clipboard; by the same tables as Transit. */
export function write(value: unknown): string {
  return printEdn(encode(value));
}

/** Malformed text fails with the reason "malformed". Check the result against a schema when it comes from outside. */
export function read(text: string): unknown {
  return decode(parseEdn(text));
}
