// Whoever goes back to a style after writing in another one finds the slide as if these words had been written in the
// first one. What makes way for them there isn't what has made way in the other style.
import { blocksIn, type SlideChild } from "app/editor/operations/edit";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { groundOf } from "app/editor/operations/mergings";
import { withRoomSince } from "app/editor/operations/room-for-both";
import type { Room } from "app/editor/operations/text";
import type { AppState } from "app/state";
import type { ResolvedSlide } from "model/types";

/** Nothing when words and styles alone haven't led here from a state in the style that the slide has now. */
export function inFormerStyle(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room | undefined {
  const ground = groundOf(db, slide);
  if (ground.before === slide) return undefined;
  const restyled = blocksIn(changed);
  // Set smaller for the room that they had in the other style, they begin in their own size.
  rememberSizes(slide, restyled);
  const children = blocksIn(slide.children).map((block) => restyled.find(({ id }) => id === block.id) ?? block);
  const { placed, resting = ground.arrangement.resting } = withRoomSince(ground, db, { ...slide, children });
  return { placed, resting };
}
