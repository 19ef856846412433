// @vitest-environment happy-dom
import { type Drag, dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { expect, it, vi } from "vitest";

// The Control and Command rows below hold only on a Mac, so the platform is fixed for every case.
vi.mock("app/frame/shortcuts/keyboard", () => ({ isMac: () => true }));

type Step = readonly [type: string, x?: number, rest?: PointerEventInit];

/** What the callbacks hear of a press at 0, these steps, and a release with its click. */
function heard(steps: readonly Step[], drag: Drag = {}, press: PointerEventInit = {}): string {
  const log: string[] = [];
  const element = document.body.appendChild(document.createElement("div"));
  // As `hasPointerCapture` answers false, `finish` doesn't go on to `releasePointerCapture`, which
  // gets no stub here. The "click" entry appears only when the capturing listeners on the window
  // let the click through to the element.
  Object.assign(element, { setPointerCapture() {}, hasPointerCapture: () => false, onclick: () => log.push("click") });
  const { onPointerDown } = dragHandlerProps({
    onStart: ({ x }) => log.push(`start ${x}`),
    onMove: ({ x, mod }) => log.push(`move ${x}${mod ? " mod" : ""}`),
    onEnd: ({ x }) => log.push(`end ${x}`),
    onCancel: () => log.push("cancel"),
    ...drag,
  });
  // Events on a detached element don't bubble to the window, where the recognizer listens, so
  // after "remove" they are sent to the document instead.
  const send = ([type, clientX = 0, rest]: Step) =>
    (element.isConnected ? element : document).dispatchEvent(
      new PointerEvent(type, { bubbles: true, pointerId: 1, buttons: 1, clientX, ...rest }),
    );
  // Takes React's part: the handler gets the native event together with the few fields it reads
  // from a React one.
  element.onpointerdown = (nativeEvent) => {
    const { button, ctrlKey } = nativeEvent;
    onPointerDown({ nativeEvent, button, ctrlKey, isPrimary: true, currentTarget: element } as never);
  };
  send(["pointerdown", 0, press]);
  for (const step of steps) {
    // Not an event: this step takes the element out of the page, which the recognizer finds out at
    // the next move.
    if (step[0] === "remove") element.remove();
    else send(step);
  }
  // The release is at 9, so "end 9" shows that the end takes the release's own position, while
  // "end 5" comes from a drag that was over before.
  send(["pointerup", 9]);
  send(["click"]);
  return log.join(", ");
}

const move = (x: number, rest?: PointerEventInit): Step => ["pointermove", x, rest];

it.each<[string, Parameters<typeof heard>, string]>([
  ["2 px are a click", [[move(2)]], "click"],
  ["3 px are a drag, and no click", [[move(3)]], "start 0, move 3, end 9"],
  ["an immediate one needs 1 px", [[move(1)], { immediate: true }], "start 0, move 1, end 9"],
  ["one that may not start is a click", [[move(5)], { canStart: () => false }], "click"],
  ["Control makes it the other button on a Mac", [[move(5)], {}, { ctrlKey: true }], "click"],
  ["Command is `mod` there", [[move(5, { metaKey: true })]], "start 0, move 5 mod, end 9"],
  ["a missed release ends it where it last was", [[move(5), move(7, { buttons: 0 })]], "start 0, move 5, end 5"],
  ["an element that goes away cancels it", [[move(5), ["remove"], move(7)]], "start 0, move 5, cancel"],
])("%s", (_, scenario, expected) => {
  expect(heard(...scenario)).toBe(expected);
});
