import type { ChartLabelKind } from "model/types";

/** What can be selected of a chart, on the canvas and in the panel. */
export type ChartPart = ChartLabelKind | "background" | "grid" | "category-axis" | "legend";
