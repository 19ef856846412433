import type { ObjectManager } from "app/object/manager";
import { timeout } from "lib/promise";

const PULL_LIMIT_MS = 20_000;

/**
 * For a page that misses an object. Waiting for a pull would go on for as long as the network is away: this rejects,
 * so that the person hears of it.
 */
export function pullNow(manager: ObjectManager): Promise<void> {
  return timeout(manager.sync(), PULL_LIMIT_MS);
}
