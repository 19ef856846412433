import type { EntityId } from "model/types";

/** x is "horizontal". */
export type Axis = "horizontal" | "vertical";

export type GuideLine = "left" | "center" | "right" | "top" | "middle" | "bottom";

/** Positions in fractions. */
export interface Guide {
  readonly line: GuideLine;
  /** At 0 and 1 it attracts and is not drawn. */
  readonly position: number;
  /** "margin": all margin guides show, across the slide. */
  readonly extent: readonly [from: number, to: number] | "margin";
  readonly type: "block" | "slide";
  readonly blockId?: EntityId;
  /** Way that brings the moving line onto the guide. */
  readonly offset?: number;
}
