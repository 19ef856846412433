// Changes of one block with all that follows from them. These measure in the page.
import { measureRows } from "app/data/table/dom";
import { refitTable } from "app/data/table/own-sizes";
import { fitColumnsToMinimums, resizeTable } from "app/data/table/resize";
import type { BlockAttributes, Layout } from "app/editor/operations/attributes";
import { attributesFor, withCompanions } from "app/editor/operations/companions";
import { currentTheme } from "app/editor/operations/edit";
import { laidOut } from "app/editor/operations/layout";
import { styleAttributes, withoutMarks } from "app/editor/operations/marks";
import { shapeTextScale } from "app/slides/block/dom";
import { restyleBlock } from "app/slides/text-style/dom";
import type { AppState } from "app/state";
import { without } from "lib/collections";
import { center, move, normalize, rectWidth, rotatePoint, unlessSame } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import { relayout } from "model/chart/core";
import { isBlankHtml, sanitizeRichHtml } from "model/rich-html";
import { defaultTheme } from "model/theme/core";
import type {
  Block,
  EdgeRect,
  GroupEntity,
  ResolvedGroup,
  ResolvedTheme,
  ShapeBlock,
  TableBlock,
  TextBlock,
} from "model/types";
import { readSub } from "store/subs";

/** Whatever changes the room that a text or a table takes. */
export const ROOM_ATTRIBUTES: readonly string[] = [
  ...styleAttributes.filter((name) => name !== "textColor" && name !== "textDecoration"),
  ...["body", "textStyle", "autoResize", "whiteSpace", "textFit", "cells", "cellStyles", "sizes", "padding"],
  ...["borderWidth", "header", "headerPosition", "headerFontWeight", "headerFontStyle"],
];

/** An empty text has room for a caret. */
const ONE_LINE = sanitizeRichHtml("<p>&nbsp;</p>");

/** `grown` has kept the turned top left corner; the edge or centre that the text is aligned to stays instead. */
function keptInPlace(grown: EdgeRect, block: TextBlock): EdgeRect {
  const previous = normalize(block.frame);
  const upright = move(grown, [previous.xStart - grown.xStart, previous.yStart - grown.yStart]);
  const across = alignResizedRect(upright, previous, block.textAlign ?? "left", "x");
  const [x, y] = center(alignResizedRect(across, previous, block.verticalAlign ?? "top", "y"));
  const [turnedX, turnedY] = rotatePoint([x, y], center(previous), block.rotation ?? 0);
  const [grownX, grownY] = center(grown);
  return move(grown, [turnedX - grownX, turnedY - grownY]);
}

function fitText(block: TextBlock, theme: ResolvedTheme): TextBlock {
  const isEmpty = !block.body || (isBlankHtml(block.body) && !/<br|<\/p>\s*<p/.test(block.body));
  const growsToTheRight = (block.textAlign ?? "left") === "left";
  const measured = isEmpty ? { ...block, body: ONE_LINE } : block;
  const { frame, autoResize } = restyleBlock(measured, {}, { theme, keepAnchor: growsToTheRight });
  if (frame.yEnd === frame.yStart || rectWidth(frame) === 0) return block;
  const wraps = block.autoResize && !autoResize;
  return { ...block, ...(wraps && { autoResize }), frame: unlessSame(keptInPlace(frame, block), block.frame) };
}

function fitTable(table: TableBlock, theme: ResolvedTheme): TableBlock {
  const minRowHeights = measureRows(fitColumnsToMinimums(table, theme), theme);
  const fitted = resizeTable(table, { frame: table.frame, handle: {}, theme, minRowHeights });
  return { ...fitted, frame: unlessSame(fitted.frame, table.frame) };
}

/** What can't be measured keeps its scale. */
export function refitShapeText(block: ShapeBlock, theme: ResolvedTheme = defaultTheme): ShapeBlock {
  return block.textFit === undefined ? block : { ...block, textFit: shapeTextScale(block, theme) ?? block.textFit };
}

/** Texts and tables get the frame that their content needs in this theme, shapes the scale that their text needs. */
export function fitToContent<Target extends Block>(block: Target, theme: ResolvedTheme): Target {
  if (block.type === "text") return fitText(block, theme) as Target;
  if (block.type === "table") return fitTable(block, theme) as Target;
  return block.type === "shape" ? (refitShapeText(block, theme) as Target) : block;
}

/** After a change of how the words are set. A table gives back what they no longer need. */
export function refitToContent<Target extends Block>(
  before: Block,
  after: Target,
  theme: ResolvedTheme,
  themeBefore?: ResolvedTheme,
): Target {
  return before.type === "table" && before.sizes && after.type === "table"
    ? (refitTable(before, after, { theme, themeBefore }) as Target)
    : fitToContent(after, theme);
}

/** With all that belongs together: the frame a text needs, cleared marks, the nearest weight, colour or gradient. */
export function withAttributes<Target extends Block>(
  state: AppState,
  block: Target,
  attributes: BlockAttributes,
  theme = currentTheme(state),
): Target {
  const given = attributesFor(block, attributes);
  const names = Object.keys(given);
  if (names.length === 0) return block;
  const family = (name: string) => readSub("fonts/family", name);
  const changed = withCompanions(withoutMarks(block, names), given, { theme, family });
  return names.some((name) => ROOM_ATTRIBUTES.includes(name)) ? refitToContent(block, changed, theme) : changed;
}

/** Tables refit rows and columns, texts their height, shapes their text. A crop is relative, and fits by itself. */
export function withLayout<Target extends Block | GroupEntity | ResolvedGroup>(
  state: AppState,
  entity: Target,
  layout: Layout,
): Target {
  const placed = laidOut(entity, layout);
  if (placed.kind === "group" || (layout.width === undefined && layout.height === undefined)) return placed;
  const block: Block = placed;
  return (block.type === "chart" ? relayout(block) : fitToContent(block, currentTheme(state))) as Target;
}

/** Back to its text style; `keepMarks`: but for the formatting inside the text. */
export function withoutOverrides<Target extends Block>(
  state: AppState,
  block: Target,
  { keepMarks = false }: { readonly keepMarks?: boolean } = {},
): Target {
  const bare = styleAttributes.reduce((rest, name) => without(rest, name as keyof Target), block);
  return refitToContent(block, keepMarks ? bare : withoutMarks(bare, styleAttributes), currentTheme(state));
}
