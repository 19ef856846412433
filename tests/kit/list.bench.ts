import { setUpCatalogue } from "tests/kit/support";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();
const FRAME_MS = 1000 / 60;

test("a list of 10,000 rows scrolls and filters within a frame", async () => {
  const { page } = await openStory("lists");
  await page.locator("#long [role=option]").first().scrollIntoViewIfNeeded();
  const { scroll, filter, mostRows } = await page.locator("#long").evaluate(async (list) => {
    let mostRows = 0;
    /** The time that a step takes from a frame: handlers, rendering and layout. The best of three leaves out a busy machine. */
    async function cost(prepare: () => void, step: () => void): Promise<number> {
      const times = [];
      for (const _ of [1, 2, 3]) {
        prepare();
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        const start = performance.now();
        step();
        await Promise.resolve();
        list.getBoundingClientRect();
        times.push(performance.now() - start);
        mostRows = Math.max(mostRows, list.querySelectorAll("[role=option]").length);
      }
      return Math.min(...times);
    }
    function scrollTo(top: number): void {
      const rows = list.querySelector("[role=listbox]");
      rows?.scrollTo(0, top);
      rows?.dispatchEvent(new Event("scroll"));
    }
    function type(text: string): void {
      const field = list.querySelector("input");
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, text);
      field?.dispatchEvent(new Event("input", { bubbles: true }));
    }
    const scroll = [];
    for (let top = 1000; top < 320_000; top += 16_000)
      scroll.push(
        await cost(
          () => scrollTo(0),
          () => scrollTo(top),
        ),
      );
    const filter = [];
    for (const query of ["t", "tr", "train 1", "zur", "malmo to", "tmt", "9999", "x"])
      filter.push(
        await cost(
          () => type(""),
          () => type(query),
        ),
      );
    return { scroll: Math.max(...scroll), filter: Math.max(...filter), mostRows };
  });
  console.log(
    `10,000 rows: slowest scroll step ${scroll.toFixed(1)} ms, slowest key ${filter.toFixed(1)} ms, at most ${mostRows} rows drawn`,
  );
  expect(mostRows).toBeLessThanOrEqual(15);
  expect(Math.max(scroll, filter) / FRAME_MS).toBeLessThan(1);
});
