/*
 * Makes new blocks by laying a draft over the defaults of its type. makeBlock asks defaultsFor,
 * which leaves tables and shapes to helpers of their own because their starting size depends on
 * what the draft holds.
 */
import { over } from "lib/collections";
import { isLine } from "model/block/core";
import { newChartBlock } from "model/chart/core";
import { blockDefaults, lineFrame } from "model/presets";
import { centeredPixels } from "model/slide-size";
import { dimensions, newTable, tableExtent } from "model/table/core";
import type { Block, BlockId, BlockOf, BlockType, TableBlock } from "model/types";

/** What is known of a block that is yet to be made. */
export type BlockDraft<Type extends BlockType = BlockType> = Type extends unknown
  ? { readonly type: Type } & Partial<Omit<BlockOf<Type>, "id" | "kind" | "type">>
  : never;

function tableDefaults(draft: BlockDraft<"table">): Partial<TableBlock> {
  // Cells that are given decide the size of the starting table. The frame is measured only after
  // the merge, so it fits those cells.
  const table = over(newTable(draft.cells && dimensions(draft.cells)), draft);
  return { ...table, frame: centeredPixels(...tableExtent(table)) };
}

/** Those that would look squeezed in a square. */
function shapeDefaults({ shapeType, preset }: BlockDraft<"shape">): Partial<Block> {
  const sized = (width: number, height: number) => ({ ...blockDefaults.shape, frame: centeredPixels(width, height) });
  // The preset is asked first: a triangle with a button preset gets 360 by 112, not 460 by 400.
  if (preset?.startsWith("button-")) return sized(360, 112);
  if (shapeType?.startsWith("wide-shape")) return sized(480, 310);
  if (shapeType === "triangle") return sized(460, 400);
  return shapeType === "button-shape" ? sized(160, 160) : blockDefaults.shape;
}

function defaultsFor(draft: BlockDraft): Partial<Block> {
  if (draft.type === "table") return tableDefaults(draft);
  if (draft.type === "chart") return newChartBlock(draft.chartType ?? "bar", draft.data);
  // Lines start with a frame alone, without the other defaults of shapes.
  if (draft.type === "shape") return isLine(draft) ? { frame: lineFrame } : shapeDefaults(draft);
  return blockDefaults[draft.type];
}

/** A new block: what is given, over what its type starts with. */
export function makeBlock<Type extends BlockType>(
  id: BlockId,
  attributes: BlockDraft<Type> & { readonly type: Type },
): BlockOf<Type> {
  // The id and kind come last, so nothing in the attributes can replace them. Typed as a plain
  // object and then cast, the result isn't checked for missing fields by the compiler.
  const block: object = { ...over(defaultsFor(attributes), attributes), id, kind: "block" };
  return block as BlockOf<Type>;
}
