/*
 * Brings slides from a document's past back into it. One handler inserts a copy made from earlier
 * entities, the other lists a slide again that the document still holds. Both return undefined,
 * changing nothing, when the document is read-only or the slide doesn't qualify; otherwise they
 * also close the history.
 */
import type { SlideDeletion } from "api/endpoints";
import type { SeqId } from "api/ids";
import { entityById, withTransaction } from "app/documents/entities/core";
import { fitArrivals, insertSlide, reorderOps, slideOrder } from "app/editor/operations/slides";
import { copyForInsert, entitiesOfKind } from "model/entities/core";
import type { SlideId } from "model/types";
import { regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    /** The history has to be asked anew when this changes. */
    "version-history/seq-id": [[], SeqId | undefined];
    /** Slides that the document still holds and no longer lists. */
    "version-history/unlisted-slides": [[], readonly SlideId[]];
  }
}

const close: AppEvent = ["modal/close", "version-history"];

/** Behind the nearest slide that stood before it and is still there. */
function formerPlace(order: readonly SlideId[], deletion: SlideDeletion | undefined): number {
  // With no record of the deletion the slide goes to the end.
  if (!deletion) return order.length;
  const neighbour = deletion.preceding.find((id) => order.includes(id));
  // `preceding` runs from the nearest slide outwards, so the first one found decides. With order
  // a, c, d and preceding b, a, the hit is a at 0 and the place is 1. If all of them are gone,
  // they no longer count: place 5 with two preceding gives 3.
  return neighbour ? order.indexOf(neighbour) + 1 : deletion.place - deletion.preceding.length;
}

regEventFx("version-history/paste-as-new-slide", ({ db, read }, slideId, earlier) => {
  if (!db.document || read("document/read-only")) return undefined;
  const target = { entities: db.document.entities, sameDocument: true, sameWorkspace: true, newId: db.sources.newId };
  const { entities } = copyForInsert(earlier, [slideId], target);
  const [copy] = entitiesOfKind(entities, "slide");
  if (!copy) return undefined;
  // Who worked on it then may have left, and how far it was says nothing of the copy.
  const { assignee: _assignee, status: _status, ...slide } = copy;
  // The copy is passed without assignee and status, so the full one has to be left out of the
  // accompanying entities.
  return {
    ...insertSlide(db, slide, {
      entities: entities.filter((entity) => entity !== copy),
      eventsAfter: [fitArrivals(entities, entitiesOfKind(Object.values(earlier), "style")), close],
    }),
    "analytics/track": ["version-history/pasted-as-new-slide"],
  };
});

regEventFx("version-history/restore-deleted-slide", ({ db, read }, slideId, deletion) => {
  const order = slideOrder(db);
  // A slide that is listed already would otherwise stand in the order twice.
  if (order.includes(slideId) || entityById(db, slideId)?.kind !== "slide" || read("document/read-only"))
    return undefined;
  // `toSpliced` gives a new array and leaves the order read above as it was.
  const ops = reorderOps(db, order.toSpliced(formerPlace(order, deletion), 0, slideId));
  return {
    db: withTransaction(db, { ops, meta: { slidesAdded: true } }),
    "dispatch-after": [["styles/fit-arrivals", [slideId]], ["editor/go-to-slide", slideId], close],
    "editor/take-keys": "slide",
    "analytics/track": ["version-history/slide-restored"],
  };
});

regSub("version-history/seq-id", ({ select }) => select((db) => db.document?.seqId));

regSub("version-history/unlisted-slides", ({ read, select }) => {
  const listed = new Set(read("document/slide-ids"));
  const slides = entitiesOfKind(select((db) => db.document?.entities) ?? {}, "slide");
  return slides.flatMap(({ id }) => (listed.has(id) ? [] : id));
});
