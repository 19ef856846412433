import { logger } from "lib/logging";
import { pending } from "store/pending";

const log = logger("store");
const warned = new Set<string>();

/** A name whose feature isn't built yet warns once; any other name without a handler is a mistake. */
export function noteUnhandled(table: keyof typeof pending, id: string): void {
  if (!(pending[table] as readonly string[]).includes(id)) {
    log.error(`"${id}" has no handler among the ${table}. Is its file imported by its area, and the area loaded?`);
  } else if (!warned.has(`${table} ${id}`)) {
    warned.add(`${table} ${id}`);
    log.warn(`"${id}" does nothing yet: it is on the list of pending ${table}.`);
  }
}
