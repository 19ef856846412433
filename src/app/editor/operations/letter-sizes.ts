// Words that would find no room in their own size are set smaller. They get it back where there is room for them.
import { textAttributesOf } from "app/editor/operations/formats";
import { ownBefore } from "lib/own-before";
import type { ResolvedTheme, TableBlock, TextBlock } from "model/types";

const known = ownBefore<TextBlock["fontSize"]>();

export function ownSize({ id, fontSize }: TextBlock | TableBlock): number | undefined {
  const smaller = known.find(id, (size) => size === fontSize);
  return smaller ? smaller.own : fontSize;
}

export const rememberSize = (before: TextBlock | TableBlock, given: number | undefined): void =>
  known.remember(before.id, ownSize(before), given);

/** Of the style's letters. Smaller ones couldn't be read. */
const TABLE_SIZES = [1, 0.95, 0.9, 0.85, 0.8, 0.75, 0.7, 0.65, 0.6];

/** In its own letters, and in smaller ones. */
export function inSmallerLetters(table: TableBlock, theme: ResolvedTheme, leastShare = 0): readonly TableBlock[] {
  const own = { ...table, fontSize: ownSize(table) };
  const { fontSize = 1 } = textAttributesOf(own, theme);
  const shares = TABLE_SIZES.filter((share) => share >= leastShare);
  return shares.map((share) => (share === 1 ? own : { ...own, fontSize: fontSize * share }));
}
