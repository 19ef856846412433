import { idle } from "lib/async/idle";
import { type AreaId, loadAreas } from "store/areas";

/** Leaves the first moments to what the page shows. */
const DELAY_MS = 1500;

/** One after the other. A failure is not said: whoever needs the area asks again, and is told then. */
export function loadWhenIdle(ids: readonly AreaId[]): void {
  async function load(): Promise<void> {
    for (const id of ids) {
      await idle();
      // Browsers remember a script that failed to load.
      if (navigator.onLine) await loadAreas([id]);
    }
  }
  setTimeout(() => load().catch(() => {}), DELAY_MS);
}
