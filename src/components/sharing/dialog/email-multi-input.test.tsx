// @vitest-environment happy-dom
import { EmailMultiInput } from "components/sharing/dialog/email-multi-input";
import { act, useState } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test } from "vitest";

// React looks for this global flag and warns about updates in `act` where it isn't set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/**
 * Holds the state that the component leaves to its parent, so each gesture makes the full round:
 * callback, new props, new render. It starts with one chip, for the cases about Backspace and
 * repeated addresses.
 */
function Field() {
  const [values, setValues] = useState<readonly string[]>(["ann@a.example"]);
  const [text, setText] = useState("");
  return (
    <EmailMultiInput
      values={values}
      text={text}
      onTextChange={setText}
      onAdd={(added) => setValues([...values, ...added])}
      onRemove={(removed) => setValues(values.filter((value) => value !== removed))}
    />
  );
}

type Gesture = (input: HTMLInputElement) => void;

/**
 * Adds the whole text behind what is already there, with a single input event and not one for each
 * letter.
 */
const type =
  (text: string): Gesture =>
  (input) => {
    // React puts a setter of its own on the element to track its value; after a plain assignment
    // it would see no change and not call onChange. The prototype's setter, called on the input,
    // avoids that.
    Reflect.set(HTMLInputElement.prototype, "value", input.value + text, input);
    input.dispatchEvent(new Event("input", { bubbles: true }));
  };
const press =
  (key: string): Gesture =>
  (input) =>
    input.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
const paste =
  (text: string): Gesture =>
  (input) => {
    // Must be cancelable, or preventDefault would do nothing and each paste would be typed in as
    // well.
    const event = Object.assign(new Event("paste", { bubbles: true, cancelable: true }), {
      clipboardData: { getData: () => text },
    });
    // dispatchEvent gives false once the component has called preventDefault, having dealt with
    // the paste itself. Otherwise the text goes in as a browser would put it.
    if (input.dispatchEvent(event)) type(text)(input);
  };

test.each<[string, Gesture[], string[], string]>([
  ["a blank ends an address and isn't part of it", [type("bo@b.example ")], ["ann@a.example", "bo@b.example"], ""],
  ["nor is a name before it", [type("Bo Li <bo@b.example>"), press("Enter")], ["ann@a.example", "bo@b.example"], ""],
  [
    "an address without its sign stays to be mended when others are added",
    [type("Ed L. Bo cy.c.example, bo@b.example ")],
    ["ann@a.example", "bo@b.example"],
    "cy.c.example",
  ],
  ["nor is a semicolon", [type("bo@b.example;"), type(" ")], ["ann@a.example", "bo@b.example"], " "],
  ["what is no address stays text", [type("bo@b,"), press("Enter")], ["ann@a.example"], "bo@b,"],
  ["Backspace takes the last chip back", [press("Backspace")], [], "ann@a.example"],
  [
    "a paste adds each new address once, and leaves what is mistyped",
    [paste("ann@a.example, Bo <bo@b.example>\nBo@B.example cy@ di@d, Ed <ed@e.example>.")],
    ["ann@a.example", "bo@b.example", "ed@e.example"],
    "cy@ di@d",
  ],
  [
    "pasting the rest of an address keeps the typed half",
    [type("bo@"), paste("b.example")],
    ["ann@a.example"],
    "bo@b.example",
  ],
])("%s", (_, gestures, chips, text) => {
  const container = document.body.appendChild(document.createElement("div"));
  const root = createRoot(container);
  onTestFinished(() => act(() => root.unmount()));
  act(() => root.render(<Field />));
  const input = container.querySelector("input") as HTMLInputElement;
  // One `act` for each gesture, so React has rendered before the next one reads the field's value.
  for (const gesture of gestures) act(() => void gesture(input));
  expect([...container.querySelectorAll(".multi-input-item > .truncate")].map((chip) => chip.textContent)).toEqual(
    chips,
  );
  expect(input.value).toBe(text);
});
