import type { BlockBase, ChartBlock } from "app/entities/types";

/** A chart apart from its place on a slide. */
export type ChartAttributes = Omit<ChartBlock, keyof BlockBase | "type">;
