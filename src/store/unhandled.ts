import { logger } from "lib/logging";

const log = logger("store");

export function noteUnhandled(table: "events" | "effects" | "subs", id: string): void {
  log.error(`"${id}" has no handler among the ${table}. Is its file imported by its area, and the area loaded?`);
}
