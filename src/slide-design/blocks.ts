import type { BlockType } from "app/entities/types";

/** Never 0. */
export type TypeCounts = { readonly [Type in BlockType]?: number };
