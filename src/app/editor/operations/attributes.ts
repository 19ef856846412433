import { isEqual } from "lib/equal";
import { isVectorImage, storedAssetId } from "lib/media";
import { provider } from "lib/media/asset";
import type { Block, LineBlock, LineMarker, Shadow } from "model/types";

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

/** What all agree on. */
export function commonValue<Item, Value>(items: readonly Item[], read: (item: Item) => Value): Value | undefined {
  const [first, ...others] = items.map(read);
  return others.every((value) => isEqual(value, first)) ? first : undefined;
}

/** For every kind of line. */
export function lineEnd(block: LineBlock, side: "start" | "end"): LineMarker {
  if (block.shapeType === "marker-line") return (side === "start" ? block.markerStart : block.markerEnd) ?? "none";
  const hasHead = block.shapeType.startsWith("double-arrow") || (side === "end" && block.shapeType.startsWith("arrow"));
  if (!hasHead) return "none";
  return block.arrowHead === "open" ? "arrow-alt" : "arrow";
}

/** An image that the image CDN draws, and no vector image. */
export function canRemoveBackground(block: Block): boolean {
  if (block.type !== "image" || isVectorImage(block.url)) return false;
  return storedAssetId(block.url) !== undefined || provider(block.url) === "imgix";
}
