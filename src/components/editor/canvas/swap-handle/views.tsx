/*
 * Draws a handle at the outline of one outlined block or group and starts a swapping gesture for
 * its id when the handle is dragged. The position comes from the child's bounds and the canvas
 * width, so it is worked out anew when either changes. While the canvas is in swapping mode the
 * tooltip is off and the handle looks grabbed.
 */
import { boundsOf } from "app/editor/canvas/scene";
import { openTextBelow } from "components/editor/canvas/block-props";
import { gestureDrag } from "components/editor/canvas/gesture";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { t } from "components/editor/canvas/texts";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { EntityId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Below a selected block or group that can change places with another. */
export const SwapHandle: View<{ id: EntityId }> = ({ id }) => {
  const child = useSub("canvas/outlined", id);
  const { width } = useSub("canvas/size");
  const swapping = useSub("canvas/mode") === "swapping";
  const hasRotater = useSub("editor/rotater-placement", id) !== undefined;
  // The hooks above have to run before this return, since React needs the same hooks in each
  // render.
  if (!child) return null;
  return (
    <div className="swap-place" style={outlineStyle({ frame: boundsOf(child) }, width)}>
      <div className={classes("bottom-handler swap", hasRotater && "beside-rotater")}>
        <Tooltip label={t("canvas/swap")} placement="bottom" disabled={swapping}>
          <div
            {...dragHandlerProps(gestureDrag(() => ({ mode: "swapping", id })))}
            role="img"
            onDoubleClick={openTextBelow}
            aria-label={t("canvas/swap")}
            className={classes("handler", swapping && "grabbing")}
          >
            <SvgIcon name="move" />
          </div>
        </Tooltip>
      </div>
    </div>
  );
};
