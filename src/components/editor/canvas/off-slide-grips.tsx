import { canMove } from "app/editor/canvas/moving";
import { boundsOf } from "app/editor/canvas/scene";
import type { SlideChild } from "app/editor/operations/edit";
import { gestureDrag } from "components/editor/canvas/gesture";
import { openBlockMenu, openGroupMenu } from "components/editor/canvas/menus";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { classes } from "headless/attributes";
import { overlaps } from "lib/geometry";
import { isLocked } from "model/block/core";
import { wholeSlide } from "model/slide-size";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const isBeside = (child: SlideChild) => child.frame && !overlaps(boundsOf(child), wholeSlide);

const Grip: View<{ child: SlideChild; selected: boolean }> = ({ child, selected }) => {
  const editing = useSub("editor/editing-block") !== undefined;
  const { width } = useSub("canvas/size");
  function select(): void {
    if (!selected) dispatch(["editor/select", { [child.kind === "group" ? "groups" : "blocks"]: [child.id] }]);
  }
  function drag() {
    select();
    return { mode: "moving" } as const;
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys reach every block, and act on the selection wherever it lies
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div
      className={classes("off-slide-grip", !selected && "unselected")}
      style={outlineStyle(child, width)}
      {...dragHandlerProps({
        ...gestureDrag(drag),
        canStart: (press) => canMove({ editing, locked: isLocked(child) }, press),
      })}
      onClick={select}
      onContextMenu={(event) => (child.kind === "group" ? openGroupMenu : openBlockMenu)(event, child.id)}
    />
  );
};

/**
 * The slide cuts off what reaches beyond it. These lie under the slide, so that what is selected can be taken by that
 * part too, and that what lies wholly beside it is found again.
 */
export const OffSlideGrips: View = () => {
  const selected = useSub("editor/settled-selection");
  const ids = new Set<string>(selected.map(({ id }) => id));
  const beside =
    useSub("editor/settled-slide")?.children.filter((child) => !ids.has(child.id) && isBeside(child)) ?? [];
  return [...selected, ...beside].map((child) => <Grip key={child.id} child={child} selected={ids.has(child.id)} />);
};
