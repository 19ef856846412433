// Pairs the slide with each of the template's, as it is and rewritten as a row of like items.
import { overlaps } from "lib/geometry";
import { sanitizeRichHtml } from "model/rich-html";
import { pixelFrame } from "model/slide-size";
import type { Block, Grouping, TemplateAnnotationTable, TextBlock } from "model/types";
import { bodyOf, isParagraph } from "slide-design/blocks";
import { itemBounds } from "slide-design/group-detection/items";
import { analyzeSource, analyzeTarget, isBlank, mainSelection } from "slide-design/layout-suggestions/analysis";
import type { PipelineItem, PipelineOptions, SourceRecord, TargetRecord } from "slide-design/layout-suggestions/types";
import { blocksOf, type FlatSlide } from "slide-design/slides";

export interface PipelineInput {
  readonly sourceSlide: FlatSlide;
  readonly targetSlides: readonly FlatSlide[];
  /** The template's. A slide that isn't annotated there is no model for others. */
  readonly annotations?: TemplateAnnotationTable;
}

type Variant = { readonly slide: FlatSlide; readonly grouping: Grouping } | undefined;

/**
 * Makes a grouping in which each block is an item of its own, so its size is the number of blocks:
 * three paragraphs give a size of 3, which is later compared with the template's groups.
 */
const oneItemEach = (blocks: readonly Block[]): Grouping => new Set(blocks.map(({ id }) => new Set([id])));

/**
 * Treats the paragraphs of the main selection as a row of items without changing the slide; only
 * the grouping is new.
 */
function collectionFromParagraphs(source: SourceRecord): Variant {
  const { slide, semantics } = source;
  const paragraphs = blocksOf(slide, mainSelection(source)).filter(isParagraph);
  const bounds = itemBounds(paragraphs);
  // Paragraphs outside the main selection are left out here too, so they never stand in the way;
  // nor do decorative blocks.
  const others = slide.children.filter((block) => !isParagraph(block) && !semantics.decorative.has(block.id));
  // One paragraph makes no row, and a block lying within the common bounds means that the
  // paragraphs don't form an area of their own.
  if (paragraphs.length < 2 || others.some(({ frame }) => overlaps(frame, bounds))) return undefined;
  return { slide, grouping: oneItemEach(paragraphs) };
}

/** Of a text that is one flat list and nothing else. Ticks would be lost, so a checklist has none. */
function listItems(block: Block): readonly string[] {
  const body = sanitizeRichHtml(bodyOf(block));
  // The s flag lets the dot cross line breaks. Counting opening tags rejects nested lists, and
  // also two lists in succession, which the first pattern alone would accept.
  const isOneList = /^<[uo]l\b.*<\/[uo]l>$/s.test(body) && body.match(/<[uo]l\b/g)?.length === 1;
  if (!isOneList || body.includes("data-checked")) return [];
  const items = [...body.matchAll(/<li\b[^<>]*>(.*?)<\/li>/gs)].map(([, html = ""]) => html);
  // Items that already start with a paragraph stay as they are; bare text is wrapped, so each
  // point becomes a body with a paragraph.
  return items.map((html) => (html.startsWith("<p") ? html : `<p>${html}</p>`));
}

/**
 * Turns the points of a single bullet list into separate text blocks. It gives up when there are
 * several lists, or when the list is locked or carries a link.
 */
function explodeBulletPoints({ slide, semantics }: SourceRecord): Variant {
  const [list, another] = blocksOf(slide, semantics.bulletList);
  if (!list || another || list.lock || list.link) return undefined;
  // Ids and frames come from the index before blank points are dropped. With a blank second point,
  // the others keep the suffixes 0 and 2 and the offsets 270 and 486.
  const points = listItems(list)
    .map(
      (html, index): TextBlock => ({
        id: `${list.id}-${index}`,
        kind: "block",
        type: "text",
        textStyle: "paragraph",
        body: sanitizeRichHtml(html),
        frame: pixelFrame(480, 270 + index * 108, 960, 108),
      }),
    )
    .filter((point) => !isBlank(point));
  // Counted after the blank points are gone, so a list with one real point makes no variant.
  if (points.length < 2) return undefined;
  const children = [...points, ...slide.children.filter((block) => block !== list)];
  return { slide: { ...slide, children }, grouping: oneItemEach(points) };
}

const VARIANTS = [
  ["collection-from-paragraph-text-blocks", collectionFromParagraphs],
  ["explode-bullet-point", explodeBulletPoints],
] as const;

function variantItems(source: SourceRecord, targets: readonly TargetRecord[]): readonly PipelineItem[] {
  return VARIANTS.flatMap(([variant, rewrite]) => {
    const made = rewrite(source);
    if (!made) return [];
    // Only targets with a group of exactly as many items qualify: four points need a group of
    // four. Without such a target the rewritten slide isn't analysed at all.
    const fitting = targets.filter(({ semantics }) =>
      [...semantics.groups].some(({ size }) => size === made.grouping.size),
    );
    if (fitting.length === 0) return [];
    // One analysed record is shared by all fitting targets. Its variant name is what later tells
    // it from the plain source.
    const rewritten = { ...analyzeSource(made.slide, targets, made.grouping), variant };
    return fitting.map((target) => ({ source: rewritten, target }));
  });
}

export async function preprocess(
  { sourceSlide, targetSlides, annotations }: PipelineInput,
  { pause }: Pick<PipelineOptions, "pause">,
): Promise<readonly PipelineItem[]> {
  const targets: TargetRecord[] = [];
  for (const slide of targetSlides) {
    await pause();
    // A slide yields one target for each of its annotations, and none if the table has no entry
    // for it.
    targets.push(...[...(annotations?.slides?.[slide.id] ?? [])].map((annotation) => analyzeTarget(slide, annotation)));
  }
  if (targets.length === 0) return [];
  await pause();
  // Must follow the loop, since the source is analysed against the complete list of targets.
  const source = analyzeSource(sourceSlide, targets);
  await pause();
  // Rewritten pairings come first; then each target is paired once with the slide as it is.
  return [...variantItems(source, targets), ...targets.map((target) => ({ source, target }))];
}
