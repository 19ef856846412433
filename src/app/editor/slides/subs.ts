/*
 * Derives what the slide list and its surroundings show from the state and from other
 * subscriptions. The chosen ids are first narrowed to slides that still exist, then widened to the
 * current slide when nothing is chosen, and the marks of a selected row build on that result.
 * Details of a slide come from its entity, and people are looked up by editor or by presence.
 */
import { nameOf } from "app/collaboration/users/core";
import { entityById } from "app/documents/entities/core";
import { editorState, restingEditor } from "app/editor/db";
import type { AppState } from "app/state";
import type { SlideEntity, SlideId } from "model/types";
import { isRegistered, regSub } from "store/subs";

/**
 * An id that leads to nothing or to another kind of entity gives undefined, so callers can read
 * slide fields without checking the kind.
 */
function slideEntity(db: AppState, id: SlideId | undefined): SlideEntity | undefined {
  const entity = id ? entityById(db, id) : undefined;
  return entity?.kind === "slide" ? entity : undefined;
}

regSub("editor/selected-slide-ids", ({ read, select }) => {
  const chosen = select((db) => (editorState(db) ?? restingEditor).selectedSlideIds);
  // Filtering the document's list, and not the chosen set, drops deleted slides and puts the rest
  // in document order.
  return chosen.size > 0 ? new Set(read("document/slide-ids").filter((id) => chosen.has(id))) : chosen;
});

regSub("slides/target-ids", ({ read }) => {
  const [selected, current] = [read("editor/selected-slide-ids"), read("editor/current-slide-id")];
  return selected.size === 0 && current ? new Set([current]) : selected;
});

regSub("slide/assignee", ({ read }, editorId) => {
  // The subscription for users may not be registered, and is read only if it is.
  const known = isRegistered("users/by-editor-id") ? read("users/by-editor-id", editorId) : undefined;
  if (known?.retired) return undefined;
  if (known) return { editorId, name: nameOf(known) ?? "", picture: known.picture, color: known.color };
  // The presentation doesn't know of a guest who hasn't changed it yet.
  const user = editorId === read("workspace/current-editor-id") ? read("user/current") : undefined;
  return user && { editorId, name: user.name, picture: user.picture };
});

regSub("slides/info", ({ read, select }, id) => {
  const slide = select((db) => slideEntity(db, id));
  // A slide that isn't numbered has index -1, which becomes 0 and then undefined.
  return {
    number: read("slides/numbered-ids").indexOf(id) + 1 || undefined,
    skipped: slide?.visibility === "hidden",
    deleted: !read("document/slide-ids").includes(id),
    status: slide?.status ?? "none",
    assignee: slide?.assignee ? read("slide/assignee", slide.assignee) : undefined,
    recorded: Boolean(slide?.clips?.length),
  };
});

regSub("slides/selection-state", ({ read }, id) => {
  const [order, targets] = [read("document/slide-ids"), read("slides/target-ids")];
  const selected = targets.has(id);
  // A selected slide is an end when its neighbour isn't a target. In a, b, c, d with b and c
  // selected, b is the beginning and c the end. Beyond the list there is no neighbour, so the
  // first and last slide count as ends too.
  const isEnd = (step: number) => selected && !targets.has(order[order.indexOf(id) + step] ?? "");
  return {
    current: read("editor/current-slide-id") === id,
    selected,
    selectionBeginning: isEnd(-1),
    selectionEnd: isEnd(1),
  };
});

regSub("slides/scroll-target", ({ select }) => select((db) => editorState(db)?.scrollTarget));

regSub("slides/slide-numbers-shown", ({ select }) =>
  select((db) => slideEntity(db, editorState(db)?.currentSlideId)?.showSlideNumber === true),
);

regSub("slides/present-users", ({ read }, slideId) => {
  const self = read("user/current")?.userId;
  const windows = Object.values(read("presence/connected-users", read("document/current-id") ?? ""));
  const here = windows.filter((user) => user.slideId === slideId && user.userId !== self);
  // Somebody with several windows on the slide is listed once: the map is keyed by user, and the
  // last window's entry wins.
  return [...new Map(here.map((user) => [user.userId, user])).values()];
});
