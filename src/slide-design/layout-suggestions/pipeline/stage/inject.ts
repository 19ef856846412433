// Decides block by block what goes where, within what a match allows.
import type { BlockId } from "model/types";
import { membersOf } from "slide-design/layout-suggestions/analysis";
import { type Selection, selectMappings } from "slide-design/layout-suggestions/pipeline/stage/mapping-rules";
import { sameTypeGroups } from "slide-design/layout-suggestions/pipeline/stage/match";
import type {
  GroupItem,
  Injection,
  Mapping,
  Match,
  PipelineItem,
  StepsMatch,
  TypeGroup,
} from "slide-design/layout-suggestions/types";
import { blocksOf } from "slide-design/slides";

type MatchOf<Type extends Match["type"]> = Extract<Match, { readonly type: Type }>;

/**
 * Five sources for five targets already have 120 mappings; a larger group gets none at all.
 */
const LARGEST_GROUP = 5;
/** The groups' mappings multiply: five texts, five pictures and five shapes have 1.7 million. */
const MOST_COMBINATIONS = 250;

/** Every way to give each source a target of its own. */
function fullMappings(from: ReadonlySet<BlockId>, to: ReadonlySet<BlockId>): readonly Mapping[] {
  // An empty result means that the group has nothing to offer, and candidateMappings leaves it out
  // of the product.
  if (from.size === 0 || from.size > LARGEST_GROUP) return [];
  const extended = (mapping: Mapping, source: BlockId) =>
    [...to].filter((id) => !mapping.some((pair) => pair.to === id)).map((id) => [...mapping, { from: source, to: id }]);
  // Starts from one empty mapping and lengthens each by one source at a time: two sources and
  // three targets give 3, then 6. With fewer targets than sources the last step finds nothing
  // free, and the result is empty.
  return [...from].reduce<readonly Mapping[]>((all, source) => all.flatMap((one) => extended(one, source)), [[]]);
}

function combineMappings(a: readonly Mapping[], b: readonly Mapping[]): readonly Mapping[] {
  // An empty side must not wipe out the other, as a plain product would. The result may therefore
  // cover only some of the blocks, which is why the callers compare its length with the block
  // count.
  if (a.length === 0 || b.length === 0) return [...a, ...b];
  return a.flatMap((first) => b.map((second) => [...first, ...second]));
}

const select = ({ source, target }: PipelineItem, count: number, candidates: readonly Mapping[]) =>
  selectMappings(source, target, count, candidates);

/** Groups of different types may offer the same place. */
const isOneToOne = (mapping: Mapping) => new Set(mapping.map(({ to }) => to)).size === mapping.length;

/** Every way to give all groups their places, or the better ones of each when they are too many. */
function candidateMappings(item: PipelineItem, groups: readonly TypeGroup[]): readonly Mapping[] {
  const all = groups.map(({ from, to }) => fullMappings(from, to)).filter(({ length }) => length > 0);
  // The root spreads the limit evenly: three groups get 6 mappings each, 216 together, and two get
  // 15 each, 225 together. Without groups the share is infinite but isn't used, since the product
  // is then 1.
  const share = Math.floor(MOST_COMBINATIONS ** (1 / all.length));
  const isTooMany = all.reduce((product, { length }) => product * length, 1) > MOST_COMBINATIONS;
  const cut = isTooMany ? all.map((mappings) => select(item, share, mappings).best) : all;
  return cut.reduce(combineMappings, []).filter(isOneToOne);
}

const groupMappings = (item: PipelineItem, count: number, groups: readonly TypeGroup[]) =>
  select(item, count, candidateMappings(item, groups));

/** Blocks that change their type choose first. */
function matchMappings(item: PipelineItem, steps: StepsMatch): Selection {
  // The three best are judged a second time to pick one, so the judgements kept here cover three
  // mappings at most.
  const edited = select(item, 1, groupMappings(item, 3, steps.typeEditGroups).best);
  const used = edited.best.flat();
  // What the type changes have used is taken from both sides, so that no block is given away
  // twice. A group left without sources yields no mappings and drops out.
  const left = (group: TypeGroup, side: "from" | "to") =>
    new Set([...group[side]].filter((id) => !used.some((pair) => pair[side] === id)));
  const rest = steps.sameTypeGroups.map((group) => ({ ...group, from: left(group, "from"), to: left(group, "to") }));
  const same = groupMappings(item, 1, rest);
  return { best: combineMappings(edited.best, same.best), judged: [...edited.judged, ...same.judged] };
}

/**
 * Mappings that broke a rule have no score and count as 0, as does an empty list.
 */
const bestScore = ({ judged }: Selection) => Math.max(0, ...judged.map(({ score = 0 }) => score));

function stepsInjections(item: PipelineItem, match: MatchOf<"transition-steps-match">): readonly Injection[] {
  const partial = matchMappings(item, match.main);
  // The joined mapping is judged again as a whole, because rules such as the hierarchy of sizes
  // compare pairs from both halves.
  const full = select(item, 1, partial.best);
  const others = match.others ? select(item, 1, matchMappings(item, match.others).best).best : [];
  const alternatives = { full: full.judged, partial: partial.judged };
  const blockCount = match.main.from.size + (match.others?.from.size ?? 0);
  // A mapping that places three of four blocks is dropped here.
  return combineMappings(full.best, others)
    .filter(({ length }) => length === blockCount && match.main.from.size > 0)
    .map((mapping) => ({ match, mapping, score: bestScore(full), alternatives }));
}

/** The block that is in an item what this one is in its model. */
function counterpart(id: BlockId, model: GroupItem, item: GroupItem): BlockId | undefined {
  const index = model.ids.indexOf(id);
  const isAlike = (kinds: GroupItem["kinds"]) => (_: unknown, at: number) => kinds[at] === model.kinds[index];
  // Counts the blocks of the same kind that come before this one. In a model of text, image, text
  // the last block has rank 1, so it corresponds to an item's second text, wherever that stands.
  const rank = model.ids.slice(0, index).filter(isAlike(model.kinds)).length;
  return item.ids.filter(isAlike(item.kinds))[rank];
}

/** All items are filled the same way: a row in which one label is set as running text looks like a mistake. */
function itemMappings(item: PipelineItem, match: MatchOf<"group-match">): readonly Mapping[] {
  const [sources, targets] = [item.source.items.get(match.from) ?? [], item.target.items.get(match.to) ?? []];
  const [[source], [target]] = [sources, targets];
  if (!source || !target) return [];
  const blocks = [
    blocksOf(item.source.slide, new Set(source.ids)),
    blocksOf(item.target.slide, new Set(target.ids)),
  ] as const;
  // Mappings are worked out between the first items only, then repeated for the others. A pair
  // without a counterpart is left out, which makes the mapping too short for the length check in
  // groupInjections.
  return candidateMappings(item, sameTypeGroups(...blocks)).map((model) =>
    sources.flatMap((one, index) =>
      model.flatMap((pair) => {
        const from = counterpart(pair.from, source, one);
        const to = counterpart(pair.to, target, targets[index] ?? target);
        return from && to ? { from, to } : [];
      }),
    ),
  );
}

function groupInjections(item: PipelineItem, match: MatchOf<"group-match">): readonly Injection[] {
  const pairs = select(item, 1, itemMappings(item, match)).best;
  if (pairs.length === 0) return [];
  // The group's winner is judged once more together with the remaining blocks. The two block
  // counts can be added because match.rest was built without the group's members.
  const chosen = select(item, 1, combineMappings(pairs, matchMappings(item, match.rest).best));
  const blockCount = membersOf(match.from).size + match.rest.from.size;
  return chosen.best
    .filter(({ length }) => length === blockCount)
    .map((mapping) => ({ match, mapping, score: bestScore(chosen) }));
}

/** Only mappings that leave none of the source's blocks behind. */
function injectionsOf(item: PipelineItem): readonly Injection[] {
  const matches = item.matches ?? [];
  const grouped = matches.filter((one) => one.type === "group-match").filter(({ rest }) => !rest.tooManyPermutations);
  // One usable group match is enough to pass over the step matches, even if it leads to no
  // injection.
  if (grouped.length > 0) return grouped.flatMap((match) => groupInjections(item, match));
  return matches
    .filter((one) => one.type === "transition-steps-match")
    .filter(({ main, others }) => !main.tooManyPermutations && !others?.tooManyPermutations)
    .flatMap((match) => stepsInjections(item, match));
}

export function inject(items: readonly PipelineItem[]): readonly PipelineItem[] {
  return items.map((item) => {
    const injections = injectionsOf(item);
    // An item without injections goes on without the field, not with an empty list.
    return injections.length > 0 ? { ...item, injections } : item;
  });
}
