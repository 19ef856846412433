import { canMove } from "app/editor/canvas/moving";
import { gestureDrag } from "components/editor/canvas/gesture";
import { openBlockMenu, openGroupMenu } from "components/editor/canvas/menus";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { isLocked } from "model/block/core";
import { useSub } from "store/views";
import type { View } from "views";

/** The slide cuts off what reaches beyond it. These lie under the slide, so that what is selected can be taken by that part too. */
export const OffSlideGrips: View = () => {
  const selected = useSub("editor/settled-selection");
  const editing = useSub("editor/editing-block") !== undefined;
  const { width } = useSub("canvas/size");
  return selected.map((child) => (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys act on the selection wherever it lies
    <div
      key={child.id}
      className="off-slide-grip"
      style={outlineStyle(child, width)}
      {...dragHandlerProps({
        ...gestureDrag(() => ({ mode: "moving" })),
        canStart: (press) => canMove({ editing, locked: isLocked(child) }, press),
      })}
      onContextMenu={(event) => (child.kind === "group" ? openGroupMenu : openBlockMenu)(event, child.id)}
    />
  ));
};
