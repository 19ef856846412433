import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { Backend } from "backend/context";
import { logFailure } from "backend/log";
import type { z } from "zod";

/** A file that comes with the backend. */
export function resourcePath(...path: readonly string[]): string {
  return join(fileURLToPath(new URL("resources", import.meta.url)), ...path);
}

/** A settings file in the data folder takes the place of the one that comes with the backend. Changes count at once. */
export function readSettings<Value>(backend: Backend, name: string, schema: z.ZodType<Value>): Value {
  const parse = (path: string) => schema.parse(JSON.parse(readFileSync(path, "utf8")));
  const own = join(backend.options.dataDir, name);
  try {
    if (existsSync(own)) return parse(own);
  } catch (error) {
    logFailure(`${own} can't be read and is passed over`, error);
  }
  return parse(resourcePath(name));
}
