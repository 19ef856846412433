// Rows and cells that have a colour of their own keep it in another style. The words on them must stay readable.
import { following, type lostOn, type Place } from "app/text/styles/following";
import { homeOf, inkOn, isSolid } from "app/text/styles/grounds";
import { isAlternateRow, isHeaderCell } from "model/table/core";
import type { CellAddress, CellStyle, Color, ResolvedTheme, TableBlock } from "model/types";

/** The names of its ground's colour and its words', in the table and in the style. */
const PARTS = {
  rows: ["background", "textColor", "backgroundColor", "color"],
  header: ["headerBackground", "headerTextColor", "headerBackgroundColor", "headerTextColor"],
  alternate: ["alternateBackground", "alternateTextColor", "alternateRowBackgroundColor", "alternateRowTextColor"],
} as const;

type Part = (typeof PARTS)[keyof typeof PARTS];

function partOf(table: TableBlock, cell: CellAddress): Part {
  if (isHeaderCell(table, cell)) return PARTS.header;
  return isAlternateRow(table, cell[0]) ? PARTS.alternate : PARTS.rows;
}

/** A table in a style, and what can be seen through its rows, where that is one colour. */
interface TablePlace {
  readonly theme: ResolvedTheme;
  readonly ground?: Color;
}

function placeOf({ theme, ground }: TablePlace, fill: Color | undefined, part: Part): Place {
  const [home, usual] = [theme.styles.table[part[2]], theme.styles.table[part[3]]];
  const seen = fill ?? home;
  return { theme, usual, home: isSolid(home) ? home : homeOf(theme), ground: isSolid(seen) ? seen : ground };
}

export function inkedTable(
  table: TableBlock,
  was: TablePlace | undefined,
  now: TablePlace,
  loses: typeof lostOn,
): TableBlock {
  /** Nothing for words that have the style's own colour. */
  function inked(color: Color | undefined, fill: Color | undefined, part: Part): Color | undefined {
    const [before, { ground, ...styled }] = [was && placeOf(was, fill, part), placeOf(now, fill, part)];
    if (!ground) return color;
    const follows = following(before, { ...styled, ground }, loses(ground, before?.ground));
    return follows(color) ? inkOn(ground, styled) : color;
  }
  const whole = Object.values(PARTS).map((part) => [part[1], inked(table[part[1]], table[part[0]], part)]);
  const cells = Object.entries(table.cellStyles ?? {}).map(([key, style]): [string, CellStyle] => {
    const { background, textColor } = style;
    if (!background && !textColor) return [key, style];
    const part = partOf(table, key.split(",").map(Number) as unknown as CellAddress);
    return [key, { ...style, textColor: inked(textColor, background ?? table[part[0]], part) }];
  });
  return { ...table, ...Object.fromEntries(whole), ...(table.cellStyles && { cellStyles: Object.fromEntries(cells) }) };
}
