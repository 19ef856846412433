import { boundedBlock } from "model/block/bounds";
import { id, textBlock } from "model/entities/fixtures";
import { sanitizeRichHtml } from "model/rich-html";
import type { Block } from "model/types";
import { expect, it } from "vitest";

const block = (attributes: object) => ({ ...textBlock(id(5)), ...attributes }) as Block;
const grid = (rows: number, columns: number) => Array.from({ length: rows }, () => Array(columns).fill("1"));

it.each([
  [{ type: "image", blur: 10_000 }, { blur: 100 }],
  [{ type: "image", blur: "10000" }, { blur: 100 }],
  [
    { type: "chart", scaleSteps: 1e9, data: grid(60_000, 2) },
    { scaleSteps: 100, data: grid(2500, 2) },
  ],
  [{ type: "chart", data: grid(2, 9000) }, { data: grid(2, 51) }],
  [{ type: "table", cells: grid(500, 500) }, { cells: grid(50, 100) }],
  [{ frame: { xStart: -1e12, xEnd: 1, yStart: 0, yEnd: 1 } }, { frame: { xStart: -100, xEnd: 1 } }],
])("bounds what would freeze a page (%#)", (stored, drawn) => {
  expect(boundedBlock(block(stored))).toMatchObject(drawn);
});

it("leaves an ordinary block its identity", () => {
  const chart = block({ type: "chart", lineWidth: 20, data: grid(400, 9) });
  expect(boundedBlock(chart)).toBe(chart);
});

it("flattens lists that are nested without end, and keeps their text", () => {
  const flat = sanitizeRichHtml(`${"<ul><li>".repeat(3000)}deep`);
  expect([flat.match(/<ul>/g)?.length, flat.includes("deep")]).toEqual([25, true]);
});

it("draws a text's elements up to a number, and the words of all", () => {
  const html = sanitizeRichHtml(`<ul>${"<li>a</li>".repeat(40_000)}</ul>`);
  expect([html.match(/<li>/g)?.length, html.match(/a/g)?.length]).toEqual([9999, 40_000]);
});
