/*
 * Takes in what others have changed and makes room for both sides' content on the slides
 * concerned. Before the state moves on, the old and the new form of each changed slide are handed
 * to several memories, which need both at once. Slides with a new style go to an event of their
 * own, and the rest are worked through one after another, each on the state left by the last. Two
 * further events add the adjustments that follow to the history and replay them as transactions.
 */
import { amendHistory, makes } from "app/documents/undo/history";
import { rememberOrders } from "app/documents/undo/list-orders";
import { rememberPlaces } from "app/documents/undo/seen-places";
import { rememberTables } from "app/documents/undo/seen-tables";
import { slideIn, storedSlide } from "app/editor/operations/edit";
import { chosenByOthers, withoutMovedByHand } from "app/editor/operations/mergings";
import { withOthersRoom } from "app/editor/operations/others-room";
import { rememberTurned } from "app/editor/operations/pie-room";
import { rememberRewritten } from "app/editor/operations/refit";
import { withRoomsForBoth } from "app/editor/operations/room-for-both";
import { withRoomBesideOthers } from "app/editor/operations/taken-room";
import type { AppState } from "app/state";
import { slideIdsOf } from "model/entities/read";
import type { EntityMap, Op, SlideId, Transaction } from "model/types";
import { regEventFx } from "store/events";

const themeOf = (entities: EntityMap, id: SlideId) => {
  const slide = entities[id];
  return slide?.kind === "slide" ? slide.theme : undefined;
};

/** Those that have another style, or hold something that has changed. */
function changedSlides(before: EntityMap, after: EntityMap, documentId: string): readonly SlideId[] {
  // Slides are listed from the new state, so deleted ones don't appear, and added ones fall out
  // because they have no earlier form.
  return slideIdsOf(after, documentId).filter((id) => {
    const slide = before[id];
    // Compared by identity, so an entity counts as changed once it is another object. Only
    // children that the slide had before are looked at; a removed one counts, as nothing stands in
    // its place.
    const isOther = (child: string) => before[child] !== undefined && before[child] !== after[child];
    return slide?.kind === "slide" && (slide.theme !== themeOf(after, id) || slide.children.some(isOther));
  });
}

/** What others have chosen by hand counts as if it had come by itself, as it does while one is online. */
function withOthersOn(
  db: AppState,
  id: SlideId,
  entities: EntityMap,
  overtaken: readonly Op[],
  others: readonly Transaction[],
): AppState {
  const [before, slide] = [db.document?.entities ?? entities, storedSlide(db, id)];
  // A single transaction has no stages in between, so the states along the way are asked for only
  // when there are several.
  const chosen = slide && others.length > 1 ? chosenByOthers(before, slide, others) : [];
  // Walks from state to state: with stages m1 and m2 it goes from before to m1, then from m1 to
  // m2. A stage that changed nothing is skipped.
  const [state, last] = chosen.reduce(
    ([state, was], now) => [now === was ? state : withOthersRoom(state, was, now, id), now],
    [db, before],
  );
  // The last stretch leads to the final entities, and only it is given the overtaken operations.
  return withOthersRoom(state, last, entities, id, overtaken);
}

regEventFx("editor/others-changed", ({ db }, entities, overtaken, others) => {
  const { document } = db;
  if (!document) return undefined;
  const open = storedSlide(db)?.id;
  // Must come before the new state is built, while db still holds the old document.
  rememberOrders(db, open);
  const changed = changedSlides(document.entities, entities, document.id);
  // The open one last: it is what is asked for next.
  const ids = [...changed.filter((id) => id !== open), ...changed.filter((id) => id === open)];
  for (const id of ids) {
    const [before, after] = [slideIn(document, id), slideIn({ ...document, entities }, id)];
    // A slide that can't be read on both sides has nothing to compare.
    if (!before || !after) continue;
    rememberRewritten(before, after);
    rememberPlaces(before, after);
    rememberTurned(before, after);
    rememberTables(before, after, others);
  }
  // The open slide stands last in the list, so reversing puts it first among those to be restyled.
  const restyled = ids.filter((id) => themeOf(document.entities, id) !== themeOf(entities, id)).toReversed();
  // Restyled slides are left out of this pass, as the dispatched event deals with them from the
  // same two sets of entities.
  return {
    db: ids
      .filter((id) => !restyled.includes(id))
      .reduce((state, id) => withOthersOn(state, id, entities, overtaken, others), withoutMovedByHand(db, others)),
    dispatch: restyled.length > 0 ? ["styles/others-restyled", document.entities, entities, restyled] : undefined,
  };
});

regEventFx("editor/overtaken", ({ db }, changes) => {
  // The transaction is split off, so that it can be written into the history and isn't left in the
  // state.
  const { transaction, ...state } = withRoomBesideOthers(db, changes);
  // No step of its own. It belongs to the one that has added the text, and not to what was written in it since.
  return transaction && { db: amendHistory(state, transaction, makes), "entities/replay": [transaction] };
});

regEventFx("editor/settled", ({ db }) => {
  const { transaction, ...state } = withRoomsForBoth(db);
  // Here the state is taken over even when no transaction has come out of it, unlike above, where
  // nothing happens then.
  return { db: transaction ? amendHistory(state, transaction) : state, "entities/replay": [transaction] };
});
