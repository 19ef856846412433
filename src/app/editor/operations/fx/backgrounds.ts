// A picture that fills the slide behind all else.
import { withTransaction } from "app/documents/entities/core";
import { canBeBackground, deleteEntities } from "app/editor/operations/blocks";
import { changedSlide, findPlaced, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import type { ResolvedSlide } from "model/types";
import { regEventFx } from "store/events";

/**
 * An undefined id leaves the slide without a background. The caller passes the whole child list,
 * because the id and the order change in one transaction and must agree.
 */
function withBackground(
  db: AppState,
  slide: ResolvedSlide,
  id: string | undefined,
  children: readonly string[],
): AppState {
  const putEntities = [changedSlide(db, slide.id, { backgroundImage: id, children })];
  return withTransaction(db, { putEntities, meta: { backgroundImageSet: true } });
}

regEventFx("editor/set-background-image", ({ db }, id, tracking) => {
  const slide = storedSlide(db);
  if (!slide || !canBeBackground(slide, id)) return undefined;
  // The picture that was the background leaves the slide when another takes over. With children a,
  // b, c, background a and new id c, the list becomes b, c.
  const children = slide.children.flatMap((child) => (child.id === slide.backgroundImage ? [] : child.id));
  return {
    db: withBackground(db, slide, id, children),
    "analytics/track": ["background-image/set", { ...tracking }],
    "dispatch-after": [["editor/clear-selection"]],
  };
});

regEventFx("editor/unset-background-image", ({ db }, tracking) => {
  const slide = storedSlide(db);
  const id = slide?.backgroundImage;
  // A slide can name a background that isn't found among its placed blocks; then there is nothing
  // to put back in the list.
  if (!slide || !id || findPlaced(slide, [id]).length === 0) return undefined;
  // The former background goes to the end of the list and is selected there: bg, a, b becomes a,
  // b, bg.
  const others = slide.children.flatMap((child) => (child.id === id ? [] : child.id));
  return {
    db: withBackground(db, slide, undefined, [...others, id]),
    "analytics/track": ["background-image/unset", { ...tracking }],
    "dispatch-after": [["editor/select", { blocks: [id] }]],
  };
});

regEventFx("editor/delete-background-image", ({ db }, tracking) => {
  const id = storedSlide(db)?.backgroundImage;
  return id ? deleteEntities(db, [id], tracking) : undefined;
});
