/*
 * Turns a resolved theme into the text of a style sheet whose rules apply only below one scope
 * class. Each helper returns a nested list, with selectors first, then declarations and inner
 * rules, and themeCss joins these lists and has css write them out. Text-like styles go through
 * textDeclarations, which is also exported for styles outside the sheet. Several rules rely on
 * their order or on selector weight to override others, so moving or shortening a selector can
 * change the look.
 */
import { backgroundsToCss, setAlpha, toCss } from "lib/color";
import { type CssRules, css, cssValue, px } from "lib/css";
import { themeChartColors } from "model/chart/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import { defaultBase, textStyles } from "model/theme/build";
import type { BulletStyle, Color, DocumentId, FontFamilyName, ResolvedTheme, ThemeId } from "model/types";

/** Scope of a theme's rules; stands on every slide drawn with it. */
export function themeClass(theme: ThemeId, documentId?: DocumentId): string {
  // The document id keeps styles of different documents apart: "own" in document "a" gives
  // "slide-theme-own-a". Characters that would need escaping in a selector become underscores.
  return ["slide-theme", theme, ...(documentId ? [documentId] : [])].join("-").replace(/[^\w-]/g, "_");
}

/** For letters that a font lacks, and for a font that can't be had. The first and the last named one ship with the application. */
const FALLBACKS = `, "${defaultBase.fontFamily}", "Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji", sans-serif`;

export function fontFamilyCss(name: FontFamilyName | undefined): string | undefined {
  const family = cssValue("font-family", name);
  // Strips the list before adding it, so a name that already carries the fallbacks doesn't get
  // them twice. Without a family the result stays empty, and no bare fallback list is written.
  return family && withoutFallbacks(family) + FALLBACKS;
}

/** For a name that is read back from what a page shows. */
export function withoutFallbacks(family: string): string {
  // Compares the exact text: a list that is spelled or quoted differently stays on the name.
  return family.endsWith(FALLBACKS) ? family.slice(0, -FALLBACKS.length) : family;
}

function textDeclarations(style: BulletStyle): Record<string, string> {
  const all = {
    fontFamily: fontFamilyCss(style.fontFamily),
    fontSize: cssValue("font-size", style.fontSize),
    fontWeight: cssValue("font-weight", style.fontWeight),
    fontStyle: cssValue("font-style", style.fontStyle),
    color: cssValue("color", style.color),
    letterSpacing: cssValue("letter-spacing", style.letterSpacing),
    lineHeight: cssValue("line-height", style.lineHeight),
    textTransform: cssValue("text-transform", style.textTransform),
    textDecoration: cssValue("text-decoration", style.textDecoration),
  };
  // Dropping unset values lets the surrounding rule decide, such as the theme's text colour for a
  // style without one.
  return Object.fromEntries(Object.entries(all).filter((entry): entry is [string, string] => entry[1] !== undefined));
}

/** Only what the style sets; its paragraph spacing is no declaration but a set of rules. */
export const textStyleToCss = textDeclarations;

function shapeRules({ styles: { shape } }: ResolvedTheme): CssRules {
  return [
    ".block.shape",
    [".shape-block-svg", { fill: toCss(shape.color), stroke: toCss(shape.strokeColor) }],
    [".fill-with-stroke-color", { fill: toCss(shape.strokeColor) }],
    [".text-in-shape", { color: toCss(shape.textColor) }],
  ];
}

function tableRules({ styles: { table } }: ResolvedTheme): CssRules {
  // The header background has to follow the shared rule for td and th, because both weigh the same
  // and the later one wins. The alternate background names only td, so header cells in such a row
  // keep theirs, and their text colour sits on the content element, where it beats the colour
  // inherited from the row.
  return [
    ".block.table",
    textDeclarations({ fontFamily: table.fontFamily, fontSize: table.fontSize, color: table.color }),
    ["td", "th", { borderColor: toCss(table.borderColor), backgroundColor: toCss(table.backgroundColor) }],
    ["th", { backgroundColor: toCss(table.headerBackgroundColor) }],
    ["th .table-cell-content", { color: toCss(table.headerTextColor) }],
    [
      ".table-alternate-row",
      { color: toCss(table.alternateRowTextColor) },
      ["td", { backgroundColor: toCss(table.alternateRowBackgroundColor) }],
    ],
  ];
}

function seriesRules(color: Color, index: number): CssRules {
  // Class names count from 1, while map passes an index from 0: the first colour fills
  // "chart-fill-1".
  const [number, value] = [index + 1, toCss(color)];
  return [
    [`.bullet-color-${number}`, { background: value }],
    [`.chart-fill-${number}`, { fill: value }],
    [`.chart-gradient-color-${number} stop`, { stopColor: value }],
    [`.chart-stroke-${number}`, { stroke: value }],
  ];
}

function chartRules(theme: ResolvedTheme): CssRules {
  const { fontFamily, fontSize, textColor, axisColor } = theme.styles.chart;
  // Text inside the SVG is sized in pixels, whereas the labels above use the style's own unit. NaN
  // is of type number and so passes the type filter of expandTheme; it is caught here before the
  // multiplication.
  const textSize = Number.isFinite(fontSize) ? px(BASE_FONT_SIZE * fontSize) : undefined;
  return [
    ".block.chart",
    [".chart-label", textDeclarations({ fontFamily, fontSize, color: textColor })],
    themeChartColors(theme).map(seriesRules),
    [
      "svg",
      { fontFamily: fontFamilyCss(fontFamily) },
      ["text", { fill: toCss(textColor), fontSize: textSize, fontWeight: "normal" }],
      [".chart-axis", { stroke: toCss(axisColor) }],
      [".chart-scale-tick", ".chart-scale-guide", { stroke: toCss(setAlpha(axisColor, 0.2)) }],
    ],
  ];
}

/** Every paragraph but the first of a text has the spacing above it, in lists too. */
function paragraphSpacingRules(styleName: string, spacing: number | undefined): CssRules {
  const spaced = { marginTop: cssValue("margin-top", spacing) };
  // Without a spacing the zero margins below would have nothing to undo.
  if (!spaced.marginTop) return [];
  // Weight matters more than order here. In a list item the paragraph is a first child, so
  // "p:first-child" would remove its spacing; "ul>li>p:first-child" has more elements and restores
  // it. The rule with three ":first-child" outweighs that one although it stands earlier, so a
  // list that opens the text starts without a gap. A paragraph after a placeholder is no first
  // child and needs its own reset.
  return [
    `.block-styles-${styleName}`,
    ["p", spaced],
    ["p:first-child", ".ProseMirror > .placeholder + p:only-of-type", { marginTop: 0 }],
    [":first-child > li:first-child > p:first-child", { marginTop: 0 }],
    ["ul>li>p:first-child", "ol>li>p:first-child", "ul>li>p", "ol>li>p", spaced],
  ];
}

/** The rules for texts, links, bullets, shapes, tables and charts (".chart-fill-1" to "-8" and their kin). */
export function themeCss(theme: ResolvedTheme, scopeClass: string): string {
  // The scope itself gets no font size: the styles' em sizes already include the base size, so
  // with base size 2 a paragraph of 2em would grow to 4em. Shapes have no paragraph spacing in
  // their style and take the theme's.
  return css([
    `.${scopeClass}`,
    textDeclarations({ color: theme.textColor, fontFamily: theme.fontFamily }),
    ["&.theme-background", { ...backgroundsToCss(theme.backgroundColor, theme.backgroundGradient) }],
    textStyles.map((name) => [`.block.${name}`, textDeclarations(theme.styles[name])]),
    shapeRules(theme),
    ["li::before", "li > p:first-child::before", textDeclarations(theme.bullet)],
    ["a", textDeclarations(theme.link)],
    tableRules(theme),
    chartRules(theme),
    textStyles.map((name) => paragraphSpacingRules(name, theme.styles[name].paragraphSpacing)),
    paragraphSpacingRules("shape", theme.paragraphSpacing),
  ]);
}
