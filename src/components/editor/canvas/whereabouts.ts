// Where the person last was tells what a key is meant for, when nothing has the focus.
import { isTyping } from "app/frame/shortcuts/dom";
import { listen } from "headless/listen";

/** Here an empty place, or a row of the list, stands for the slide. */
const SLIDES = ".area-selection-wrapper, .slides-droppable";
let leftSlides = false;

function follow({ type, target }: Event): void {
  if (!(target instanceof Element)) return;
  if (target.closest(SLIDES)) leftSlides = false;
  else if (type === "pointerdown" || isTyping()) leftSlides = true;
}

/** The list goes on to the next slide. */
function followKeys({ key = "" }: KeyboardEvent): void {
  if (key.startsWith("Arrow") && !isTyping()) leftSlides = false;
}

/** They have since written or pressed something in a panel, a bar or a dialog. */
export const hasLeftSlides = (): boolean => leftSlides;

export function returnToSlides(): void {
  leftSlides = false;
}

/** Gives the way to stop. */
export function followWhereabouts(): () => void {
  returnToSlides();
  const stops = [
    listen(document, { pointerdown: follow, focusin: follow }, { capture: true }),
    // The key comes here last, so that a panel which it is meant for can take it before.
    listen(document, { keydown: followKeys }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
