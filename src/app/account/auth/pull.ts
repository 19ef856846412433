import type { ObjectManager } from "app/documents/objects/manager";
import { timeout } from "lib/async/promise";

const PULL_LIMIT_MS = 20_000;

/**
 * For a page that misses an object. Waiting for a pull would go on for as long as the network is away: this rejects,
 * so that the person hears of it.
 */
export function pullNow(manager: ObjectManager): Promise<void> {
  const sync = manager.sync().catch((error) => {
    // The manager's error only says that it was a pull; what the backend said is its cause.
    throw error instanceof Error && error.cause ? error.cause : error;
  });
  return timeout(sync, PULL_LIMIT_MS);
}
