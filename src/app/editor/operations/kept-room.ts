// What makes way for longer words, or gets smaller letters for them, keeps in the deck what it has of its own: whoever
// makes them shorter may never have seen it there.
import { withTransaction } from "app/documents/entities/core";
import { provideKeptAlong } from "app/documents/entities/kept-along";
import { editorState } from "app/editor/db";
import { isStanding } from "app/editor/operations/columns";
import { blocksIn, isBlock, isGroup, type SlideChild, storedSlide } from "app/editor/operations/edit";
import { isSized, lettersLeft } from "app/editor/operations/letter-sizes";
import { placeLeft } from "app/editor/operations/own-room";
import { restLeft } from "app/editor/operations/resting";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { applyTransactions } from "model/entities/apply";
import { findEntity } from "model/entities/read";
import { parentsOn, slidesHolding } from "model/entities/structure";
import { resolveSlide } from "model/presentation/core";
import type { EntityId, EntityMap, OwnRoom, ResolvedSlide, SetOp, SlideEntity, SlideId } from "model/types";
import { getState } from "store/state";

const ROOM: ReadonlySet<string> = new Set(["frame", "fontSize"]);

/** Nothing for what has its own. */
function ownRoomOf(child: SlideChild): OwnRoom | undefined {
  const letters = isBlock(child) && isSized(child) ? lettersLeft(child) : undefined;
  const [place, rest] = [placeLeft(child), isStanding(child) ? restLeft(child) : undefined];
  return letters || place || rest ? { letters, place, rest } : undefined;
}

function slidesOf(entities: EntityMap, placed: ReadonlySet<EntityId>): readonly SlideEntity[] {
  const shown = findEntity(entities, editorState(getState())?.currentSlideId ?? "");
  // Nearly always, so that the other slides needn't be walked.
  if (shown?.kind !== "slide") return slidesHolding(entities, placed);
  const held = parentsOn(entities, shown);
  return [...placed].every((id) => held.has(id)) ? [shown] : slidesHolding(entities, placed);
}

function keptOn(slide: ResolvedSlide | undefined): readonly SetOp[] {
  const { children = [] } = slide ?? {};
  return [...children, ...blocksIn(children.filter(isGroup))].flatMap((child): readonly SetOp[] => {
    const [oldValue, value] = [child.ownRoom, ownRoomOf(child)];
    return isEqual(value, oldValue) ? [] : [{ op: "set", entity: child.id, attribute: "ownRoom", value, oldValue }];
  });
}

provideKeptAlong((before, transaction) => {
  const placed = new Set(transaction.ops.flatMap(({ attribute, entity }) => (ROOM.has(attribute) ? entity : [])));
  if (placed.size === 0) return [];
  const entities = applyTransactions(before, [transaction]);
  return slidesOf(entities, placed).flatMap((slide) => keptOn(resolveSlide(entities, slide, [])));
});

/** Once two have pushed one thing in the same moment: whoever came last has kept only where their own words had put it. */
export const withKeptRoom = (db: AppState, slideId: SlideId): AppState =>
  withTransaction(db, { ops: keptOn(storedSlide(db, slideId)), meta: { textsRefitted: true } });
