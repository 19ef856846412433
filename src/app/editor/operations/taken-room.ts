// Two people may add something in the same moment, or one of them without a network: both get the room that was free, one
// over the other. What the backend has put behind the other's moves on, as if it had been added after it.
import { withTransaction } from "app/documents/entities/core";
import { historyOf, makes } from "app/documents/undo/history";
import { fitToContent } from "app/editor/operations/dom";
import { isBlock, isText, type SlideChild, slideHolding, storedSlide, toStored } from "app/editor/operations/edit";
import { parted } from "app/editor/operations/mergings";
import { inFreeRoom } from "app/editor/operations/new-places";
import { isInPlace } from "app/editor/operations/resting";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { isSameRect, overlaps, rotatedBounds } from "lib/geometry";
import { isInsertion } from "model/entities/inverse";
import type { Block, EdgeRect, EntityId, ListOp, Op, ResolvedSlide, SetOp, TextBlock } from "model/types";

const isAddition = (op: Op): op is ListOp => op.op !== "set" && op.attribute === "children" && isInsertion(op);

/** What came to the slide before it, and couldn't be seen yet where it was added. */
function unseenBy({ value, anchors = [] }: ListOp, { children }: ResolvedSlide): readonly SlideChild[] {
  const at = children.findIndex(({ id }) => id === value);
  // Each was put right on top of what its author saw, so that the later one lies below the other; on an empty slide above.
  return anchors.length > 0 ? children.slice(at + 1) : children.slice(0, at);
}

/** How it came to the slide, if it is where it was put then. What came with others has its place among them. */
function additionOf(state: AppState, block: Block): ListOp | undefined {
  const { undoStack } = historyOf(state, state.document?.id ?? "");
  const ops = undoStack.findLast((step) => makes(step, { entity: block.id }))?.ops ?? [];
  const put = ops.find(({ entity, attribute }) => entity === block.id && attribute === "frame");
  const [addition, ...others] = ops.filter(isAddition);
  const isThere = put && (!isText(block) || isInPlace({ ...block, frame: put.value as EdgeRect }, block));
  return isThere && others.length === 0 ? addition : undefined;
}

/** Anything but a text may be meant to lie over something else. */
const isTaken = (block: Block, other: SlideChild): boolean =>
  isText(block) ? overlaps(rotatedBounds(other), rotatedBounds(block)) : isSameRect(other.frame, block.frame);

function putBeside(state: AppState, slide: ResolvedSlide, block: Block): AppState {
  const others = { ...slide, children: slide.children.filter((child) => child !== block) };
  const placed = inFreeRoom(block, others, (sized) => fitToContent(sized, slide.theme));
  return withTransaction(state, { putEntities: toStored(slide, [placed]) });
}

/** What was on its slide when the newest step that gave it room began. */
function knownBeside(state: AppState, text: TextBlock): readonly EntityId[] | undefined {
  const isOfRoom = ({ entity, attribute }: Op) => entity === text.id && attribute === "frame";
  const { undoStack } = historyOf(state, state.document?.id ?? "");
  const known = undoStack.findLast((step) => !step.action && step.ops.some(isOfRoom))?.context.children;
  // A step that has added whole slides may have begun on another one.
  return known?.includes(text.id) ? known : undefined;
}

/** Others have put their new text below own words, which have got longer before it was seen here. */
function withRoomForGrown(state: AppState, { entity: id, oldValue }: SetOp): AppState {
  const slide = slideHolding(state, [id]);
  const text = slide?.children.find((child) => child.id === id);
  const known = text && isText(text) && knownBeside(state, text);
  if (!slide || !known) return state;
  const before = { ...text, frame: oldValue as EdgeRect };
  const isCovered = (other: SlideChild): other is TextBlock =>
    isText(other) && !known.includes(other.id) && isTaken(other, text) && !isTaken(other, before);
  const covered = slide.children.find(isCovered);
  return covered ? parted(putBeside(state, slide, covered), slide.id) : state;
}

/** `overtaken`: the own changes that the backend has put behind others'. */
export function withRoomBesideOthers(state: AppState, overtaken: readonly Op[]): AppState {
  const additions = indexBy(overtaken.filter(isAddition), ({ value }) => value);
  const withOwnBeside = Object.values(additions).reduce((db, addition) => {
    const slide = storedSlide(db, addition.entity);
    const block = slide?.children.find(({ id }) => id === addition.value);
    if (!slide || !block || !isBlock(block) || !isEqual(additionOf(db, block), addition)) return db;
    const isInWay = (other: SlideChild) =>
      !additions[other.id] && other.id !== slide.backgroundImage && isTaken(block, other);
    return unseenBy(addition, slide).some(isInWay) ? putBeside(db, slide, block) : db;
  }, state);
  const isGrowth = (op: Op): op is SetOp =>
    op.op === "set" && op.attribute === "frame" && op.oldValue !== undefined && !additions[op.entity];
  // The first of each text knows its frame from before.
  const growths = indexBy(overtaken.filter(isGrowth).toReversed(), ({ entity }) => entity);
  return Object.values(growths).reduce(withRoomForGrown, withOwnBeside);
}
