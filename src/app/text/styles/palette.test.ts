/*
 * Checks that replacing a colour or a font reaches what a theme leaves to the defaults as well as
 * what it sets itself.
 */
import { replaceColor, replaceFont, usedColors, usedFonts } from "app/text/styles/palette";
import { builtInThemes, expandTheme } from "model/theme/core";
import type { FontFamily, Theme } from "model/types";
import { expect, it } from "vitest";

const PINK = { r: 255, g: 0, b: 200, a: 1 };
const sparse: Theme = {
  id: "a",
  name: "A",
  bullet: { color: "currentColor" },
  styles: { paragraph: { fontFamily: "Lato" } },
};

it.each([sparse, builtInThemes.light, builtInThemes.ocean])(
  "replaces each colour of $name wherever it is drawn",
  (theme) => {
    // Starts from the untouched theme for each colour. PINK must not occur in it, or its places
    // would be merged with those of the replaced colour.
    for (const { value, places } of usedColors(theme)) {
      const colors = usedColors(replaceColor(theme, value, PINK));
      expect(colors.map((used) => used.value)).not.toContainEqual(value);
      expect(colors).toContainEqual({ value: PINK, places });
    }
  },
);

it("replaces one family, with the nearest weight that the new one has", () => {
  // With only 300 and 900 to choose from, a weight has to move to one of them.
  const variants = [300, 900].map((weight) => ({ name: "", weight, style: "normal", files: [] }) as const);
  const family: FontFamily = { id: "", type: "google", fontFamily: "Two", variants };
  const changed = replaceFont(sparse, "Inter", family);
  expect(usedFonts(changed).map(({ value }) => value)).toEqual(["Two", "Lato"]);
  // The paragraph is in Lato, not Inter, so its 400 stays.
  expect(expandTheme(changed).styles).toMatchObject({
    "headline-big": { fontWeight: 900 },
    paragraph: { fontWeight: 400 },
  });
});
