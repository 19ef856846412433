/*
 * Works out the effects of deleting slides, without carrying them out. deleteSlides looks for
 * links to the slides and either goes straight to removeSlides or opens a confirmation, whose
 * event leads to removeSlides later. removeSlides puts the new order, and an empty slide where
 * none would remain, into one transaction and decides which slide is current afterwards. Both
 * return undefined when there is nothing to do.
 */
import { withTransaction } from "app/documents/entities/core";
import { editorState } from "app/editor/db";
import { listedSlides, reorderOps, slideContents, slideOrder, sourceMeta } from "app/editor/operations/slides";
import { t } from "app/editor/slides/texts";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { makeSlide, slideLinks } from "model/entities/core";
import type { SlideEntity, SlideId } from "model/types";
import type { EffectMap } from "store/effects";
import type { EventArgs } from "store/events";
import type { AppEvent } from "store/registry";

type Options = EventArgs<"slides/delete">[1];

/** In the style of another. */
export function emptySlide(state: AppState, like?: SlideEntity): SlideEntity {
  return makeSlide({ id: state.sources.newId(), ...(like?.theme && { theme: like.theme }) });
}

/** The next that stays, at the end of the list the one before. */
export function neighbourOf(order: readonly SlideId[], gone: SlideId, stays: (id: SlideId) => boolean) {
  // With order a, b, c, d and both b and c going, b leads to d. If d goes too, nothing after b
  // stays and findLast gives a. An id that isn't in the order has index -1, so the search starts
  // at the first slide.
  const index = order.indexOf(gone);
  return order.slice(index + 1).find(stays) ?? order.findLast(stays);
}

/** A document never has no slide: an empty one takes the place of the last. */
export function removeSlides(state: AppState, wanted: readonly SlideId[], options: Options): EffectMap | undefined {
  // afterDelete is an event to send and is kept out of what goes to analytics.
  const { afterDelete, ...tracking } = options ?? {};
  const slides = listedSlides(state, wanted);
  const [first] = slides;
  if (!first) return undefined;
  const ids = slides.map(({ id }) => id);
  const order = slideOrder(state);
  const stays = (id: SlideId) => !ids.includes(id);
  // Made when no slide of the order stays, with the theme of the first one deleted.
  const replacement = order.some(stays) ? undefined : emptySlide(state, first);
  // A lone slide that is already empty would be swapped for its equal, so nothing happens: no undo
  // step, and no afterDelete either. The ids are evened out first because they would always
  // differ.
  if (replacement && ids.length === 1 && isEqual({ ...first, id: replacement.id }, replacement)) return undefined;

  const current = editorState(state)?.currentSlideId;
  // The replacement comes first, then the neighbour of a current slide that goes. If the current
  // slide stays, next is undefined and just the slide selection is cleared.
  const next = replacement?.id ?? (current && !stays(current) ? neighbourOf(order, current, stays) : undefined);
  const settling: AppEvent = next ? ["editor/go-to-slide", next] : ["slides/select", new Set()];
  // One transaction for the new order and the replacement. The contents for sourceMeta are read
  // from the state before it, where the slides still exist. The ids are joined with spaces, and
  // slides/offer-undo splits them again to count them.
  const db = withTransaction(state, {
    putEntities: replacement && [replacement],
    ops: reorderOps(state, replacement ? [replacement.id] : order.filter(stays)),
    meta: {
      deletedSlideIds: ids.join(" "),
      ...(replacement && { slidesAdded: true, slidesReplaced: true }),
      ...sourceMeta(slideContents(state, ids)),
    },
  });
  return {
    db,
    "analytics/track": ["slides/deleted", { ...tracking, count: ids.length }],
    "dispatch-after": [settling],
    dispatch: afterDelete,
  };
}

/** Asks first when other slides link to them. */
export function deleteSlides(state: AppState, ids: readonly SlideId[], options: Options): EffectMap | undefined {
  const links = slideLinks(state.document?.entities ?? {}, new Set(ids));
  const count = links.blocks.length + links.slides.length;
  if (count === 0) return removeSlides(state, ids, options);
  // Ids of slides and blocks in one set, as slideContents is searched for either.
  const linking = new Set([...links.slides, ...links.blocks.map(({ id }) => id)]);
  // Positions counted from 1, one for each slide that holds a link. Two linking blocks on the
  // third slide give a count of 2 but the numbers [3].
  const numbers = slideOrder(state).flatMap((id, index) =>
    slideContents(state, [id]).some((entity) => linking.has(entity.id)) ? index + 1 : [],
  );
  const props = {
    message: t("slides/delete-question", { count: ids.length }),
    comment: t("slides/delete-links", { count: ids.length, links: count, numbers }),
    confirmLabel: t("slides/delete-confirm", { count: ids.length }),
    confirmClassName: "error",
  };
  // The confirmed event carries the same ids and options and goes to removeSlides, so the question
  // isn't asked twice.
  return { dispatch: ["confirmation-dialog/open", { props, event: ["slides/delete-confirmed", ids, options] }] };
}
