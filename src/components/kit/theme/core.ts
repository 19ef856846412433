import { type AppThemeName, appThemes } from "lib/color/app-themes";
import { colorsToCssVars } from "lib/color/css-vars";
import { css } from "lib/css";

const UNIT = 12;

/** The rules that give a document the colours of the interface. Its root needs the scheme as "data-theme" too. */
export function schemeCss(scheme: AppThemeName): string {
  return css([
    ":root",
    { "color-scheme": scheme === "light" ? "light" : "dark", ...colorsToCssVars(appThemes[scheme].colors) },
  ]);
}

/** px of so many layout units. */
export function units(count: number): number {
  return count * UNIT;
}
