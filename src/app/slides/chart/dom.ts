import { estimatedWidth, type TextWidth } from "model/chart/layout";
import { fontFamilyCss } from "model/theme/core";

/** Measures with the faces that this page has at the moment, without touching its layout. */
export function textWidthIn(page: Document | undefined): TextWidth {
  const context = page?.createElement("canvas").getContext("2d");
  if (!context) return estimatedWidth;
  context.textRendering = "geometricPrecision";
  const widths = new Map<string, number>();
  return (line, { style, weight, size, family }) => {
    const font = `${style} ${weight} ${size}px ${fontFamilyCss(family) ?? "sans-serif"}`;
    const key = `${font}\n${line}`;
    if (!widths.has(key)) {
      context.font = font;
      widths.set(key, context.measureText(line).width);
    }
    return widths.get(key) ?? 0;
  };
}
