import type { Block, Shadow } from "model/types";

type Keys<Value> = Value extends unknown ? keyof Value : never;

type At<Value, Key> = Value extends unknown ? (Key extends keyof Value ? Value[Key] : never) : never;

/** New values under the document's own keys. A key given as undefined is taken away; a shadow's missing keys stay as each block has them; what a block's type doesn't know is left out. */
export type BlockAttributes = {
  readonly [Key in Exclude<Keys<Block>, "id" | "kind" | "type" | "frame" | "rotation" | "lock" | "shadow">]?: At<
    Block,
    Key
  >;
} & { readonly shadow?: Partial<Shadow> };

/** Px of 1920 × 1080 and degrees, as people type them. */
export interface Layout {
  /** Left edge. */
  readonly x?: number;
  /** Top edge. */
  readonly y?: number;
  readonly width?: number;
  readonly height?: number;
  readonly rotation?: number;
  /** Of lines, wherever their kind keeps it. */
  readonly lineThickness?: number;
}
