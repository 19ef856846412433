import { listen } from "headless/listen";
import { idle } from "lib/async/idle";
import { delay } from "lib/async/promise";
import { type AreaId, loadAreas } from "store/areas";

/** Leaves the first moments to what the page shows. */
const DELAY_MS = 1500;
/** After the last key, click, drag or scroll: taking an area in holds the page up for a frame or two. */
const REST_MS = 1000;

/** One after the other. A failure is not said: whoever needs the area asks again, and is told then. */
export async function loadWhenIdle(ids: readonly AreaId[]): Promise<void> {
  let restsAt = performance.now() + DELAY_MS;
  const stayAway = () => {
    restsAt = Math.max(restsAt, performance.now() + REST_MS);
  };
  const pointermove = ({ buttons }: PointerEvent) => {
    if (buttons > 0) stayAway();
  };
  const presses = { pointerdown: stayAway, pointermove, keydown: stayAway };
  const uses = { ...presses, scroll: stayAway, wheel: stayAway, dragover: stayAway };
  const stop = listen(document, uses, { capture: true, passive: true });
  try {
    for (const id of ids) {
      for (await idle(); restsAt > performance.now(); await idle()) await delay(restsAt - performance.now());
      // Browsers remember a script that failed to load.
      if (navigator.onLine) await loadAreas([id]);
    }
  } catch {
    // Said to whoever needs it.
  } finally {
    stop();
  }
}
