import { modifiers, type Pointer } from "app/editor/canvas/interaction";
import { listen } from "headless/listen";
import { windowOf } from "headless/window";
import type { PointerEvent as ReactPointerEvent } from "react";
import type { Attributes } from "views";

/** Taken as they are at the press: what changes during a drag is to be read when they are called. */
export interface Drag {
  /** Gets the press, once the pointer has gone more than 2 px from it. */
  readonly onStart?: (press: Pointer) => void;
  /** Also when a modifier key goes down or up while the pointer rests, unless `onKeys` takes that. */
  readonly onMove?: (pointer: Pointer) => void;
  readonly onKeys?: (pointer: Pointer) => void;
  readonly onEnd?: (pointer: Pointer) => void;
  /** Escape, a lost pointer, the element or the window's focus gone. */
  readonly onCancel?: () => void;
  readonly canStart?: (press: Pointer, event: PointerEvent) => boolean;
  /** With the first movement. */
  readonly immediate?: boolean;
  /** Keeps the drag when the element goes, since what is dragged may have got another one. */
  readonly holder?: HTMLElement | null;
}

type Own = Pick<Attributes, "onPointerDown" | "onClick" | "onDoubleClick">;

const THRESHOLD = 2;
const MODIFIER_KEYS = ["Shift", "Alt", "Control", "Meta"];

const pointerOf = (event: PointerEvent): Pointer => ({ x: event.clientX, y: event.clientY, ...modifiers(event) });

function swallow(event: Event): void {
  event.stopPropagation();
  event.preventDefault();
}

/** The click that ends a drag is nobody's. It may never come, so the next press ends the wait too. */
function swallowClick(window: Window): void {
  const end = () => stop();
  const stop = listen(
    window,
    { click: swallow, dblclick: swallow, pointerdown: end, pointerup: () => window.setTimeout(end) },
    { capture: true },
  );
}

function track(pressed: HTMLElement, pressEvent: PointerEvent, drag: Drag): void {
  const window = windowOf(pressed);
  const { pointerId } = pressEvent;
  const press = pointerOf(pressEvent);
  let element = pressed;
  let last = press;
  let dragging = false;

  function isHeld(): boolean {
    if (!element.isConnected && drag.holder?.isConnected) {
      element = drag.holder;
      if (dragging) element.setPointerCapture(pointerId);
    }
    return element.isConnected;
  }

  function finish(how: "end" | "cancel"): void {
    stop();
    if (!dragging) return;
    if (element.hasPointerCapture(pointerId)) element.releasePointerCapture(pointerId);
    if (how === "end") drag.onEnd?.(last);
    else drag.onCancel?.();
  }

  function begins(pointer: Pointer): boolean {
    const way = Math.hypot(pointer.x - press.x, pointer.y - press.y);
    return way > (drag.immediate ? 0 : THRESHOLD) && (drag.canStart?.(press, pressEvent) ?? true);
  }

  function move(event: PointerEvent): void {
    if (!isHeld()) finish("cancel");
    // The release happened where this window didn't hear of it.
    else if (event.buttons === 0) finish("end");
    else follow(pointerOf(event));
    ownMove(event);
  }

  /** Nothing else on the page is to follow a pointer that drags, and finding that out took React a good part of each move. */
  function ownMove(event: Event): void {
    if (dragging) event.stopPropagation();
  }

  function follow(pointer: Pointer): void {
    if (!dragging) {
      if (!begins(pointer)) return;
      dragging = true;
      // Not before now: a captured pointer's click would miss what lies inside the element.
      element.setPointerCapture(pointerId);
      swallowClick(window);
      drag.onStart?.(press);
    }
    last = pointer;
    drag.onMove?.(pointer);
  }

  function key(event: KeyboardEvent): void {
    if (event.type === "keydown" && event.key === "Escape") {
      if (dragging) swallow(event);
      finish("cancel");
    } else if (dragging && MODIFIER_KEYS.includes(event.key)) {
      // Alt on its own would go to the window's menu.
      swallow(event);
      last = { ...last, ...modifiers(event) };
      (drag.onKeys ?? drag.onMove)?.(last);
    }
  }

  const own = (run: (event: PointerEvent) => void) => (event: PointerEvent) =>
    event.pointerId === pointerId && run(event);
  const stop = listen(
    window,
    {
      pointermove: own(move),
      mousemove: ownMove,
      pointerup: own((event) => {
        last = pointerOf(event);
        finish(isHeld() ? "end" : "cancel");
      }),
      pointercancel: own(() => finish("cancel")),
      lostpointercapture: own(() => isHeld() || finish("cancel")),
      // The browser's own drag of a picture or a link would take the pointer away.
      dragstart: (event) => (dragging || (drag.canStart?.(press, pressEvent) ?? true)) && event.preventDefault(),
      blur: (event) => event.target === window && finish("cancel"),
      keydown: key,
      keyup: key,
    },
    { capture: true },
  );
}

/** Handlers that make an element draggable, by mouse, touch and pen; its own are called too, but for the click that ends a drag. */
export function dragHandlerProps(drag: Drag, own: Own = {}): Own & Required<Pick<Own, "onPointerDown">> {
  return {
    ...own,
    onPointerDown(event: ReactPointerEvent<HTMLElement>) {
      const isMain = event.isPrimary && event.button === 0 && !modifiers(event).contextClick;
      if (isMain) track(event.currentTarget, event.nativeEvent, drag);
      own.onPointerDown?.(event);
    },
  };
}
