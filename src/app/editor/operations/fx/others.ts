// What colleagues change here is remembered, so that all makes way and comes back as if it had been changed in this window.
import { slideIn, storedSlide } from "app/editor/operations/edit";
import { rememberLowered } from "app/editor/operations/own-room";
import { rememberRewritten } from "app/editor/operations/refit";
import { rememberDisplaced } from "app/editor/operations/room-anew";
import { withPushed } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { slideIdsOf } from "model/entities/read";
import type { EntityMap, ResolvedSlide, SlideId } from "model/types";
import { regEventDb } from "store/events";

/** Where one thing has made way for another. Most changes are of a single text. */
function rearranged(before: EntityMap, after: EntityMap, documentId: string): readonly SlideId[] {
  return slideIdsOf(after, documentId).filter((id) => {
    const slide = before[id];
    const isOther = (child: string) => before[child] !== undefined && before[child] !== after[child];
    return slide?.kind === "slide" && slide.children.filter(isOther).length > 1;
  });
}

function remember(db: AppState, before: ResolvedSlide, after: ResolvedSlide): AppState {
  const pushed = rememberLowered(before, after);
  rememberRewritten(before, after);
  rememberDisplaced(before, after);
  return withPushed(db, before, after, pushed);
}

regEventDb("editor/others-changed", (db, entities) => {
  const { document } = db;
  if (!document) return db;
  const open = storedSlide(db)?.id;
  const others = rearranged(document.entities, entities, document.id).filter((id) => id !== open);
  return [...others, open].reduce((state, id) => {
    const [before, after] = [slideIn(document, id), slideIn({ ...document, entities }, id)];
    return before && after ? remember(state, before, after) : state;
  }, db);
});
