// A snapshot is packed in small parts with pauses between them, and not in Transit: nobody's push has to wait for it,
// however large the document is.
import { setImmediate as pause } from "node:timers/promises";
import { promisify } from "node:util";
import { deserialize, serialize } from "node:v8";
import { deflate, inflateSync } from "node:zlib";
import type { DocumentValue } from "model/types";

const entriesInPart = 500;

interface Packed {
  readonly schemaVersion?: number;
  readonly entities: readonly Buffer[];
  readonly entityStamps: readonly Buffer[];
}

/**
 * Gives 1200 entries as three parts of 500, 500 and 200, and a missing record as no parts. The
 * keys are listed once but the values are read after pauses, so the record must not change
 * meanwhile.
 */
async function packRecord(record: Readonly<Record<string, unknown>> = {}): Promise<readonly Buffer[]> {
  await pause();
  const keys = Object.getOwnPropertyNames(record);
  const parts: Buffer[] = [];
  for (let start = 0; start < keys.length; start += entriesInPart) {
    await pause();
    parts.push(serialize(keys.slice(start, start + entriesInPart).map((key) => [key, record[key]])));
  }
  return parts;
}

/**
 * No parts give an empty object, so a record that was missing comes back as {}.
 */
function unpackRecord<Value>(parts: readonly Buffer[]): Record<string, Value> {
  return Object.fromEntries(parts.flatMap((part): [string, Value][] => deserialize(part)));
}

export async function packSnapshot({ schemaVersion, entities, entityStamps }: DocumentValue): Promise<Buffer> {
  const packed: Packed = {
    schemaVersion,
    entities: await packRecord(entities),
    entityStamps: await packRecord(entityStamps),
  };
  // The asynchronous deflate works off the main thread, and level 1 favours speed over size.
  return promisify(deflate)(serialize(packed), { level: 1 });
}

/**
 * Undoes the packing from the outside in. Unlike packing, it runs in one go and holds up the
 * thread until done.
 */
export function unpackSnapshot(body: Buffer): DocumentValue {
  const { schemaVersion, entities, entityStamps }: Packed = deserialize(inflateSync(body));
  return { schemaVersion, entities: unpackRecord(entities), entityStamps: unpackRecord(entityStamps) };
}
