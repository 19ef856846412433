// Moves the content into the target's blocks, and clears away the template's sample content.
import { isEqual } from "lib/equal";
import { maxX, minX, normalizedArea, overlaps } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { Block, ResolvedBlock } from "model/types";
import { isFreeOutline, isText, wordsOf } from "slide-design/blocks";
import { holds } from "slide-design/frames";
import { isBlank, membersOf, secondSelection } from "slide-design/layout-suggestions/analysis";
import { isPhoto, transferPair } from "slide-design/layout-suggestions/pipeline/stage/placing";
import type { Injection, PipelineItem, TargetRecord, Transfer } from "slide-design/layout-suggestions/types";
import { type FlatSlide, idsWhere } from "slide-design/slides";

/** Of the slide's area. */
const LARGEST_ICON = 0.02;

const isPicture = ({ type, frame }: Block) => type === "image" && normalizedArea(frame) >= LARGEST_ICON;

/** A shape that the design has written on, with none of its texts left. */
function isEmptied(card: Block, { slide, semantics }: TargetRecord, placed: ReadonlyMap<string, Block>): boolean {
  if (card.type !== "shape" || isFreeOutline(card) || normalizedArea(card.frame) > 0.95) return false;
  const texts = slide.children
    .filter((block) => isText(block) && semantics.main.has(block.id))
    .filter(({ frame }) => holds(card.frame, frame));
  return texts.length > 0 && !slide.children.some(({ id, frame }) => placed.has(id) && holds(card.frame, frame));
}

/** What stays of a block that got no content: ornaments, the numbers in a row of items, and empty shapes. */
function withoutSample(block: ResolvedBlock, { semantics }: TargetRecord): ResolvedBlock | undefined {
  const isNumber = [...semantics.groups].some((grouping) => membersOf(grouping).has(block.id));
  if (!wordsOf(block)) return isText(block) ? undefined : block;
  if (!semantics.decorative.has(block.id)) return undefined;
  return block.type === "shape" && !isNumber ? { ...block, body: undefined } : block;
}

/** Bars with their names on them, of which none stays. */
function hasEmptyLabels(target: TargetRecord, placed: ReadonlyMap<string, Block>): boolean {
  const emptied = target.slide.children.filter((block) => {
    const rest = placed.has(block.id) ? undefined : withoutSample(block, target);
    return rest && wordsOf(block) && !wordsOf(rest);
  });
  return emptied.length > 1;
}

/** Unlike columns, an empty card or a sample drawing would spoil the idea. One photo may stand in for one to come. */
function leavesGaps(target: TargetRecord, placed: ReadonlyMap<string, Block>): boolean {
  const { semantics, items, slide, slideType } = target;
  const left = slide.children.filter(({ id }) => semantics.main.has(id) && !placed.has(id));
  const samples = left.filter(isPicture);
  const hasOwnPicture = [...placed.values()].some(({ type }) => type !== "text" && type !== "shape");
  const isUneven = [...semantics.matchGroups].some((grouping) => {
    const filled = (items.get(grouping) ?? []).map(({ ids }) => ids.filter((id) => placed.has(id)).length);
    return filled.some((count) => count === 0 || count !== filled[0]);
  });
  return (
    isUneven ||
    slide.children.some((block) => isEmptied(block, target, placed)) ||
    hasEmptyLabels(target, placed) ||
    samples.length > (hasOwnPicture ? 0 : 1) ||
    !samples.every(isPhoto) ||
    (slideType?.has("team") === true && left.some(({ type }) => type === "image"))
  );
}

/** Where it is, else, for a running text, on its line under or over another text. Nothing when all is taken. */
function freePlace(block: ResolvedBlock, taken: readonly Block[]): ResolvedBlock | undefined {
  const columns = isLocked(block)
    ? []
    : taken.filter(isText).map(({ frame }) => ({ xStart: minX(frame), xEnd: maxX(frame) }));
  const frame = [{}, ...columns]
    .map((column) => ({ ...block.frame, ...column }))
    .find((tried) => !taken.some((other) => normalizedArea(other.frame) < 0.95 && overlaps(other.frame, tried)));
  return frame && { ...block, frame };
}

/** The person's own background stays; else the target's backdrop comes, if it was made for this style. */
function backgroundOf({ source, target }: PipelineItem): ResolvedBlock | undefined {
  const imageOf = ({ children, backgroundImage }: FlatSlide) => children.find(({ id }) => id === backgroundImage);
  const own = imageOf(source.slide);
  if (own && (own.type !== "image" || source.images.includes(own.url))) return own;
  const isSameGround = isEqual(source.slide.theme.backgroundColor, target.slide.theme.backgroundColor);
  return isSameGround && !source.slide.backgroundColor && !source.slide.backgroundGradient
    ? imageOf(target.slide)
    : undefined;
}

function transferOf(item: PipelineItem, injection: Injection): Transfer | undefined {
  const { source, target } = item;
  const pairs = injection.mapping.flatMap(({ from, to }) => {
    const block = source.slide.children.find(({ id }) => id === from);
    const place = target.slide.children.find(({ id }) => id === to);
    return block && place ? transferPair(block, place, target.slide) : [];
  });
  const placed = new Map(pairs.flatMap((pair) => (pair.placed ? [[pair.target.id, pair.placed] as const] : [])));
  if (placed.size < injection.mapping.length || leavesGaps(target, placed)) return undefined;

  const laidOut = target.slide.children
    .filter(({ id }) => id !== target.slide.backgroundImage || placed.has(id))
    .flatMap((block) => placed.get(block.id) ?? withoutSample(block, target) ?? []);

  const background = backgroundOf(item);
  const running = secondSelection(source);
  const mapped = idsWhere(source.slide, (block) => pairs.some((pair) => pair.source === block));
  const content = laidOut.filter(({ id, type }) => type !== "shape" || placed.has(id));
  const kept = source.slide.children
    .filter((block) => (isLocked(block) || running.has(block.id)) && !mapped.has(block.id))
    .filter((block) => block.id !== source.slide.backgroundImage && !isBlank(block))
    .map((block) => freePlace(block, content));
  if (!kept.every((block) => block !== undefined)) return undefined;

  const children = [...(background ? [background] : []), ...laidOut, ...kept];
  return { injection, pairs, slide: { ...source.slide, children, backgroundImage: background?.id } };
}

export function transfer(items: readonly PipelineItem[]): readonly PipelineItem[] {
  return items.map((item) => {
    const transfers = (item.injections ?? []).flatMap((injection) => transferOf(item, injection) ?? []);
    return transfers.length > 0 ? { ...item, transfers } : item;
  });
}
