/*
 * Runs themes through expandTheme and checks the result both directly and through its consumers:
 * blockStyle, slideBackground and themeCss. Most cases share one sparse theme whose few values
 * differ from the defaults, so a derived value can be told from a default one. The built-in themes
 * are checked for contrast instead of exact colours, which leaves their palettes free to change.
 */
import { isReadable } from "lib/color";
import {
  blockStyle,
  builtInThemes,
  expandTheme,
  slideBackground,
  textStyles,
  textStyleToCss,
  themeClass,
  themeCss,
} from "model/theme/core";
import type { Theme } from "model/types";
import { expect, it } from "vitest";

const red = { r: 200, g: 0, b: 0, a: 1 };
const blue = { r: 0, g: 0, b: 200, a: 1 };
const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
/**
 * The explicit undefined colour has to count as a gap, just like a missing key. There is no
 * backgroundColor either, so expansion has to take it from the gradient's start, which is blue.
 */
const own: Theme = {
  id: "own",
  name: "Own",
  primaryColor: red,
  baseSize: 2,
  paragraphSpacing: 0.5,
  backgroundGradient: { start: blue, stop: red, angle: 90 },
  styles: { "headline-big": { fontSize: 2.4, color: undefined }, table: { borderColor: blue } },
};

it("derives what a theme leaves out, and keeps what it sets", () => {
  const { styles, fontFamily } = expandTheme(own);

  // With base size 2, the factors 3, 2, 1.5, 1 and 0.7 give 6, 4, 3, 2 and 1.4. The theme's own
  // 2.4 replaces the 6 and is not multiplied by the base size.
  expect(textStyles.map((name) => styles[name].fontSize)).toEqual([2.4, 4, 3, 2, 1.4]);
  expect(styles["headline-big"]).toMatchObject({ color: red, fontWeight: 700, fontFamily, paragraphSpacing: 0.5 });
  expect(styles.table).toMatchObject({
    borderColor: blue,
    backgroundColor: blue,
    alternateRowBackgroundColor: { ...red, a: 0.1 },
  });
  // Identity, not equality: the second call has to return the object cached for this theme.
  expect(expandTheme(own)).toBe(expandTheme(own));
});

it.each(Object.values(builtInThemes))("has readable text in the theme $name", (theme) => {
  const { styles, backgroundColor } = expandTheme(theme);
  for (const name of ["headline-big", "paragraph", "small-text"] as const)
    expect(isReadable(styles[name].color, backgroundColor)).toBe(true);
  expect(isReadable(styles.shape.textColor, styles.shape.color)).toBe(true);
  const shape = { id: "a", kind: "block", frame, type: "shape", shapeType: "star" } as const;
  for (const a of [0, 0.12]) {
    // In themes whose shape text has the background's colour, the text would vanish on a
    // see-through fill, so blockStyle has to fall back to the theme's text colour.
    const { textColor } = blockStyle(expandTheme(theme), { ...shape, fillColor: { ...red, a } });
    expect(isReadable(textColor, backgroundColor)).toBe(true);
  }
  expect(isReadable(styles.table.headerTextColor, styles.table.headerBackgroundColor)).toBe(true);
});

it("gives a text its style's colour as textColor, and a shape its own style", () => {
  const theme = expandTheme(own);
  const block = { id: "a", kind: "block", frame } as const;

  expect(blockStyle(theme, { ...block, type: "text", textStyle: "headline-medium" })).toMatchObject({
    textColor: red,
    fontSize: 4,
  });
  expect(blockStyle(theme, { ...block, type: "shape", shapeType: "star" })).toMatchObject({
    color: red,
    textColor: theme.textColor,
  });
});

it("lets a slide's own colour win over its theme's gradient", () => {
  const theme = expandTheme(own);
  // The expanded theme also carries a backgroundColor, the gradient's blue, so the second case
  // shows that the gradient wins over it.
  expect([slideBackground({ theme, backgroundColor: red }), slideBackground({ theme })]).toEqual([
    { color: red },
    { gradient: own.backgroundGradient },
  ]);
});

it("writes sizes in em and paragraph spacing as rules, all inside the theme's scope", () => {
  const style = { fontSize: 2, letterSpacing: 0.02, lineHeight: 1.2, paragraphSpacing: 0.5 };
  expect(textStyleToCss(style)).toEqual({ fontSize: "2em", letterSpacing: "0.02em", lineHeight: "1.2" });

  const rules = themeCss(expandTheme(own), "scope").split("\n");
  expect(rules).toContain(".scope .block-styles-headline-big p {margin-top:0.5em;}");
  // A comma starts a new selector, so each part of a list needs the scope itself; one without it
  // would style the page outside the slide.
  expect(
    rules.flatMap((rule) => rule.replace(/ \{.*/, "").split(", ")).filter((selector) => !selector.startsWith(".scope")),
  ).toEqual([]);
  expect(themeClass("own", "a")).not.toBe(themeClass("own", "b"));
});

it("fills what a theme holds of the wrong kind as if it were missing", () => {
  // Turning this toString object into a number or text throws, so the case fails loudly if the
  // value gets past the type filter.
  const forged = {
    ...own,
    fontFamily: 7,
    baseSize: "big",
    styles: { chart: { fontSize: { toString: 1 } } },
  };
  const { fontFamily: _font, baseSize: _size, styles: _styles, ...rest } = own;
  expect(expandTheme(forged as unknown as Theme).styles).toEqual(expandTheme(rest).styles);
});
