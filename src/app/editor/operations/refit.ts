// Words that come by other ways than a person's writing need other room, too.
import { refitTable } from "app/data/table/own-sizes";
import { backOnSlide } from "app/data/table/within-slide";
import { withRoomBelow } from "app/editor/operations/below-texts";
import { fitToContent, ROOM_ATTRIBUTES } from "app/editor/operations/dom";
import {
  blocksById,
  blocksIn,
  findPlaced,
  idsOf,
  isBlock,
  isText,
  type SlideChild,
  slideHolding,
  storedSlide,
  toStored,
} from "app/editor/operations/edit";
import { inEvenLetters } from "app/editor/operations/even-letters";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { backDown } from "app/editor/operations/resting";
import { withReflow } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { rectHeight } from "lib/geometry";
import { soundTable } from "model/table/core";
import type { Block, Entity, EntityId, Op, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** Where two people have added rows, the sizes of both come only when the backend has mended them. */
const isWhole = (block: Block) => block.type !== "table" || soundTable(block) === block;

function refit(block: Block, slide: ResolvedSlide, before: ResolvedSlide | undefined): Block {
  const { theme } = slide;
  if (block.type !== "table") return fitToContent(block, theme);
  const was = before && findPlaced(before, [block.id])[0];
  return was?.kind === "block" && was.type === "table"
    ? backDown(refitTable(was, block, { theme, themeBefore: before?.theme, grows: true }))
    : backOnSlide(fitToContent(block, theme), slide);
}

/** The entities to put, so that these blocks have the room that they need: they, and the texts that make way for them. */
export function refitted(state: AppState, ids: readonly EntityId[], before?: AppState): readonly Entity[] {
  const slides = indexBy(
    ids.flatMap((id) => slideHolding(state, [id]) ?? []),
    ({ id }) => id,
  );
  return Object.values(slides).flatMap((slide) => {
    const fitted = findPlaced(slide, ids)
      .filter(isBlock)
      .filter(isWhole)
      .map((block) => refit(block, slide, before && storedSlide(before, slide.id)));
    const arrange = (changed: readonly SlideChild[]) =>
      withRoomBelow(slide, changed, { placed: withReflow(slide, changed) }, before !== undefined).placed;
    const sized = inEvenLetters(slide, fitted, arrange);
    rememberSizes(slide, blocksIn(sized));
    return toStored(slide, arrange(sized));
  });
}

/** Of the slide. Texts are measured a little differently elsewhere. */
const LEAST_DIFFERENCE = 0.005;

const ROOM: ReadonlySet<string> = new Set(["frame", "sizes", "textFit"]);

/** Texts that a colleague has changed here, or given another style: the frame that one had before may not fit any more. */
const rewritten = new Set<EntityId>();

export function rewrittenTexts(before: ResolvedSlide, after: ResolvedSlide): readonly TextBlock[] {
  const olds = blocksById(before.children);
  const isRestyled = !isEqual(before.theme, after.theme);
  const roomOf = (text: Block | undefined) =>
    Object.entries(text ?? {}).filter(([key]) => ROOM_ATTRIBUTES.includes(key));
  return blocksIn(after.children)
    .filter(isText)
    .filter((text) => isRestyled || !isEqual(roomOf(olds[text.id]), roomOf(text)));
}

/** The texts as high as their words, before anything has made them move. */
export function whereTheyWere(slide: ResolvedSlide, texts: readonly TextBlock[]): readonly TextBlock[] {
  const olds = indexBy(findPlaced(slide, idsOf(texts)), ({ id }) => id);
  return texts.map((text) => {
    const { yStart, yEnd } = (olds[text.id] ?? text).frame;
    return fitToContent({ ...text, frame: { ...text.frame, yStart, yEnd } }, slide.theme);
  });
}

export function rememberRewritten(before: ResolvedSlide, after: ResolvedSlide): void {
  for (const { id } of rewrittenTexts(before, after)) rewritten.add(id);
}

export const isRewritten = (id: EntityId): boolean => rewritten.has(id);

/** Whether a text's words need other room than it has now. */
export const isMisfit = (text: TextBlock, theme: ResolvedTheme): boolean =>
  Math.abs(rectHeight(fitToContent(text, theme).frame) - rectHeight(text.frame)) > LEAST_DIFFERENCE;

/** Whether a colleague's words have left a text with a room that doesn't fit. */
export const hasRewrittenMisfit = ({ children, theme }: ResolvedSlide): boolean =>
  blocksIn(children).some((block) => isText(block) && rewritten.has(block.id) && isMisfit(block, theme));

/** The blocks that a replayed step leaves in a room that may not fit: others have written in them, too. */
export function misfits(state: AppState, step: readonly Op[], replayed: readonly Op[]): readonly EntityId[] {
  const fits = (id: EntityId) => {
    const slide = slideHolding(state, [id]);
    return slide && findPlaced(slide, [id]).some((block) => isText(block) && !isMisfit(block, slide.theme));
  };
  return [...new Set(replayed.map(({ entity }) => entity))].filter((id) => {
    const own = step.filter(({ entity }) => entity === id);
    const takesRoom = replayed.some((op) => op.entity === id && ROOM_ATTRIBUTES.includes(op.attribute));
    const isWhole = own.some(({ attribute }) => ROOM.has(attribute)) && own.every((op) => replayed.includes(op));
    // Words that were there already when the step was made have the room that they need in it.
    return ((takesRoom && !isWhole) || rewritten.has(id)) && !fits(id);
  });
}
