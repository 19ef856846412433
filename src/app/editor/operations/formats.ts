/*
 * Works out how the text of a block looks and what a format button has to change about it.
 * Defaults, the theme's style and the block's own attributes are merged into one full set, and
 * both the font size and the toggles are read from that set. What a block merely inherits
 * therefore counts as much as what it sets itself. A toggle only answers with ids and attributes;
 * storing them is up to the caller.
 */
import type { BlockAttributes } from "app/editor/operations/attributes";
import { idsOf } from "app/editor/operations/edit";
import { commonSize } from "app/editor/operations/marks";
import { over } from "lib/collections";
import { canHoldText } from "model/block/core";
import { blockStyle } from "model/theme/core";
import type { Block, BlockId, ResolvedTheme, ShapeBlock, TableBlock, TextAttributes, TextBlock } from "model/types";

export type TextFormat = "bold" | "italic" | "underline" | "line-through" | "uppercase";
export type BlockWithText = TextBlock | ShapeBlock | TableBlock;

export function holdsText(block: Block): block is BlockWithText {
  return block.type === "text" || block.type === "table" || (block.type === "shape" && canHoldText(block.shapeType));
}

/** As it is drawn: its own attributes over those of its style. */
export function textAttributesOf(block: BlockWithText, theme: ResolvedTheme): TextAttributes {
  const style = blockStyle(theme, block);
  const centered = block.type === "shape";
  // The keys matter as much as the values: only names listed here are picked for the result below.
  // `satisfies` makes the type checker ask for an attribute that is added to the type but not
  // here.
  const absent = {
    fontFamily: theme.fontFamily,
    fontSize: 1,
    fontWeight: 400,
    fontStyle: "normal",
    letterSpacing: 0,
    lineHeight: 1.2,
    paragraphSpacing: (centered && theme.paragraphSpacing) || 0,
    textTransform: "none",
    textDecoration: "none",
    textColor: theme.textColor,
    textAlign: centered ? "center" : "left",
    verticalAlign: centered ? "center" : "top",
  } as const satisfies Required<TextAttributes>;
  // The colour of the table style replaces the general one, but a colour set on the table itself
  // still wins, as the block is laid over this.
  const themed = block.type === "table" ? { ...style, textColor: theme.styles.table.color } : style;
  const all: TextAttributes = over(over(absent, themed), block);
  return Object.fromEntries(Object.keys(absent).map((name) => [name, all[name as keyof TextAttributes]]));
}

/** In base sizes: the one that all words have, whoever gave it to them; else the block's, which theirs follow. */
export function fontSizeOf(block: BlockWithText, theme: ResolvedTheme): number {
  const { fontSize = 1 } = textAttributesOf(block, theme);
  // Sizes of words are factors of the block's: a block of 2 whose words are all 1.5 gives 3. With
  // mixed words there is no common factor, and the 2 stands.
  return block.type === "table" ? fontSize : fontSize * (commonSize(block.body) ?? 1);
}

function opposite(format: TextFormat, shown: TextAttributes): BlockAttributes {
  // From 600 on, a weight counts as bold: 600 goes to 400, while 500 goes to 700.
  if (format === "bold") return { fontWeight: (shown.fontWeight ?? 400) >= 600 ? 400 : 700 };
  if (format === "italic") return { fontStyle: shown.fontStyle === "italic" ? "normal" : "italic" };
  if (format === "uppercase") return { textTransform: shown.textTransform === "uppercase" ? "none" : "uppercase" };
  // Underline and line-through share one attribute, so turning on the one replaces the other.
  return { textDecoration: shown.textDecoration === format ? "none" : format };
}

/** Gives all that hold text the opposite of what the first one has. */
export function formatToggle(
  blocks: readonly Block[],
  format: TextFormat,
  theme: ResolvedTheme,
): { readonly ids: readonly BlockId[]; readonly attributes: BlockAttributes } | undefined {
  const texts = blocks.filter(holdsText);
  return texts[0] && { ids: idsOf(texts), attributes: opposite(format, textAttributesOf(texts[0], theme)) };
}
