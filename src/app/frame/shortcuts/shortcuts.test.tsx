// @vitest-environment happy-dom
import { bindShortcuts } from "app/frame/shortcuts";
import { matchesCombo } from "app/frame/shortcuts/core";
import { dropKeysOfLostField } from "app/frame/shortcuts/lost-field";
import { windowShortcuts } from "app/frame/shortcuts/tables";
import { bringTypedAhead } from "app/frame/shortcuts/typed-ahead";
import { ConfirmationMask } from "components/frame/dialogs/views";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { DebouncedInput } from "components/kit/controls/input/field";
import { readConfig } from "lib/config";
import { declareAreas } from "store/areas";
import { find, press, settle, show, startStore } from "tests/support/frame";
import { afterEach, expect, test, vi } from "vitest";

/**
 * The event doesn't bubble, but the listeners on the document are registered for the capture phase
 * and hear it all the same. It clears what the modules for lost fields and for typing ahead keep
 * between events, which would otherwise last into the next test.
 */
const pressPointer = () => document.body.dispatchEvent(new Event("pointerdown"));
// The next test begins without this one's fields.
afterEach(pressPointer);

/**
 * Each row of the table below spreads its own fields over these, so it names just the modifiers
 * that are down. An empty code means that the key alone has to decide.
 */
const none = { code: "", ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };

// The third column settles what "mod" stands for: Ctrl+Z is "mod+z" elsewhere but not on a Mac,
// where Command counts. Shift has to be named for a letter, so Shift+N isn't "n", while "?" passes
// with Shift down because the character itself may need it.
test.each([
  ["mod+z", { key: "z", ctrlKey: true }, false, true],
  ["mod+z", { key: "z", ctrlKey: true }, true, false],
  ["mod+z", { key: "Z", ctrlKey: true, shiftKey: true }, false, false],
  ["mod+shift+z", { key: "Z", metaKey: true, shiftKey: true }, true, true],
  ["n", { key: "N", shiftKey: true }, false, false],
  ["n", { key: "n", altKey: true }, false, false],
  ["?", { key: "?", shiftKey: true }, false, true],
  ["command+option+right", { key: "ArrowRight", metaKey: true, altKey: true }, true, true],
  // Other keyboards: German, where Y lies in Z's place; French digits; Russian; Option on a Mac.
  ["mod+z", { key: "y", code: "KeyZ", ctrlKey: true }, false, false],
  ["mod+1", { key: "&", code: "Digit1", ctrlKey: true }, false, true],
  ["mod+z", { key: "я", code: "KeyZ", ctrlKey: true }, false, true],
  ["alt+a", { key: "å", code: "KeyA", altKey: true }, true, true],
])("%s for %j (Mac: %s) is %s", (combo, key, mac, matches) => {
  // The platform is passed in as an argument, so both kinds of keyboard are tested without
  // starting a store.
  expect(matchesCombo(combo, { ...none, ...key }, mac)).toBe(matches);
});

// Two reasons for a key to rest are compared: a text field, which keeps plain characters to
// itself, and a view that claims all keys by its attribute, except those it lists.
test("keys rest while a field or a view that takes them has the focus", async () => {
  const events = startStore();
  // All bindings send the same event and differ in its argument, so event[1] tells which key came
  // through.
  bindShortcuts({ x: ["alerts/close", "x"], y: ["alerts/close", "y"], "ctrl+tab": ["alerts/close", "tab"] });
  await show(
    <>
      <input />
      <div data-override-shortcuts="*" data-override-shortcuts-exceptions="y">
        <button type="button" />
      </div>
    </>,
  );
  const heard: unknown[] = [];
  for (const selector of ["input", "button"]) {
    find(selector).focus();
    heard.push([await press("x"), await press("y"), await press("Tab", { ctrlKey: true })]);
  }
  // True means that the browser's own action was left alone. In the input x and y are only text;
  // below the view y is the exception and becomes a shortcut. Ctrl+Tab gets through in both
  // places, even past the "*", which gives "tab", then "y" and "tab".
  expect(heard).toEqual([
    [true, true, false],
    [true, false, false],
  ]);
  expect(events.map((event) => event[1])).toEqual(["tab", "y", "tab"]);
});

test("a control keeps only the keys that it has a use for", async () => {
  const events = startStore();
  bindShortcuts({
    right: ["alerts/close", "right"],
    space: ["alerts/close", "space"],
    "mod+z": ["alerts/close", "undo"],
  });
  await show(
    <>
      <input type="checkbox" />
      <input type="range" />
      <DebouncedInput className="number" value={5} />
      <input type="text" />
    </>,
  );
  // Presses the same three keys in whichever control is named and gives the ones that came
  // through. The list of events grows over the whole test, so it is cut at the length it had
  // before.
  async function reachApplication(selector: string): Promise<string> {
    const before = events.length;
    await settle(() => find(selector).focus());
    await press("ArrowRight");
    await press(" ");
    await press("z", { ctrlKey: true });
    return events
      .slice(before)
      .map((event) => event[1])
      .join();
  }
  // A checkbox has a use for the blank alone, so the arrow and undo pass. A slider keeps arrow and
  // blank, and so does a number field, but neither has anything to undo yet.
  expect(await reachApplication("[type=checkbox]")).toBe("right,undo");
  expect(await reachApplication("[type=range]")).toBe("undo");
  expect(await reachApplication(".number")).toBe("undo");
  // From here on there is something typed to take back.
  await settle(() => press("ArrowUp"));
  // ArrowUp has changed the number, so Ctrl+Z is now the field's own and nothing is left for the
  // application. A text field keeps all three keys from the start, as the next line shows.
  expect(await reachApplication(".number")).toBe("");
  expect(await reachApplication("input:last-child")).toBe("");
});

// Keys with a modifier are pressed along with a plain one, since a question has to hold back both
// kinds, not just what could be mistaken for typing.
test("no key reaches the page beneath a question", async () => {
  const events = startStore();
  bindShortcuts({ "mod+k": ["alerts/close", "palette"], "mod+n": ["alerts/close", "new"], x: ["alerts/close", "x"] });
  const pressAll = async () => [
    await press("k", { ctrlKey: true }),
    await press("n", { ctrlKey: true }),
    await press("x"),
  ];
  const { render } = await show(<ConfirmationMask message="Delete?" onConfirm={() => {}} onCancel={() => {}} />);
  await pressAll();
  expect(events).toEqual([]);
  await render(null);
  await pressAll();
  // The same presses now give one event each, which proves that the bindings worked and that the
  // silence before was due to the question.
  expect(events).toHaveLength(3);
});

// Each round writes in a field, takes it away, types on after a long wait, and then shows in one
// of several ways that the person has noticed.
test("what is typed on when the field has gone is no shortcut, until another key or the pointer is pressed", async () => {
  const events = startStore();
  dropKeysOfLostField();
  bindShortcuts({ n: ["alerts/close", "n"], "shift+n": ["alerts/close", "N"], space: ["alerts/close", " "] });
  const heard = () => events.map((event) => event[1]).join("");
  // The pause is measured between the time stamps of events, so a fixed value for the getter lets
  // a minute go by at once.
  const now = vi.spyOn(Event.prototype, "timeStamp", "get");
  const pressField = () => find("input").dispatchEvent(new Event("pointerdown", { bubbles: true }));
  // The first function is the last thing done in the field: a letter, a move of the caret, a press
  // in it, or nothing but the focus. Each is enough for the field to be held. The second is what
  // ends it: Escape, which neither writes nor presses a button, or a press of the pointer
  // elsewhere.
  for (const [goOn, look] of [
    [() => press("a"), () => press("Escape")],
    [() => press("End"), pressPointer],
    [pressField, pressPointer],
    [() => undefined, pressPointer],
  ]) {
    // Events of earlier rounds stay in the list, so what this round adds is compared with what was
    // heard before it.
    const before = heard();
    const { render } = await show(<input />);
    now.mockReturnValue(0);
    find("input").focus();
    await goOn?.();
    await render(null);
    // They think for a minute, and begin a sentence.
    now.mockReturnValue(60_000);
    // Shift alone neither writes nor lets go of the field. If it did, the capital that follows
    // would count as the shortcut "shift+n".
    await press("Shift", { shiftKey: true });
    await press("N", { shiftKey: true });
    await press(" ");
    await press("n");
    expect(heard()).toBe(before);
    // Whoever reads by now turns the page.
    now.mockReturnValue(120_000);
    // The last swallowed key was at 60,000, so 60,000 ms have passed, more than the 1,500 after
    // which a blank may press or turn again. The field is still held, though: the n after it is
    // swallowed, and only the blank is added.
    await press(" ");
    await press("n");
    expect(heard()).toBe(`${before} `);
    await look?.();
    await press("n");
    expect(heard()).toBe(`${before} n`);
  }
});

test("what is typed while something that a key asked for is fetched goes into its field", async () => {
  const events = startStore();
  bringTypedAhead();
  // The promise never settles, so the area stays on its way for the whole test and its event
  // waits.
  declareAreas({ slow: { load: () => new Promise(() => undefined), names: ["dev-panel/toggle"] } });
  bindShortcuts({ x: ["dev-panel/toggle"], n: ["alerts/close", "n"] });
  // After x has asked for the area, the rest is collected: "n", "no", back to "n", then "ne".
  // Enter is taken too but adds nothing, and n doesn't set off its own shortcut.
  for (const key of ["x", "n", "o", "Backspace", "e", "Enter"]) await press(key);
  await show(<input defaultValue="New folder" />);
  const field = find("input") as HTMLInputElement;
  field.focus();
  // The text is written in a microtask after the focus arrives, so this selection is already there
  // and "ne" replaces "New folder" instead of being put in front of it.
  field.select();
  await settle();
  expect(field.value).toBe("ne");
  expect(events).toEqual([]);
});

test("what is typed while an open menu waits for its content goes into its field", async () => {
  const events = startStore();
  bringTypedAhead();
  bindShortcuts({ a: ["alerts/close", "a"] });
  // An empty popover is by itself the sign that content is coming; no shortcut has been asked for
  // here.
  const { render } = await show(<div className="popover" />);
  for (const key of "oa") await press(key);
  await render(
    <div className="popover">
      <input />
    </div>,
  );
  const field = find("input") as HTMLInputElement;
  field.focus();
  await settle();
  expect([field.value, events]).toEqual(["oa", []]);
});

test("keys go on after one whose event came with another area than its own", async () => {
  const events = startStore();
  bringTypedAhead();
  // This area never finishes loading, yet the event it names can already be handled. Enter is
  // pressed second because it would be swallowed, even without a character, if x still counted as
  // waited for.
  declareAreas({ unused: { load: () => new Promise(() => undefined), names: ["alerts/close"] } });
  bindShortcuts({ x: ["alerts/close", "x"], enter: ["alerts/close", "enter"] });
  for (const key of ["x", "Enter"]) await press(key);
  expect(events.map((event) => event[1])).toEqual(["x", "enter"]);
});

// The key a has no binding of its own the second time, so it falls to the new "*", whose event
// gets the key as its argument. A binding by name goes before the catch-all, and keepDefault
// leaves the browser its action.
test("binding again replaces every key, the catch-all too", async () => {
  const events = startStore();
  bindShortcuts({ a: ["alerts/close", "old"], "*": ["alerts/close", "old"] });
  bindShortcuts({ b: { event: ["alerts/close", "b"], keepDefault: true }, "*": ["modal/close"] });
  await press("a");
  expect(await press("b")).toBe(true);
  expect(events).toEqual([
    ["modal/close", "a"],
    ["alerts/close", "b"],
  ]);
});

test("tabs have keys on the desktop only", () => {
  startStore();
  expect(Object.keys(windowShortcuts(readConfig()))).not.toEqual(expect.arrayContaining(["ctrl+tab"]));
  startStore({}, { platform: "linux" });
  // Digits are counted from zero, so 9 leads to index 8 and 0 to index 9. Only the entry for 0 is
  // wrapped, to leave the browser its own use of the key.
  expect(windowShortcuts(readConfig())).toMatchObject({
    "mod+9": ["app-bar/go-to-tab", 8],
    "mod+0": { event: ["app-bar/go-to-tab", 9], keepDefault: true },
  });
});

// What is quoted in the keys is drawn as plain text and not as a cap, and "slash" as its
// character. The brackets in the expected string are added below, around each KBD element.
test.each([
  ["MacIntel", "[⌘][Opt][Return][Esc] or x[/]"],
  ["Linux x86_64", "[Ctrl][Alt][Enter][Esc] or x[/]"],
])("key caps on %s", async (platform, drawn) => {
  vi.spyOn(navigator, "platform", "get").mockReturnValue(platform);
  startStore();
  await show(<ShortcutKeys keys="mod alt enter esc | 'x' slash" />);
  const parts = [...find(".shortcut-keys").children].map(({ tagName, textContent }) =>
    tagName === "KBD" ? `[${textContent}]` : ` ${textContent}`,
  );
  expect(parts.join("")).toBe(drawn);
});
