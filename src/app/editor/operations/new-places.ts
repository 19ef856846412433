// Where something new goes: to the place where such things belong on a slide, or into the free room nearest to that. It
// starts smaller before it covers anything.
import { isBlock } from "app/editor/operations/edit";
import { freeRoom, GAP, type Room } from "app/editor/operations/free-room";
import { atFreePlace, moved } from "app/editor/operations/placing";
import { minX, offset, overlaps, REFERENCE_HEIGHT, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import type { Block, BlockType, EdgeRect, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

const headlinePlace = pixelFrame(100, 110, 1720, 90);
const CONTENT_TOP = 330 / REFERENCE_HEIGHT;

const scales = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3];
/** So that it can still be read, or seen. */
const smallest: Partial<Record<BlockType, number>> = { text: 0.3, table: 0.6 };
/** What as long a way to the right would cost, in px. */
const costs = { halfTheWidth: 5000, halfTheSize: 10_000, noRoomToGrow: 8000 };

const isHeadline = ({ textStyle }: TextBlock) => textStyle === "headline-big" || textStyle === "headline-medium";

/** Texts become narrower, and all else smaller. */
function scaled<Some extends Block>(block: Some, scale: number, { styles }: ResolvedTheme): Some {
  const { xStart, yStart } = block.frame;
  const height = rectHeight(block.frame) * (block.type === "text" ? 1 : scale);
  const frame = { xStart, xEnd: xStart + rectWidth(block.frame) * scale, yStart, yEnd: yStart + height };
  // The rows of a table are as high as its text needs.
  const fontSize = block.type === "table" && (block.fontSize ?? styles.table.fontSize ?? 1) * scale;
  return { ...block, frame, ...(fontSize && { fontSize }) };
}

/** Texts and shapes begin below the headline, at its left edge, where others can follow them. All else is centred. */
function whereItBelongs(block: Block, { children }: ResolvedSlide): EdgeRect {
  const [width, height] = [rectWidth(block.frame), rectHeight(block.frame)];
  const headline = children.find((one) => isBlock(one) && one.type === "text" && overlaps(one.frame, headlinePlace));
  const isText = block.type === "text";
  // What is written first leaves room for a headline.
  const textTop = isText && !headline && !isHeadline(block) ? CONTENT_TOP : headlinePlace.yStart;
  const isAtLeft = isText || block.type === "shape";
  const xStart = isAtLeft ? minX(headline?.frame ?? headlinePlace) : (1 - width) / 2;
  const yStart = isText ? textTop : (1 - height) / 2;
  return { xStart, xEnd: xStart + width, yStart, yEnd: yStart + height };
}

/** How many more lines a text would like to have room for: lists have one for each point. */
const linesToCome = ({ body }: TextBlock) => (body?.includes("<li") ? [4, 1, 0] : [1, 0]);

/** Texts get room for more lines where that is near: most is written later. */
function roomFor(block: Block, slide: ResolvedSlide): Room | undefined {
  const others = slide.children.filter(({ id }) => id !== slide.backgroundImage).map(rotatedBounds);
  const start = whereItBelongs(block, slide);
  if (block.type !== "text") return freeRoom(start, others);
  const rooms = linesToCome(block).flatMap((more, missed) => {
    // Lines have some room above and below them anyway.
    const room = freeRoom({ ...start, yEnd: start.yEnd + rectHeight(start) * more }, others, more ? GAP : GAP / 4);
    return room ? { ...room, cost: room.cost + missed * costs.noRoomToGrow } : [];
  });
  return rooms.toSorted((a, b) => a.cost - b.cost)[0];
}

/** In the middle when there is room nowhere. `fitted` gives a narrower text or table the height that it needs. */
export function inFreeRoom<Some extends Block>(
  block: Some,
  slide: ResolvedSlide,
  fitted = (sized: Some): Some => sized,
): Some {
  const halved = block.type === "text" ? costs.halfTheWidth : costs.halfTheSize;
  let best: { readonly block?: Some; readonly cost: number } = { cost: Infinity };
  for (const scale of scales.filter((one) => one >= (smallest[block.type] ?? 0.4))) {
    const loss = (1 - scale) * 2 * halved;
    if (loss >= best.cost) break;
    const sized = scale === 1 ? block : fitted(scaled(block, scale, slide.theme));
    const room = roomFor(sized, slide);
    if (!room || room.cost + loss >= best.cost) continue;
    const way = offset(sized.frame, room.place);
    best = { block: moved(sized, way), cost: room.cost + loss };
  }
  return best.block ?? atFreePlace([block], slide)[0] ?? block;
}
