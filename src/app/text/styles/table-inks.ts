// Rows and cells that have a colour of their own keep it in another style. The words on them must stay readable.
import { following, type lostOn, type Place } from "app/text/styles/following";
import { inkOn } from "app/text/styles/grounds";
import { isSolid } from "lib/color";
import { cellStyle, isAlternateRow, isHeaderCell } from "model/table/core";
import { homeOf } from "model/theme/core";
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

/** A table in a style. */
interface TablePlace {
  readonly theme: ResolvedTheme;
  /** What can be seen through its rows, where that is one colour. */
  readonly ground?: Color;
  /** Before its own colours were changed. */
  readonly table?: TableBlock;
}

/** `row`: what a cell has its colour from, where it has none. */
function placeOf({ theme, ground }: TablePlace, part: Part, fill: Color | undefined, row?: TableBlock): Place {
  const [, words, themedFill, themedWords] = part;
  const [home, usual] = [theme.styles.table[themedFill], row?.[words] ?? theme.styles.table[themedWords]];
  const seen = fill ?? home;
  return { theme, usual, home: isSolid(home) ? home : homeOf(theme), ground: isSolid(seen) ? seen : ground };
}

/** Nothing for words that have the usual colour. */
function inked(color: Color | undefined, was: Place | undefined, now: Place, loses: typeof lostOn): Color | undefined {
  const { ground, ...styled } = now;
  if (!ground) return color;
  const follows = following(was, { ...styled, ground }, loses(ground, was?.ground));
  return follows(color) ? inkOn(ground, styled) : color;
}

export function inkedTable(
  table: TableBlock,
  was: TablePlace | undefined,
  now: TablePlace,
  loses: typeof lostOn,
): TableBlock {
  const old = was?.table ?? table;
  const whole = Object.values(PARTS).map((part) => {
    const [fill, words] = part;
    return [words, inked(table[words], was && placeOf(was, part, old[fill]), placeOf(now, part, table[fill]), loses)];
  });
  const rows: TableBlock = { ...table, ...Object.fromEntries(whole) };
  const cells = Object.entries(table.cellStyles ?? {}).map(([key, style]): [string, CellStyle] => {
    if (!style.background && !style.textColor) return [key, style];
    const cell = key.split(",").map(Number) as unknown as CellAddress;
    const part = partOf(table, cell);
    const fillOf = (one: TableBlock) => cellStyle(one, cell)?.background ?? one[part[0]];
    const before = was && placeOf(was, part, fillOf(old), old);
    return [
      key,
      { ...style, textColor: inked(style.textColor, before, placeOf(now, part, fillOf(table), rows), loses) },
    ];
  });
  return { ...rows, ...(table.cellStyles && { cellStyles: Object.fromEntries(cells) }) };
}
