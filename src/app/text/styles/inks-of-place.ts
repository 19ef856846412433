// What words and icons lie on changes when they are moved, or what is below them: they get the colour that they need there,
// within the same edit. Colours of somebody's own choice stay, since whoever makes the edit sees whether they suit.
import { editorState } from "app/editor/db";
import { blocksIn, findPlaced, storedSlide, toStored } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { LEGIBLE, lostNowhere, lostOn, type Place } from "app/text/styles/following";
import { isGiven, isSeeThrough, styledIn } from "app/text/styles/grounds";
import { groundFor } from "app/text/styles/grounds-of-words";
import { HTML_COLOR, recolored, recoloring } from "app/text/styles/lost-colors";
import { inkedTable } from "app/text/styles/table-inks";
import { indexBy } from "lib/collections";
import { contrast, isColor, toRgb } from "lib/color";
import { isEqual } from "lib/equal";
import { overlaps } from "lib/geometry";
import type { Color, Entity, Op, ResolvedBlock, ResolvedSlide, ShapeBlock, TextBlock } from "model/types";

const MOVING = new Set(["frame", "children"]);
const FILLS = new Set(["fillColor", "fillGradient", "opacity"]);
const TABLE_FILLS = new Set(["background", "headerBackground", "alternateBackground", "cellStyles"]);
const GROUNDS = new Set(["backgroundColor", "backgroundGradient", "backgroundImage"]);
/** Then texts make way for each other. */
const WRITING = new Set(["body", "cells", "data"]);

const has = (ops: readonly Op[], attributes: ReadonlySet<string>) =>
  ops.some(({ attribute }) => attributes.has(attribute));

/** Nothing where the ground isn't one colour. */
function placeOf(block: ResolvedBlock, slide: ResolvedSlide, blocks: readonly ResolvedBlock[]): Place {
  const styled = styledIn(slide.theme, block);
  const isStyled = block.type === "shape" && !isSeeThrough(block) && !block.fillColor && !block.fillGradient;
  return { ...styled, ground: groundFor(block, slide, blocks) ?? (isStyled ? styled.home : undefined) };
}

const hasGivenInk = (block: ResolvedBlock, { theme }: ResolvedSlide): boolean =>
  Object.values(block).some((value) => isColor(value) && isGiven(value, theme));

/** Somebody has given it another colour since than the step brings back. */
function keepsOtherInk(block: ResolvedBlock, step: readonly Op[]): boolean {
  const inks = step.filter((op) => op.op === "set" && op.entity === block.id && [op.value, op.oldValue].some(isColor));
  // Of two for one attribute the later counts.
  const meant = Object.fromEntries(inks.map(({ attribute, value }) => [attribute, value]));
  return Object.entries(meant).some(([name, ink]) => !isEqual(block[name as keyof ResolvedBlock], ink));
}

/** Nobody chooses a colour that can't be seen at all. */
const INVISIBLE = 1.3;

/** Its colour suits the style that somebody has chosen since, but only on the ground that goes. */
function isGoneOn(ground: Color | undefined, old: Color | undefined, block: ResolvedBlock): boolean {
  const { textColor, borderColor, fillColor } = block as Partial<ShapeBlock>;
  const inks = block.type === "image" ? [fillColor] : [textColor, isSeeThrough(block) ? borderColor : undefined];
  return ground !== undefined && inks.some(lostOn(ground, old, INVISIBLE));
}

/** With the colours that it had on the ground that comes back, where a style has replaced those that it has got since. */
function asOnGround(block: ResolvedBlock, step: readonly Op[]): ResolvedBlock | undefined {
  const isReplaced = (op: Op) =>
    op.op === "set" &&
    op.entity === block.id &&
    block.formerColors?.some(
      ({ name, own, given }) =>
        name === op.attribute && isEqual(own, op.oldValue) && isEqual(given, block[name as keyof ResolvedBlock]),
    );
  const replaced = step.filter(isReplaced);
  if (replaced.length === 0) return undefined;
  return { ...block, ...Object.fromEntries(replaced.map(({ attribute, value }) => [attribute, value])) };
}

function recoloredBlocks(
  before: ResolvedSlide,
  after: ResolvedSlide,
  ops: readonly Op[],
  replayed: readonly Op[] | undefined,
): readonly ResolvedBlock[] {
  const [olds, nows] = [blocksIn(before.children), blocksIn(after.children)];
  const known = indexBy(olds, ({ id }) => id);
  const touched = ops.flatMap(({ op, entity, value }) => (op === "set" ? entity : [entity, value]));
  const areas = [before, after].flatMap((slide) => findPlaced(slide, touched).map(({ frame }) => frame));
  const isAround = has(ops, GROUNDS)
    ? () => true
    : ({ frame }: ResolvedBlock) => areas.some((one) => overlaps(one, frame));
  const isDeletion = touched.some((id) => known[id] && !nows.some((block) => block.id === id));
  // Whoever moves a card looks at it, and may move its words next. What lies on one that is recoloured or deleted has
  // mostly got its colour from a template.
  const loses = isDeletion || [FILLS, GROUNDS, TABLE_FILLS].some((fills) => has(ops, fills)) ? lostOn : lostNowhere;
  return nows.flatMap((block) => {
    if (!isAround(block)) return [];
    const { ground, ...styled } = placeOf(block, after, nows);
    const returned = replayed && asOnGround(block, replayed);
    if (returned && ground) return recolored(returned, undefined, { ...styled, ground }, lostOn);
    const old = known[block.id];
    // What is new comes in the colours that it has on the style's own ground.
    const was = old ? placeOf(old, before, olds) : { ...styled, ground: styled.home };
    const isOthers = (step: readonly Op[]) =>
      hasGivenInk(block, after) || keepsOtherInk(block, step) || isGoneOn(ground, was.ground, block);
    if (replayed && !isOthers(replayed)) return [];
    if (block.type === "table" && old?.type === "table" && has(ops, TABLE_FILLS))
      return inkedTable(block, { ...was, table: old }, { ...styled, ground }, loses);
    if (!ground || isEqual(was.ground, ground)) return [];
    // On a picture it may never have been seen on the style's own ground.
    const losesOff: typeof lostOn = was.ground ? loses : (color, _old, least) => loses(color, undefined, least);
    const now = recolored(block, { ...was, ground: was.ground ?? was.home }, { ...styled, ground }, losesOff);
    return isEqual(now, block) ? [] : now;
  });
}

const wordsOf = (block: ResolvedBlock | undefined): Pick<TextBlock, "body" | "textColor"> | undefined =>
  block?.type === "text" || block?.type === "shape" ? block : undefined;

/**
 * A style that is undone or redone gives all its colours back. Only one that a colleague has chosen in between can be gone
 * on the ground that returns, or all where a colleague has changed that.
 */
function seenAgain(old: ResolvedSlide, slide: ResolvedSlide): readonly ResolvedBlock[] {
  const [olds, nows] = [blocksIn(old.children), blocksIn(slide.children)];
  const known = indexBy(olds, ({ id }) => id);
  const recolor = recoloring(old, slide, nows);
  const onOtherGround = (block: ResolvedBlock): readonly ResolvedBlock[] => {
    const left = known[block.id]?.formerColors?.findLast(({ theme }) => theme === slide.theme.id);
    const ground = groundFor(block, slide, nows);
    if (!left?.ground || !ground || isEqual(left.ground, ground)) return [];
    const styled = styledIn(slide.theme, block);
    const now = recolored(recolor(block), { ...styled, ground: left.ground }, { ...styled, ground }, lostOn);
    return isEqual(now, block) ? [] : [now];
  };
  const isGone = (block: ResolvedBlock): boolean => {
    const [before, ground] = [wordsOf(known[block.id]), groundFor(block, slide, nows)];
    const { textColor, body = "" } = wordsOf(block) ?? {};
    if (!before || !ground) return false;
    const isLost = lostOn(ground, groundFor(known[block.id] ?? block, old, olds), INVISIBLE);
    const isInkLost = textColor ? isLost(textColor) : contrast(styledIn(slide.theme, block).usual, ground) < LEGIBLE;
    const single = [...String(body).matchAll(HTML_COLOR)].map(([, , color = ""]) => toRgb(color.trim()));
    return (isEqual(before.textColor, textColor) && isInkLost) || (before.body === body && single.some(isLost));
  };
  return nows.flatMap((block) => (isGone(block) ? recolor(block) : onOtherGround(block)));
}

/**
 * What gets another colour by an edit, as it is stored. `replayed`: the step that the edit brings back, so that only the
 * colours of what a colleague has put there since are looked at.
 */
export function inkedEntities(
  before: AppState,
  after: AppState,
  ops: readonly Op[],
  replayed?: readonly Op[],
): readonly Entity[] {
  const isKnown = ({ entity }: Op) => before.document?.entities[entity] !== undefined;
  const isWriting = has(ops.filter(isKnown), WRITING) && !has(ops, TABLE_FILLS);
  const changeOf = (
    slideId: string,
    change: (old: ResolvedSlide, slide: ResolvedSlide) => readonly ResolvedBlock[],
  ) => {
    const [old, slide] = [storedSlide(before, slideId), storedSlide(after, slideId)];
    return old && slide ? toStored(slide, change(old, slide)) : [];
  };
  const restyled = ops.flatMap(({ attribute, entity }) => (attribute === "theme" ? entity : []));
  // A style's change sees to the colours itself.
  if (restyled.length > 0) return replayed ? restyled.flatMap((id) => changeOf(id, seenAgain)) : [];
  if (isWriting || ![MOVING, FILLS, GROUNDS, TABLE_FILLS].some((attributes) => has(ops, attributes))) return [];
  // Several slides get a background together; all else happens on the one that shows.
  const recolored = ops.filter(({ attribute }) => GROUNDS.has(attribute)).map(({ entity }) => entity);
  const slides = new Set([...recolored, editorState(after)?.currentSlideId ?? ""]);
  return [...slides].flatMap((id) => changeOf(id, (old, slide) => recoloredBlocks(old, slide, ops, replayed)));
}
