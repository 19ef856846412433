// Words that would find no room in their own size are set smaller. They get it back where there is room for them.
import { blocksById } from "app/editor/operations/edit";
import { textAttributesOf } from "app/editor/operations/formats";
import { carriedBefore, type Left } from "lib/own-before";
import type { Block, EntityMap, Op, ResolvedSlide, ResolvedTheme, SetOp, TableBlock, TextBlock } from "model/types";

type Sized = TextBlock | TableBlock;

type Letters = Pick<TextBlock, "fontSize" | "lineHeight">;

export const isSized = (block: Block | undefined): block is Sized => block?.type === "text" || block?.type === "table";

const lettersOf = ({ fontSize, lineHeight }: Letters): Letters => ({ fontSize, lineHeight });

const known = carriedBefore(({ ownRoom }: Sized): Left<Letters> | undefined => ownRoom?.letters);

/** Nothing for what has its own. */
export function lettersLeft(block: Sized): Left<Letters> | undefined {
  const left = known.find(block, (given) => given.fontSize === block.fontSize);
  return left?.own.fontSize === block.fontSize ? undefined : left;
}

export function ownLetters(block: Sized): Letters {
  const smaller = lettersLeft(block);
  if (!smaller) return lettersOf(block);
  // Somebody may have chosen another distance of the lines since.
  const isAsGiven = smaller.given.lineHeight === block.lineHeight;
  return lettersOf(isAsGiven ? smaller.own : { ...smaller.own, lineHeight: block.lineHeight });
}

export const ownSize = (block: Sized): number | undefined => ownLetters(block).fontSize;

export const isSetSmaller = (block: Sized): boolean => ownSize(block) !== block.fontSize;

/** The letters that a block has got for its room alone since the step added it, which takes it away again. */
function lettersForRoom(entities: EntityMap, step: readonly Op[], { entity }: Op): readonly SetOp[] {
  const block = entities[entity];
  if (block?.kind !== "block" || !isSized(block)) return [];
  const own = ownLetters(block);
  return (["fontSize", "lineHeight"] as const)
    .filter((name) => own[name] === undefined && block[name] !== undefined)
    .filter((name) => !step.some((op) => op.entity === entity && op.attribute === name))
    .map((attribute) => ({ op: "set", entity, attribute, oldValue: block[attribute], value: undefined }));
}

const isSizing = (op: Op): op is SetOp => op.op === "set" && op.attribute === "fontSize";

/**
 * For a step to replay: a text that has only been set smaller for its room since, or in its own size again, counts as
 * if it stood in the size that the step has left it in.
 */
export function withSizesOfNow(entities: EntityMap, step: readonly Op[]): readonly Op[] {
  const sizing = step.filter(isSizing);
  const removals = step.filter((op) => op.op === "set" && op.attribute === "kind" && op.value === undefined);
  const letters = removals.flatMap((op) => lettersForRoom(entities, step, op));
  const sized = step.map((op) => {
    const block = entities[op.entity];
    if (!isSizing(op) || block?.kind !== "block" || !isSized(block)) return op;
    // A colleague's words may have come between two sizes of the same step.
    const last = sizing.slice(0, sizing.indexOf(op)).findLast(({ entity }) => entity === op.entity);
    const sizedAs = (fontSize: unknown) => ({ ...block, fontSize: fontSize as number | undefined });
    const [left, now] = [sizedAs(op.oldValue), last ? sizedAs(last.value) : block];
    const isResized = left.fontSize !== now.fontSize && ownSize(left) === ownSize(now);
    return isResized ? { ...op, oldValue: now.fontSize } : op;
  });
  return [...letters, ...sized];
}

/** A table with more rows has had less room for them. */
const hasSameRows = (one: Sized, other: Sized) =>
  one.type === "text" || other.type === "text" || one.cells.length === other.cells.length;

/** As small as the other one was set for its room, unless somebody has chosen another size for it. */
export const sizedLike = <Some extends Block>(block: Some, other: Block | undefined): Some =>
  isSized(block) && isSized(other) && hasSameRows(block, other) && ownSize(block) === ownSize(other)
    ? { ...block, ...lettersOf(other) }
    : block;

export const inOwnLetters = <Some extends Sized>(block: Some): Some => ({ ...block, ...ownLetters(block) });

export function rememberSize(before: Sized, after: Sized): void {
  known.remember(before, ownLetters(before), lettersOf(after));
}

/** Of its own letters. */
const SIZES = [1, 0.95, 0.9, 0.85, 0.8, 0.75, 0.7, 0.65, 0.6, 0.55, 0.5, 0.45, 0.4];
/** Still smaller ones can hardly be read. */
export const READABLE = 0.6;

/** In its own letters, and in smaller ones. */
export function inSmallerLetters<Some extends Sized>(
  block: Some,
  theme: ResolvedTheme,
  leastShare = READABLE,
): readonly Some[] {
  const own = inOwnLetters(block);
  const { fontSize = 1 } = textAttributesOf(own, theme);
  const shares = SIZES.filter((share) => share >= leastShare);
  return shares.map((share) => (share === 1 ? own : { ...own, fontSize: fontSize * share }));
}

export const isSmallest = (block: Sized, theme: ResolvedTheme, leastShare?: number): boolean =>
  isSetSmaller(block) && (inSmallerLetters(block, theme, leastShare).at(-1)?.fontSize ?? 0) >= (block.fontSize ?? 1);

/** `changed`: blocks of the slide that have been set in other sizes, to have room. */
export function rememberSizes(slide: ResolvedSlide, changed: readonly Block[]): void {
  const old = blocksById(slide.children);
  for (const text of changed) {
    const was = old[text.id];
    if (isSized(text) && isSized(was) && text.fontSize !== was.fontSize) rememberSize(was, text);
  }
}
