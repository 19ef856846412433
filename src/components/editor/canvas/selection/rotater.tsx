/*
 * Shows the knob that rotates a block, at the place the store gives for it. After two seconds
 * without a press or a rotation it reports that the rotater has settled. A press stops that
 * countdown, and letting go starts it again.
 */
import { openTextBelow } from "components/editor/canvas/block-props";
import { gestureDrag } from "components/editor/canvas/gesture";
import { handleClasses } from "components/editor/canvas/selection/geometry";
import { t } from "components/editor/canvas/texts";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { useDebouncedCallback } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { center } from "lib/geometry";
import type { BlockId } from "model/types";
import { memo, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";

/** So long it stays under the pointer that let it go, in case the angle isn't right yet. */
const SETTLE_MS = 2000;

/** Inside the block's outline, whose middle is the block's. */
export const Rotater = memo(({ id }: { readonly id: BlockId }) => {
  const ref = useRef<HTMLDivElement>(null);
  const placement = useSub("editor/rotater-placement", id);
  const rotating = useSub("canvas/mode") === "rotating";
  const settle = useDebouncedCallback(() => dispatch(["editor/rotater-settled"]), SETTLE_MS);
  // Runs when the rotater appears too, so the countdown begins even if nobody touches it.
  useEffect(() => (rotating ? settle.cancel() : settle()), [rotating, settle]);
  if (!placement) return null;
  const drag = gestureDrag(() => {
    // The parent is the outline. The box around a turned element is larger than the element but
    // has the same middle: from 100 to 300 across and 50 to 150 down, the centre is 200, 100 in
    // the window's pixels.
    const box = ref.current?.parentElement?.getBoundingClientRect();
    const [x, y] = box ? center({ xStart: box.left, xEnd: box.right, yStart: box.top, yEnd: box.bottom }) : [0, 0];
    return { mode: "rotating", center: { x, y } };
  });
  return (
    <div
      {...dragHandlerProps(drag, { onPointerDown: settle.cancel })}
      ref={ref}
      role="img"
      aria-label={t("canvas/rotate")}
      className={classes("rotation-handler", handleClasses(placement))}
      onPointerUp={() => settle()}
      onDoubleClick={openTextBelow}
    >
      <SvgIcon name="rotater-new" className="action" />
    </div>
  );
});
