// What others write on a slide is remembered beside own words, so that all can make room for both, and comes back to where
// it lay once these are gone. That ends where somebody puts something elsewhere.
import { historyOf } from "app/documents/undo/history";
import { editorState, updateEditor } from "app/editor/db";
import { blocksById, blocksIn, idsOf, isText } from "app/editor/operations/edit";
import { firstLike } from "app/editor/operations/known-rooms";
import { wordsInOneSize } from "app/editor/operations/marks";
import { rewrittenTexts } from "app/editor/operations/refit";
import type { Arrangement } from "app/editor/operations/resting";
import { arrangementOf, leaving } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { changedLike, rectHeight } from "lib/geometry";
import { Draft } from "model/entities/apply";
import type {
  EdgeRect,
  EntityMap,
  Op,
  ResolvedSlide,
  SetOp,
  SlideId,
  TableBlock,
  TextBlock,
  Transaction,
} from "model/types";

/** What others have written on a slide beside own words, since all lay there as these alone needed it. */
export interface Merging {
  readonly before: ResolvedSlide;
  /** When the others' first change came since all was in order. */
  readonly met: ResolvedSlide;
  readonly after: ResolvedSlide;
  readonly arrangement: Arrangement;
  /** How far what has been written since may have pushed anything, though some of it may be gone again. */
  readonly reach: number;
  /** The backend has put own changes behind the others'. */
  readonly isOvertaken: boolean;
  /** All lies by now as the words of both need it: what is written next begins from there. */
  readonly isInOrder?: boolean;
  /** Of the history, then. */
  readonly steps?: number;
}

export const mergingsOf = (db: AppState) => editorState(db)?.mergings ?? {};

export const withMerging = (db: AppState, id: SlideId, merging: Merging | undefined): AppState =>
  updateEditor(db, { mergings: { ...mergingsOf(db), [id]: merging } });

/** What is written next makes room from where all lies then. */
export const parted = (db: AppState, id: SlideId): AppState => withMerging(db, id, undefined);

const stepsIn = (db: AppState) => historyOf(db, db.document?.id ?? "").undoStack;

/**
 * It is kept: who writes next needs the room for the words of both, too. `isOvertaken`: own changes may still hide where
 * the backend puts what both have moved.
 */
export const merged = (db: AppState, after: ResolvedSlide, isOvertaken = false): AppState => {
  const one = mergingsOf(db)[after.id];
  if (!one) return db;
  const done = {
    ...since(one.before, after),
    // What the backend adds up may have been pushed by words that are gone by now.
    ...(isOvertaken && { reach: one.reach }),
    isOvertaken,
    isInOrder: true,
    steps: stepsIn(db).length,
  };
  return withMerging(db, after.id, { ...one, ...done });
};

export type Ground = Pick<Merging, "before" | "arrangement">;

/** Where words alone have led here from, so that all finds back there. */
export function groundOf(db: AppState, slide: ResolvedSlide): Ground {
  const { slide: before, resting } = firstLike(slide) ?? { slide };
  const arranged = resting ? leaving(db, before, resting) : db;
  return { before, arrangement: arrangementOf(arranged, slide) };
}

export function merging(db: AppState, one: Merging): AppState {
  const { id } = one.after;
  if (mergingsOf(db)[id]?.before === one.before) return withMerging(db, id, one);
  const ground = groundOf(db, one.before);
  return withMerging(db, id, { ...one, ...ground, reach: one.reach + reachOf(ground.before, one.before) });
}

export function tableIn({ children }: ResolvedSlide, table: TableBlock): TableBlock {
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

/** Letters that somebody only makes larger find their room in that step alone. */
export function isRewritten(before: ResolvedSlide, after: ResolvedSlide): boolean {
  const olds = blocksById(before.children);
  const hasNewWords = (text: TextBlock) => wordsInOneSize(olds[text.id]) !== wordsInOneSize(text);
  return rewrittenTexts(before, after).some(hasNewWords) || rewrittenTables(before, after).length > 0;
}

const isOther = (one: number, other = one) => Math.abs(one - other) > TOLERANCE;

/** With more rows or longer words one may be as high as before, in smaller letters, or with another row that is higher. */
const hasOtherRoom = (was: TableBlock, now: TableBlock) =>
  was.cells.length !== now.cells.length ||
  was.fontSize !== now.fontSize ||
  isOther(rectHeight(was.frame), rectHeight(now.frame)) ||
  (now.sizes?.rows ?? []).some((height, row) => isOther(height, was.sizes?.rows[row]));

export const regrownTables = (before: ResolvedSlide, after: ResolvedSlide): readonly TableBlock[] =>
  rewrittenTables(before, after).filter((table) => hasOtherRoom(tableIn(before, table), table));

/** Words that are written may make a text wider or narrower, from one edge or both. */
function isInColumn(was: EdgeRect, now: EdgeRect, isRewritten: boolean): boolean {
  const [start, end] = [now.xStart - was.xStart, now.xEnd - was.xEnd];
  const ways = isRewritten ? [start, end, start + end] : [Math.max(Math.abs(start), Math.abs(end))];
  return ways.some((way) => Math.abs(way) < TOLERANCE);
}

export function reachOf(before: ResolvedSlide, after: ResolvedSlide): number {
  const heights = new Map(blocksIn(before.children).map(({ id, frame }) => [id, rectHeight(frame)]));
  const changed = [...blocksIn(after.children).filter(isText), ...regrownTables(before, after)];
  const growths = changed.map(({ id, frame }) => Math.abs(rectHeight(frame) - (heights.get(id) ?? rectHeight(frame))));
  return growths.reduce((sum, growth) => sum + MOST_PUSHED * growth, 0);
}

/** Nothing has gone farther than the words have pushed it: nobody has put it there. */
export function isMovedByWords({ before, after, reach }: Pick<Merging, "before" | "after" | "reach">): boolean {
  if (!isEqual(before.theme, after.theme)) return false;
  const frames = new Map(blocksIn(before.children).map(({ id, frame }) => [id, frame]));
  const rewritten = new Set(idsOf(rewrittenTexts(before, after)));
  return blocksIn(after.children).every(({ id, frame }) => {
    const was = frames.get(id);
    return (
      was !== undefined &&
      isInColumn(was, frame, rewritten.has(id)) &&
      Math.abs(was.yStart - frame.yStart) < reach + TOLERANCE
    );
  });
}

const since = (before: ResolvedSlide, after: ResolvedSlide) => ({ before, after, reach: reachOf(before, after) });

/** Since all lay as its words needed it, as far as nobody has put anything elsewhere meanwhile. */
export function mergingInto(
  db: AppState,
  before: ResolvedSlide,
  after: ResolvedSlide,
  overtaken: readonly Op[],
): Merging {
  const ids = new Set<string>(idsOf(blocksIn(before.children)));
  const isOvertaken = overtaken.some(({ entity, attribute }) => attribute === "frame" && ids.has(entity));
  const last = { ...since(before, after), met: before, arrangement: arrangementOf(db, before), isOvertaken };
  const earlier = mergingsOf(db)[before.id];
  if (!earlier || isMovedByHand(db, earlier)) return last;
  const reach = earlier.reach + reachOf(earlier.after, before) + last.reach;
  const met = earlier.isInOrder ? before : earlier.met;
  const all = { ...earlier, met, after, reach, isOvertaken: isOvertaken || earlier.isOvertaken, isInOrder: false };
  return isMovedByWords(all) ? all : last;
}

const PLACE = ["frame", "sizes", "rotation", "ownRoom"];
const LETTERS = ["fontSize", "lineHeight"];

type Change = Pick<Transaction, "ops" | "meta">;

const isPutRight = ({ meta }: Change): boolean => meta.textsRefitted === true || meta.mended === true;

function changesOnly(attributes: readonly string[], { ops }: Change, slide: ResolvedSlide): boolean {
  const ids = new Set<string>(idsOf(blocksIn(slide.children)));
  return ops.every(({ attribute }) => attributes.includes(attribute)) && ops.some(({ entity }) => ids.has(entity));
}

/** Words may get their room in a change of its own, and the backend adds up what both have moved. */
function isForWords(change: Change, slide: ResolvedSlide): boolean {
  const texts = new Set<string>(idsOf(blocksIn(slide.children).filter(isText)));
  const resizes = (op: Op) => {
    const [was, now] = [op.op === "set" && op.oldValue, op.value] as readonly (EdgeRect | undefined)[];
    return op.attribute === "frame" && was && now && Math.abs(rectHeight(was) - rectHeight(now)) > TOLERANCE;
  };
  return isPutRight(change) || change.ops.some((op) => texts.has(op.entity) && resizes(op));
}

/** It puts something on the slide elsewhere, and not for words. */
const isByHand = (change: Change, slide: ResolvedSlide): boolean =>
  changesOnly(PLACE, change, slide) && !isForWords(change, slide);

/** Own steps since then have put something elsewhere, beside all that was written. */
export const isMovedByHand = (db: AppState, { steps = 0, after }: Merging): boolean =>
  stepsIn(db)
    .slice(steps)
    .some((step) => !step.action && isByHand(step, after));

/** What others have put elsewhere is to stay there. */
export function withoutMovedByHand(db: AppState, others: readonly Change[]): AppState {
  const ended = Object.values(mergingsOf(db)).filter((one) =>
    others.some((change) => one && isByHand(change, one.after)),
  );
  return ended.reduce((state, one) => (one ? parted(state, one.after.id) : state), db);
}

/** Others' sizes for words come with these, or put them right. */
const isSizing = (change: Change, slide: ResolvedSlide): boolean =>
  changesOnly([...PLACE, ...LETTERS], change, slide) &&
  change.ops.some(({ attribute }) => LETTERS.includes(attribute)) &&
  !isPutRight(change);

/** Own words may have moved since what others have changed the frame of. */
function withChanges(entities: EntityMap, changes: readonly Change[]): EntityMap {
  const draft = new Draft(entities);
  for (const op of changes.flatMap(({ ops }) => ops).filter(({ entity }) => draft.entity(entity))) {
    const frames = [draft.valueFor(op), op.op === "set" && op.oldValue, op.value] as readonly (EdgeRect | undefined)[];
    const [now, from, to] = op.attribute === "frame" ? frames : [];
    draft.apply(now && from && to ? ({ ...op, value: changedLike(now, from, to) } as SetOp) : op);
  }
  return draft.result();
}

/**
 * The document with what others have put elsewhere, and then also with the sizes that they have chosen. Together, or beside
 * their words, one would pass for what the other has needed.
 */
export function chosenByOthers(
  entities: EntityMap,
  slide: ResolvedSlide,
  others: readonly Change[],
): readonly EntityMap[] {
  const moved = withChanges(
    entities,
    others.filter((change) => isByHand(change, slide)),
  );
  const sizings = others.filter((change) => isSizing(change, slide));
  return [moved, withChanges(moved, sizings)];
}
