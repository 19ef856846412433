// Two people may add a text in the same moment, or one of them without a network: both get the room that was free, one over
// the other. The text that the backend has put behind the other's moves on, as if it had been added after it.
import { withTransaction } from "app/documents/entities/core";
import { historyOf, makes } from "app/documents/undo/history";
import { fitToContent } from "app/editor/operations/dom";
import { isText, type SlideChild, storedSlide, toStored } from "app/editor/operations/edit";
import { inFreeRoom } from "app/editor/operations/new-places";
import { isInPlace } from "app/editor/operations/resting";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { overlaps, rotatedBounds } from "lib/geometry";
import { isInsertion } from "model/entities/inverse";
import type { EdgeRect, ListOp, Op, ResolvedSlide, TextBlock } from "model/types";

const isAddition = (op: Op): op is ListOp => op.op !== "set" && op.attribute === "children" && isInsertion(op);

/** What came to the slide before it, and couldn't be seen yet where it was added. */
function unseenBy({ value, anchors = [] }: ListOp, { children }: ResolvedSlide): readonly SlideChild[] {
  const at = children.findIndex(({ id }) => id === value);
  // Each was put right on top of what its author saw, so that the later one lies below the other; on an empty slide above.
  return anchors.length > 0 ? children.slice(at + 1) : children.slice(0, at);
}

/** How it came to the slide, if it is where it was put then. What came with others has its place among them. */
function additionOf(state: AppState, text: TextBlock): ListOp | undefined {
  const { undoStack } = historyOf(state, state.document?.id ?? "");
  const ops = undoStack.findLast((step) => makes(step, { entity: text.id }))?.ops ?? [];
  const put = ops.find(({ entity, attribute }) => entity === text.id && attribute === "frame");
  const [addition, ...others] = ops.filter(isAddition);
  const isThere = put !== undefined && isInPlace({ ...text, frame: put.value as EdgeRect }, text);
  return isThere && others.length === 0 ? addition : undefined;
}

/** `overtaken`: the own changes that the backend has put behind others'. */
export function withRoomBesideOthers(state: AppState, overtaken: readonly Op[]): AppState {
  const additions = indexBy(overtaken.filter(isAddition), ({ value }) => value);
  return Object.values(additions).reduce((db, addition) => {
    const slide = storedSlide(db, addition.entity);
    const text = slide?.children.find(({ id }) => id === addition.value);
    if (!slide || !isText(text) || !isEqual(additionOf(db, text), addition)) return db;
    const isInWay = (other: SlideChild) =>
      !additions[other.id] && other.id !== slide.backgroundImage && overlaps(rotatedBounds(other), rotatedBounds(text));
    if (!unseenBy(addition, slide).some(isInWay)) return db;
    const others = { ...slide, children: slide.children.filter((child) => child !== text) };
    const placed = inFreeRoom(text, others, (sized) => fitToContent(sized, slide.theme));
    return withTransaction(db, { putEntities: toStored(slide, [placed]) });
  }, state);
}
