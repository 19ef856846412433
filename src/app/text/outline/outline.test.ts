// @vitest-environment happy-dom
import { outlineLines } from "app/text/outline/core";
import { outlineFromText, outlineState, outlineText } from "app/text/outline/editor";
import { joinDocs } from "app/text/outline/join";
import { sectionsOf } from "app/text/outline/slides";
import { AllSelection, Selection } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, it } from "vitest";

// `outlineState` catches what the engine throws on each of these and starts afresh, with the one
// headline that the schema demands.
it.each([undefined, null, 7, { doc: { type: "doc", content: [null, { type: "video" }] } }])(
  "opens %j as an empty outline",
  (saved) => {
    expect(outlineState(saved).doc.toString()).toBe("doc(headline)");
    // `outlineLines` walks the raw JSON without the schema, so it has to get past the null block
    // by itself.
    expect(outlineLines({ editorState: saved })).toEqual([]);
  },
);

it("carries points that don't fit over to another slide", () => {
  const points = Array.from({ length: 11 }, (_, index) => ({ type: "paragraph", text: `${index}` }) as const);
  const headlines = ["A", "B".repeat(100), "C"].map((text) => ({ type: "headline", text }) as const);
  // Every point takes one line. A leaves room for 9 of the 11, so 2 go on. B has 100 letters,
  // which is 3 lines of 36, so 9 - 1.5 = 7.5 lines are left: 7 points, then 4. C stands alone.
  const sections = sectionsOf(headlines.flatMap((headline) => [headline, ...(headline.text === "C" ? [] : points)]));
  const counts = sections.map(({ headline, points }) => `${headline[0]} ${points.length}`);
  expect(counts).toEqual(["A 9", "A 2", "B 7", "B 4", "C 0"]);
});

it("takes over a list that is pasted, without empty points between", () => {
  const view = new EditorView(null, { state: outlineState(undefined) });
  // The items of b and d hold a `p`, which becomes the point in their place; c has none and
  // becomes a point itself.
  view.pasteHTML("<h1>A</h1><ul><li><p>b</p><ul><li>c</li></ul></li><li><p>d</p></li></ul>");
  expect(view.state.doc.toString()).toBe('doc(headline("A"), paragraph("b"), paragraph("c"), paragraph("d"))');
});

// Each case has the HTML pasted first, the plain text pasted at its end, and the lines expected,
// where + marks a point.
it.each([
  [
    "",
    "What it costs\r\n- 12,400 for cables\r\n\r\n\t3,100 for signs\r\nWho decides",
    "What it costs|+12,400 for cables|+3,100 for signs|Who decides",
  ],
  ["", "1. A\n  1. b\n  2. c\n2. D", "A|+b|+c|D"],
  ["", "In May\n12. Opening\n13. Closing", "In May|12. Opening|13. Closing"],
  ["", "- A\n- B", "A|B"],
  ["<h1>A</h1><p></p>", "b\nc", "A|+b|+c"],
  ["<h1>A</h1><h1></h1>", "- b\n- c", "A|+b|+c"],
  ["<h1>A</h1><p>5</p>", " - 3", "A|+5 - 3"],
  ["<h1>A</h1><p>b</p>", "\n \n", "A|+b"],
])("reads headlines and points out of plain text, in %j: %j", (before, text, after) => {
  const view = new EditorView(null, { state: outlineState(undefined) });
  if (before) view.pasteHTML(before);
  view.dispatch(view.state.tr.setSelection(Selection.atEnd(view.state.doc)));
  view.pasteText(text);
  const lines = view.state.doc.children.map((line) => (line.type.name === "headline" ? "" : "+") + line.textContent);
  expect(lines.join("|")).toBe(after);
  // With everything selected the paste begins at the start of the document, so A becomes a
  // headline although it is indented deeper than B.
  view.dispatch(view.state.tr.setSelection(new AllSelection(view.state.doc)));
  view.pasteText("\tA\nB");
  expect(view.state.doc.toString()).toBe('doc(headline("A"), headline("B"))');
});

it.each([
  [
    "words at the end of a line that the other window goes on from",
    ["A one", "B"],
    ["A two", "C", "B"],
    ["A one two", "C", "B"],
  ],
  ["a new line in each", ["A", "B", "C"], ["A", "D", "B"], ["A", "D", "B", "C"]],
])("joins what two windows have written: %s", (_, kept, written, expected) => {
  // None of these lines is in a list, so all are headlines, and the cases test only words and
  // order: kept's come before written's at the same place.
  const doc = (lines: readonly string[]) => outlineFromText(lines.map((line) => `<p>${line}</p>`).join(""));
  expect(outlineText(joinDocs(doc(["A", "B"]), doc(kept), doc(written)))).toBe(outlineText(doc(expected)));
});
