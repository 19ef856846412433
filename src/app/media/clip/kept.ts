// A take that somebody has kept has a database of its own, until it stands in its presentation.
import { databaseNames } from "lib/storage/idb";
import type { ClipId } from "model/types";

const PREFIX = "ostrel-take-";

export const takeDatabase = (id: ClipId): string => PREFIX + id;

export async function keptTakeIds(): Promise<readonly ClipId[]> {
  return (await databaseNames()).filter((name) => name.startsWith(PREFIX)).map((name) => name.slice(PREFIX.length));
}
