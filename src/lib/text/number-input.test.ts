import { numberReader, parsePercent, parseWholeNumber } from "lib/text/number-input";
import { expect, it } from "vitest";

it.each<readonly [string, string, number | undefined]>([
  ["en", "1,234.5", 1234.5],
  ["en", " -.5 ", -0.5],
  ["en", "1,25", 1.25],
  ["en", "1,250", 1250],
  ["en", "1,25,50", undefined],
  ["de", "1.234,5", 1234.5],
  ["de", "1.5", 1.5],
  ["de", "0.125", 0.125],
  ["fr", "1 234,5", 1234.5],
  ["ar-EG", "١٢٫٥", 12.5],
  ...["", "-", "12px", "0x10", "1e3", "Infinity", "9".repeat(400)].map((text) => ["en", text, undefined] as const),
])("reads in %s %j", (locale, text, number) => {
  expect(numberReader(locale)(text)).toBe(number);
});

it("drops percent signs, rounds and keeps to limits", () => {
  const values = [parsePercent("1%0 %"), parseWholeNumber("12.6"), parseWholeNumber("99", { min: 2, max: 15 })];
  expect(values).toEqual([10, 13, 15]);
  expect(parseWholeNumber("many")).toBeUndefined();
});
