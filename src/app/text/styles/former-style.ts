// Whoever goes back to a style after writing in another one finds the slide as if these words had been written in the
// first one. What makes way for them there isn't what has made way in the other style.
import { nowIn } from "app/editor/operations/body-below";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { isSame } from "app/editor/operations/making-way";
import { type Ground, groundOf } from "app/editor/operations/mergings";
import { rewrittenTexts } from "app/editor/operations/refit";
import { withRoomSince } from "app/editor/operations/room-for-both";
import type { Room } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { rectHeight } from "lib/geometry";
import type { ResolvedSlide } from "model/types";

/** What was added in the other style has never had the height of its words in this one. */
function fitted({ before, ...ground }: Ground, after: ResolvedSlide): Ground {
  const rewritten = rewrittenTexts(before, after);
  const now = nowIn(after.children);
  const children = before.children.map((child) => {
    const height = rectHeight(now(child).frame);
    const isFitted = !isText(child) || rewritten.some(({ id }) => id === child.id);
    const { yStart } = child.frame;
    return isFitted || isSame(height, rectHeight(child.frame))
      ? child
      : { ...child, frame: { ...child.frame, yEnd: yStart + height } };
  });
  return { ...ground, before: { ...before, children } };
}

/** Nothing when words and styles alone haven't led here from a state in the style that the slide has now. */
export function inFormerStyle(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room | undefined {
  const ground = groundOf(db, slide);
  if (ground.before === slide) return undefined;
  const restyled = blocksIn(changed);
  // Set smaller for the room that they had in the other style, they begin in their own size.
  rememberSizes(slide, restyled);
  const after = { ...slide, children: blocksIn(slide.children).map(nowIn(restyled)) };
  const { placed, resting = ground.arrangement.resting } = withRoomSince(fitted(ground, after), db, after);
  return { placed, resting };
}
