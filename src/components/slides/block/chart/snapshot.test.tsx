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
  // The block's own default data is drawn here, since none is given, so the label looked for below
  // has to come from there.
  const markup = chartSnapshot(chart, { id: id(1), kind: "slide", index: 0, theme, children: [chart] });
  // An origin of 0 0 means that neither a top nor a left margin was added to the frame. The s flag
  // lets the dot run across line breaks between the tag and the label.
  expect(markup).toMatch(/^<svg[^>]* viewBox="0 0 960 540".*Autumn/s);
  // A literal fill in the markup is what keeps the colour when no style sheet is present.
  expect(markup).toContain(`fill="${toCss(themeChartColors(theme)[0])}"`);
});

it.each(["pie", "horizontal-bar", "line"] as const)(
  "draws a %s chart of far too many rows without a label for each",
  (chartType) => {
    const data = Array.from({ length: 1100 }, (_, index) => [`Row ${index}`, "5"]);
    const chart = makeBlock(id(2), { type: "chart", chartType, data });
    const theme = builtInTheme("ocean");
    const markup = chartSnapshot(chart, { id: id(1), kind: "slide", index: 0, theme, children: [chart] });
    // A match without results is null and counts as 0. With 1100 rows, one label for each would go
    // far past the limit.
    expect(markup.match(/<text/g)?.length ?? 0).toBeLessThan(500);
  },
);
