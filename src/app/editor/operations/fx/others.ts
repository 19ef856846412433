// What colleagues change here is remembered, so that all makes way and comes back as if it had been changed in this window.
import { slideIn, storedSlide } from "app/editor/operations/edit";
import { rememberLowered } from "app/editor/operations/own-room";
import { rememberRewritten } from "app/editor/operations/refit";
import { rememberDisplaced } from "app/editor/operations/room-anew";
import { withOthersRoom } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { slideIdsOf } from "model/entities/read";
import type { EntityMap, ResolvedSlide, SlideId } from "model/types";
import { regEventDb } from "store/events";

/** Those that have another style, or hold something that has changed. */
function changedSlides(before: EntityMap, after: EntityMap, documentId: string): readonly SlideId[] {
  return slideIdsOf(after, documentId).filter((id) => {
    const [slide, now] = [before[id], after[id]];
    const isOther = (child: string) => before[child] !== undefined && before[child] !== after[child];
    if (slide?.kind !== "slide" || now?.kind !== "slide") return false;
    return slide.theme !== now.theme || slide.children.some(isOther);
  });
}

function remember(db: AppState, before: ResolvedSlide, after: ResolvedSlide): AppState {
  const pushed = rememberLowered(before, after);
  rememberRewritten(before, after);
  rememberDisplaced(before, after);
  return pushed ? withOthersRoom(db, before, after, pushed) : db;
}

regEventDb("editor/others-changed", (db, entities) => {
  const { document } = db;
  if (!document) return db;
  const open = storedSlide(db)?.id;
  const others = changedSlides(document.entities, entities, document.id).filter((id) => id !== open);
  return [...others, open].reduce((state, id) => {
    const [before, after] = [slideIn(document, id), slideIn({ ...document, entities }, id)];
    return before && after ? remember(state, before, after) : state;
  }, db);
});
