import { entityById, withTransaction } from "app/documents/entities/core";
import type { Modifiers } from "app/editor/canvas/interaction";
import { targetSlideIds } from "app/editor/db";
import { blockCounts } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import { copyForInsert, entitiesOfKind, slideIdsOf } from "model/entities/core";
import { diffList } from "model/entities/lists";
import { reachableEntities } from "model/entities/read";
import type { Entity, ListOp, SlideEntity, SlideId, StyleEntity, ThemeId, TransactionMeta } from "model/types";
import type { EffectMap } from "store/effects";
import type { AppEvent } from "store/registry";

/** Of the open document. */
export function slideOrder({ document }: Pick<AppState, "document">): readonly SlideId[] {
  return document ? slideIdsOf(document.entities, document.id) : [];
}

/** Those that the open document still lists, in its order. */
export function listedSlides(state: AppState, ids: Iterable<SlideId> = targetSlideIds(state)): readonly SlideEntity[] {
  const wanted = new Set(ids);
  const entities = slideOrder(state).flatMap((id) => (wanted.has(id) && entityById(state, id)) || []);
  return entitiesOfKind(entities, "slide");
}

/** What a click in the slide list does. */
export function selectSlide(
  current: SlideId,
  selected: ReadonlySet<SlideId>,
  order: readonly SlideId[],
  { shift, mod }: Modifiers,
  clicked: SlideId,
): EffectMap {
  if (shift) {
    const ends = [order.indexOf(current), order.indexOf(clicked)];
    return { dispatch: ["slides/select", new Set(order.slice(Math.min(...ends), Math.max(...ends) + 1))] };
  }
  if (!mod) return { dispatch: ["editor/go-to-slide", clicked] };
  const toggled = new Set(selected);
  if (!toggled.delete(clicked)) toggled.add(clicked);
  return { dispatch: ["slides/select", toggled] };
}

/** Grows on the side to which it points away from the focus; the other key takes that end back. */
export function extendSelection(
  focus: SlideId,
  selected: ReadonlySet<SlideId>,
  order: readonly SlideId[],
  direction: "up" | "down",
): ReadonlySet<SlideId> {
  const all = order.filter((id) => id === focus || selected.has(id));
  const [top = focus, bottom = focus] = [all[0], all.at(-1)];
  const grows = all.length === 1 || direction === (bottom === focus ? "up" : "down");
  if (!grows) return new Set(all.filter((id) => id !== (direction === "up" ? bottom : top)));
  const added = direction === "up" ? order[order.indexOf(top) - 1] : order[order.indexOf(bottom) + 1];
  return new Set(added ? [...all, added] : all);
}

export function reorderOps(state: AppState, order: readonly SlideId[], moved?: readonly SlideId[]): readonly ListOp[] {
  return diffList({ entity: state.document?.id ?? "", attribute: "slides" }, slideOrder(state), order, moved);
}

/** After the last selected slide, else the current one; at the end when that is gone. */
export function insertSlidesOps(state: AppState, ids: readonly SlideId[]): readonly ListOp[] {
  const order = slideOrder(state);
  const anchor = listedSlides(state).at(-1)?.id;
  return reorderOps(state, order.toSpliced(anchor ? order.indexOf(anchor) + 1 : order.length, 0, ...ids));
}

/** So that they stand before what is now at the index. */
export function moveSlides(state: AppState, ids: readonly SlideId[], index: number): AppState {
  const order = slideOrder(state);
  const stays = (id: SlideId) => !ids.includes(id);
  const moved = order.filter((id) => !stays(id));
  const sorted = [...order.slice(0, index).filter(stays), ...moved, ...order.slice(index).filter(stays)];
  return withTransaction(state, { ops: reorderOps(state, sorted, moved) });
}

/** Where the blocks among them came from, for the transaction's meta. */
export function sourceMeta(entities: readonly Entity[]): TransactionMeta {
  const ids = new Set(entitiesOfKind(entities, "block").flatMap((block) => [...(block.sourceIds ?? [])]));
  return ids.size > 0 ? { sourceIds: [...ids].join(" ") } : {};
}

/** A slide that brings its own style has come with the room for that, whose fonts may yet have to load. */
export function fitArrivals(
  entities: readonly Entity[],
  former?: readonly StyleEntity[],
): readonly ["styles/fit-arrivals", readonly SlideId[], typeof former] {
  const brought = new Set<ThemeId | undefined>(entitiesOfKind(entities, "style").map(({ id }) => id));
  const others = entitiesOfKind(entities, "slide").filter(({ theme }) => !brought.has(theme));
  return ["styles/fit-arrivals", others.map(({ id }) => id), former];
}

/** Behind the selected slides, and shows it. */
export function insertSlide(
  state: AppState,
  slide: SlideEntity,
  options: { readonly entities?: readonly Entity[]; readonly eventsAfter?: readonly AppEvent[] } = {},
): EffectMap {
  const { entities = [], eventsAfter = [] } = options;
  const showing: readonly AppEvent[] = [["editor/go-to-slide", slide.id], ["context-menu/close"]];
  return {
    db: withTransaction(state, {
      putEntities: [slide, ...entities],
      ops: insertSlidesOps(state, [slide.id]),
      meta: { slidesAdded: true, ...sourceMeta(entities) },
    }),
    "dispatch-after": showing.concat(eventsAfter),
    "editor/take-keys": "slide",
  };
}

export function duplicateSlides(
  state: AppState,
  ids: readonly SlideId[],
  tracking?: TrackingDetails,
): EffectMap | undefined {
  const originals = listedSlides(state, ids).map(({ id }) => id);
  const entities = state.document?.entities ?? {};
  const target = { entities, sameDocument: true, sameWorkspace: true, newId: state.sources.newId };
  const copies = copyForInsert(entities, originals, target);
  const slideIds = originals.flatMap((id) => copies.ids.get(id) ?? []);
  const [first] = slideIds;
  if (!first) return undefined;
  const kinds = new Set(copies.entities.map(({ kind }) => kind));
  // Behind the originals, which a right click may have named without selecting them.
  const order = slideOrder(state);
  const sorted = order.toSpliced(order.indexOf(originals.at(-1) ?? "") + 1, 0, ...slideIds);
  return {
    db: withTransaction(state, {
      putEntities: copies.entities,
      ops: reorderOps(state, sorted),
      meta: { slidesAdded: true, ...sourceMeta(copies.entities) },
    }),
    "analytics/track": [
      "slides/duplicated",
      {
        ...tracking,
        ...(slideIds.length === 1 && blockCounts(entitiesOfKind(copies.entities, "block"))),
        count: slideIds.length,
        entityKinds: [...kinds].filter((kind) => kind !== "slide" && kind !== "style"),
        slideIds,
      },
    ],
    dispatch: ["slides/scroll-to", first],
  };
}

/** With all that is on them. */
export function slideContents(state: AppState, ids: readonly SlideId[]): readonly Entity[] {
  return reachableEntities(state.document?.entities ?? {}, ids);
}
