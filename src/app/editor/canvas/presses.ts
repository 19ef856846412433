// What a press and its release do to the selection, and to how far a block is activated.
import type { Modifiers } from "app/editor/canvas/interaction";
import { parentOf } from "app/editor/canvas/shown";
import {
  activityOf,
  editorState,
  restingEditor,
  type Selection,
  selectedIds,
  setActivity,
  setSelection,
  updateEditor,
} from "app/editor/db";
import { type SlideChild, storedSlide } from "app/editor/operations/edit";
import type { AppState } from "app/state";
import { canHoldText, isLocked } from "model/block/core";
import type { BlockId, EntityId, GroupId } from "model/types";

type List = keyof Selection;

export const selectionIn = (state: AppState): Selection => (editorState(state) ?? restingEditor).selection;
export const isSelected = (state: AppState, id: EntityId): boolean => selectedIds(selectionIn(state)).includes(id);
export const isAlone = (state: AppState, id: EntityId): boolean =>
  selectedIds(selectionIn(state)).length === 1 && isSelected(state, id);

const isToggle = ({ shift, mod, alt }: Modifiers) => (shift || mod) && !alt;

/** A press on something locked that may not select it. */
const isHeld = (keys: Modifiers, locked: boolean) => locked && !isToggle(keys) && (!keys.alt || keys.mod);

/** A group and one of its members are never selected together. */
function toggled(state: AppState, list: List, id: EntityId): AppState {
  const selection = selectionIn(state);
  if (selection[list].includes(id))
    return setSelection(state, { ...selection, [list]: selection[list].filter((other) => other !== id) });
  const slide = storedSlide(state);
  const rest = {
    blocks: selection.blocks.filter((block) => parentOf(slide, block)?.id !== id),
    groups: selection.groups.filter((group) => group !== parentOf(slide, id)?.id),
  };
  return setActivity(setSelection(state, { ...rest, [list]: [...rest[list], id] }), id, "active");
}

function selectedAlone(state: AppState, list: List, id: EntityId): AppState {
  return setActivity(setSelection(state, { [list]: [id] }), id, "active");
}

/** One of several counts as active however it came there: a press on it is the start of dragging them all. */
function isActive(state: AppState, id: EntityId): boolean {
  return activityOf(state, id) === "active" || (isSelected(state, id) && !isAlone(state, id));
}

function pressActive(state: AppState, id: EntityId, keys: Modifiers): AppState {
  return updateEditor(setActivity(state, id, "active"), { press: isToggle(keys) ? "touched" : "active-and-touched" });
}

/** Plain presses on a member are its group's, until the member has been chosen on its own. */
export const groupInFront = (state: AppState, id: BlockId) =>
  isSelected(state, id) ? undefined : parentOf(storedSlide(state), id);

export function memberTakesPress(state: AppState, id: BlockId, keys: Modifiers): boolean {
  const group = groupInFront(state, id);
  if (!group) return true;
  return !keys.contextClick && (keys.alt || (keys.mod && !isLocked(group)));
}

export function pressBlock(
  pressed: AppState,
  id: BlockId,
  keys: Modifiers,
  { locked = false, editable = true }: { readonly locked?: boolean; readonly editable?: boolean } = {},
): AppState {
  const state = updateEditor(pressed, { press: "idle" });
  if (!["idle", "active"].includes(activityOf(state, id))) return state;
  if (isActive(state, id)) {
    if (!keys.contextClick) return pressActive(state, id, keys);
    return editable && !isToggle(keys) ? setActivity(state, id, "idle") : state;
  }
  if (keys.contextClick) {
    const next =
      isToggle(keys) && !isSelected(state, id) ? toggled(state, "blocks", id) : selectedAlone(state, "blocks", id);
    return setActivity(next, id, "idle");
  }
  if (isToggle(keys)) return toggled(state, "blocks", id);
  const isMember = parentOf(storedSlide(state), id) !== undefined;
  return !isMember && isHeld(keys, locked) ? state : selectedAlone(state, "blocks", id);
}

export function pressGroup(pressed: AppState, id: GroupId, keys: Modifiers, locked: boolean): AppState {
  const state = updateEditor(pressed, { press: "idle" });
  if (keys.contextClick) return isSelected(state, id) ? state : setSelection(state, { groups: [id] });
  if (isActive(state, id)) return pressActive(state, id, keys);
  if (isToggle(keys)) return locked && keys.shift ? state : toggled(state, "groups", id);
  return keys.alt || !locked ? selectedAlone(state, "groups", id) : state;
}

/** With Shift or `mod` what was active leaves the selection now, since no drag came in between. */
export function release(state: AppState, list: List, id: EntityId, keys: Modifiers): AppState {
  const leaves = editorState(state)?.press === "touched" && isToggle(keys) && isSelected(state, id);
  return updateEditor(leaves ? toggled(state, list, id) : state, { press: "idle" });
}

/** Whether there is anything in it to write, to choose or crop, or to point at. */
export function canEdit(block: SlideChild): boolean {
  if (block.kind === "group") return false;
  if (block.type === "image") return !isLocked(block);
  if (block.type === "embed") return Boolean(block.url);
  return block.type === "text" || (block.type === "shape" && canHoldText(block.shapeType));
}

/** The release of a press on what was active already. Images wait for a double click. */
export function opensOnRelease(state: AppState, block: SlideChild): boolean {
  if (editorState(state)?.press !== "active-and-touched" || activityOf(state, block.id) !== "active") return false;
  if (block.kind === "group" || block.type === "image") return false;
  return canEdit(block) && (block.type !== "embed" || isAlone(state, block.id));
}
