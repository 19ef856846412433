// Tab goes through the slide as it is read, and selects what it comes to. In the page the wrappers lie in an order that
// stays when things are brought forward, so that no video or embedded page starts anew.
import { holderOf } from "app/editor/canvas/shown";
import { selectedIds } from "app/editor/db";
import { storedSlide } from "app/editor/operations/edit";
import { inReadingOrder } from "lib/geometry";
import type { EntityId } from "model/types";
import type { HTMLAttributes, KeyboardEvent } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

type WrapperKey = KeyboardEvent<HTMLElement>;

const isTab = ({ key, altKey, ctrlKey, metaKey }: WrapperKey) => key === "Tab" && !altKey && !ctrlKey && !metaKey;
const isOnWrapper = ({ target, currentTarget }: WrapperKey) => target === currentTarget;
/** A table takes the focus from its wrapper when it is pressed, or no longer gone through by cells. */
const isOnTable = ({ target }: WrapperKey) => (target as Element).matches(".editable-table");

function stops() {
  const slide = storedSlide(getState());
  return inReadingOrder(slide?.children.filter(({ id }) => id !== slide.backgroundImage) ?? []);
}

const wrappersBeside = ({ currentTarget }: WrapperKey) => [
  ...(currentTarget.closest(".slide")?.querySelectorAll<HTMLElement>('.slide-share > [tabindex="0"]') ?? []),
];

function focus(event: WrapperKey, id: EntityId): void {
  wrappersBeside(event)
    .find(({ dataset }) => dataset.testId === id)
    ?.focus();
}

function select(event: WrapperKey, { id, kind }: ReturnType<typeof stops>[number]): void {
  focus(event, id);
  dispatch(["editor/select", kind === "group" ? { groups: [id] } : { blocks: [id] }]);
}

function leave(event: WrapperKey, id: EntityId): void {
  if (!isTab(event) || !(isOnWrapper(event) || isOnTable(event))) return;
  const order = stops();
  const next = order[order.findIndex((stop) => stop.id === id) + (event.shiftKey ? -1 : 1)];
  if (next) {
    event.preventDefault();
    select(event, next);
  } else {
    // From the outermost wrapper the browser's own step leads out of the slide.
    wrappersBeside(event)
      .at(event.shiftKey ? 0 : -1)
      ?.focus();
  }
}

/** From elsewhere the browser comes to any of them. Not on focus: that also comes with a press, and back from a closed menu. */
function enter(event: WrapperKey): void {
  if (!isTab(event) || !isOnWrapper(event)) return;
  const [selected] = selectedIds(readSub("editor/selection"));
  const holder = selected && holderOf(storedSlide(getState()), selected);
  const first = stops().at(event.shiftKey ? -1 : 0);
  if (holder) focus(event, holder.id);
  else if (first) select(event, first);
}

/** For the wrapper of what lies on the slide itself. */
export function tabOrderProps(id: EntityId): HTMLAttributes<HTMLElement> {
  return { tabIndex: 0, onKeyDown: (event) => leave(event, id), onKeyUp: enter };
}
