import type { TableBlock } from "model/types";

/** With the colours that its cells had in other styles: they go where the cells go. */
export function rearranged(table: TableBlock, change: (table: TableBlock) => TableBlock): TableBlock {
  const styles = (cellStyles: unknown) => change({ ...table, cellStyles } as TableBlock).cellStyles;
  const formerColors = table.formerColors?.map((former) =>
    former.name === "cellStyles" ? { ...former, own: styles(former.own), given: styles(former.given) } : former,
  );
  return { ...change(table), ...(formerColors && { formerColors }) };
}
