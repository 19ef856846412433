// @vitest-environment happy-dom
import { brief } from "app/text/editor/fixtures";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { markType, schema } from "app/text/editor/schema";
import { sanitizeRichHtml } from "model/rich-html";
import { expect, it } from "vitest";

// These inputs already have the exact form that docToHtml writes, so a single changed blank,
// entity or attribute fails the comparison. The text ending in two breaks holds one hard break in
// the document: reading drops one of them and writing puts it back.
it.each([
  "<p></p>",
  "<p>  two  blanks, &lt;b&gt; &amp; 👩‍👩‍👧 שלום </p><p></p><p>a<br>b</p>",
  "<p>a break at the end<br><br></p>",
  '<ol start="7"><li><p>a</p><ul><li><p>b</p><ol><li><p>c</p></li></ol></li></ul></li></ol>',
  '<ul data-checked="true"><li><p>a</p></li></ul><ul data-checked="false"><li><p></p></li></ul>',
  '<p><span style="color:rgb(255, 0, 0)">a<span style="font-weight:700">b</span></span></p>',
])("writes %s as it was read", (html) => {
  expect(docToHtml(htmlToDoc(html))).toBe(html);
});

it("brings every mark back with every other, also through the sanitiser", () => {
  // Works because these marks keep their value in an attribute that bears the mark's own name.
  const style = (name: Parameters<typeof markType>[0], value: unknown) => markType(name).create({ [name]: value });
  // Zero spacing, normal slant and weight 400 must survive as marks: a reader that tested for
  // truth instead of undefined would lose the 0. The font mark can't be among these, as it is
  // written as slant and weight and comes back as those two marks.
  const marks = [
    markType("inline-group").create({ "data-ostrel-inline-group": 'g"1' }),
    markType("link").create({ href: "https://a.test/?a=1&b=2", color: "rgb(1, 2, 3)", "text-decoration": "none" }),
    style("color", "rgba(255, 0, 0, 0.5)"),
    style("font-family", '"Open Sans"'),
    style("font-size", 1.5),
    style("letter-spacing", 0),
    style("font-style", "normal"),
    style("font-weight", 400),
    style("text-transform", "uppercase"),
    style("text-decoration", "underline line-through"),
  ];
  // Ten marks give 100 runs in both orders of each pair; addToSet sorts by the schema's order, and
  // a mark paired with itself stays single.
  const runs = marks.flatMap((first) => marks.map((second) => schema.text("x", second.addToSet([first]))));
  const doc = schema.node("doc", null, schema.node("paragraph", null, [...runs, schema.text("all", marks)]));
  expect(htmlToDoc(sanitizeRichHtml(docToHtml(doc))).toJSON()).toEqual(doc.toJSON());
});

// Here reading changes the markup. A size of 0em or 12px and an unknown colour leave the text
// unmarked. In the flat list the indents add to depth 1, so a, b, c and d lie at depths 1, 2, 3
// and 1, and c ends up under b.
it.each([
  [undefined, "<p></p>"],
  ["<p><br></p>", "<p></p>"],
  ["bare\nwords", "<p>bare<br>words</p>"],
  ["<b>a</b><em>b</em>", '<p><span style="font-weight:700">a</span><span style="font-style:italic">b</span></p>'],
  ["<u>a</u>", '<p><span style="text-decoration:underline">a</span></p>'],
  ['<span style="font-size:0em">a</span><span style="font-size:12px;color:nope">b</span>', "<p>ab</p>"],
  ['<a href="javascript:alert(1)">a</a><script>b</script>', "<p>a</p>"],
  [
    '<ul><li>a</li><li class="indent-1">b</li><li class="indent-2">c</li><li>d</li></ul>',
    "<ul><li>a<ul><li>b<ul><li>c</li></ul></li></ul></li><li>d</li></ul>",
  ],
])("reads %s", (html, expected) => {
  expect(brief(docToHtml(htmlToDoc(html)))).toBe(expected);
});
