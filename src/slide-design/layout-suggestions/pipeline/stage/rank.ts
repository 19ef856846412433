// Scores the candidates, and sorts out those that don't fit or bring nothing new.
import { offset } from "lib/geometry";
import type { Block, BlockId } from "model/types";
import { blockKind, isBulletList, isFigure, isQuote, wordsOf } from "slide-design/blocks";
import { layoutGroups } from "slide-design/layout-suggestions/pipeline/stage/layout-groups";
import type {
  Candidate,
  Match,
  PipelineItem,
  ScoredCandidate,
  TargetRecord,
} from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

function stepsOf(match: Match): number {
  if (match.type === "group-match") return match.steps + match.rest.path.length;
  return match.main.path.length + (match.others?.path.length ?? 0);
}

/** How well the content suits its places and the kind of slide that they are on. */
function suitability({ fill, textFitting }: Candidate, target: TargetRecord): number {
  const { slide, semantics, slideType, provenance } = target;
  const { injection, pairs } = fill.transfer;
  const isOfType = (...types: readonly string[]) => types.some((type) => slideType?.has(type));
  const isTaken = (id: BlockId) => fill.imageFills.has(id) || pairs.some((pair) => pair.target.id === id);
  const isWordy = pairs.some(({ source }) => wordsOf(source).length > 80 || isBulletList(source));
  const shrinking = textFitting.report.resizeAttempts.flatMap(({ failedAttempts }) => failedAttempts).length;
  const points = [
    [2, pairs.some(({ source, target }) => isQuote(source) && isQuote(target))],
    [2, isOfType("big-number") && pairs.some(({ source }) => isFigure(source))],
    [-1.5, isWordy && isOfType("title", "divider", "closing")],
    [-1, pairs.some(({ source, target }) => source.type !== target.type)],
    // What makes the template this one, before the plain layouts that every template has.
    [0.5, semantics.decorative.size > 0],
    [-0.5, provenance !== undefined],
    [-1.5, slide.children.some(({ id, type }) => type === "image" && semantics.main.has(id) && !isTaken(id))],
  ] as const;
  return points.reduce((sum, [worth, applies]) => sum + (applies ? worth : 0), injection.score - 0.1 * shrinking);
}

/** But for what a text above, which has become longer or shorter, has pushed down or let up. */
function isInPlace(a: Block, b: Block): boolean {
  const [across, down] = offset(a.frame, b.frame);
  return blockKind(a) === blockKind(b) && Math.abs(across) < 0.01 && Math.abs(down) < 0.1;
}

function isSameLayout(a: FlatSlide, b: FlatSlide): boolean {
  const keepsPlaces =
    a.children.length === b.children.length &&
    a.children.every((one) => b.children.some((other) => isInPlace(one, other)));
  return keepsPlaces || layoutGroups([a, b]).length === 1;
}

function scoreCandidate({ source, target }: PipelineItem, candidate: Candidate): ScoredCandidate {
  const problems = new Set(candidate.textFitting.problems.map(({ type }) => type));
  return {
    candidate,
    score: 1 / (1 + stepsOf(candidate.fill.transfer.injection.match)),
    suitability: suitability(candidate, target),
    excludedBy: [
      ...(isSameLayout(source.slide, candidate.slide) ? (["same-layout-as-source"] as const) : []),
      ...problems,
    ],
  };
}

/** By score. Many tie there, since it only counts blocks. */
export function bestFirst(a?: ScoredCandidate, b?: ScoredCandidate): number {
  return (b?.score ?? 0) - (a?.score ?? 0) || (b?.suitability ?? 0) - (a?.suitability ?? 0);
}

export function rank(items: readonly PipelineItem[]): readonly PipelineItem[] {
  const scored = items.map((item) => (item.candidates ?? []).map((one) => scoreCandidate(item, one)));
  // A layout is represented by the best of those that can be shown.
  const all = scored
    .flat()
    .sort((a, b) => Math.sign(a.excludedBy.length) - Math.sign(b.excludedBy.length) || bestFirst(a, b));
  const representatives = new Set(layoutGroups(all.map(({ candidate }) => candidate.slide)).map(([first]) => first));
  const marked = (one: ScoredCandidate): ScoredCandidate =>
    representatives.has(one.candidate.slide) ? one : { ...one, excludedBy: [...one.excludedBy, "duplicate"] };
  return items.map((item, index) =>
    scored[index]?.length ? { ...item, scoredCandidates: scored[index].map(marked) } : item,
  );
}
