import { decode } from "lib/codec/decode";
import { encode } from "lib/codec/encode";
import { parseTransit } from "lib/codec/transit-parser";
import { printTransit } from "lib/codec/transit-printer";

/** Plain data as Transit JSON text; which keys are keywords, UUIDs or flags stands in "lib/codec/tables". */
export function write(value: unknown): string {
  return printTransit(encode(value));
}

/** A name by itself, as the keys of thousands of stored records are. */
const QUOTED_NAME = /^\["~#'","([\w-]+)"\]$/;

/** Malformed text fails with the reason "malformed". Check the result against a schema when it comes from outside. */
export function read(text: string): unknown {
  return QUOTED_NAME.exec(text)?.[1] ?? decode(parseTransit(text));
}

/**
 * For what is kept and passed on to others. It is written again deeper inside other values, and has to stay readable
 * there; and it must not be far larger in memory than it was on the wire.
 */
export function readRequest(text: string): unknown {
  return decode(parseTransit(text, { depth: 64, repeatedLength: 16 * text.length }));
}
