/**
 * Holds the palettes of the three themes under one set of colour names. The keys of `light` define
 * that set, and the type of `appThemes` makes the compiler demand each of them from the other two.
 */
export type AppThemeName = "light" | "dark" | "pro";

/**
 * Spread last into each palette, so these are the same in all themes and would win over an equal
 * name listed above them.
 */
const signals = {
  action: "#586EE0",
  success: "#1A9E1A",
  "form-success": "#3CD04E",
  green: "#1A9E1A",
  warning: "#FFBB5C",
  red: "#E14747",
  error: "#E14747",
};

const light = {
  grey0: "#F8F8FA",
  grey1: "#F3F4F6",
  grey2: "#E0E1E6",
  grey3: "#D7D8E0",
  grey4: "#8F92A3",
  grey5: "#6F7387",
  grey6: "#535665",
  grey7: "#3F4250",
  grey8: "#2A2C37",
  grey9: "#0D0E13",
  white: "#FFFFFF",
  black: "#0D0E13",
  "app-bar": "#586EE0",
  border: "#E0E1E6",
  ...signals,
};

const dark = {
  grey0: "#22252B",
  grey1: "#22252B",
  grey2: "#3D4049",
  grey3: "#939DA8",
  grey4: "#939DA8",
  grey5: "#767684",
  grey6: "#E6E9EB",
  grey7: "#F6F6FC",
  grey8: "#F6F6FC",
  grey9: "#F6F6FC",
  white: "#292C34",
  black: "#FFFFFF",
  "app-bar": "#13141B",
  border: "#3D4049",
  ...signals,
};

/**
 * The greys don't run evenly from light to dark here: grey8 is nearly white, grey9 nearly black.
 */
const pro = {
  grey0: "#22252B",
  grey1: "#22252B",
  grey2: "#22252B",
  grey3: "#545465",
  grey4: "#DDDFE5",
  grey5: "#dddfe5",
  grey6: "#767684",
  grey7: "#939DA8",
  grey8: "#F6F6FC",
  grey9: "#2B2A35",
  white: "#000000",
  black: "#FFFFFF",
  "app-bar": "#22252B",
  border: "#3D4049",
  ...signals,
};

/** Roles, not hues: "white" is dark in the dark theme. */
export type AppColorName = keyof typeof light;

/**
 * A palette that lacks a name fails to compile here, not where the palette is written.
 */
export const appThemes: Readonly<Record<AppThemeName, { readonly colors: Readonly<Record<AppColorName, string>> }>> = {
  light: { colors: light },
  dark: { colors: dark },
  pro: { colors: pro },
};
