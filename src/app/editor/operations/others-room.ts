// What colleagues change is remembered, so that all makes way and comes back as if it had been changed in this window.
import { rememberRaised } from "app/data/table/foot";
import { makeRoom, reckonRoom } from "app/editor/operations/below-texts";
import type { Standing } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksById, blocksIn, findPlaced, idsOf, isText, slideIn } from "app/editor/operations/edit";
import { inTheirPlaces } from "app/editor/operations/in-its-place";
import { endWith, endWithOthers } from "app/editor/operations/known-rooms";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { bodyOf, wordsInOneSize } from "app/editor/operations/marks";
import { isMovedByWords, merged, merging, mergingInto, rewrittenTables, tableIn } from "app/editor/operations/mergings";
import { rememberAdded, rememberLowered, rememberNear } from "app/editor/operations/own-room";
import { rewrittenTexts, whereTheyWere } from "app/editor/operations/refit";
import { isInPlace } from "app/editor/operations/resting";
import { arrangedBy, leaving, type Room, withOthersPlaces } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import type { Block, EntityMap, Op, ResolvedBlock, ResolvedSlide, SlideId, TextBlock } from "model/types";

/** Of the slide. Letters may be measured a little differently elsewhere. */
const TOLERANCE = 0.003;
/** Of the slide. Where there is little room, it matters a little whose words came first. */
const MERGED_TOLERANCE = 0.006;

interface Reckoned {
  /** Where texts rest when what a colleague has written counts as if it had been written here. */
  readonly resting: readonly Standing[];
  /** All has made the room that it would have made here. */
  readonly isAsHere: boolean;
  /** Where all would lie then. */
  readonly places: Readonly<Record<string, ResolvedBlock>>;
}

/** `atRest`: where the texts are when none takes other room than in `before`. */
function reckonAsHere(
  db: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
  tolerance = TOLERANCE,
  atRest?: readonly Standing[],
): Reckoned | undefined {
  if (!isEqual(before.theme, after.theme)) return undefined;
  const texts = whereTheyWere(before, rewrittenTexts(before, after));
  const compare = ({ resting = atRest, placed }: Room): Reckoned | undefined => {
    if (!resting) return undefined;
    const places = blocksById([...before.children, ...placed]);
    const isThere = ({ id, frame }: Block) => {
      const { yStart, yEnd } = places[id]?.frame ?? frame;
      return Math.abs(yStart - frame.yStart) < tolerance && Math.abs(yEnd - frame.yEnd) < tolerance;
    };
    const isAsHere = blocksIn(after.children).every(isThere);
    if (isAsHere) endWithOthers(after, resting, Object.values(places), tolerance);
    return { resting, isAsHere, places };
  };
  const room = makeRoom(db, before, texts);
  const reckoned = compare(room);
  // The colleague may not have seen the slide when it had these words here.
  return reckoned?.isAsHere || !room.isKnown ? reckoned : compare(reckonRoom(db, before, texts));
}

const lettersOf = ({ body, frame, ...letters }: TextBlock) => letters;

/** In a new layout nothing has made way for anything. Other letters alone leave the first text where it is. */
function isLaidOutAnew(before: ResolvedSlide, after: ResolvedSlide): boolean {
  if (!isEqual(before.theme, after.theme)) return false;
  const olds = indexBy(blocksIn(before.children).filter(isText), ({ id }) => id);
  const [first] = blocksIn(after.children)
    .filter(isText)
    .flatMap((text) => ({ text, old: olds[text.id] ?? text }))
    .filter(({ text, old }) => !isEqual(lettersOf(text), lettersOf(old)))
    .toSorted((a, b) => a.old.frame.yStart - b.old.frame.yStart);
  return first !== undefined && !isInPlace(first.old, first.text);
}

/** Those that a colleague's window has set smaller for their room, as this one would have. */
function sizedAsHere(slide: ResolvedSlide, resized: readonly TextBlock[]): readonly TextBlock[] {
  const texts = findPlaced(slide, idsOf(resized)).filter(isText);
  const fitted = texts.map((text) => fitToContent(text, slide.theme));
  const sized = indexBy(inTheirPlaces(slide, fitted), ({ id }) => id);
  return resized.filter(({ id, fontSize }) => sized[id]?.fontSize === fontSize);
}

const sizeOf = (block: Block | undefined) => (block as TextBlock | undefined)?.fontSize;

/** A size that is chosen for a text takes those of its single words away, and its undo brings them back. */
const isSizeChosen = (last: Block | undefined, block: Block) =>
  bodyOf(last) !== bodyOf(block) && wordsInOneSize(last) === wordsInOneSize(block);

/**
 * What a colleague has written or restyled may be set smaller for its room. A size that is chosen comes without words, and
 * one that was there in `last`, before what has come now, may have been chosen here.
 */
function rememberOthersSizes(before: ResolvedSlide, last: ResolvedSlide, after: ResolvedSlide): void {
  const olds = indexBy(blocksIn(before.children).filter(isText), ({ id }) => id);
  const rewritten = rewrittenTexts(before, after);
  const isWritten =
    rewritten.some(({ id, body }) => body !== olds[id]?.body) || rewrittenTables(before, after).length > 0;
  const isRestyled = !isEqual(before.theme, after.theme);
  const tables = blocksIn(after.children).filter(({ type }) => type === "table");
  const sized = isWritten || isRestyled ? [...rewritten, ...tables] : sizedAsHere(before, rewritten);
  const lasts = blocksById(last.children);
  const isResized = (block: Block) =>
    sizeOf(block) !== sizeOf(lasts[block.id]) && !isSizeChosen(lasts[block.id], block);
  rememberSizes(before, sized.filter(isResized));
}

/** Of tables, unless a text may have pushed them. */
function rememberTops(before: ResolvedSlide, after: ResolvedSlide): void {
  if (rewrittenTexts(before, after).length > 0) return;
  const written = rewrittenTables(before, after);
  for (const table of blocksIn(after.children))
    if (table.type === "table") rememberRaised(tableIn(before, table), table, written.includes(table));
}

export function withOthersRoom(
  db: AppState,
  was: EntityMap,
  now: EntityMap,
  id: SlideId,
  overtaken: readonly Op[] = [],
): AppState {
  const slideOf = (entities: EntityMap) => db.document && slideIn({ ...db.document, entities }, id);
  const [before, after] = [slideOf(was), slideOf(now)];
  if (!before || !after) return db;
  const change = mergingInto(db, before, after, overtaken);
  if (isLaidOutAnew(before, after) && !isMovedByWords(change)) return db;
  rememberAdded(before, after);
  rememberTops(before, after);
  // Whoever puts the words of both right sends sizes alone: they belong to what was written before.
  rememberOthersSizes(change.met, before, after);
  const { before: ground, arrangement } = change;
  const arranged = arrangedBy(db, id, arrangement);
  const all =
    ground === before
      ? reckonAsHere(arranged, ground, after)
      : reckonAsHere(arranged, ground, after, MERGED_TOLERANCE, arrangement.resting);
  if (all?.isAsHere) return leaving(merged(merging(db, change), after, change.isOvertaken), after, all.resting);
  // Where no text takes other room, and no table may, nothing is left to be put right.
  const state = all || rewrittenTables(change.before, after).length > 0 ? merging(db, change) : db;
  const last = change.before === before ? all : reckonAsHere(db, before, after);
  if (last?.isAsHere) return leaving(state, after, last.resting);
  if (all && isMovedByWords(change)) {
    // Not quite there, as the words of two have made room. It will lie as it did before once these are gone.
    endWith(after, all.resting, true);
    rememberNear(after.children, all.places);
    return leaving(state, after, all.resting);
  }
  const pushed = rememberLowered(before, after);
  return pushed ? withOthersPlaces(state, before, after, pushed) : state;
}
