/*
 * Checks the numbers behind block placement, shadows, arrows and dash patterns. The style and
 * geometry functions are called directly with plain values, so nothing is rendered.
 */
import { arrowLine, dashPattern, headInsets } from "components/slides/block/line/geometry";
import { frameStyle, shadowStyle } from "components/slides/block/style";
import { pixelFrame } from "model/slide-size";
import { expect, it } from "vitest";

const highlight = (mode: "zoom" | "zoom-center") => ({ blockIds: new Set<string>(), mode });

// A negative width means mirrored: from 1440 with -960 the left edge is 480 and the scale -1. The
// centred cases assume a slide of 1920 by 1080, so 240 by 135 lands at (1920 - 240) / 2 = 840 and
// (1080 - 135) / 2 = 472.5.
it.each([
  [
    "mirrored",
    { frame: pixelFrame(1440, 108, -960, 216) },
    undefined,
    "translate(480px, 108px) rotate(0deg) scale(-1, 1)",
  ],
  [
    "zoomed in place",
    { frame: pixelFrame(480, 108, 960, 216), rotation: 30 },
    highlight("zoom"),
    "translate(480px, 108px) rotate(30deg) scale(1.1, 1.1)",
  ],
  [
    "small, to the centre",
    { frame: pixelFrame(240, 0, -240, 135) },
    highlight("zoom-center"),
    "translate(840px, 472.5px) rotate(0deg) scale(-5, 5)",
  ],
  [
    "a chart, to the centre",
    { frame: pixelFrame(0, 0, 960, 270), type: "chart" },
    highlight("zoom-center"),
    "translate(480px, 405px) rotate(0deg) scale(1.4, 1.4)",
  ],
  [
    "too large to grow",
    { frame: pixelFrame(0, 0, 1920, 540) },
    highlight("zoom-center"),
    "translate(0px, 270px) rotate(0deg) scale(1, 1)",
  ],
])("places a block: %s", (_, block, zoom, transform) => {
  expect(frameStyle(block, 1920, zoom).transform).toBe(transform);
});

it("scales a shadow with the slide", () => {
  expect(shadowStyle({ enabled: true, preset: "medium", opacity: 0.3 }, "box", 0.5)).toEqual({
    boxShadow: "0 4px 12px rgba(0, 0, 0, 0.3)",
  });
});

// The box's diagonal is 50. A stroke of 4 makes heads 20 long, or 12 across and 16 down, which
// leaves a line from (18, 16) to (12, 24). A stroke of 10 takes 30 across at each end, more than
// the box has, so a tiny line at the centre (15, 20) remains for direction.
it.each([
  [4, { x1: 18, y1: 16, x2: 12, y2: 24, headsOnly: false }],
  [10, { x1: 16, y1: 18.667, x2: 15, y2: 20, headsOnly: true }],
])(
  "shortens a double arrow with a stroke of %i by its heads, but never runs it backwards",
  (stroke, { headsOnly, ...ends }) => {
    const box = { width: 30, height: 40 };
    // Only the coordinates are compared loosely, since 18.667 is rounded; headsOnly must match
    // exactly.
    const near = Object.entries(ends).map(([key, value]) => [key, expect.closeTo(value, 2)]);
    expect(arrowLine(box, headInsets(box, stroke), 2)).toEqual({ ...Object.fromEntries(near), headsOnly });
  },
);

// The usable length is 500 - 6 = 494. Dots have length 0 at this thickness, and 48 of them leave
// gaps of 494 / 47 = 10.51. Dashes are 7.8 long, and 25 of them leave (494 - 195) / 24 = 12.46.
it.each([
  ["dotted", "0 10.51"],
  ["dashed", "7.8 12.46"],
] as const)("fits a %s pattern to the line's length", (style, strokeDasharray) => {
  expect(dashPattern({ width: 500, height: 6 }, style)).toMatchObject({ strokeDasharray, strokeDashoffset: -3 });
});
