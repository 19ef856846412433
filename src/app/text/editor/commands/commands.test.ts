// @vitest-environment happy-dom
import * as commands from "app/text/editor/commands";
import { after, brief, shown } from "app/text/editor/fixtures";
import { docToHtml } from "app/text/editor/html";
import type { Command } from "prosemirror-state";
import { expect, it } from "vitest";

const { indentItems, outdentItems, splitLine, deleteBackward, deleteForward, setListType } = commands;
/**
 * The opening tag may carry attributes, but the closing one takes only the first two letters: "ul
 * data-checked" and whatever follows still closes as ul.
 */
const list =
  (open: string) =>
  (...items: string[]) =>
    `<${open}>${items.map((item) => `<li>${item}</li>`).join("")}</${open.slice(0, 2)}>`;
const [ul, ol] = [list("ul"), list("ol")];
/**
 * The tick belongs to the list and not to the item, so ticked and unticked items side by side are
 * written as separate lists.
 */
const [ticked, unticked] = [list('ul data-checked="true"'), list('ul data-checked="false"')];

// A row holds a title, the command, the text before and the text expected after. One bar is the
// caret, two are the ends of the selection, and undefined means that the command must refuse.
// Unselected lines matter as much as selected ones: outdenting b to a paragraph leaves its
// children c and d as a list of their own, still one level deep.
it.each<[string, Command, string, string | undefined]>([
  ["indents under the item above", indentItems, ul("a", "b|"), ul(`a${ul("b|")}`)],
  ["indents into the list that is there", indentItems, ul(`a${ul("b")}`, "|c"), ul(`a${ul("b", "|c")}`)],
  ["indents under another kind of list", indentItems, ol("a") + ul("b|", "c"), ol(`a${ul("b|")}`) + ul("c")],
  ["leaves nested items at their depth", indentItems, ul("a", `b|${ul("c")}`), ul(`a${ul("b|", "c")}`)],
  ["indents several", indentItems, ul("a", `|b${ul("c|")}`), ul(`a${ul(`|b${ul("c|")}`)}`)],
  ["doesn't indent a first item", indentItems, `<p>a</p>${ul("b|")}`, undefined],
  ["outdents into the parent's list", outdentItems, ol(`a${ul("b|", "c")}`), ol("a", `b|${ul("c")}`)],
  ["outdents to a paragraph", outdentItems, ul("a", `b|${ul("c", "d")}`), `${ul("a")}<p>b|</p>${ul("c", "d")}`],
  ["makes one list of paragraphs", setListType("bullet_list"), `${ul("a")}<p>|b</p><p>c|</p>`, ul("a", "|b", "c|")],
  ["changes the type of one item", setListType("ordered_list"), ul("a", "b|", "c"), ul("a") + ol("b|") + ul("c")],
  ["takes a list away", setListType("unchecked_list"), ticked("|a") + unticked("b|"), "<p>|a</p><p>b|</p>"],
  ["begins an unticked item", splitLine, ticked("a|b", "c"), ticked("a") + unticked("|b") + ticked("c")],
  ["leaves the tick with its words", splitLine, ticked("|a"), unticked("") + ticked("|a")],
  ["leaves the list from an empty item", splitLine, ul("a", "|"), `${ul("a")}<p>|</p>`],
  ["replaces what is selected over items", splitLine, ul("a|b", "c", "d|e") + ol("f"), ul("a", "|e") + ol("f")],
  ["replaces a whole list", splitLine, ticked("|a", "b|"), ticked("") + unticked("|")],
  ["goes on counting", splitLine, list('ol start="7"')("a|"), list('ol start="7"')("a", "|")],
  ["joins a paragraph to the last item", deleteBackward, `${ul(`a${ul("b")}`)}<p>|c</p>`, ul(`a${ul("b|c")}`)],
  ["joins the lists around a paragraph", deleteBackward, `${ol("a")}<p>|</p>${ol("b")}`, ol("a|", "b")],
  ["takes the marker first", deleteBackward, ul("a", "|b"), `${ul("a")}<p>|b</p>`],
  ["leaves letters to the browser", deleteBackward, ul("a|b"), undefined],
  ["pulls the next item up", deleteForward, `<p>a|</p>${ul(`b${ul("c")}`)}`, `<p>a|b</p>${ul("c")}`],
  ["ticks one item", commands.toggleChecked(), unticked("a", "b|"), unticked("a") + ticked("b|")],
])("%s", (_, command, before, expected) => {
  // A refused command leaves no state, and the `&&` on the next line passes that on, so one
  // assertion serves both kinds of row.
  const state = after(command, before);
  expect(state && shown(state)).toBe(expected);
});

/**
 * The same red as in `red`, once as the value that a command takes and once as the CSS that comes
 * out.
 */
const RED = { r: 255, g: 0, b: 0, a: 1 };
const span = (style: string, text: string) => `<span style="${style}">${text}</span>`;
const red = (text: string) => span("color:rgb(255, 0, 0)", text);
/**
 * Without a style no attribute is written at all. The host stands in a full address because
 * `setLink("a.test")` is expected to come out with scheme and slash.
 */
const link = (text: string, style = "", host = "a") =>
  `<a href="https://${host}.test/"${style && ` style="${style}"`}>${text}</a>`;
/**
 * The results are compared as strings, so the order of the two properties and the closing
 * semicolon count.
 */
const RED_LINE = "text-decoration:underline;color:rgb(255, 0, 0);";
/**
 * The bars are part of it, so it serves only as a text before, with the whole word selected.
 */
const underlined = span("text-decoration:underline", "|a|");

// These rows hold inline content only, and the expected side has no bars, as the selection isn't
// compared here. Two rows put the caret alone inside a link and expect the whole link to change.
// In the last row 800 is also what the block has, so the span's 400 goes and no new mark takes its
// place.
it.each<[string, Command, string, string | undefined]>([
  [
    "colours a link inside",
    commands.setTextColor(RED, undefined),
    `|a${link("b|")}`,
    red("a") + link("b", "color:rgb(255, 0, 0);"),
  ],
  ["needs no mark for the default colour", commands.setTextColor(RED, RED), span("color:blue", "|a|"), "a"],
  ["moves colour and line into a link", commands.setLink("a.test"), red(underlined), link("a", RED_LINE)],
  ["and out of it", commands.removeLink, link("a|b", RED_LINE), red(span("text-decoration:underline", "ab"))],
  ["changes the whole link", commands.setLink("b.test"), link("a|b"), link("ab", "", "b")],
  ["refuses a script", commands.setLink("javascript:alert(1)"), "|a|", undefined],
  [
    "writes an address where nothing is selected",
    commands.insertLink("https://a.test/"),
    "a| |",
    `a${link("https://a.test/")} `,
  ],
  ["takes no file name for an address", commands.insertLink("notes.txt"), "|a|", undefined],
  [
    "adds a line to the other",
    commands.toggleDecoration("line-through"),
    underlined,
    span("text-decoration:underline line-through", "a"),
  ],
  ["takes a line away", commands.toggleDecoration("underline"), underlined, "a"],
  [
    "marks only what differs from the block",
    commands.setFormats({ fontWeight: 800 }, { fontWeight: 800 }),
    span("font-weight:400", "|a|"),
    "a",
  ],
])("%s", (_, command, before, expected) => {
  const state = after(command, `<p>${before}</p>`);
  // The `&&` keeps an expected undefined as it is; wrapped in a paragraph, it would become a text
  // and a refusal could not match.
  expect(state && brief(docToHtml(state.doc))).toBe(expected && `<p>${expected}</p>`);
});
