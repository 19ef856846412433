// Moves the content into the target's blocks, and clears away the template's sample content.
import { isEqual } from "lib/equal";
import { maxX, minX, normalizedArea, overlaps } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { Block, ResolvedBlock } from "model/types";
import { isText, wordsOf } from "slide-design/blocks";
import { isBlank, secondSelection } from "slide-design/layout-suggestions/analysis";
import { isPhoto, transferPair } from "slide-design/layout-suggestions/pipeline/stage/placing";
import type { Injection, PipelineItem, TargetRecord, Transfer } from "slide-design/layout-suggestions/types";
import { type FlatSlide, idsWhere } from "slide-design/slides";

/** Of the slide's area. */
const LARGEST_ICON = 0.02;

const isPicture = ({ type, frame }: Block) => type === "image" && normalizedArea(frame) >= LARGEST_ICON;

/** An empty column or a sample drawing would spoil the idea. One sample photo may stand in for a picture to come. */
function leavesGaps({ semantics, items, slide, slideType }: TargetRecord, placed: ReadonlyMap<string, Block>): boolean {
  const left = slide.children.filter(({ id }) => semantics.main.has(id) && !placed.has(id));
  const samples = left.filter(isPicture);
  const hasOwnPicture = [...placed.values()].some(({ type }) => type !== "text" && type !== "shape");
  const columns = [...semantics.matchGroups].flatMap((grouping) => items.get(grouping) ?? []);
  return (
    columns.some(({ ids }) => !ids.some((id) => placed.has(id))) ||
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

  const stays = (block: Block) => target.semantics.decorative.has(block.id) || (!isText(block) && !wordsOf(block));
  const laidOut = target.slide.children
    .filter(({ id }) => id !== target.slide.backgroundImage || placed.has(id))
    .flatMap((block) => placed.get(block.id) ?? (stays(block) ? block : []));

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
