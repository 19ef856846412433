// @vitest-environment happy-dom
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Card } from "components/kit/display/card/views";
import { SvgIcon } from "components/kit/icon/views";
import { setConfig } from "lib/config";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { declareAreas } from "store/areas";
import type { Children } from "views";
import { expect, test, vi } from "vitest";

/**
 * flushSync makes the first render complete before the container is returned, so tests can query
 * it at once. The empty onCaughtError keeps errors that a boundary catches from being reported by
 * React.
 */
function show(view: Children): Element {
  const container = document.body.appendChild(document.createElement("div"));
  flushSync(() => createRoot(container, { onCaughtError: () => {} }).render(view));
  return container;
}

/** Whether the browser would go on with it. */
const click = (element: Element | null, keys: MouseEventInit = {}) =>
  element?.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true, ...keys }));

// The last number is how often the handler runs. With Ctrl on the web it is 0 and the browser
// follows the link; on linux the same click goes to the handler.
test.each([
  ["web", {}, 1],
  ["web", { ctrlKey: true }, 0],
  ["linux", { ctrlKey: true }, 1],
] as const)(
  "on %s a click with %j calls a link's handler %i times, in place of the browser",
  (platform, keys, calls) => {
    setConfig({ platform });
    const onClick = vi.fn();
    const link = show(<Link href="#there" onClick={onClick} />).firstElementChild;
    // dispatchEvent returns false once a listener has called preventDefault. A link without an
    // href leads nowhere either, so both must hold.
    const isFollowed = click(link, keys) && link?.hasAttribute("href");
    expect([onClick.mock.calls.length, isFollowed]).toEqual([calls, calls === 0]);
  },
);

test("a link to a new tab gives that tab no hold on this one", () => {
  expect(show(<Link href="#there" target="_blank" />).firstElementChild?.getAttribute("rel")).toBe(
    "noreferrer noopener",
  );
});

test("a busy button neither calls its handler nor submits", () => {
  const onClick = vi.fn();
  // The button stands in no form; false shows that the click's default action, which would submit
  // one, was prevented.
  expect(click(show(<Button type="submit" aria-busy onClick={onClick} />).firstElementChild)).toBe(false);
  expect(onClick).not.toHaveBeenCalled();
});

test("a card whose preview fails leaves its neighbours whole", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  function Broken(): never {
    throw new Error("No slide");
  }
  // Broken throws while rendering. The first card then holds the message alone, without its title,
  // and the second must be untouched.
  const cards = show([<Card key="1" preview={<Broken />} title="First" />, <Card key="2" preview="" title="Second" />]);
  expect([...cards.children].map((card) => card.textContent)).toEqual(["This preview can’t be shown.", "Second"]);
});

test("an icon whose drawing isn't in the first script is drawn once it has come", async () => {
  declareAreas({ icons: { load: () => import("components/kit/icon/further-drawings"), names: [] } });
  const icons = show([<SvgIcon key="1" name="trash" />, <SvgIcon key="2" name="crop" />]);
  // Checked before the import can resolve, since show renders synchronously: exactly one of the
  // two drawings is still lacking.
  expect(icons.querySelectorAll("svg:empty")).toHaveLength(1);
  await vi.waitFor(() => expect(icons.querySelectorAll("svg:empty")).toHaveLength(0));
});
