// A style's accent that is changed takes along what has it on the slides.
import { HTML_COLOR } from "app/text/styles/lost-colors";
import { BLACK, toCss, toRgb, WHITE } from "lib/color";
import { isEqual } from "lib/equal";
import type { ResolvedBlock, ResolvedTheme } from "model/types";

type Replace = (value: unknown) => unknown;

/** The very same where nothing in it is replaced. */
function mapped(value: object, replace: Replace): object {
  const entries = Object.entries(value).map(([key, held]) => [key, replace(held)] as const);
  if (entries.every(([key, held]) => held === value[key as keyof typeof value])) return value;
  return Array.isArray(value) ? entries.map(([, held]) => held) : Object.fromEntries(entries);
}

/** What single words, shapes, a chart's series and a table's rows have of a style's accent follows when that is changed in the style. */
export function withAccent(before: ResolvedTheme, after: ResolvedTheme): (block: ResolvedBlock) => ResolvedBlock {
  const { primaryColor: old, textColor, backgroundColor } = before;
  const isAccent = (color: unknown) => isEqual(color, old);
  const isOwn = ![textColor, backgroundColor, WHITE, BLACK].some(isAccent);
  if (before.id !== after.id || isAccent(after.primaryColor) || !isOwn) return (block) => block;
  const now = toCss(after.primaryColor) ?? "";
  function replace(value: unknown): unknown {
    if (typeof value === "string")
      return value.replace(HTML_COLOR, (whole, tag, color) => (isAccent(toRgb(color.trim())) ? tag + now : whole));
    if (isAccent(value)) return after.primaryColor;
    return typeof value === "object" && value !== null ? mapped(value, replace) : value;
  }
  return (block) => replace(block) as ResolvedBlock;
}
