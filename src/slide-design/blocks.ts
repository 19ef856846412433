import type { BlockType } from "model/types";

/** Never 0. */
export type TypeCounts = { readonly [Type in BlockType]?: number };
