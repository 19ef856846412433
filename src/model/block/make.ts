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
  const table = over(newTable(draft.cells && dimensions(draft.cells)), draft);
  return { ...table, frame: centeredPixels(...tableExtent(table)) };
}

function defaultsFor(draft: BlockDraft): Partial<Block> {
  if (draft.type === "table") return tableDefaults(draft);
  if (draft.type === "chart") return newChartBlock(draft.chartType ?? "bar", draft.data);
  return isLine(draft) ? { frame: lineFrame } : blockDefaults[draft.type];
}

/** A new block: what is given, over what its type starts with. */
export function makeBlock<Type extends BlockType>(
  id: BlockId,
  attributes: BlockDraft<Type> & { readonly type: Type },
): BlockOf<Type> {
  const block: object = { ...over(defaultsFor(attributes), attributes), id, kind: "block" };
  return block as BlockOf<Type>;
}
