/*
 * Opens the playbook's page of chart blocks in a browser and searches the drawn charts for labels
 * outside their frames and for broken numbers in their markup, then checks that enough was drawn
 * for an empty list of faults to mean something.
 */
import { eventually, setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/** Runs in the page: what is wrong with the charts that it shows. */
function findFaults(): { charts: number; labels: number; faults: string[] } {
  // The function is sent to the page as source text, so it can use nothing from the module around
  // it.
  const charts = [...document.querySelectorAll(".block.chart")];
  const faults = charts.flatMap((chart) => {
    const name = `${chart.closest("section")?.querySelector("h2")?.textContent}, ${chart.className}`;
    const frame = chart.getBoundingClientRect();
    const outside = [...chart.querySelectorAll("text, .series-name")].filter((label) => {
      const { left, right, top, bottom } = label.getBoundingClientRect();
      // The largest overhang on the four sides counts, with one pixel allowed: 0.6 px passes, 3 px
      // is a fault.
      return Math.max(frame.left - left, right - frame.right, frame.top - top, bottom - frame.bottom) > 1;
    });
    const noNumber = /NaN|Infinity|undefined/.exec(chart.outerHTML)?.[0];
    return [
      ...outside.map((label) => `${name}: "${label.textContent}" lies outside`),
      ...(noNumber ? [`${name}: ${noNumber}`] : []),
    ];
  });
  return { charts: charts.length, labels: document.querySelectorAll(".block.chart text").length, faults };
}

it("draws every kind of chart with awkward data: no number that is none, no label outside its chart", async () => {
  const { page, errors, warnings } = await ostrel.open({ at: "/app/playbook/chart-blocks" });
  await page.locator(".chart-surface").first().waitFor();
  // Label widths change when a font arrives, so measuring waits for the fonts.
  await page.evaluate(() => document.fonts.ready);

  await eventually(async () => (await page.evaluate(findFaults)).faults).toEqual([]);
  const { charts, labels } = await page.evaluate(findFaults);
  expect(charts).toBeGreaterThan(80);
  expect(labels).toBeGreaterThan(charts * 5);
  expect(await page.locator(".block-fallback").count()).toBe(0);
  expect([...errors, ...warnings]).toEqual([]);
});
