import { defaultBase, expandTheme } from "model/theme/build";
import type { BuiltInThemeId, Color, ResolvedTheme, Theme, ThemeStyles } from "model/types";

function rgb(hex: number): Color {
  return { r: hex >> 16, g: (hex >> 8) & 0xff, b: hex & 0xff, a: 1 };
}

const { primaryColor: grey, textColor: ink, backgroundColor: paper } = defaultBase;
const slate = rgb(0x545465);
const white = rgb(0xffffff);
/** Figures are read from the back of a room. */
const chart = { fontSize: 0.9 };

/** What slides without a theme are drawn with. */
export const defaultTheme: ResolvedTheme = expandTheme({
  id: "light",
  name: "Light",
  ...defaultBase,
  styles: {
    "headline-big": { color: ink, fontSize: 2.4, lineHeight: 1.2, letterSpacing: -0.02 },
    "headline-medium": { color: ink, fontSize: 1.2, lineHeight: 1.3, letterSpacing: -0.02 },
    "headline-small": { color: grey, fontSize: 0.8, fontWeight: 600, lineHeight: 1.6, letterSpacing: 0.01 },
    paragraph: { color: slate, fontSize: 0.8, lineHeight: 1.6, letterSpacing: -0.01 },
    "small-text": { color: slate, fontSize: 0.65, lineHeight: 1.6, letterSpacing: -0.01 },
    shape: { color: white, strokeColor: grey },
    chart: { ...chart, color: rgb(0x4c63d2) },
    table: {
      backgroundColor: white,
      headerBackgroundColor: ink,
      headerTextColor: paper,
      borderColor: { ...ink, a: 0.1 },
    },
  },
});

/** Large type is set tighter, and text that is read gets air between its lines. */
const spacing: ThemeStyles = {
  "headline-big": { letterSpacing: -0.03, lineHeight: 1.1 },
  "headline-medium": { letterSpacing: -0.025, lineHeight: 1.15 },
  "headline-small": { letterSpacing: -0.02 },
  paragraph: { letterSpacing: -0.01, lineHeight: 1.4 },
  "small-text": { lineHeight: 1.4 },
};

/** Shapes are filled with the primary colour, so their text takes the background's, as that of table headers does. */
function fromColors(id: BuiltInThemeId, name: string, primary: number, background: number, text: number): Theme {
  const colors = { primaryColor: rgb(primary), backgroundColor: rgb(background), textColor: rgb(text) };
  return expandTheme({
    id,
    name,
    ...colors,
    styles: { ...spacing, chart, shape: { textColor: colors.backgroundColor } },
  });
}

export const builtInThemes: Readonly<Record<BuiltInThemeId, Theme>> = {
  light: defaultTheme,
  dark: fromColors("dark", "Dark", 0x8fa3ff, 0x1b1c26, 0xf4f5fa),
  ocean: fromColors("ocean", "Ocean", 0x0b6e99, 0xf2f8fb, 0x12303d),
  forest: fromColors("forest", "Forest", 0x2f7d4f, 0xf5f8f2, 0x1f3326),
  sunset: fromColors("sunset", "Sunset", 0xc2410c, 0xfff8f1, 0x431407),
  mono: fromColors("mono", "Mono", 0x111111, 0xffffff, 0x222222),
};

/** The built-in theme of that name; the default one for a name that this version doesn't know. */
export function builtInTheme(id: string | undefined): ResolvedTheme {
  return expandTheme(Object.values(builtInThemes).find((theme) => theme.id === id) ?? defaultTheme);
}
