/*
 * Tests formulas by their values and preset shapes by what their SVG shows. Drawings are
 * rasterised to measure how much is painted, while bounds and arrowhead tips are compared as
 * numbers. The cases share one paint and differ in size, adjustments and stroke.
 */
import { presets } from "app/import-export/importer/pptx/fixtures";
import { evaluate, type Guide } from "app/import-export/importer/pptx/formulas";
import { drawPreset, type PresetDefinition } from "app/import-export/importer/pptx/presets";
import { BLACK } from "lib/color";
import type { Point } from "lib/geometry";
import sharp from "sharp";
import { expect, it, vi } from "vitest";

const paint = { fill: { color: BLACK }, line: { color: BLACK, width: 1 } };
/**
 * A stroke of 0 adds no margin, so coverage is a share of the shape's own box unless something
 * reaches beyond it.
 */
const draw = (name: string, size: Point, adjustments: readonly Guide[] = [], stroke = 0) =>
  drawPreset(presets.get(name) as PresetDefinition, { ...paint, adjustments }, size, stroke);

/** The share of the drawing that is painted. */
async function coverage(svg: string): Promise<number> {
  // The fourth channel is alpha from 0 to 255; an image without one counts as unpainted.
  return ((await sharp(Buffer.from(svg)).stats()).channels[3]?.mean ?? 0) / 255;
}

// Angles are in 60,000ths of a degree and not negative: straight up is 270 × 60,000 = 16,200,000.
it.each([
  ["w", 200],
  ["at2 0 -1", 16_200_000],
  ["at2 -1 0", 10_800_000],
  ["pin 0 120000 100000", 100_000],
  ["pin 0 -5 100000", 0],
  ["?: 0 1 2", 2],
  ["*/  w 3 4", 150],
  ["sat2 10 3 4", 8],
])("evaluates %s", (formula, value) => {
  expect(evaluate(formula, new Map([["w", 200]]))).toBeCloseTo(value);
});

it("draws all 187 shapes of the standard, with every guide known and at any size", async () => {
  const warned = vi.spyOn(console, "warn");
  expect(presets.size).toBe(187);
  const check = async (name: string) => {
    expect(await coverage(draw(name, [120, 80], [], 2).svg), name).toBeGreaterThan(0.01);
    expect(draw(name, [120, 0], [], 2).svg, name).not.toMatch(/NaN|Infinity/);
  };
  await Promise.all([...presets.keys()].map(check));
  expect(warned).not.toHaveBeenCalled();
  // Proves that the spy does see an unknown guide, without which the silence before would mean
  // nothing.
  evaluate("val unknown", new Map());
  expect(warned).toHaveBeenCalledOnce();
});

// For the pie, 1593903 / 60,000 is 26.57°, whose tangent 0.5 times 100 / 50 gives the parameter
// 45°.
it.each<[string, readonly Guide[], number]>([
  ["ellipse", [], Math.PI / 4],
  ["rtTriangle", [["unknown", "val 1"]], 0.5],
  // From the right to the corner of its box, which on an ellipse is an eighth and not 26°.
  ["pie", [["adj2", "val 1593903"]], Math.PI / 32],
  // Half an ellipse, less a segment of one with the radii 250 and 62.5.
  ["moon", [], Math.PI / 4 - (250 * 62.5 * (Math.acos(0.6) - 0.48)) / (200 * 100)],
  ["donut", [], (Math.PI * (100 * 50 - 75 * 25)) / (200 * 100)],
])("gives %s its area", async (name, adjustments, share) => {
  // 1.7 digits allow a difference of about 0.01, room for blurred edges.
  expect(await coverage(draw(name, [200, 100], adjustments).svg)).toBeCloseTo(share, 1.7);
});

it("makes room for the tail of a callout", () => {
  // The tip lies 150% of the height below the middle: 50 + 150 = 200.
  expect(draw("wedgeRectCallout", [200, 100], [["adj2", "val 150000"]]).bounds).toEqual([0, 0, 200, 200]);
});

it.each([
  ["bentConnector3", { tailEnd: "triangle" }, ["200 100"]],
  ["curvedConnector3", { headEnd: "triangle", tailEnd: "triangle" }, ["0 0", "200 100"]],
  ["bentConnector2", { headEnd: "triangle", tailEnd: "none" }, ["0 0"]],
  ["star5", { tailEnd: "triangle" }, []],
])("puts arrowheads to the ends of %s with %j", (name, ends, tips) => {
  const line = { ...paint.line, ...ends };
  const { svg } = drawPreset(presets.get(name) as PresetDefinition, { ...paint, line, adjustments: [] }, [200, 100], 4);
  // The first corner of each polygon is its tip.
  expect([...svg.matchAll(/<polygon [^>]*points="(\S+ \S+)/g)].map(([, tip]) => tip)).toEqual(tips);
});
