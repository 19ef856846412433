import { groupBy } from "lib/collections";
import type { BlockId } from "model/types";
import { typeCounts, wordsOf } from "slide-design/blocks";
import { membersOf } from "slide-design/layout-suggestions/analysis";
import { mirrorSlide } from "slide-design/layout-suggestions/pipeline/stage/enhance";
import { layoutGroups } from "slide-design/layout-suggestions/pipeline/stage/layout-groups";
import { bestFirst } from "slide-design/layout-suggestions/pipeline/stage/rank";
import type {
  PipelineItem,
  ScoredCandidate,
  SourceRecord,
  Suggestion,
  TransferPair,
} from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

type Entry = PipelineItem & { readonly scored: ScoredCandidate };

const MOST_SUGGESTIONS = 10;

const isShown = ({ scored }: Entry) => scored.excludedBy.length === 0;

function sourceInfo({ slide, semantics }: SourceRecord) {
  return {
    sourceTypeCounts: typeCounts(slide.children),
    sourceStat1: slide.children.map(wordsOf).join("").length,
    sourceStat2: semantics.userImages.size,
  };
}

/**
 * The person's blocks are the same ones in new places: links lead to them still, and what a colleague writes into one
 * at this moment isn't lost.
 */
function withSourceIds(slide: FlatSlide, pairs: readonly TransferPair[]): FlatSlide {
  const idOf = (id: BlockId) => pairs.find(({ target }) => target.id === id)?.source.id ?? id;
  const { backgroundImage } = slide;
  return {
    ...slide,
    children: slide.children.map((block) => ({ ...block, id: idOf(block.id) })),
    backgroundImage: backgroundImage && idOf(backgroundImage),
  };
}

function fromTemplate({ source, target, scored: { candidate, score } }: Entry, position: number): Suggestion {
  const {
    pairs,
    injection: { match },
  } = candidate.fill.transfer;
  const leftover = target.slide.children.filter(({ id }) => !pairs.some((pair) => pair.target.id === id));
  return {
    slide: withSourceIds(candidate.slide, pairs),
    info: {
      ...sourceInfo(source),
      position,
      suggestionScore: score,
      pairCount: pairs.length,
      templateSlideId: target.slide.id,
      mirrored: target.provenance?.variant,
      matchType: match.type,
      leftoverTypeCounts: typeCounts(leftover),
      groupSizeDifference: match.type === "group-match" ? membersOf(match.to).size - membersOf(match.from).size : 0,
      effectCounts: { images: candidate.images.length, texts: candidate.texts.length },
    },
  };
}

/** A slide of the template, and its mirrored copies. */
interface Layouts {
  readonly plain?: Entry;
  readonly mirrored: readonly Entry[];
}

function isMirrorImage({ scored: a }: Entry, { scored: b }: Entry): boolean {
  const mirrored = mirrorSlide(a.candidate.slide, "mirror-x", new Set());
  return layoutGroups([mirrored, b.candidate.slide]).length === 1;
}

/** Among equals, none follows the one that it is with its sides exchanged: the first ideas are to differ. */
function withVariety(layouts: readonly Layouts[]): readonly Layouts[] {
  const [left, ordered] = [[...layouts], [] as Layouts[]];
  while (left.length > 0) {
    const last = ordered.findLast(({ plain }) => plain && isShown(plain))?.plain;
    const score = left[0]?.plain?.scored.score;
    const next = left.findIndex(
      ({ plain }) => plain?.scored.score === score && !(last && plain && isShown(plain) && isMirrorImage(last, plain)),
    );
    ordered.push(...left.splice(Math.max(next, 0), 1));
  }
  return ordered;
}

/** One entry for each of the template's slides, each followed by its mirrored copies. */
function templateEntries(items: readonly PipelineItem[]): readonly Entry[] {
  const entries = items.flatMap((item) => (item.scoredCandidates ?? []).map((scored) => ({ ...item, scored })));
  const layouts = [...groupBy(entries, ({ target }) => target.slide.id).values()]
    .map((group): Layouts => {
      const plains = group.filter(({ target }) => !target.provenance);
      // A later entry that is excluded as the duplicate of an earlier one must not take that one's place.
      return {
        plain: plains.findLast(isShown) ?? plains.at(-1),
        mirrored: group.filter(({ target }) => target.provenance),
      };
    })
    .sort((a, b) => bestFirst(a.plain?.scored, b.plain?.scored));
  return withVariety(layouts)
    .flatMap(({ plain, mirrored }) => (plain ? [plain, ...mirrored] : mirrored))
    .filter(isShown);
}

/** Best first; the mirrored source comes last. */
export function rankedSuggestions(items: readonly PipelineItem[]): readonly Suggestion[] {
  const layouts = templateEntries(items).map(fromTemplate);
  const variations = items
    .flatMap(({ source, vary }) => (vary?.excludedBy.length === 0 ? { source, ...vary } : []))
    .sort((a, b) => b.score - a.score)
    .map(({ source, slide, type, score }, index) => ({
      slide,
      info: {
        ...sourceInfo(source),
        variant: type,
        suggestionScore: score,
        position: layouts.length + index,
        pairCount: 0,
      },
    }));
  return [...layouts, ...variations].slice(0, MOST_SUGGESTIONS);
}
