// What makes a drawn block editable. The handlers read the state when they run, so a wrapper renders only for its classes.
import { type Modifiers, modifiers } from "app/editor/canvas/interaction";
import { canMove } from "app/editor/canvas/moving";
import { groupInFront, isSelected, memberTakesPress } from "app/editor/canvas/presses";
import { parentOf } from "app/editor/canvas/shown";
import { activityOf } from "app/editor/db";
import { storedSlide } from "app/editor/operations/edit";
import { imageDropProps } from "components/editor/canvas/drops";
import { gestureDrag } from "components/editor/canvas/gesture";
import { openBlockMenu, openGroupMenu } from "components/editor/canvas/menus";
import { tabOrderProps } from "components/editor/canvas/tab-order";
import { type Drag, dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { cornerStyle } from "components/slides/block/style";
import type { DrawnBlock, DrawnGroup, DrawOptions } from "components/slides/block/views";
import { coveredText } from "components/text/editor/mouse-position";
import { classes } from "headless/attributes";
import { REFERENCE_WIDTH } from "lib/geometry";
import { canHoldText, isLocked } from "model/block/core";
import type { BlockId } from "model/types";
import type { HTMLAttributes, MouseEvent, PointerEvent, SyntheticEvent } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Style } from "views";

type WrapperProps = HTMLAttributes<HTMLElement>;

const groupAround = (id: BlockId) => parentOf(storedSlide(getState()), id);
const isEditing = (id: BlockId) => activityOf(getState(), id) === "editing";

/** The room between members takes no pointer, so a group hears of presses only through them. */
function groupPressed(id: BlockId, keys: Modifiers) {
  return memberTakesPress(getState(), id, keys) ? undefined : groupAround(id);
}

/** Not what bubbles out of a popover that the block has opened, nor what is meant for a field or button in it. */
function isOwn({ currentTarget, target }: SyntheticEvent): boolean {
  return currentTarget.contains(target as Node) && (target as Element).closest("[data-own-pointer]") === null;
}

function dragOf(block: DrawnBlock): Drag {
  const { id } = block;
  if (isEditing(id) && readSub("editor/image-pannable", id))
    return { ...gestureDrag(() => ({ mode: "panning", id })), immediate: true };
  return {
    ...gestureDrag(() => ({ mode: "moving" })),
    canStart(press) {
      const group = groupAround(id);
      const moved = isSelected(getState(), id) ? block : group;
      const locked = isLocked(moved ?? block) || isLocked(group ?? block);
      return (
        moved !== undefined && isSelected(getState(), moved.id) && canMove({ editing: isEditing(id), locked }, press)
      );
    },
  };
}

function press(block: DrawnBlock, event: PointerEvent<HTMLElement>): void {
  const keys = modifiers(event);
  const group = groupPressed(block.id, keys);
  const editable = block.type !== "shape" || canHoldText(block.shapeType);
  if (group) dispatch(["editor/group-pointer-down", group.id, keys, { locked: isLocked(group) }]);
  else dispatch(["editor/block-pointer-down", block.id, keys, { locked: isLocked(block), editable }]);
}

/** Nothing when it is locked. */
function textBelow(event: MouseEvent): BlockId | undefined {
  const id = coveredText(event.nativeEvent)?.dataset.testId ?? "";
  const text = readSub("editor/block", id);
  return text && !isLocked(text) && !isLocked(groupAround(id) ?? text) ? id : undefined;
}

/** Also what lies under a handle that stands beside its block. */
export function openTextBelow(event: MouseEvent): boolean {
  const below = textBelow(event);
  if (below) dispatch(["editor/edit-block", below, { via: "double-click", source: "block" }]);
  return below !== undefined;
}

function release({ id }: DrawnBlock, event: PointerEvent<HTMLElement>): void {
  const group = groupInFront(getState(), id);
  if (group) dispatch(["editor/group-pointer-up", group.id, modifiers(event)]);
  else dispatch(["editor/block-pointer-up", id, modifiers(event), textBelow(event)]);
}

function doubleClick(block: DrawnBlock, event: MouseEvent): void {
  const { shift, mod } = modifiers(event);
  if (shift || mod) return;
  if (openTextBelow(event)) return;
  const group = groupInFront(getState(), block.id);
  if (group && isLocked(group)) return;
  if (group) dispatch(["editor/block-pointer-down", block.id, { shift, mod, alt: false }]);
  // Outside a group the second press has opened the others. In one, a shape without words may only be there to be seen.
  const opens = block.type === "image" || (group && (block.type !== "shape" || block.body));
  if (block.type === "chart") dispatch(["data-workbench/set-open", true]);
  else if (opens) dispatch(["editor/edit-block", block.id, { via: "double-click", source: "block" }]);
}

function contextMenu(block: DrawnBlock, event: MouseEvent): void {
  event.stopPropagation();
  // What is written in has the menu of a text.
  if (isEditing(block.id) && block.type !== "image") return;
  const group = groupInFront(getState(), block.id);
  if (group) openGroupMenu(event, group.id);
  else openBlockMenu(event, block.id);
}

function pointerProps(block: DrawnBlock): WrapperProps {
  return {
    onPointerDown(event) {
      if (!isOwn(event)) return;
      // A colleague who groups the block gives it another element.
      const drag = { ...dragOf(block), holder: event.currentTarget.closest<HTMLElement>("#read-layer") };
      dragHandlerProps(drag, { onPointerDown: () => press(block, event) }).onPointerDown(event);
    },
    onPointerUp: (event) => isOwn(event) && release(block, event),
    onDoubleClick: (event) => isOwn(event) && doubleClick(block, event),
    onContextMenu: (event) => (isOwn(event) ? contextMenu(block, event) : event.stopPropagation()),
    ...(block.type === "image" && {
      ...imageDropProps(block.id),
      onPointerEnter: () => block.link && dispatch(["editor/hover-image", block.id]),
      onPointerLeave: () => block.link && dispatch(["editor/hover-image"]),
    }),
  };
}

/** Only on whole pixels, to which the browser rounds what has no transform. */
function restingStyle(entity: DrawnBlock | DrawnGroup): Style | undefined {
  const corner = cornerStyle(entity, REFERENCE_WIDTH);
  return Number.isInteger(corner?.left) && Number.isInteger(corner?.top) ? corner : undefined;
}

function useEditableProps<Props extends WrapperProps>(props: Props, entity: DrawnBlock | DrawnGroup): Props {
  const state = useSub("canvas/wrapper-classes", entity.id);
  const isTopLevel = readSub("canvas/child", entity.id) !== undefined;
  const isBackground = entity.id === storedSlide(getState())?.backgroundImage;
  return {
    ...props,
    style: { ...props.style, ...(!isBackground && !state.includes("in-gesture") && restingStyle(entity)) },
    className: classes(props.className, "editable", state, isLocked(entity) && "locked"),
    ...(isTopLevel && !isBackground && tabOrderProps(entity.id)),
    ...(entity.kind === "block" && pointerProps(entity)),
  };
}

/** Makes the wrapper of a drawn block or group one that can be selected, moved and edited. */
export const editableBlockProps: NonNullable<DrawOptions["blockPropsFn"]> = useEditableProps;
