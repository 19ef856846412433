// The roles of a slide's blocks. A template's slide has them annotated; those of the person's slide are inferred.

import { isEqual } from "lib/equal";
import { distance, minY, overlaps } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { Block, BlockId, Grouping, TemplateAnnotation } from "model/types";
import { blockFeatures, blockKind, isBulletList, isParagraph, isText, wordsOf } from "slide-design/blocks";
import { blockTypeHeuristics } from "slide-design/classifiers/block/decoration";
import { detectGroups, expandArchetype, groupItems } from "slide-design/group-detection/core";
import { cornerOrder, itemBounds } from "slide-design/group-detection/items";
import type {
  GroupItem,
  Semantics,
  SlideRecord,
  SourceRecord,
  TargetRecord,
} from "slide-design/layout-suggestions/types";
import { blocksOf, type FlatSlide, idsWhere } from "slide-design/slides";

/**
 * Leaves room for rounding only: two blocks must agree in practically all of their features.
 */
const ALIKE = 0.001;
/** No template's slide has room for more, and looking for groups among them would hold the page. */
const MOST_GROUPED_BLOCKS = 30;

/**
 * A block that occurs in several items counts once, which matters where groupings are compared by
 * the size of this set.
 */
export const membersOf = (grouping: Grouping): ReadonlySet<BlockId> =>
  new Set([...grouping].flatMap((ids) => [...ids]));

const looksLike = (block: Block, other: Block) => distance(blockFeatures(block), blockFeatures(other)) <= ALIKE;

/** A text box or a picture's place that nothing was put into. */
export const isBlank = (block: Block) => (isText(block) ? !wordsOf(block) : block.type === "image" && !block.url);

/** What is laid out anew. Headers and footers take their own way, and what is locked stays where it is. */
export function mainSelection({ slide, semantics: { main, decorative } }: SlideRecord): ReadonlySet<BlockId> {
  // `main` of a source still contains its decoration, so taking `decorative` away here is needed
  // and not a repetition.
  return idsWhere(
    slide,
    (block) => main.has(block.id) && !decorative.has(block.id) && !isBlank(block) && !isLocked(block),
  );
}

export function secondSelection({ slide, semantics: { headers, footer } }: SlideRecord): ReadonlySet<BlockId> {
  return idsWhere(slide, (block) => (headers.has(block.id) || footer.has(block.id)) && !isLocked(block));
}

/**
 * The map's keys are the grouping objects themselves. A lookup needs the very same Set, as an
 * equal copy finds nothing.
 */
function resolveItems(slide: FlatSlide, { groups, matchGroups }: Semantics): SlideRecord["items"] {
  const itemOf = (ids: readonly BlockId[]): GroupItem => {
    // Going through the ids and not the children keeps the corner order that `groupItems` gave
    // them, so `kinds` can be compared position by position.
    const blocks = ids.flatMap((id) => slide.children.filter((block) => block.id === id));
    return { ids, frame: itemBounds(blocks), kinds: blocks.map(blockKind) };
  };
  return new Map([...groups, ...matchGroups].map((one) => [one, groupItems(one, slide.children).map(itemOf)]));
}

/**
 * Items that lose all their blocks vanish, and a grouping left with fewer than two items goes too,
 * as nothing repeats in it any more. Three cards of which one keeps its blocks give no grouping;
 * two such cards still do.
 */
function narrowed(groups: ReadonlySet<Grouping>, keeps: (id: BlockId) => boolean): ReadonlySet<Grouping> {
  const itemsOf = (grouping: Grouping) =>
    new Set([...grouping].map((ids) => new Set([...ids].filter(keeps))).filter(({ size }) => size > 0));
  return new Set([...groups].map(itemsOf).filter(({ size }) => size > 1));
}

export function analyzeTarget(slide: FlatSlide, annotation: TemplateAnnotation): TargetRecord {
  const none = new Set<never>();
  const { decorative = none, headers = none, footer = none, groups = none, slideType = none } = annotation;
  // Whatever the annotation gives no other role is main, so a slide without annotations is main
  // throughout.
  const main = idsWhere(
    slide,
    ({ id }) => ![decorative, headers, footer].some((ids: ReadonlySet<BlockId>) => ids.has(id)),
  );
  const matchGroups = narrowed(groups, (id) => main.has(id));
  const semantics = {
    main,
    decorative,
    headers,
    footer,
    groups,
    matchGroups,
    bulletList: idsWhere(slide, isBulletList),
  };
  return { slide, semantics, slideType, items: resolveItems(slide, semantics) };
}

function blocksInRole(targets: readonly TargetRecord[], role: "decorative" | "headers" | "footer") {
  return targets.flatMap(({ slide, semantics }) => blocksOf(slide, semantics[role]));
}

/** Small print on the line where the template has its own. */
function runningTexts(slide: FlatSlide, models: readonly Block[]): ReadonlySet<BlockId> {
  // One model on the line is enough, and without models no block qualifies. Lines at 0.925 and
  // 0.94 count as the same, 0.925 and 0.95 don't.
  const isOnLine = (block: Block) => models.some(({ frame }) => Math.abs(minY(frame) - minY(block.frame)) < 0.02);
  return idsWhere(slide, (block) => isParagraph(block) && !isBlank(block) && isOnLine(block));
}

/** What has come with a template's slide, or has the looks of it. Other words and pictures never count. */
function decorationOf(slide: FlatSlide, targets: readonly TargetRecord[]): ReadonlySet<BlockId> {
  const ornaments = blocksInRole(targets, "decorative");
  // Rounding hides tiny differences in the last two features: 0.1234 and 0.1231 both become 0.123.
  const size = (block: Block) => [
    blockKind(block),
    ...blockFeatures(block)
      .slice(-2)
      .map((side) => side.toFixed(3)),
  ];
  // Pictures are told by their address alone, so a resized copy still counts. Other blocks need
  // the same type, words, kind and rounded size, which keeps a text that was rewritten from
  // passing for an ornament.
  const isCopy = (block: Block, ornament: Block) =>
    block.type === "image"
      ? ornament.type === "image" && ornament.url === block.url
      : block.type === ornament.type && wordsOf(block) === wordsOf(ornament) && isEqual(size(block), size(ornament));
  return idsWhere(
    slide,
    (block) =>
      block.id === slide.backgroundImage ||
      blockTypeHeuristics({ block, slide }).result ||
      (!block.link && ornaments.some((ornament) => isCopy(block, ornament))),
  );
}

/** The largest grouping that starts from blocks which lie where an item of one of the targets does. */
function templateGuidedGroup(slide: FlatSlide, targets: readonly TargetRecord[], decorative: ReadonlySet<BlockId>) {
  // Each annotated item serves as a stencil: the blocks it overlaps become an archetype if they
  // have the same kinds in the same order. Every archetype is then expanded over the whole slide,
  // and the grouping that covers the most blocks wins.
  const blocks = slide.children.filter(({ id }) => id !== slide.backgroundImage);
  const archetypes = new Map<string, readonly BlockId[]>();
  for (const target of targets) {
    for (const { ids, frame, kinds } of [...target.semantics.groups].flatMap((one) => target.items.get(one) ?? [])) {
      const models = blocksOf(target.slide, new Set(ids));
      // Decoration under the stencil would spoil the comparison of kinds, so it is left out,
      // unless it looks like a block of the annotated item and thus belongs there.
      const there = blocks
        .filter((block) => overlaps(block.frame, frame))
        .filter((block) => !decorative.has(block.id) || models.some((model) => looksLike(block, model)));
      const ordered = cornerOrder(there);
      const found = ordered.map(({ id }) => id);
      // Keyed by the joined ids, so the same blocks found through several targets are expanded
      // only once.
      if (isEqual(ordered.map(blockKind), kinds)) archetypes.set(found.join(), found);
    }
  }
  // `flatMap` flattens arrays but not Sets, so a grouping stays whole while undefined drops out.
  const groupings = [...archetypes.values()].flatMap((ids) => expandArchetype(ids, blocks) ?? []);
  return groupings.filter(({ size }) => size > 1).sort((a, b) => membersOf(b).size - membersOf(a).size)[0];
}

function findGrouping(slide: FlatSlide, targets: readonly TargetRecord[], decorative: ReadonlySet<BlockId>) {
  // The limit counts all children, the background picture included, and also rules out the guided
  // search.
  if (slide.children.length > MOST_GROUPED_BLOCKS) return undefined;
  // The template's own annotations come first; detection from the blocks alone is the fallback.
  const guided = templateGuidedGroup(slide, targets, decorative);
  if (guided) return { grouping: guided, groupsFrom: "annotations" } as const;
  const detected = detectGroups(slide);
  return detected && ({ grouping: detected, groupsFrom: "group-detection" } as const);
}

/** `grouping`: known already, and not looked for. */
export function analyzeSource(slide: FlatSlide, targets: readonly TargetRecord[], grouping?: Grouping): SourceRecord {
  const decorative = decorationOf(slide, targets);
  const headers = runningTexts(slide, blocksInRole(targets, "headers"));
  const footer = runningTexts(slide, blocksInRole(targets, "footer"));
  // Unlike in `analyzeTarget`, decoration stays in `main`; `mainSelection` takes it out later.
  const main = idsWhere(slide, ({ id }) => !headers.has(id) && !footer.has(id));
  const found = grouping ? { grouping, groupsFrom: undefined } : findGrouping(slide, targets, decorative);
  // `new Set(undefined)` is empty, so a slide without a grouping gets no groups.
  const groups = new Set(found && [found.grouping]);
  const roles = {
    main,
    decorative,
    headers,
    footer,
    groups,
    matchGroups: groups,
    bulletList: idsWhere(slide, isBulletList),
  };
  // `mainSelection` reads just the slide, `main` and `decorative`, so the empty items do no harm.
  // It has to run before the groups are narrowed, because its result decides which blocks they
  // keep.
  const content = mainSelection({ slide, semantics: roles, items: new Map() });

  const urlsOf = (blocks: readonly Block[]) => blocks.flatMap((block) => (block.type === "image" && block.url) || []);
  // Pictures that the targets bring along are samples; an address found in none of them is taken
  // for the person's own.
  const samples = new Set(urlsOf(targets.flatMap((target) => target.slide.children)));
  const ornaments = new Set(urlsOf(blocksInRole(targets, "decorative")));
  const semantics = {
    ...roles,
    matchGroups: narrowed(groups, (id) => content.has(id)),
    userImages: idsWhere(slide, (block) => urlsOf([block]).some((url) => !samples.has(url))),
    groupsFrom: found?.groupsFrom,
  };
  // Every other picture is mapped to a place, and would be there twice.
  const images = urlsOf(slide.children.filter(({ id }) => id === slide.backgroundImage)).filter(
    (url) => !ornaments.has(url),
  );
  // Resolved only now, since the items must be keyed by the narrowed groupings made just above.
  return { slide, semantics, images, items: resolveItems(slide, semantics) };
}
