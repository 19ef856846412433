/*
 * Gives `legible` a style along with the style as it was before, and measures with `contrast` how
 * its words stand out on the new ground. Where the colours of parts matter, the result goes
 * through `expandTheme` first, since most of them follow from others. The last cases look at the
 * plain `textColor`, which must come back unchanged.
 */
import { legible } from "app/text/styles/legible";
import { contrast, toRgb, WHITE } from "lib/color";
import { defaultTheme, expandTheme } from "model/theme/core";
import type { Color, Theme } from "model/types";
import { expect, it } from "vitest";

const navy = toRgb("#1e3a5f") as Color;
const light: Theme = { ...defaultTheme, primaryColor: toRgb("#3b2a20"), styles: {} };
const onNavy = { ...light, backgroundColor: navy };

it("the words of a style stay readable on another background, and on other shapes and cells", () => {
  // Shapes and tables get the same navy as the background, so one ground serves to measure all the
  // labels.
  const fills = { shape: { color: navy }, table: { backgroundColor: navy } };
  const { textColor, styles } = expandTheme(legible({ ...onNavy, styles: fills }, light));
  const written = [textColor, styles["headline-small"].color, styles.paragraph.color, styles.shape.textColor];
  const labels = [styles.table.color, styles.chart.textColor, styles.chart.axisColor];
  expect([...written, ...labels].map((ink) => contrast(ink, navy) > 4.5)).not.toContain(false);
  // A style that leaves it open writes a table's header in its background's colour.
  const { headerTextColor, headerBackgroundColor } = styles.table;
  expect(contrast(headerTextColor, headerBackgroundColor)).toBeGreaterThan(3);
});

it("what was pale from the start can be read on quite another background", () => {
  const wine = toRgb("#b3124f") as Color;
  const { link, bullet, styles } = expandTheme(legible({ ...defaultTheme, backgroundColor: wine }, defaultTheme));
  for (const { color } of [link, bullet, styles["headline-small"]])
    expect(contrast(toRgb(color) as Color, wine)).toBeGreaterThan(3);
});

it.each<[string, Theme]>([
  ["nothing was changed", light],
  ["a pale colour was chosen along with the background", { ...onNavy, textColor: toRgb("#5b7594") }],
  ["they can be read on the new one, too", { ...light, backgroundColor: WHITE }],
])("they keep their colours where %s", (_, style) => {
  // The pale case rests on `isLost` comparing own colours: `textColor` differs from that of
  // `light`, so its contrast has no say.
  expect(legible(style, light).textColor).toBe(style.textColor);
});
