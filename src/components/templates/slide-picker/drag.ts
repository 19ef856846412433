// Dragging a card out of the picker. What follows the pointer is a copy outside the views: it outlives the picker.
import type { PickedSlide } from "app/templates/slide-picker/core";
import { ROW_HEIGHT } from "components/editor/slide-list/views";
import type { Drag } from "components/kit/dragging/recognizer/dom";
import { nextScrollOffset } from "components/kit/dragging/sortable/auto-scroll";
import { windowOf } from "headless/window";
import { clamp } from "lib/number";
import { dispatch } from "store/events";
import { readSub } from "store/subs";

type Point = { readonly x: number; readonly y: number };
/** On the canvas there is no index: the slide goes after the current one. */
type Target =
  { readonly list: Element; readonly index: number } | { readonly list?: undefined; readonly index?: undefined };

const LANDING_MS = 160;
/** px from the list's edge to its pictures. */
const PICTURE_INSET = 40;

/**
 * There are three outcomes: a list with an index over the slide list, an empty object over the
 * canvas, and undefined where a drop does nothing. The empty object is truthy, so callers test the
 * target itself for "can drop" and its list for "has a slot".
 */
function targetAt(document: Document, { x, y }: Point): Target | undefined {
  const under = document.elementFromPoint(x, y);
  const list = under?.closest(".slides-droppable");
  if (!list) return under?.closest(".editor-canvas-area") ? {} : undefined;
  // Rounding picks the gap nearest to the pointer. If rows were 100 px high, a pointer 140 px
  // below the list's top with 120 px scrolled away would be at 2.6, so index 3. The index may
  // equal the number of slides, which means after the last.
  const rows = (y - list.getBoundingClientRect().top + list.scrollTop) / ROW_HEIGHT;
  return { list, index: clamp(Math.round(rows), 0, readSub("document/slide-ids").length) };
}

/**
 * The way back from an index to the screen: with rows of 100 px, a list top at 50 and 120 px
 * scrolled, index 3 lies at 50 + 300 - 120 = 230.
 */
function slotOf(list: Element, index: number): Point {
  const { left, top } = list.getBoundingClientRect();
  return { x: left + PICTURE_INSET, y: top + index * ROW_HEIGHT - list.scrollTop };
}

function scrollNearEdge(list: Element, { y }: Point): void {
  const viewport = list.clientHeight;
  const pointer = y - list.getBoundingClientRect().top;
  const situation = { viewport, pointer, offset: list.scrollTop, maxOffset: list.scrollHeight - viewport };
  // When there is no next offset, the list is set to the one it has and stays still.
  list.scrollTop = nextScrollOffset({ ...situation, start: viewport / 2 }) ?? list.scrollTop;
}

const translation = ({ x, y }: Point) => `${x}px ${y}px`;

/**
 * Adds a slot and a ghost to the page's body and starts a loop that draws them on each frame. The
 * loop stops only in land, so whoever lifts a card must land it on every way out, or both elements
 * stay on the page.
 */
function lift(card: HTMLElement, press: Point) {
  const document = card.ownerDocument;
  const window = windowOf(card);
  const { left, top, width } = card.getBoundingClientRect();
  const add = (className: string) =>
    document.body.appendChild(Object.assign(document.createElement("div"), { className }));
  const [slot, ghost] = [add("slide-picker-slot"), add("slide-picker-ghost")];
  // The card keeps its own picture, and since only its children are copied, its id isn't repeated
  // in the page.
  ghost.append(...[...card.children].map((child) => child.cloneNode(true)));
  ghost.style.width = `${width}px`;
  let pointer = press;

  // Runs on every frame and not just on moves, so that the list goes on scrolling while the
  // pointer rests near its edge. Scrolling comes before the slot is placed, because slotOf reads
  // the scroll position.
  function draw(): void {
    const target = targetAt(document, pointer);
    if (target?.list) {
      scrollNearEdge(target.list, pointer);
      slot.style.translate = translation(slotOf(target.list, target.index));
    }
    slot.hidden = !target?.list;
    card.style.cursor = target ? "copy" : "grabbing";
    // Keeps the grip of the press: a card at 20 px, pressed at 50 and now held at 300, has its
    // ghost at 270.
    ghost.style.translate = translation({ x: left + pointer.x - press.x, y: top + pointer.y - press.y });
    frame = window.requestAnimationFrame(draw);
  }
  // Must stand before the first call of draw, which assigns it; a let can't be assigned before its
  // declaration has run.
  let frame = 0;
  draw();

  return {
    move(to: Point): void {
      pointer = to;
    },
    /** Into its slot; anywhere else it fades where it is. */
    land(target?: Target): void {
      window.cancelAnimationFrame(frame);
      slot.remove();
      card.style.cursor = "";
      // Without a list this isn't an object, spreading it adds nothing, and the ghost only fades.
      const way = target?.list && { translate: translation(slotOf(target.list, target.index)) };
      const landing = ghost.animate({ ...way, opacity: 0.01 }, LANDING_MS);
      // Both ends of the animation remove the ghost, so a cancelled one doesn't leave it behind.
      landing.onfinish = landing.oncancel = () => ghost.remove();
    },
  };
}

export function cardDrag(card: () => HTMLElement | null, picked: PickedSlide): Drag {
  let lifted: ReturnType<typeof lift> | undefined;
  // Called without a slide it clears the mark.
  const mark = (pressedSlide?: PickedSlide) => dispatch(["slide-picker/change", { pressedSlide }]);
  return {
    onStart(press) {
      const element = card();
      lifted = element ? lift(element, press) : undefined;
      mark(picked);
    },
    onMove: (pointer) => lifted?.move(pointer),
    onEnd(pointer) {
      const document = card()?.ownerDocument;
      // Worked out afresh from the last pointer, since the latest frame may have been drawn before
      // it. If the card has left the page's views, there is no target and nothing is inserted.
      const target = document && targetAt(document, pointer);
      // Landing comes before the insertion, so the slot is measured while the list still has its
      // old rows.
      lifted?.land(target);
      mark();
      const tracking = { via: "drag-and-drop", source: "slide-picker" } as const;
      if (target) dispatch(["slide-picker/insert-slide", picked, target.index, tracking]);
    },
    onCancel() {
      // Landing without a target lets the ghost fade where it is, even when it is over the list.
      lifted?.land();
      mark();
      dispatch(["popover/close", "slide-picker"]);
    },
  };
}
