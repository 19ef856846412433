// Which of the source's blocks may go to which of the target's, by their types.
import { groupBy } from "lib/collections";
import { isEqual } from "lib/equal";
import type { Block, BlockId, BlockType, Grouping } from "model/types";
import { type TypeCounts, typeCounts } from "slide-design/blocks";
import { mainSelection, membersOf, secondSelection } from "slide-design/layout-suggestions/analysis";
import { changeCount, totalCount, transitionSteps } from "slide-design/layout-suggestions/pipeline/stage/transitions";
import type { Match, PipelineItem, SlideRecord, StepsMatch, TypeGroup } from "slide-design/layout-suggestions/types";
import { blocksOf } from "slide-design/slides";

type Ids = ReadonlySet<BlockId>;

/**
 * Applies to each group by itself, not to their product.
 */
const MOST_PERMUTATIONS = 150;

/** What an item of the target may have beyond one of the source. An item more would stay empty, so no rule adds one. */
const GROUP_RULES: readonly TypeCounts[] = [
  {},
  { text: 1 },
  { image: 1 },
  { shape: 1 },
  { text: 2 },
  { text: 1, image: 1 },
  { text: 1, shape: 1 },
  { text: 2, image: 1 },
];

function idsOfTypes(blocks: readonly Block[], types: readonly BlockType[]): Ids {
  return new Set(blocks.filter(({ type }) => types.includes(type)).map(({ id }) => id));
}

export function sameTypeGroups(from: readonly Block[], to: readonly Block[]): readonly TypeGroup[] {
  // A type that the target lacks gets no group, so its blocks can be placed only through a type
  // edit.
  return [...new Set(from.map(({ type }) => type))]
    .map((type) => ({ type, from: idsOfTypes(from, [type]), to: idsOfTypes(to, [type]) }))
    .filter((group) => group.to.size > 0);
}

function permutations({ from, to }: TypeGroup): number {
  let count = 1;
  // Two sources for four targets give 4 * 3 = 12. With more sources than targets the count stops
  // once the targets run out: five for three give 6.
  for (let taken = 0; taken < Math.min(from.size, to.size); taken++) count *= to.size - taken;
  return count;
}

function stepsMatch({ source, target }: PipelineItem, from: Ids, to: Ids): StepsMatch | undefined {
  const [sources, targets] = [blocksOf(source.slide, from), blocksOf(target.slide, to)];
  const path = transitionSteps(typeCounts(sources), typeCounts(targets), { maxDepth: 10 });
  if (!path) return undefined;
  // Edits that start from the same type share one group. If one text is to become a shape and
  // another an image, all texts of the selection may go to any of its shapes or images.
  const edits = groupBy(
    path.filter((step) => step.transition === "block-type-edit"),
    (edit) => edit.from,
  );
  const typeEditGroups = [...edits].map(([type, steps]) => ({
    type,
    from: idsOfTypes(sources, [type]),
    to: idsOfTypes(
      targets,
      steps.map((step) => step.to),
    ),
  }));
  const same = sameTypeGroups(sources, targets);
  // Only noted here; the match is still returned, and the inject stage passes over it. Five for
  // five has 120 and is within the limit, three for seven has 210 and isn't.
  const tooManyPermutations = [...typeEditGroups, ...same].some((group) => permutations(group) > MOST_PERMUTATIONS);
  return { from, to, path, typeEditGroups, sameTypeGroups: same, tooManyPermutations };
}

function combinedMatch(item: PipelineItem): Match | undefined {
  const main = stepsMatch(item, mainSelection(item.source), mainSelection(item.target));
  // The second selections are compared only if the main ones match. If they don't match
  // themselves, others stays undefined and the match still stands.
  const others = main && stepsMatch(item, secondSelection(item.source), secondSelection(item.target));
  return main && { type: "transition-steps-match", main, others };
}

/**
 * The first item speaks for the whole grouping; an empty grouping counts no blocks.
 */
function itemCounts({ slide }: SlideRecord, [first = new Set()]: Grouping): TypeCounts {
  return typeCounts(blocksOf(slide, first));
}

function groupRule({ source, target }: PipelineItem, from: Grouping, to: Grouping): TypeCounts | undefined {
  if (from.size !== to.size) return undefined;
  const [start, goal] = [itemCounts(source, from), itemCounts(target, to)];
  const applied = (rule: TypeCounts) =>
    Object.entries(rule).reduce((counts, [type, by]) => changeCount(counts, type as BlockType, by), start);
  // Rules are tried in order, so an identical item wins with {}. One text against two texts and an
  // image fits { text: 1, image: 1 }.
  return GROUP_RULES.find((rule) => isEqual(applied(rule), goal));
}

function groupMatch(item: PipelineItem): Match | undefined {
  const { source, target } = item;
  // The first pair of groups that fits is taken, even if a later one would need fewer steps.
  const [pair] = [...source.semantics.matchGroups].flatMap((from) =>
    [...target.semantics.matchGroups].flatMap((to) => {
      const rule = groupRule(item, from, to);
      return rule ? { from, to, steps: totalCount(rule) } : [];
    }),
  );
  if (!pair) return undefined;
  const members = membersOf(pair.from);
  const types = blocksOf(source.slide, members).map(({ type }) => type);
  // Only blocks of a type that the source's group has count as used. If its items hold nothing but
  // texts, an extra image in the target's items stays available to the rest.
  const taken = idsOfTypes(blocksOf(target.slide, membersOf(pair.to)), types);
  const except = (ids: Ids, gone: Ids) => new Set([...ids].filter((id) => !gone.has(id)));
  const rest = stepsMatch(item, except(mainSelection(source), members), except(mainSelection(target), taken));
  // A group match needs the remaining blocks to match as well.
  return rest && { type: "group-match", ...pair, rest };
}

export function match(items: readonly PipelineItem[]): readonly PipelineItem[] {
  return items.map((item) => {
    const matches = [combinedMatch(item), groupMatch(item)].filter((one) => one !== undefined);
    return matches.length > 0 ? { ...item, matches } : item;
  });
}
