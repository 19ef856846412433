// Two people write in the same moment, or one of them without a network, and each makes the room that their own words need,
// or their new row in a table. The backend adds both up, which may be more than there is on the slide, or more than the words
// of both need. Whoever it has put behind the other makes the room anew.
import { makeRoomBelow, withinSlide } from "app/data/table/within-slide";
import { withTransaction } from "app/documents/entities/core";
import { editorState, updateEditor } from "app/editor/db";
import { blocksIn, idsOf, isText, storedSlide, toStored } from "app/editor/operations/edit";
import { inTheirPlaces } from "app/editor/operations/in-its-place";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { moved, placedLike } from "app/editor/operations/placing";
import { rewrittenTexts, whereTheyWere } from "app/editor/operations/refit";
import type { Arrangement } from "app/editor/operations/resting";
import { arrangedBy, arrangementOf, withArrangement } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { rectHeight } from "lib/geometry";
import type { Op, ResolvedBlock, ResolvedSlide, SlideId, TableBlock } from "model/types";

/** Others' changes may come in several parts, of which only the last puts all right. */
export interface Merging {
  /** The slide when all lay there as its words needed it. */
  readonly before: ResolvedSlide;
  readonly after: ResolvedSlide;
  readonly arrangement: Arrangement;
  /** The backend has put own changes behind the others'. */
  readonly isOvertaken: boolean;
}

const mergingsOf = (db: AppState) => editorState(db)?.mergings ?? {};

const withMerging = (db: AppState, id: SlideId, merging: Merging | undefined): AppState =>
  updateEditor(db, { mergings: { ...mergingsOf(db), [id]: merging } });

export const merged = (db: AppState, id: SlideId): AppState =>
  mergingsOf(db)[id] ? withMerging(db, id, undefined) : db;

export const merging = (db: AppState, one: Merging): AppState => withMerging(db, one.after.id, one);

function tableIn({ children }: ResolvedSlide, table: TableBlock): TableBlock {
  const was = blocksIn(children).find(({ id }) => id === table.id);
  return was?.type === "table" ? was : table;
}

/** Of the slide. */
const TOLERANCE = 0.003;

/** Of what words have grown. Where there is little room, what is between them gets closer, and may be parted again. */
const MOST_PUSHED = 1.5;

/** They may get the room that their rows or words need only with the next part. */
export const rewrittenTables = (before: ResolvedSlide, after: ResolvedSlide): readonly TableBlock[] =>
  blocksIn(after.children)
    .filter((block) => block.type === "table")
    .filter((table) => !isEqual(tableIn(before, table).cells, table.cells));

const regrownTables = (before: ResolvedSlide, after: ResolvedSlide): readonly TableBlock[] =>
  rewrittenTables(before, after).filter(
    (table) => Math.abs(rectHeight(tableIn(before, table).frame) - rectHeight(table.frame)) > TOLERANCE,
  );

/** As one person would have got it by writing all that is in it. */
function asByOne(table: TableBlock, before: ResolvedSlide): TableBlock {
  const was = tableIn(before, table);
  return withinSlide(was, before, moved(table, [0, was.frame.yStart - table.frame.yStart]));
}

/** Nothing has gone farther than the words have pushed it: nobody has put it there. */
export function isMovedByWords({ before, after }: Merging): boolean {
  if (!isEqual(before.theme, after.theme)) return false;
  const frames = new Map(blocksIn(before.children).map(({ id, frame }) => [id, frame]));
  const growthOf = ({ id, frame }: ResolvedBlock) => Math.abs(rectHeight(frame) - rectHeight(frames.get(id) ?? frame));
  const changed = [...rewrittenTexts(before, after), ...regrownTables(before, after)];
  const growth = changed.reduce((sum, one) => sum + MOST_PUSHED * growthOf(one), TOLERANCE);
  return blocksIn(after.children).every(({ id, frame }) => {
    const was = frames.get(id);
    return (
      was !== undefined &&
      Math.abs(was.xStart - frame.xStart) < TOLERANCE &&
      Math.abs(was.xEnd - frame.xEnd) < TOLERANCE &&
      Math.abs(was.yStart - frame.yStart) < growth
    );
  });
}

/** Since all lay as its words needed it, as far as nobody has put anything elsewhere meanwhile. */
export function mergingInto(
  db: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
  overtaken: readonly Op[],
): Merging {
  const ids = new Set<string>(idsOf(blocksIn(before.children)));
  const isOvertaken = overtaken.some(({ entity, attribute }) => attribute === "frame" && ids.has(entity));
  const last = { before, after, arrangement: arrangementOf(db, before.id), isOvertaken };
  const earlier = mergingsOf(db)[before.id];
  const all = earlier && { ...earlier, after, isOvertaken: isOvertaken || earlier.isOvertaken };
  return all && isMovedByWords(all) ? all : last;
}

function withRoomForBoth(db: AppState, one: Merging): AppState {
  const { before, arrangement } = one;
  const after = storedSlide(db, before.id);
  if (!after || !isMovedByWords({ ...one, after })) return db;
  const texts = inTheirPlaces(before, whereTheyWere(before, rewrittenTexts(before, after)));
  const tables = regrownTables(before, after).map((table) => asByOne(table, before));
  const { placed, resting } = makeRoomBelow(arrangedBy(db, after.id, arrangement), before, [...tables, ...texts]);
  if (!resting) return db;
  const places = indexBy(blocksIn([...before.children, ...placed]), ({ id }) => id);
  rememberSizes(before, texts);
  const sized = indexBy(texts, ({ id }) => id);
  const changed = blocksIn(after.children).map((block) => {
    const [placed, text] = [placedLike(block, places[block.id]), sized[block.id]];
    if (tables.some(({ id }) => id === block.id)) return places[block.id] ?? block;
    const isSized = isText(placed) && isText(text);
    return isSized ? { ...placed, fontSize: text.fontSize, lineHeight: text.lineHeight } : placed;
  });
  const stored = withTransaction(db, { putEntities: toStored(after, changed), meta: { textsRefitted: true } });
  return withArrangement(stored, after.id, resting);
}

/** Once own changes have met the others'. */
export function withRoomsForBoth(db: AppState): AppState {
  const overtaken = Object.values(mergingsOf(db)).filter((one) => one?.isOvertaken);
  return overtaken.reduce((state, one) => (one ? merged(withRoomForBoth(state, one), one.after.id) : state), db);
}
