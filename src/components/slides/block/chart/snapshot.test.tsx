// @vitest-environment happy-dom
import { chartSnapshot } from "components/slides/block/chart/snapshot";
import { toCss } from "lib/color";
import { makeBlock } from "model/block/make";
import { themeChartColors } from "model/chart/core";
import { id } from "model/entities/fixtures";
import { builtInTheme } from "model/theme/core";
import { expect, it } from "vitest";

it("a snapshot holds the chart's labels and the theme's colour, and needs no style sheet for it", () => {
  const theme = builtInTheme("ocean");
  const chart = makeBlock(id(2), { type: "chart" });
  const markup = chartSnapshot(chart, { id: id(1), kind: "slide", index: 0, theme, children: [chart] });
  expect(markup).toMatch(/^<svg[^>]* viewBox="0 0 960 540".*Autumn/s);
  expect(markup).toContain(`fill="${toCss(themeChartColors(theme)[0])}"`);
});
