// Judges the ways in which the source's blocks could be given to the target's.
import { memoLimit } from "lib/collections/memo";
import { aspect, center, distance, inReadingOrder, normalizedArea } from "lib/geometry";
import { textStyles } from "model/theme/core";
import type { Block, BlockId, BlockType, TextBlock, TextStyleName } from "model/types";
import { bodyOf, fontSizeOf, isBulletList, isFigure, isParagraph, isText, wordsOf } from "slide-design/blocks";
import { isPhoto } from "slide-design/layout-suggestions/pipeline/stage/placing";
import type { JudgedMapping, Mapping, SourceRecord, TargetRecord } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

type Pairs<Some extends Block = Block> = readonly (readonly [from: Some, to: Some])[];

/** Characters of the body, markup included. */
const LONGEST_HEADLINE = 117;
/** Of the slide's area. */
const LEAST_DATA_AREA = 0.35;
const LARGEST_ICON = 0.02;
/** Cut to a strip that shows less, a photo tells nothing any more. */
const LEAST_OF_A_PICTURE = 0.35;

/** How much a rule's score counts; 1 */
export const ruleWeights: Readonly<Partial<Record<string, number>>> = {
  "text-style": 6,
  "text-length": 2,
  distance: 0.5,
};

/**
 * Counts only for a mapping of a single text, where there is no hierarchy to go by.
 */
const STYLE_PREFERENCE: Readonly<Record<TextStyleName, number>> = {
  "headline-big": 1,
  "headline-medium": 0.7,
  "headline-small": 0.3,
  paragraph: 0.1,
  "small-text": 0,
};
/**
 * Compared as ratios: left and justify match fully, left and center give 0.75, left and right 0.6.
 */
const ALIGNMENT_RANK = { left: 3, justify: 3, center: 4, right: 5 } as const;

/**
 * The test for equality comes first because 0 against 0 would otherwise give NaN. Lengths of 40
 * and 80 give 0.5.
 */
const similarity = (a: number, b: number) => (a === b ? 1 : Math.min(a, b) / Math.max(a, b));
/**
 * Nothing to compare counts as a full match, so a mapping without texts isn't marked down by the
 * text rules.
 */
const mean = (values: readonly number[]) => (values.length ? values.reduce((a, b) => a + b) / values.length : 1);
const isLarge = (text: TextBlock) => textStyles.indexOf(text.textStyle) < 2;
const isIcon = ({ frame }: Block) => normalizedArea(frame) < LARGEST_ICON;

function styleSimilarity(a: TextBlock, b: TextBlock): number {
  // Each trait falls back to a number above 0 where it is unset, so that the ratio means
  // something: italic against upright is 1 to 2, or 0.5.
  const traits = [
    (text: TextBlock) => text.fontWeight ?? 1,
    (text: TextBlock) => textStyles.length + 1 - textStyles.indexOf(text.textStyle),
    (text: TextBlock) => (text.fontStyle === "italic" ? 2 : 1),
    (text: TextBlock) => ALIGNMENT_RANK[text.textAlign ?? "left"],
  ];
  return mean(traits.map((trait) => similarity(trait(a), trait(b))));
}

/** The ranks of a type's blocks. */
function readingOrder(slide: FlatSlide, type: BlockType): ReadonlyMap<BlockId, number> {
  const ordered = inReadingOrder(slide.children.filter((block) => block.type === type));
  return new Map(ordered.map(({ id }, rank) => [id, rank]));
}

function readingOrderRule(source: FlatSlide, target: FlatSlide, type: BlockType) {
  const [ranks, places] = [readingOrder(source, type), readingOrder(target, type)];
  return (pairs: Pairs) => {
    // A block of another type has no rank here, and the NaN that results becomes 0. So the rule
    // for texts ignores pairs of images, and the other way round.
    const shifts = pairs.map(
      ([from, to]) => (ranks.get(from.id) ?? Number.NaN) - (places.get(to.id) ?? Number.NaN) || 0,
    );
    // Squares keep shifts in opposite directions from cancelling out: two texts that trade
    // neighbouring places give 1 / (1 + 2), about 0.33.
    return 1 / (1 + shifts.reduce((sum, shift) => sum + shift ** 2, 0));
  };
}

/** A place made for a figure takes no sentence, one for a label no paragraph, one for an icon no photo. */
function suitsPlace(from: Block, to: Block): boolean {
  if (from.type === "image" && to.type === "image")
    return (
      (!isIcon(to) || isIcon(from)) &&
      (!isPhoto(from) || similarity(aspect(from.frame), aspect(to.frame)) > LEAST_OF_A_PICTURE)
    );
  // Between shapes, either both bear words or neither does.
  if (from.type === "shape") return to.type !== "shape" || !wordsOf(from) === !wordsOf(to);
  if (!isText(from) || !isText(to)) return !isIcon(to) || isIcon(from);
  const [length, room] = [wordsOf(from).length, wordsOf(to).length];
  const isLabel = to.textStyle === "small-text" && room < 50;
  if (isBulletList(from) && (isLabel || to.textAlign === "right")) return false;
  // Both limits must be passed: 100 characters are refused by a label that held 20, but 50 are
  // accepted by one that held 10. Infinity means that other styles refuse nothing for its length.
  if (length > 3 * room && length > (isLabel ? 60 : to.textStyle === "headline-small" ? 160 : Infinity)) return false;
  return !isFigure(to) || isFigure(from);
}

/** What was set larger doesn't become the smaller, and a headline stays one. */
function keepsHierarchy(texts: Pairs<TextBlock>, source: FlatSlide, target: FlatSlide): boolean {
  const sizes = texts.map(([from, to]) => [fontSizeOf(from, source.theme), fontSizeOf(to, target.theme)] as const);
  // Sizes within 15% of each other count as equal. Texts of 40 and 30 that would become 20 and 24
  // are refused, while 32 and 30 may trade ranks.
  const isInverted = sizes.some(([was, is]) => sizes.some(([other, otherIs]) => was > other * 1.15 && is < otherIs));
  return !isInverted && !texts.some(([from, to]) => isLarge(from) && isParagraph(to));
}

function breaksRule({ semantics }: SourceRecord, { slide }: TargetRecord, from: Block, to: Block): boolean {
  const isListPlace = isText(to) && isParagraph(to) && to.textAlign !== "center";
  // One such pair is enough to cost the whole mapping its score. A background's place takes no
  // image that is among userImages, and a chart or table needs at least 35% of the slide.
  return (
    (semantics.bulletList.has(from.id) && !isListPlace) ||
    (to.id === slide.backgroundImage && (from.type !== "image" || semantics.userImages.has(from.id))) ||
    ((from.type === "chart" || from.type === "table") && normalizedArea(to.frame) < LEAST_DATA_AREA) ||
    (isText(from) && isText(to) && bodyOf(from).length > LONGEST_HEADLINE && isLarge(to))
  );
}

/** Nothing for a mapping that isn't worth judging. */
function judge(source: SourceRecord, target: TargetRecord): (mapping: Mapping) => JudgedMapping | undefined {
  const [sources, targets] = [source, target].map(
    ({ slide }) => new Map(slide.children.map((block) => [block.id, block])),
  );
  const textOrder = readingOrderRule(source.slide, target.slide, "text");
  const imageOrder = readingOrderRule(source.slide, target.slide, "image");
  // Whether a place suits a block doesn't depend on the rest of the mapping, so the answer is kept
  // and shared by the many candidates that repeat the same pairs.
  const placesFor = memoLimit((from: Block) => new Set(target.slide.children.filter((to) => suitsPlace(from, to))), 32);
  return (mapping) => {
    // Pairs whose block is missing on either slide are left out of the judgement.
    const pairs: Pairs = mapping.flatMap(({ from, to }) => {
      const [block, place] = [sources?.get(from), targets?.get(to)];
      return block && place ? [[block, place] as const] : [];
    });
    const texts = pairs.filter((pair): pair is Pairs<TextBlock>[number] => pair.every(isText));
    const isSuited = pairs.every(([from, to]) => (placesFor(from) as ReadonlySet<Block>).has(to));
    if (!isSuited || !keepsHierarchy(texts, source.slide, target.slide)) return undefined;
    const [only] = pairs.length === 1 ? texts : [];
    // Most of these lie between 0 and 1, with 1 the best. Centres 0.5 apart give a distance score
    // of 1 / 1.5, about 0.67.
    const ruleScores = {
      distance: 1 / (1 + mean(pairs.map(([from, to]) => distance(center(from.frame), center(to.frame))))),
      ...(only &&
        bodyOf(only[0]).length <= LONGEST_HEADLINE && { "single-text-style": STYLE_PREFERENCE[only[1].textStyle] }),
      "reading-order-text": textOrder(pairs),
      "reading-order-image": imageOrder(pairs),
      "text-length": mean(texts.map(([from, to]) => similarity(bodyOf(from).length, bodyOf(to).length))),
      "text-style": mean(texts.map(([from, to]) => styleSimilarity(from, to))),
    };
    // Without a score the mapping can't be chosen, but it stays among the judged ones with its
    // separate rule scores.
    if (pairs.some(([from, to]) => breaksRule(source, target, from, to))) return { mapping, ruleScores };
    // The sum isn't divided by the weights, so scores compare well only between mappings of the
    // same blocks.
    const score = Object.entries(ruleScores).reduce((sum, [rule, value]) => sum + (ruleWeights[rule] ?? 1) * value, 0);
    return { mapping, ruleScores, score };
  };
}

export interface Selection {
  readonly best: readonly Mapping[];
  readonly judged: readonly JudgedMapping[];
}

/** The best few, and how each was judged. */
export function selectMappings(
  source: SourceRecord,
  target: TargetRecord,
  count: number,
  candidates: readonly Mapping[],
): Selection {
  const judged = candidates.length > 0 ? candidates.map(judge(source, target)).filter((one) => one !== undefined) : [];
  // Filtering makes a copy, so sorting leaves the judged list in the order of the candidates.
  const valid = judged.filter(({ score }) => score !== undefined).sort((a, b) => (b.score ?? 0) - (a.score ?? 0));
  return { best: valid.slice(0, count).map(({ mapping }) => mapping), judged };
}
