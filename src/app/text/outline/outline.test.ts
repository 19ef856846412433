// @vitest-environment happy-dom
import { outlineLines } from "app/text/outline/core";
import { outlineState } from "app/text/outline/editor";
import { sectionsOf } from "app/text/outline/slides";
import { EditorView } from "prosemirror-view";
import { expect, it } from "vitest";

it.each([undefined, null, 7, { doc: { type: "doc", content: [null, { type: "video" }] } }])(
  "opens %j as an empty outline",
  (saved) => {
    expect(outlineState(saved).doc.toString()).toBe("doc(headline)");
    expect(outlineLines({ editorState: saved })).toEqual([]);
  },
);

it("carries points that don't fit over to another slide", () => {
  const points = Array.from({ length: 11 }, (_, index) => ({ type: "paragraph", text: `${index}` }) as const);
  const headlines = ["A", "B".repeat(100), "C"].map((text) => ({ type: "headline", text }) as const);
  const sections = sectionsOf(headlines.flatMap((headline) => [headline, ...(headline.text === "C" ? [] : points)]));
  const counts = sections.map(({ headline, points }) => `${headline[0]} ${points.length}`);
  expect(counts).toEqual(["A 9", "A 2", "B 7", "B 4", "C 0"]);
});

it("takes over a list that is pasted, without empty points between", () => {
  const view = new EditorView(null, { state: outlineState(undefined) });
  view.pasteHTML("<h1>A</h1><ul><li><p>b</p><ul><li>c</li></ul></li><li><p>d</p></li></ul>");
  expect(view.state.doc.toString()).toBe('doc(headline("A"), paragraph("b"), paragraph("c"), paragraph("d"))');
});
