import { type AppThemeName, appThemes } from "common/app-themes";
import { colorsToCssVars } from "common/util/color";
import { css } from "util/css";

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
