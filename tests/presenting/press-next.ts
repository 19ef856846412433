import type { Page } from "playwright-core";

/** For each key: the frames, and the ms, until the one that shows the next slide has been drawn. */
export function pressNext(page: Page, times: number, pauseMs: number) {
  return page.evaluate(
    async ([times = 0, pauseMs]) => {
      const shown = () => document.querySelector<HTMLElement>(".slide-layer.current .slide")?.dataset.slideIndex;
      const results: { frames: number; ms: number }[] = [];
      while (results.length < times) {
        const [before, start] = [shown(), performance.now()];
        document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowRight", bubbles: true }));
        let frames = 0;
        do {
          await new Promise(requestAnimationFrame);
          frames++;
        } while (shown() === before);
        // A message is the first thing to run after the frame's layout and paint.
        await new Promise((drawn) => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = drawn;
          port2.postMessage(0);
        });
        results.push({ frames, ms: performance.now() - start });
        await new Promise((rested) => setTimeout(rested, pauseMs));
      }
      return results;
    },
    [times, pauseMs],
  );
}
