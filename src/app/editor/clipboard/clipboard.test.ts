// @vitest-environment happy-dom
import "app/editor/operations/fx/images";
import { pasteEvent, printOwnContent, readOwnContent, structuredPasteEvent } from "app/editor/clipboard";
import { htmlToRichText, pastedToRichText, plainToRichText } from "app/editor/clipboard/foreign-text";
import { isTableText } from "app/editor/clipboard/rules";
import { pasteInfo } from "app/editor/clipboard/source";
import {
  block,
  boxOf,
  clipboard,
  group,
  heard,
  openEditor,
  order,
  otherSlideId,
  placed,
  run,
  select,
  selected,
  slide,
  slideId,
  undoSteps,
} from "app/editor/operations/fixtures";
import { documentId, html, id } from "model/entities/fixtures";
import { slideIdsOf } from "model/entities/read";
import { builtInThemes, defaultTheme } from "model/theme/core";
import type { Entity } from "model/types";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";
import { describe, expect, it } from "vitest";

/**
 * Left, top, width and height, as in the other boxes of these tests.
 */
const box = [100, 100, 400, 200] as const;
const own = printOwnContent([block(2, box)]);
/**
 * A function, because clipboard.text must be read after the copy. Arguments of run are evaluated
 * before it starts, so a copy and the paste that depends on it need separate calls of run.
 */
const paste = (): AppEvent => ["clipboard/paste", pasteInfo({ "text/plain": clipboard.text })];
/**
 * The members' boxes are relative to the group: lefts of 0, 200 and 400 become 100, 300 and 500 on
 * the slide.
 */
const trio = () =>
  group(
    9,
    [100, 100, 500, 100],
    [6, 7, 8].map((number) => block(number, [(number - 6) * 200, 0, 100, 100])),
  );
const svg = (width: number) => `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="9"></svg>`;

// Several rows carry the marks of two sources and so fix which one wins: Google Docs and own
// content both come before the Figma mark in the markup. Others hold near misses, such as the word
// PowerPoint in plain prose, which must stay "other". An undefined event means that nothing is
// pasted.
it.each<[source: string, event: string | undefined, plain: string, html?: string, more?: Record<string, string>]>([
  ["google-docs", "paste/text", "a", "<b id=docs-internal-guid>figmeta</b>"],
  ["own-content", "paste/entities", own, "<p>figmeta</p>"],
  ["figma", "paste/text", "a", "<p>figmeta</p>"],
  ["powerpoint", "paste/text", "a", '<meta content="Microsoft PowerPoint 15">'],
  ["other", "paste/text", " ", "<p>PowerPoint.Slide</p>"],
  ["powerpoint", undefined, " ", "", { "ppt/slides": "x" }],
  ["html-images", "paste/image-at", "", '<img src="DATA:IMAGE/JPG;base64,AAAA">'],
  ["html-images", "paste/image-files", "", "<p>x</p>\ndata:image/jpg;base64, AAAA\ndata:image/jpg;base64, ???"],
  ["keynote", "paste/text", "a", '<meta name="CocoaVersion">', { "text/rtf": "{}" }],
  ["rtf", "paste/text", "a", "", { "text/rtf": "{}" }],
  ["other", "paste/text", "a", '<p>Words beside <img src="https://example.com/a.png"></p>'],
  ["other", "paste/image-at", svg(9)],
  ["other", "paste/text", svg(0)],
  ["other", "paste/text", "42"],
  ["other", "modal/open", "\nDay\tRiders\nFriday\t1,400", "<table><tr><td>Day</td></tr></table>"],
  ["other", "paste/text", "[{:kind :block}]"],
  ["other", undefined, ""],
])("from %s comes %s: case %#", (source, event, plain, markup = "", more = {}) => {
  const info = pasteInfo({ "text/plain": plain, "text/html": markup, ...more });
  expect([info.source, pasteEvent(info)?.[0]]).toEqual([source, event]);
  // Own content is the only source here that gives a structured event; for the others the function
  // must return nothing, even where pasteEvent finds one.
  expect(structuredPasteEvent(info)?.[0]).toBe(source === "own-content" ? event : undefined);
});

it("a picture wins over the text beside it", () => {
  const files = [new File(["x"], "a.png", { type: "image/png" })];
  // The text is just the file's name, and pasting it as well would leave a stray block.
  expect(pasteEvent(pasteInfo({ "text/plain": "a.png" }, files))).toEqual(["paste/image-files", files]);
});

// One line with a tab is not enough, nor are lines whose only tab is their indentation. Windows
// line ends and a final line break do no harm.
it.each([
  ["a\t1\r\nb\t2\r\n", true],
  ["a\t1", false],
  ["\tif\n\telse", false],
])("%j is a table: %s", (text, expected) => expect(isTableText(text)).toBe(expected));

describe("own content", () => {
  // Borrows the trio's frame but takes any id and children, so a group can be made to hold itself
  // or a block that isn't there.
  const holder = (number: number, ...children: number[]): Entity => ({
    ...trio(),
    id: id(number),
    children: children.map(id),
  });

  // One bad entity makes the whole content unreadable: the result is undefined, not the part that
  // would still fit.
  it.each<[string, readonly unknown[]]>([
    ["a block that lacks its frame", [{ ...block(2, box), frame: undefined }]],
    ["a group that holds itself", [holder(9, 9)]],
    ["a block in two groups", [holder(8, 2), holder(9, 2), block(2, box)]],
    ["a group whose member is missing", [holder(9, 2)]],
    ["a document", [block(2, box), { id: documentId, kind: "document", slides: [] }]],
    ["nothing", []],
  ])("is not %s", (_, entities) => expect(readOwnContent(printOwnContent(entities as Entity[]))).toBeUndefined());

  it("comes without what could run", () => {
    const body = html('<p onclick="x()"><a href="javascript:x()">a</a><img src=x onerror=x()></p>');
    const content = readOwnContent(
      printOwnContent([block(2, box, { body }), block(3, box, { type: "chart", svgString: "<script/>" })]),
    );
    // Both blocks must survive; only the harmful parts of them go. The pattern below also catches
    // "javascript:", as it contains "script".
    expect(content).toHaveLength(2);
    expect(JSON.stringify(content)).not.toMatch(/x\(\)|script/);
  });
});

// Colours, sizes and the outer bold tag of normal weight vanish, a heading becomes a bold
// paragraph, and a list placed directly in a list moves into the item before it. Each table row
// becomes one paragraph with its cells parted by a space.
it.each([
  [
    '<b style="font-weight:normal"><p style="color:#000;font-size:11pt">One <i>two</i></p></b>',
    '<p>One <span style="font-style:italic">two</span></p>',
  ],
  [
    "<h1>A</h1>\n<ul>\n <li>b<ol><li>c</li></ol></li><ul><li>d</li></ul></ul><style>p{}</style>",
    '<p><span style="font-weight:700">A</span></p><ul><li><p>b</p><ol><li><p>c</p></li></ol><ul><li><p>d</p></li></ul></li></ul>',
  ],
  ['<div>a<br>b</div><div><br></div><a href="javascript:x()">c</a>', "<p>a</p><p>b</p><p><br /></p><p>c</p>"],
  ["<table><tr><td><p>a</p></td><td><p>1</p></td></tr> <tr><td>b</td> <td>2</td></tr></table>", "<p>a 1</p><p>b 2</p>"],
])("foreign markup keeps its structure and emphasis only: %s", (markup, expected) => {
  expect(htmlToRichText(markup)).toBe(expected);
});

it("plain text stays plain, but for an address by itself", () => {
  // The blank line becomes a paragraph of its own, but the final line break adds none.
  expect(plainToRichText("<b>a</b> & b\r\n\r\nc\n")).toBe("<p>&lt;b&gt;a&lt;/b&gt; &amp; b</p><p><br /></p><p>c</p>");
  // The space and line break around the address are ignored, and its ampersand is escaped in the
  // link.
  expect(pastedToRichText(" https://example.com/?a=1&b=2\n")).toContain('<a href="https://example.com/?a=1&amp;b=2"');
  expect(pastedToRichText("javascript:alert(1)")).toBe("<p>javascript:alert(1)</p>");
});

describe("blocks", () => {
  it("duplicates cascade down, then go on beside, each selected in its turn", async () => {
    openEditor([block(2, [100, 100, 400, 400])]);
    await run(select(2), ["editor/duplicate-selection"], ["editor/duplicate-selection"]);
    // New entities get ids from 900 on. The first copy lies below the original: 100 + 400 + 10.8 =
    // 510.8. The second keeps that top and goes to the right of the first: 100 + 400 + 19.2 =
    // 519.2.
    expect([boxOf(900), boxOf(901), selected()]).toEqual([[100, 510.8, 400, 400], [519.2, 510.8, 400, 400], [901]]);
  });

  it("a cut comes back in its place and its order, and pasted again beside itself", async () => {
    openEditor([block(2, box), trio()]);
    await run(select(9, 2), ["editor/cut-selection"]);
    expect(order()).toEqual([]);
    await run(paste(), paste());
    expect(slide().children.map(({ kind }) => kind)).toEqual(["block", "group", "block", "group"]);
    // The first paste has the old box. The second starts below it, at 100 + 200 + 10.8 = 310.8.
    // The cut and the two pastes make three undo steps.
    expect([boxOf(order()[0] ?? 0), boxOf(order()[2] ?? 0)[1], undoSteps()]).toEqual([box, 310.8, 3]);
  });

  it("in another deck lose their links to slides and bring their font along", async () => {
    const font: Entity = { id: id(70), kind: "font", type: "custom", fontFamily: "Own", variants: [] };
    const body = html(`<p><a href="#slide-${id(3000)}">gone</a></p>`);
    openEditor([block(2, box, { body, link: { slideId: otherSlideId }, fontFamily: `font-${font.id}` })], {}, font);
    await run(select(2), ["editor/copy-selection"]);
    // The new deck is opened without the font, so finding it there afterwards proves that the
    // paste brought it.
    openEditor([]);
    await run(paste());
    // The link to slide 3000 goes and its word stays, while the block's own link to otherSlideId
    // is kept.
    expect(placed(900)).toMatchObject({ body: "<p>gone</p>", link: { slideId: otherSlideId } });
    expect(getState().document?.entities[font.id]).toEqual(font);
  });

  it("in a dark style lose the ink in which they would vanish, but not on what they lie on", async () => {
    const icon = (number: number, left: number) =>
      block(number, [left, 0, 100, 100], { type: "image", fillColor: defaultTheme.textColor });
    openEditor([group(9, [100, 100, 500, 100], [block(6, [0, 0, 100, 100]), icon(7, 0), icon(8, 200)])]);
    await run(select(9), ["editor/copy-selection"]);
    openEditor([], { theme: "dark" });
    await run(paste());
    // The ids follow the order of creation: 900 is the group, 901 the shape, 902 the icon on it
    // and 903 the icon beside it.
    const [, , onShape, onSlide] = [0, 1, 2, 3].map((number) => placed(900 + number));
    // On the shape the ink stays readable and is kept; directly on the slide it changes to the
    // dark theme's text colour.
    expect([onShape, onSlide]).toMatchObject([
      { fillColor: defaultTheme.textColor },
      { fillColor: builtInThemes.dark.textColor },
    ]);
    expect(boxOf(903)).toEqual([300, 100, 100, 100]);
  });

  it("a picture pasted onto another takes its place", async () => {
    openEditor([
      block(2, box, { type: "image", url: "https://a/1" }),
      block(3, [0, 0, 50, 50], { type: "image", url: "https://a/2", scale: 3 }),
    ]);
    await run(select(2), ["editor/copy-selection"], select(3));
    await run(paste());
    // No block is added: block 3 keeps its id, rank and box and takes only the picture of block 2.
    expect([order(), boxOf(3), placed(3)]).toMatchObject([[2, 3], [0, 0, 50, 50], { url: "https://a/1" }]);
    // The scale belonged to the picture that was replaced.
    expect(placed(3)).not.toHaveProperty("scale");
  });

  it("a recording isn't duplicated, and leaves its slide with its block", async () => {
    openEditor([block(2, box, { type: "clip" })], { clips: [id(80)] });
    await run(select(2), ["editor/duplicate-selection"], ["editor/delete-selection"]);
    // Sorted, so that the order in which the two alerts come doesn't matter.
    expect(heard.flatMap((event) => (event[0] === "alerts/show" ? event[1].type : [])).sort()).toEqual([
      "blocks/clip-deleted",
      "duplicate/refused",
    ]);
    // The refused duplicate leaves no undo step; the one step is the deletion, which also empties
    // the slide's clips.
    expect([order(), slide().clips, undoSteps()]).toEqual([[], [], 1]);
  });

  // Each row gives what is deleted and the order that is left. With two of three members gone the
  // group 9 dissolves, and block 8 stands in its place.
  it.each([
    ["a member: the group is drawn tight", [6], [2, 9]],
    ["all but one member: that one is a block again", [6, 7], [2, 8]],
    ["every member", [6, 7, 8], [2]],
    ["the background and a group", [2, 9], []],
  ])("deleting %s, and undoing it", async (_, chosen, left) => {
    openEditor([block(2, box, { type: "image" }), trio()], { backgroundImage: id(2) });
    const before = slide();
    await run(select(...chosen), ["editor/delete-selection"]);
    expect([order(), selected(), slide().backgroundImage]).toEqual([left, [], left.length > 0 ? id(2) : undefined]);
    // Block 8 must not move when its group shrinks or dissolves: it stays at 100 + 400 = 500.
    if (left.length > 1) expect(boxOf(8)).toEqual([500, 100, 100, 100]);
    await run(["history/undo"]);
    expect(slide()).toEqual(before);
  });
});

it("with no block selected the slide is copied: it follows the current one, with its style but not its assignee", async () => {
  const style: Entity = { id: id(60), kind: "style", name: "Own" };
  openEditor(
    [block(2, box, { type: "image" }), trio()],
    { theme: style.id, assignee: id(50), backgroundImage: id(2) },
    style,
  );
  await run(["editor/copy-selection"]);
  openEditor([]);
  const { entities: all = {} } = getState().document ?? {};
  // Takes the copied slide out of the entities, and the document below lists otherSlideId alone,
  // so the pasted slide has just that one to follow.
  const { [slideId]: _, ...entities } = all;
  setState({
    ...getState(),
    document: {
      id: documentId,
      entities: { ...entities, [documentId]: { id: documentId, kind: "document", slides: [otherSlideId] } },
    },
  });
  await run(paste());
  const pasted = getState().document?.entities ?? {};
  expect(slideIdsOf(pasted, documentId)).toEqual([otherSlideId, id(900)]);
  // The background image must point to the new id 901, not to the old block 2, and the assignee
  // must be gone.
  expect(pasted[id(900)]).toEqual({
    id: id(900),
    kind: "slide",
    theme: style.id,
    children: [id(901), id(902)],
    backgroundImage: id(901),
  });
  // The style keeps its own id, and slide, blocks and style arrive in a single undo step.
  expect([pasted[style.id], undoSteps()]).toEqual([style, 1]);
});
