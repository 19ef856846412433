import { type ChartAttributes, type LabelFont, labelFont } from "model/chart/core";
import type { ChartCategory } from "model/chart/layout/series";
import type { ChartLabelKind, ResolvedTheme } from "model/types";

export type Size = readonly [width: number, height: number];
/** Top, right, bottom, left. */
export type Sides = readonly [top: number, right: number, bottom: number, left: number];

export interface LabelSizes {
  readonly categories: readonly Size[];
  readonly scaleLabelHeight: number;
  readonly valueLabelHeight: number;
  /** By text. */
  readonly values: ReadonlyMap<string, Size>;
}

/** Of one line, px. */
export type TextWidth = (line: string, font: Omit<LabelFont, "color">) => number;
/** Of a label of this kind, with all its lines. */
export type Measure = (text: string, kind: ChartLabelKind) => Size;

export const LINE_HEIGHT = 1.2;
/** From the plot to its labels, and from a point to its value. */
export const LABEL_OFFSET = 20;

/** For where no page can measure; on the wide side for the faces that slides use. */
export const estimatedWidth: TextWidth = (line, font) => line.length * font.size * 0.6;

export function labelMeasure(chart: ChartAttributes, theme: ResolvedTheme, widthOf: TextWidth): Measure {
  return (text, kind) => {
    const font = labelFont(chart, kind, theme);
    const lines = text.split("\n");
    return [Math.max(...lines.map((line) => widthOf(line, font))), lines.length * font.size * LINE_HEIGHT];
  };
}

export function labelSizes(categories: readonly ChartCategory[], measure: Measure): LabelSizes {
  const texts = new Set(
    categories.flatMap(({ values }) => values.filter(({ type }) => type === "number").map(({ text }) => text)),
  );
  return {
    categories: categories.map(({ label }) => measure(label.text, "category-labels")),
    scaleLabelHeight: measure("000", "scale-labels")[1],
    valueLabelHeight: measure("000", "value-labels")[1],
    values: new Map([...texts].map((text) => [text, measure(text, "value-labels")])),
  };
}

/** Labels in a row that would run into the one shown before them. */
export function hiddenOverlaps(
  positions: readonly number[],
  sizes: readonly number[],
  gap: number,
): readonly boolean[] {
  let taken = Number.NEGATIVE_INFINITY;
  return positions.map((position, index) => {
    const half = (sizes[index] ?? 0) / 2;
    if (position - half < taken) return true;
    taken = position + half + gap;
    return false;
  });
}

/** The text within a box: lines too long and lines too many end in "…". */
export function shorten(text: string, [maxWidth, maxHeight]: Size, kind: ChartLabelKind, measure: Measure): string {
  const fits = (line: string) => measure(line, kind)[0] <= maxWidth;
  function shortenLine(line: string): string {
    if (fits(line)) return line;
    const letters = [...line];
    const cut = (length: number) => `${letters.slice(0, length).join("").trimEnd()}…`;
    let [low, high] = [0, letters.length];
    while (high - low > 1) {
      const middle = Math.floor((low + high) / 2);
      [low, high] = fits(cut(middle)) ? [middle, high] : [low, middle];
    }
    return low > 0 ? cut(low) : "";
  }
  const lines = text.split(/\r?\n/);
  const room = Math.max(1, Math.floor(maxHeight / measure("0", kind)[1]));
  const kept = lines.length > room ? [...lines.slice(0, room - 1), `${lines[room - 1]}…`] : lines;
  return kept.map(shortenLine).join("\n");
}

export function largest(values: readonly number[]): number {
  return values.reduce((most, value) => Math.max(most, value), 0);
}
