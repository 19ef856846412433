// Rows and cells that have a colour of their own keep it in another style. The words on them must stay readable.
import { following, lostOn } from "app/text/styles/following";
import { inkOn } from "app/text/styles/grounds";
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

/** Nothing for words that have the style's own colour. */
function inked(color: Color | undefined, fill: Color | undefined, part: Part, themes: readonly ResolvedTheme[]) {
  const [now, was] = themes.map((theme) => {
    const [home, usual] = [theme.styles.table[part[2]], theme.styles.table[part[3]]];
    return { theme, usual, home, ground: fill ?? home };
  });
  if (!now || (now.ground.a ?? 1) <= 0.5) return color;
  return following(was, now, lostOn(now.ground, was?.ground))(color) ? inkOn(now.ground, now) : color;
}

export function inkedTable(table: TableBlock, before: ResolvedTheme | undefined, after: ResolvedTheme): TableBlock {
  const themes = before ? [after, before] : [after];
  const whole = Object.values(PARTS).map((part) => [part[1], inked(table[part[1]], table[part[0]], part, themes)]);
  const cells = Object.entries(table.cellStyles ?? {}).map(([key, style]): [string, CellStyle] => {
    const { background, textColor } = style;
    if (!background && !textColor) return [key, style];
    const part = partOf(table, key.split(",").map(Number) as unknown as CellAddress);
    return [key, { ...style, textColor: inked(textColor, background ?? table[part[0]], part, themes) }];
  });
  return { ...table, ...Object.fromEntries(whole), ...(table.cellStyles && { cellStyles: Object.fromEntries(cells) }) };
}
