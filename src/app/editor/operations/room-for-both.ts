// Two people write in the same moment, or one of them without a network, and each makes the room that their own words need,
// or their new row in a table. The backend adds both up, which may be more than there is on the slide, or more than the words
// of both need. Whoever it has put behind the other makes the room anew, and so does whoever goes on writing there.
import { atOwnTop } from "app/data/table/foot";
import { makeRoomBelow, withinSlide } from "app/data/table/within-slide";
import { withTransaction } from "app/documents/entities/core";
import { reckonRoom } from "app/editor/operations/below-texts";
import { nowIn } from "app/editor/operations/body-below";
import { blocksById, blocksIn, isText, type SlideChild, storedSlide, toStored } from "app/editor/operations/edit";
import { inEvenLetters } from "app/editor/operations/even-letters";
import { withKeptRoom } from "app/editor/operations/kept-room";
import { liesAs } from "app/editor/operations/known-rooms";
import { ownLetters, rememberSizes, sizedLike } from "app/editor/operations/letter-sizes";
import {
  type Ground,
  isMovedByHand,
  isMovedByWords,
  isRewritten,
  type Merging,
  merged,
  mergingsOf,
  parted,
  reachOf,
  regrownTables,
  tableIn,
  withMerging,
} from "app/editor/operations/mergings";
import { moved, placedLike } from "app/editor/operations/placing";
import { rewrittenTexts, whereTheyWere } from "app/editor/operations/refit";
import { arrangedBy, type Room, withArrangement } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import type { ResolvedSlide, TableBlock, TextBlock } from "model/types";

/** As one person would have got it by writing all that is in it. */
function asByOne(table: TableBlock, before: ResolvedSlide): TableBlock {
  const was = tableIn(before, table);
  return atOwnTop(withinSlide(was, before, moved(table, [0, was.frame.yStart - table.frame.yStart])));
}

/** A size that somebody has chosen since is none that the text was set smaller to. */
function inLettersOf(written: readonly TextBlock[], before: ResolvedSlide): ResolvedSlide {
  const olds = blocksById(before.children);
  const chosen = written.map((text) => ({ ...(olds[text.id] ?? text), ...ownLetters(text) }));
  return { ...before, children: before.children.map(nowIn(chosen)) };
}

/** Where all lies when the texts and tables have changed since. */
function roomSince({ before, arrangement }: Ground, db: AppState, after: ResolvedSlide) {
  const tables = regrownTables(before, after).map((table) => asByOne(table, before));
  // Not as it once lay with these words: that may have been before all had found its room.
  const roomFor = (texts: readonly SlideChild[]) =>
    makeRoomBelow(arrangedBy(db, after.id, arrangement), before, [...tables, ...texts], reckonRoom);
  const written = whereTheyWere(before, rewrittenTexts(before, after));
  const ground = inLettersOf(written, before);
  const texts = inEvenLetters(ground, written, (changed) => roomFor(changed).placed).filter(isText);
  if (tables.length + texts.length === 0) return { texts, tables, placed: [], resting: arrangement.resting };
  rememberSizes(ground, texts);
  return { texts, tables, ...roomFor(texts) };
}

/** All blocks of the slide as they lie when what has changed since makes room from there on. */
export function withRoomSince(ground: Ground, db: AppState, after: ResolvedSlide): Room {
  const { texts, tables, placed, resting } = roomSince(ground, db, after);
  const places = blocksById([...ground.before.children, ...placed]);
  const sized = indexBy(texts, ({ id }) => id);
  const changed = blocksIn(after.children).map((block) => {
    const place = places[block.id];
    const [placed, text] = [placedLike(sizedLike(block, place), place), sized[block.id]];
    if (tables.some(({ id }) => id === block.id)) return place ?? block;
    const isSized = isText(placed) && isText(text);
    return isSized ? { ...placed, fontSize: text.fontSize, lineHeight: text.lineHeight } : placed;
  });
  return { placed: changed, resting };
}

function withRoomForBoth(db: AppState, one: Merging, after: ResolvedSlide): AppState {
  const { placed, resting } = withRoomSince(one, db, after);
  if (!resting) return db;
  const stored = withTransaction(db, { putEntities: toStored(after, placed), meta: { textsRefitted: true } });
  return withArrangement(stored, after.id, resting);
}

function settled(db: AppState, one: Merging): AppState {
  const after = storedSlide(db, one.after.id);
  if (!after) return db;
  const hasWords = one.isOvertaken || isRewritten(one.after, after);
  // Words that need no other room leave all as it is.
  if (hasWords && one.isInOrder && liesAs(one.after, after)) return merged(db, after);
  // Which own steps have come since is known only where all was in order.
  const isPut = () => (one.isInOrder || !one.isOvertaken) && isMovedByHand(db, one);
  const isWritten = hasWords && !isPut();
  if (!isWritten || !isMovedByWords({ ...one, after, reach: one.reach + reachOf(one.after, after) }))
    return liesAs(one.after, after) ? db : parted(db, after.id);
  const state = withRoomForBoth(parted(db, after.id), one, after);
  return merged(withMerging(state, after.id, one), storedSlide(state, after.id) ?? after);
}

/** Once own changes have met the others'. */
export function withRoomsForBoth(db: AppState): AppState {
  return Object.values(mergingsOf(db)).reduce<AppState>((before, one) => {
    if (!one) return before;
    const state = settled(before, one);
    const wasOvertaken = one.isOvertaken && !mergingsOf(state)[one.after.id]?.isOvertaken;
    return wasOvertaken ? withKeptRoom(state, one.after.id) : state;
  }, db);
}
