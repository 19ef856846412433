import { listen } from "headless/listen";
import { windowOf } from "headless/window";
import { flushSync } from "react-dom";

/** Classes with blanks between them. */
export interface Steps {
  readonly base?: string;
  readonly from?: string;
  readonly to?: string;
}

export interface Run {
  /** Past its first frame and not over. */
  readonly isMoving: () => boolean;
  readonly cancel: () => void;
}

const split = (names = "") => names.split(" ").filter(Boolean);

/**
 * Puts the classes on the element step by step, and takes them off when its own transition or animation has ended.
 * `immediate` starts from the look that the element has, without the first step.
 */
export function runTransition(element: HTMLElement, steps: Steps, immediate: boolean, onDone: () => void): Run {
  const view = windowOf(element);
  const from = immediate ? [] : split(steps.from);
  const active = [...split(steps.base), ...split(steps.to)];
  let frame = 0;
  let stopListening: (() => void) | undefined;

  function cancel(): void {
    view.cancelAnimationFrame(frame);
    stopListening?.();
    stopListening = undefined;
    element.classList.remove(...from, ...active);
  }

  function finish(): void {
    cancel();
    // What has left must be hidden before the next paint shows it without its classes.
    flushSync(onDone);
  }

  function ended(event: Event): void {
    event.stopPropagation();
    if (event.target === element) finish();
  }

  function start(): void {
    // Reading the layout makes the first step's look count.
    if (!immediate) element.getBoundingClientRect();
    stopListening = listen(element, { transitionend: ended, animationend: ended });
    element.classList.remove(...from);
    element.classList.add(...active);
    // For people who prefer no motion nothing runs, so no end would ever come.
    if (!element.getAnimations?.().length) frame = view.requestAnimationFrame(finish);
  }

  element.classList.add(...from);
  if (from.length + active.length === 0) onDone();
  else if (immediate) start();
  else frame = view.requestAnimationFrame(start);
  return { isMoving: () => stopListening !== undefined, cancel };
}
