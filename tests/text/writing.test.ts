/*
 * Drives the slide editor in a real browser by keys, pointer, clipboard and held or cut network
 * requests, and checks what becomes of text: its stored body, the boxes of the blocks around it,
 * the undo steps and what other people in the same deck see. A test creates its own deck from
 * blocks, opens one or more editors on it, writes, and polls until the stored or drawn state is
 * the expected one. Many tests lengthen a text, look at how its neighbours make way, then restore
 * the old words and expect the first layout again, which shows that nothing drifts.
 */
import { idsOf } from "app/editor/operations/edit";
import { delay } from "lib/async/promise";
import { isEqual } from "lib/equal";
import { move, rectToUnits, roundTo } from "lib/geometry";
import { newChartBlock } from "model/chart/core";
import type { Block, BlockId, TextBlock } from "model/types";
import { block, html, image, shape, text } from "playground/stories/slides/samples";
import type { Locator, Route } from "playwright-core";
import { wordsOf } from "slide-design/blocks";
import type { AppEvent } from "store/registry";
import { holdPushes, tableOf } from "tests/data/support";
import { createDeck, Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp } from "tests/support/documents";
import { bodyOf, press, rewrite, selectionOf, writeIn, writing } from "tests/text/support";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();
/**
 * Boxes are [left, top, width, height] on a slide of 1920 by 1080 units, so this text covers 200
 * to 1100 across and 200 to 252 down. Tests that put a neighbour at 260 or 270 count on that: one
 * more line is enough to reach it.
 */
const paragraph = (body: string) => text("paragraph", [200, 200, 900, 52], body);

/** Where each letter is drawn. */
function letters(element: Locator) {
  // Runs in the page, because only there can a range around a single character be measured. The
  // walker goes through the text nodes in document order, so two lists taken before and after a
  // change can be compared entry by entry, whatever elements wrap the letters at either time.
  return element.evaluate((root) => {
    const places: string[] = [];
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      // The pattern takes ASCII letters, digits and underscores, so spaces and punctuation aren't
      // compared. Places are rounded to a tenth of a pixel, which hides noise in the fractions but
      // not a shift that can be seen.
      for (const { index } of (walker.currentNode.textContent ?? "").matchAll(/\w/g)) {
        const range = new Range();
        range.setStart(walker.currentNode, index);
        range.setEnd(walker.currentNode, index + 1);
        const { x, y } = range.getBoundingClientRect();
        places.push(`${x.toFixed(1)} ${y.toFixed(1)}`);
      }
    }
    return places;
  });
}

it("moves no letter when writing begins, and puts the caret where the person clicked", async () => {
  // Gathers what could be laid out differently once an editable element takes the place of the
  // drawn one: a larger word inside a line, two spaces in a row, an empty paragraph, a list that
  // starts at 9, line breaks at the end of an item, and a checklist with a link nested in it.
  const rich =
    '<p>An office of fifty <span style="font-size:1.5em">large</span> words that wrap  at the edge of the frame</p><p></p>' +
    '<ol start="9"><li><p>one<br><br></p><ul data-checked="true"><li><p><a href="https://a.test/">two</a></p></li></ul></li></ol><p>end</p>';
  const blocks = [
    text("paragraph", [100, 100, 700, 500], rich, { paragraphSpacing: 0.5, textAlign: "center" }),
    shape("ellipse", [1000, 200, 600, 500], { body: html(rich), textFit: 0.6 }),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  // A font that arrived between the two measurements would move letters by itself, and the
  // comparison would blame the start of writing for it.
  await editor.page.evaluate(() => document.fonts.ready);
  for (const { id } of blocks) {
    const before = await letters(editor.block(id));
    await editor.click(editor.block(id).getByText("large"), { count: 2 });
    await writing(editor).waitFor();
    expect(await letters(editor.block(id))).toEqual(before);
    // The index counts the start of the paragraph as one position. "An office of fifty " has 19
    // characters, so "large" begins at 20 and ends at 25, and any place within the clicked word is
    // accepted.
    await selectionOf(editor, id).toMatchObject({ index: expect.toSatisfy((index) => index >= 20 && index <= 25) });
    await press(editor, "Escape");
  }
  // Opening a text and leaving it again without a key is no change, so it may not leave anything
  // to undo.
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([0, []]);
});

/** Of each item of a list: the middle of its marker, and how far that ends from the first letter. */
async function markers(editor: Editor, id: BlockId) {
  // Markers are pseudo-elements, which scripts in the page can't measure. The DevTools protocol
  // can: the item's paragraph names its first pseudo-element, and the box model of that node gives
  // its four corners.
  const session = await editor.app.context.newCDPSession(editor.page);
  const { root } = await session.send("DOM.getDocument");
  const selector = `#read-layer [data-test-id="${id}"] li > p`;
  const { nodeIds } = await session.send("DOM.querySelectorAll", { nodeId: root.nodeId, selector });
  const found = nodeIds.map(async (nodeId, index) => {
    const { node } = await session.send("DOM.describeNode", { nodeId });
    const { model } = await session.send("DOM.getBoxModel", { backendNodeId: node.pseudoElements?.[0]?.backendNodeId });
    // The border comes as four corners, clockwise from the top left of the box before it is
    // turned. The mean of corners 1 and 3 is therefore the middle also for a text that is rotated,
    // where a plain left and top would be of no use.
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0, x3 = 0, y3 = 0, x4 = 0, y4 = 0] = model.border;
    const [x, y, isRtl] = await editor.page
      .locator(selector)
      .nth(index)
      .evaluate((paragraph) => {
        const caret = new Range();
        // A range that starts and ends before the first character has no width and stands exactly
        // where the words begin. The middle of its rectangle can be compared with the middle of
        // the marker's side, at any rotation.
        caret.setStart(document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT).nextNode() ?? paragraph, 0);
        const { left, top, width, height } = caret.getBoundingClientRect();
        return [left + width / 2, top + height / 2, paragraph.matches(":dir(rtl)")] as const;
      });
    // The side that faces the words is the right one, between corners 2 and 3, in a text that runs
    // from left to right, and the left one, between corners 1 and 4, in Hebrew. The gap is the
    // distance from the middle of that side to the first letter, rounded to whole pixels.
    const [endX, endY] = isRtl ? [(x1 + x4) / 2, (y1 + y4) / 2] : [(x2 + x3) / 2, (y2 + y3) / 2];
    return { middle: [(x1 + x3) / 2, (y1 + y3) / 2] as const, gap: Math.round(Math.hypot(x - endX, y - endY)) };
  });
  return Promise.all(found);
}

it("puts the markers of lists right before their words, wherever these are aligned to, and ticks a box that is pressed", async () => {
  // The outer item has a box to tick, and the inner one a number of three digits and enough words
  // to wrap. So both kinds of marker are measured, a wide one among them, and the centred or
  // right-aligned lines of the inner item differ in where they begin.
  const list = (words: string) =>
    `<ul data-checked="false"><li><p>${words}</p><ol start="100"><li><p>${`${words} `.repeat(20)}</p></li></ol></li></ul>`;
  const blocks = [
    ...(["left", "center", "right"] as const).flatMap((textAlign, column) =>
      ["Sleep", "שלום"].map((words, row) =>
        text("paragraph", [100 + 600 * column, 50 + 400 * row, 500, 300], list(words), { textAlign }),
      ),
    ),
    shape("rectangle", [700, 800, 500, 270], { body: html(list("Eat")) }),
    text("paragraph", [1300, 800, 500, 200], list("Turn"), { textAlign: "center", rotation: 200 }),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  await editor.page.evaluate(() => document.fonts.ready);
  for (const { id } of blocks) {
    // Measured once as drawn and once more while writing, since the two states could place their
    // markers differently.
    expect(await markers(editor, id)).toMatchObject([{ gap: 0 }, { gap: 0 }]);
    await writeIn(editor, id);
    const [box, number] = await markers(editor, id);
    expect([box?.gap, number?.gap]).toEqual([0, 0]);
    // Presses the place that was measured while writing, so a box drawn in one spot but pressed in
    // another would fail here. That the tick is stored is checked only after the text has been
    // left.
    await editor.page.mouse.click(...(box?.middle ?? [0, 0]));
    await press(editor, "Escape", "Escape");
    await bodyOf(editor, id).toContain('data-checked="true"');
  }
});

/** `release` lets the text editor's script come. */
async function openWithoutWriting(...texts: readonly TextBlock[]) {
  const deck = await createDeck(ostrel, texts);
  // The app is opened elsewhere first and goes to the deck only once the route below is in place.
  // Opened on the deck at once, the page could ask for the script before anything was there to
  // hold it.
  const editor = new Editor(await ostrel.open({ as: "mira", at: "/app" }), deck);
  const held: Route[] = [];
  await editor.page.route(/\/writing-.*js$/, (route) => void held.push(route));
  await editor.app.navigate(deck.route);
  // Taking the routes out of the list before they go on keeps a second call from continuing the
  // same request twice. The handler stays in place, so a request that is made only after the
  // release is held as well.
  return { editor, release: () => Promise.all(held.splice(0).map((route) => route.continue())) };
}

it("writes where the caret was led, also with keys that come before the text editor", async () => {
  const title = paragraph("Bread");
  const { editor, release } = await openWithoutWriting(title);
  await editor.click(editor.block(title.id));
  // Nothing that edits text is there yet: Enter begins the writing, End leads the caret behind the
  // last letter, and six characters follow. All of it has to be kept in order and to reach the
  // text editor when that comes, with the caret after "salt", where the "!" is then typed.
  await press(editor, "Enter", "End", ...", salt");
  await release();
  await writing(editor).waitFor();
  await editor.page.keyboard.type("!");
  await press(editor, "Escape");
  await bodyOf(editor, title.id).toBe("<p>Bread, salt!</p>");
});

it("keeps what is written and left by Escape before the text editor has come", async () => {
  const title = paragraph("Bread");
  const { editor, release } = await openWithoutWriting(title);
  await editor.click(editor.block(title.id), { count: 2 });
  // The Backspace comes after Escape has ended the writing, so it may cost neither the last letter
  // nor the text itself, though the words before it haven't reached any text editor yet.
  await press(editor, ..."s too", "Escape", "Backspace");
  await release();
  await bodyOf(editor, title.id).toBe("<p>Breads too</p>");
  await writing(editor).waitFor({ state: "detached" });
  await press(editor, "Control+z");
  await bodyOf(editor, title.id).toBe("<p>Bread</p>");
  // One Control+z has taken back all of "s too", and no step is left over, so the late words were
  // stored as a single change.
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([0, []]);
});

it("keeps what is written in two texts, one after the other, before the text editor has come", async () => {
  const [title, below] = [paragraph("Bread"), text("paragraph", [200, 600, 900, 52], "Butter")];
  const { editor, release } = await openWithoutWriting(title, below);
  await editor.click(editor.block(title.id), { count: 2 });
  await press(editor, ..."s too");
  await editor.click(editor.block(below.id), { count: 2 });
  await press(editor, ..."s");
  await release();
  // When the script comes, the writing has already moved on to the second text. The words of the
  // first one must be stored all the same, without a text editor of their own, while the second is
  // still open and takes the "!" right after its "s".
  await bodyOf(editor, title.id).toBe("<p>Breads too</p>");
  await writing(editor).waitFor();
  await editor.page.keyboard.type("!");
  await press(editor, "Escape");
  await bodyOf(editor, below.id).toBe("<p>Butters!</p>");
  expect(editor.app.errors).toEqual([]);
});

it("keeps the words of a new text that is left by a click before the text editor has come", async () => {
  const { editor, release } = await openWithoutWriting(paragraph("Bread"));
  await editor.page.getByTestId("title-bar-add-text-btn").click();
  await editor.page.getByTestId("title-bar-popover-text-item").getByText("Normal text").click();
  await press(editor, ..."Salt");
  // A press on an empty place of the slide ends the writing and clears the selection. The new text
  // has existed only since the button was pressed, so its words are at risk twice: the block is
  // new, and nothing that could store its words has arrived yet.
  await editor.click([1700, 1000]);
  await release();
  await eventually(async () => (await editor.children()).at(-1)).toMatchObject({ body: "<p>Salt</p>" });
  expect([await editor.app.sub("editor/selection"), editor.app.errors]).toEqual([{ blocks: [], groups: [] }, []]);
});

it("takes a letter that comes before the button of a double click is up into the text, where that was clicked", async () => {
  const title = paragraph("Bread");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title]));
  const { mouse } = editor.page;
  await editor.click(editor.block(title.id));
  // A double click counts as one from its second press on, so the pointer is held down here while
  // a letter comes. The letter has to go into the text at the place of the press, and the release
  // that follows may neither drop it nor move the caret in front of it.
  await mouse.down({ clickCount: 2 });
  await press(editor, "s");
  await mouse.up({ clickCount: 2 });
  await press(editor, ..." too");
  await bodyOf(editor, title.id).toBe("<p>Breads too</p>");
});

const linked = '<a href="https://elsewhere.example/">Timetable</a>';

it.each([
  ["text", paragraph(linked)],
  ["shape", shape("rectangle", [200, 200, 400, 250], { body: html(`<p>${linked}</p>`) })],
  ["table", tableOf([[linked]])],
])("selects and writes at linked words of a %s, and only their hint leads away", async (_, block) => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  const { page } = editor;
  const link = editor.block(block.id).getByRole("link");
  // A single click on a link behaves as on any other words: it selects the block. The click at
  // [1700, 1000] then lands on an empty place and clears the selection, so that the double click
  // after it starts from nothing, as it would for somebody new to the slide.
  await editor.click(link);
  await eventually(() => editor.selected()).toEqual([block.id]);
  await editor.click([1700, 1000]);
  await editor.click(link, { count: 2 });
  await page.locator("#read-layer .ProseMirror:focus").waitFor();
  // Read only once the text has the focus. By then both kinds of click have been made on the link,
  // so an address that had opened through either of them would be counted.
  expect(await page.locator(".external-link-address").count()).toBe(0);
  await editor.click([1700, 1000]);
  await editor.moveTo(link);
  await page.locator(".linkpopover-link").click();
  await page.locator(".external-link-address").waitFor();
  // The hint has to go once it has been followed, and may not stay on top of what it opened.
  await page.locator(".linkpopover-link").waitFor({ state: "detached" });
});

it("takes what is typed at a new button in place of its first word", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  await editor.page.getByTestId("title-bar-add-shape-btn").click();
  await editor.page.getByTestId("button-rectangle-menu").click();
  // The new shape comes with a word of its own and is neither clicked nor opened with Enter first.
  // The first letter must replace that word as a whole and the others must follow it, so nothing
  // of the word is left in the stored body.
  await press(editor, ..."Next");
  await eventually(() => editor.children()).toMatchObject([{ body: "<p>Next</p>" }]);
});

it("writes lists, links and formats by keyboard, makes room, and undoes it as one step", async () => {
  const [block, below] = [paragraph("Plan"), text("paragraph", [200, 270, 900, 52], "Below")];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block, below]));
  const { keyboard } = editor.page;
  await editor.click(editor.block(block.id));
  await press(editor, "Enter");
  await writing(editor).waitFor();
  // Tab indents nothing here, and the key that is to take it back mustn't find the next text selected.
  await keyboard.type("Goo");
  await press(editor, "Tab", "Tab", "Backspace");
  // Each part is turned into structure as it is typed. "3. " at the start of a paragraph makes a
  // list that starts at 3, the space after the address makes it a link, and the last line break
  // begins a second item. The Tab that follows puts that item one level deeper, into a list within
  // the first item, where the bold "b" and "c" go.
  await keyboard.type("\n3. www.a.test x\n");
  await press(editor, "Tab", "Control+b");
  await keyboard.type("b\nc");
  await press(editor, "Control+b");
  // Inserted rather than typed: the words arrive as one input without key events, as from an emoji
  // picker or another keyboard layout. Bold has just been switched off, so they must stand outside
  // the span that holds "c".
  await keyboard.insertText("🙂 שלום");
  await press(editor, "Escape");
  const bold = (letter: string) => `<span style="font-weight:700">${letter}</span>`;
  const written = `<p>Go</p><ol start="3"><li><p><a href="https://www.a.test/">www.a.test</a> x</p><ol><li><p>${bold("b")}</p></li><li><p>${bold("c")}🙂 שלום</p></li></ol></li></ol>`;
  await bodyOf(editor, block.id).toBe(written);
  const [, top = 0, , height = 0] = (await editor.box(block.id)) ?? [];
  // A precision of -0.5 lets the two differ by less than half of 10 to the power of 0.5, which is
  // about 1.6 units. The stored height may be rounded, but it has to be that of the drawn lines.
  expect((await editor.drawnBox(editor.block(block.id).locator(".rich-text")))[3]).toBeCloseTo(height, -0.5);
  expect((await editor.box(below.id))?.[1]).toBeGreaterThanOrEqual(top + height);

  // The list, the link, the bold letters and the way that the text below has made are one step
  // once the writing is over. A single undo therefore restores the words as well as the box at
  // 270, and none is left.
  await press(editor, "Control+z");
  await bodyOf(editor, block.id).toBe("<p>Plan</p>");
  expect([await editor.box(below.id), await editor.undoSteps()]).toEqual([[200, 270, 900, 52], 0]);
  await press(editor, "Control+Shift+z");
  await bodyOf(editor, block.id).toBe(written);
  expect(editor.app.errors).toEqual([]);
});

it("leaves all texts where they were once the lines that pushed them are gone, in whatever order", async () => {
  const [one, two, far] = [
    paragraph("One"),
    text("paragraph", [200, 270, 900, 52], "Two"),
    text("paragraph", [200, 560, 900, 52], "Far"),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [one, two, far]));
  const tops = () => Promise.all([one, two, far].map(async ({ id }) => (await editor.box(id))?.[1]));
  async function write(id: string, ...keys: readonly string[]): Promise<void> {
    await writeIn(editor, id);
    await press(editor, ...keys, "Escape", "Escape");
  }
  // Six keys add three lines with a letter on each, and six times Backspace removes exactly these,
  // since writing in a text begins at its end. Both texts get and lose the same lines.
  const lines = ["Enter", "a", "Enter", "b", "Enter", "c"];
  const back = lines.map(() => "Backspace");
  // Replaces the last letter of "One" with itself. The tops that everything is compared with are
  // thus taken after a first edit, and not from the deck as it was created.
  await write(one.id, "Backspace", "e");
  const before = await tops();
  await write(one.id, ...lines);
  await write(two.id, ...lines);
  // The last text began at 560, so it has made way for the lines of both others, though each of
  // them was written in separately.
  await eventually(async () => (await editor.box(far.id))?.[1]).toBeGreaterThan(600);
  // Letters three times as large push everything further down in between, and their removal must
  // undo just that push. The room that was made for the lines still has to be given back later,
  // when these go.
  await editor.app.dispatch(["editor/set-attributes", [one.id], { fontSize: 3 }]);
  await editor.app.dispatch(["editor/set-attributes", [one.id], { fontSize: undefined }]);
  await write(one.id, ...back);
  await write(two.id, ...back);
  await bodyOf(editor, two.id).toBe("<p>Two</p>");
  await eventually(tops).toEqual(before);
  expect(editor.app.errors).toEqual([]);
});

/**
 * The frame is left out because each test that draws this chart gives it a place of its own.
 */
const { frame: _, ...bars } = newChartBlock("bar", [
  ["May", "3"],
  ["June", "5"],
]);

// All three things stand at the same height: the table's 0.3 and 0.8 of 1080 are 324 and 864, and
// the others begin at 324 and are 540 high. The headline ends at 302, so its second line already
// needs their room.
it.each([
  [
    "table",
    { ...tableOf([["Stop"], ["Brack"], ["Harbour"]]), frame: { xStart: 0.1, xEnd: 0.6, yStart: 0.3, yEnd: 0.8 } },
  ],
  ["chart", block("chart", [200, 324, 900, 540], bars)],
  ["wide picture", image([200, 324, 900, 540])],
] as const)(
  "makes room above a %s for more lines, down to what stands below it, and takes it back, also after a reload",
  async (_kind, thing) => {
    const headline = text("headline-medium", [200, 240, 900, 62], "Trains");
    const note = text("small-text", [200, 930, 900, 40], "Counted at night");
    const editor = await openEditor(ostrel, await createDeck(ostrel, [headline, thing, note]));
    const edges = async (id: BlockId) => {
      const [, top = 0, , height = 0] = (await editor.box(id)) ?? [];
      return { top, bottom: top + height };
    };
    const before = await edges(thing.id);
    await writeIn(editor, headline.id);
    await press(editor, "Enter", "a", "Enter", "b");
    // Waits until the headline reaches at least 50 units into the place where the thing stood.
    // Before that, the comparisons below would also hold for a slide on which nothing had happened
    // yet.
    await eventually(async () => (await edges(headline.id)).bottom).toBeGreaterThan(before.top + 50);
    const [above, place, below] = await Promise.all([headline, thing, note].map(({ id }) => edges(id)));
    expect(place?.top).toBeGreaterThan(above?.bottom ?? 0);
    expect(place?.bottom).toBeLessThan(below?.top ?? 0);
    // Escape ends the writing but leaves the text selected, so Enter opens it again. With
    // everything selected, the words typed next replace all three lines at once, which makes the
    // headline one line high again.
    await press(editor, "Escape", "Enter", "Control+a");
    await editor.page.keyboard.type("Few trains", { delay: 50 });
    await press(editor, "Escape");
    await eventually(() => edges(thing.id)).toEqual(before);
    // The undo has to bring back both the three lines and the room that was made for them, down to
    // the same unit as before, and not merely some place below the headline.
    await press(editor, "Control+z");
    await bodyOf(editor, headline.id).toBe("<p>Trains</p><p>a</p><p>b</p>");
    expect(await edges(thing.id)).toEqual(place);
    // After a reload nothing that the page held in memory is left. What is needed to bring the
    // thing back to its first place must therefore have been stored with the deck.
    await editor.page.reload();
    await editor.app.ready();
    await rewrite(editor, headline.id, "Trains");
    await eventually(() => edges(thing.id)).toEqual(before);
  },
);

it("keeps a column of figures on the slide while a headline needs its room, and brings it back to where it was, also after a reload", async () => {
  const headline = text("headline-medium", [200, 240, 900, 62], "Trains");
  // Three pairs of a figure and its caption, which end at 820 + 75 + 40 = 935. That leaves 145
  // units down to the edge of the slide, less than three more lines of a headline take at 62 each,
  // so the column can't simply move down as it is.
  const figures = [390, 605, 820].flatMap((top) => [
    text("headline-medium", [200, top, 500, 62], "410"),
    text("small-text", [200, top + 75, 500, 40], "on a Monday"),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline, ...figures]));
  const edges = () =>
    Promise.all(
      [headline, ...figures].map(async ({ id }) => {
        const [, top = 0, , height = 0] = (await editor.box(id)) ?? [];
        return [top, top + height] as const;
      }),
    );
  const before = await edges();
  await writeIn(editor, headline.id);
  const lines = ["Enter", "a", "Enter", "b", "Enter", "c"];
  await press(editor, ...lines);
  await eventually(async () => (await edges())[0]?.[1]).toBeGreaterThan(450);
  const now = await edges();
  expect(now.at(-1)?.[1]).toBeLessThanOrEqual(1080);
  // The list without the headline is one entry shorter, so the entry at the same index in the full
  // list is the block just above. Each top is compared with the bottom of that one, which rules
  // out any overlap in the column.
  for (const [index, [top]] of now.slice(1).entries()) expect(top).toBeGreaterThanOrEqual(now[index]?.[1] ?? 0);
  await press(editor, ...lines.map(() => "Backspace"));
  await eventually(edges).toEqual(before);
  await press(editor, ...lines, "Escape");
  // The same lines written a second time must lead to the very same places. A layout that depended
  // on what had happened before would differ here by some units.
  await eventually(edges).toEqual(now);
  await editor.page.reload();
  await editor.app.ready();
  await rewrite(editor, headline.id, "Trains");
  await eventually(edges).toEqual(before);
});

/**
 * Makes a step that copies the first slide with the given keys and goes on to the copy, which
 * becomes the second slide. The editor it returns is the one it was given, now showing other
 * blocks.
 */
const onCopy =
  (...keys: readonly string[]) =>
  async (editor: Editor): Promise<Editor> => {
    const slides = editor.page.getByTestId("slide-item");
    const [original] = await editor.children();
    await slides.first().click();
    await press(editor, ...keys);
    await slides.nth(1).click();
    // The blocks of a copy have ids of their own, so another first id tells that the copy is
    // shown. Without this wait the test could go on writing on the original.
    await eventually(async () => (await editor.children())[0]?.id).not.toBe(original?.id);
    return editor;
  };

/**
 * Closes the first person's browser and opens the deck as somebody else, who knows only what was
 * stored. It waits for the words "that asked" in the stored deck, as anything not yet saved would
 * be lost with the closed window; a test that uses it must therefore write these words last or in
 * its only change.
 */
async function byColleague({ app, deck }: Editor): Promise<Editor> {
  await eventually(async () => JSON.stringify(await deck.writer.snapshot(deck.documentId))).toContain("that asked");
  await app.context.close();
  return openEditor(ostrel, deck, "tomas");
}

it.each([
  ["on a slide that was duplicated", onCopy("Control+d")],
  ["on a slide that was copied and pasted", onCopy("Control+c", "Control+v")],
  ["by a colleague who opens the deck only afterwards", byColleague],
])("brings all back to its own place and letters when words are made shorter %s", async (_, goOn) => {
  const name = text("headline-small", [120, 850, 540, 51], "The bathing pier");
  const caption = text("small-text", [1200, 464, 500, 42], "a month");
  const figures = [570, 780].flatMap((top) => [
    text("headline-medium", [1200, top, 500, 62], "410"),
    text("small-text", [1200, top + 75, 500, 42], "on the list"),
  ]);
  const blocks = [name, text("small-text", [120, 910, 540, 42], "Lake Orra"), caption, ...figures];
  const footer = text("small-text", [120, 1000, 800, 42], "A footer");
  const author = await openEditor(ostrel, await createDeck(ostrel, [image([120, 345, 540, 490]), ...blocks, footer]));
  // The picture has no body and is left out, so the indexes used below count texts only: 0 is the
  // name, 1 the place under it, 2 the caption, 3 the first figure, and the last one the footer.
  const textsIn = async (editor: Editor) =>
    (await editor.children()).filter((child): child is TextBlock => "body" in child);
  // Compares sizes and frames but no ids, since a copied slide has others. A size that was never
  // set is undefined, so a text that is brought back must lose its size again, and one set to 1
  // wouldn't do.
  const shownIn = async (editor: Editor) =>
    (await textsIn(editor)).map(({ frame, fontSize }) => [fontSize, roundTo(rectToUnits(frame), 0)]);
  const write = async (editor: Editor, nameNow: string, captionNow: string) => {
    // The ids are read anew on each call, because after the step in between the same texts may be
    // copies with other ids.
    const ids = (await textsIn(editor)).map(({ id }) => id);
    await rewrite(editor, ids[0] ?? "", nameNow);
    await rewrite(editor, ids[2] ?? "", captionNow);
  };
  const atFirst = await shownIn(author);
  const longCaption = "a month of the towns, and of the schools that asked";
  await write(author, "The bathing pier of Lake Orra, rebuilt in larch", longCaption);
  // Both columns must have reacted before the deck is handed on: the place under the name has got
  // a smaller size, as the footer leaves it no room to go down, and the first figure has moved for
  // the caption's second line. Each is something that the later change has to take back.
  await eventually(async () => (await shownIn(author))[1]?.[0]).toBeDefined();
  await eventually(async () => (await shownIn(author))[3]).not.toEqual(atFirst[3]);
  const editor = await goOn(author);
  await write(editor, "The bathing pier", "a month");
  await eventually(() => shownIn(editor)).toEqual(atFirst);
});

it("keeps a list that grows from its middle between a long headline and the slide's foot, and brings it back", async () => {
  const headline = text("headline-medium", [120, 110, 1400, 62], "Warm up");
  // The words are centred in their box, so further lines make it grow upwards and downwards at
  // once: towards the headline above, which has become long itself, and towards the foot of the
  // slide.
  const list = text("headline-small", [120, 556, 660, 51], "Think", { verticalAlign: "center" });
  const editor = await openEditor(
    ostrel,
    await createDeck(ostrel, [headline, list, shape("rectangle", [880, 420, 380, 330])]),
  );
  const edges = async ({ id }: Block) => {
    const [, top = 0, , height = 0] = (await editor.box(id)) ?? [];
    return [top, top + height] as const;
  };
  const before = await edges(list);
  await writeIn(editor, headline.id);
  await editor.page.keyboard.insertText(
    ", and make it worse before you make it better, with everybody who came".repeat(5),
  );
  await press(editor, "Escape", "Escape");
  await writeIn(editor, list.id);
  // Checks the box after each of the twenty additions and not only at the end. At no step may the
  // list touch the headline's bottom or reach down to 1040, so it has to move or get smaller in
  // time.
  for (let time = 0; time < 20; time++) {
    await editor.page.keyboard.insertText(" and some more words");
    const [top, end] = await edges(list);
    expect(top).toBeGreaterThan((await edges(headline))[1]);
    expect(end).toBeLessThan(1040);
  }
  // One letter is enough to bring the list back, since "T" takes one line just as "Think" did. The
  // headline is shortened only afterwards, so the list is brought back in two parts: first from
  // its own length, then from the headline's.
  await press(editor, "Control+a", "T", "Escape", "Escape");
  await rewrite(editor, headline.id, "Warm up");
  await eventually(() => edges(list)).toEqual(before);
});

it("sets a title smaller when a word of its last line would reach into the chart beside that", async () => {
  const title = text("headline-big", [120, 510, 1600, 115], "The first part");
  const chart = block("chart", [480, 651, 960, 378], bars);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, chart]));
  const boxes = () => Promise.all([title, chart].map(({ id }) => editor.box(id)));
  // How far the title reaches below the top of the chart. While it is no higher than 300, NaN is
  // returned, which is less than nothing: the poll can't succeed early, before the long words have
  // been laid out.
  const reach = async () => {
    const [[, top = 0, , height = 0] = [], [, chartTop = 0] = []] = await boxes();
    return height > 300 ? top + height - chartTop : NaN;
  };
  const before = await boxes();
  await writeIn(editor, title.id);
  await press(
    editor,
    "Control+a",
    ..."How the second bakery came to be and what it all costs us in money and in sleep",
  );
  // The frame may still cover the chart's top edge by up to 12 units, so a bit of empty space
  // under the last line doesn't count as a collision, but a line of words would.
  await eventually(reach).toBeLessThan(12);
  await press(editor, "Escape");
  await rewrite(editor, title.id, "The first part");
  await eventually(boxes).toEqual(before);
});

it.each([
  { width: 1000, words: "Up by a quarter, and all of August full" },
  // Its upper lines reach farther than the last one.
  { width: 1620, words: "Your questions about the third quarter, and what comes next" },
])(
  "leaves a title $width px wide its size and a curve its place while only the curve's frame reaches under the words",
  async ({ width, words }) => {
    const title = text("headline-big", [120, 200, width, 268], "Up 18%, and ahead of plan", { fontSize: 3.35 });
    // The path runs level at 90 up to 60 across, and only then rises to 0 at 100. The upper left
    // of the frame is therefore empty, and it is there that the title's last line comes to stand:
    // the frames overlap, the drawn shapes don't.
    const curve = shape("custom-shape", [0, 380, 1920, 700], { path: "M0 90H60L100 0V100H0z" });
    const editor = await openEditor(ostrel, await createDeck(ostrel, [title, curve]));
    // The short word comes first, so the long ones are a real change of height and width from one
    // line to several.
    for (const written of ["Up", words]) {
      await rewrite(editor, title.id, written);
      await bodyOf(editor, title.id).toContain(written);
    }
    // Makes sure that the case has come about at all. The title starts at 200, so with more than
    // 380 units of height it ends below 580, deep in the curve's frame, which begins at 380.
    expect((await editor.box(title.id))?.[3]).toBeGreaterThan(380);
    expect(await editor.app.sub("editor/block", title.id)).toMatchObject({ fontSize: 3.35 });
    expect(await editor.box(curve.id)).toEqual([0, 380, 1920, 700]);
  },
);

it("leaves a table as high as somebody has made it when the headline above gets its old words back", async () => {
  const headline = text("headline-medium", [200, 240, 900, 62], "Trains");
  const table = {
    ...tableOf([["Stop"], ["Brack"], ["Harbour"]]),
    frame: { xStart: 0.1, xEnd: 0.6, yStart: 0.3, yEnd: 0.5 },
  };
  const note = text("small-text", [200, 600, 900, 40], "Counted at night");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline, table, note]));
  const boxes = () => Promise.all([table, note].map(({ id }) => editor.box(id)));
  const write = async (...keys: readonly string[]) => {
    await writeIn(editor, headline.id);
    await press(editor, ...keys, "Escape", "Escape");
  };
  // This first round makes the table give way and come back, so that a place and a height of 216,
  // from 0.3 to 0.5 of 1080, have been dealt with once. Only then does somebody set another
  // height.
  await write("Enter", "a");
  await write("Backspace", "Backspace");
  await editor.app.dispatch(["editor/set-layout", [table.id], { height: 324 }]);
  const before = await boxes();
  // The height of 324 is the one to keep. The second round moves the table again, and a return to
  // what it was like before the first round would make it 216 high.
  expect(before[0]?.[3]).toBe(324);
  await write("Enter", "a");
  await eventually(boxes).not.toEqual(before);
  await write("Backspace", "Backspace");
  await eventually(boxes).toEqual(before);
});

// Two ways to the same place, 50 units below 800: the first sets the number, the second moves the
// block by the pointer. Both have to count as a decision of that person, which no later return of
// the headline may take back.
it.each<[how: string, put: (editor: Editor, id: BlockId) => Promise<void>]>([
  ["typing its place", ({ app }, id) => app.dispatch(["editor/set-layout", [id], { y: 850 }])],
  ["dragging it", (editor, id) => editor.drag(editor.block(id), [0, 50], ["Control"])],
])(
  "leaves what a colleague has moved by %s where it is when the headline above gets its old words back",
  async (_, put) => {
    const headline = text("headline-medium", [200, 240, 900, 62], "Trains");
    const noteAt = (top: number) => text("paragraph", [200, top, 900, 52], "Counted at night");
    const [note, far] = [noteAt(400), noteAt(800)];
    const deck = await createDeck(ostrel, [headline, note, far]);
    const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
    const tops = (editor: Editor) => Promise.all([note, far].map(async ({ id }) => (await editor.box(id))?.[1]));
    // Mira's keys are followed by a wait until the other person's editor shows the note at the
    // given height, so each change has arrived there before the next one is made.
    const write = async (keys: readonly string[], noteTop: number) => {
      await press(mira, ...keys);
      await eventually(async () => (await tops(tomas))[0]).toBe(noteTop);
    };
    await writeIn(mira, headline.id);
    await write(["Enter", "a"], 407);
    // From here on the colleague's changes stay with him. He moves the lower text while the
    // headline is still growing and shrinking in the other window, so the two histories meet only
    // after the release. The third line of the headline moves the note by 62, from 407 to 469.
    const release = await holdPushes(tomas);
    await put(tomas, far.id);
    await write(["Enter", "b"], 469);
    await write(["Backspace", "Backspace"], 407);
    release();
    await eventually(async () => (await tops(mira))[1]).toBe(850);
    await write(["Backspace", "Backspace"], 400);
    // The note is back at 400, since it had only made way, and the lower text stays at 850. Both
    // editors have to agree on that.
    for (const editor of [mira, tomas]) await eventually(() => tops(editor)).toEqual([400, 850]);
  },
);

it("redoes what was undone while writing, also once the text is closed", async () => {
  const block = shape("rectangle", [200, 200, 900, 200], { body: html("Plan") });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  const isAt = (left: number, body: string) =>
    eventually(() => editor.app.sub("editor/block", block.id)).toMatchObject({
      body: html(body),
      frame: { xStart: expect.closeTo(left / 1920) },
    });
  await editor.click(editor.block(block.id));
  // This moves the shape before any word is written, so the undo steps taken while writing can go
  // past the words and reach a change of another kind.
  await press(editor, "ArrowRight");
  const [moved = 0] = (await editor.box(block.id)) ?? [];
  await writeIn(editor, block.id);
  await editor.page.keyboard.type(" alpha");
  await isAt(moved, "Plan alpha");
  // The first takes back the words and the second the move, all without leaving the text. Redoing
  // then goes the same way forwards: first the move, then the words.
  await press(editor, "Control+z", "Control+z");
  await isAt(200, "Plan");
  await press(editor, "Control+Shift+z");
  await isAt(moved, "Plan");
  // One step is left to redo, so the second press finds nothing more and may not change anything.
  await press(editor, "Control+Shift+z", "Control+Shift+z");
  await isAt(moved, "Plan alpha");

  // The words are undone while the text is open and redone when it is closed. Leaving the text may
  // thus neither forget what was undone nor count as a change that would end the redoing.
  await press(editor, "Control+z", "Escape");
  await isAt(moved, "Plan");
  await press(editor, "Control+Shift+z", "Control+Shift+z");
  await isAt(moved, "Plan alpha");
  await press(editor, "Control+z");
  await isAt(moved, "Plan");

  await writeIn(editor, block.id);
  await editor.page.keyboard.type(" it");
  // Moving the caret to the start parts the writing into two steps, " it" and "So ", which are
  // taken back one by one below.
  await press(editor, "Home");
  await editor.page.keyboard.type("So ");
  await isAt(moved, "So Plan it");
  const { documentId, writer } = editor.deck;
  await eventually(async () => JSON.stringify(await writer.snapshot(documentId))).toContain("So Plan it");
  const [oldValue, value] = [html("So Plan it"), html("So Plan it, they say")];
  // Stands for a colleague who has added words to the end. The old value has to be the stored one,
  // which is why the test first waits until the server has it.
  await writer.push(documentId, [{ op: "set", entity: block.id, attribute: "body", oldValue, value }]);
  await isAt(moved, "So Plan it, they say");
  // The two undos remove one's own "So " and " it" from a text that has changed in the meantime.
  // The words that came from elsewhere stay, right behind "Plan", and the redo after Escape puts
  // both parts back around them.
  await press(editor, "Control+z", "Control+z");
  await isAt(moved, "Plan, they say");
  await press(editor, "Escape", "Control+Shift+z", "Control+Shift+z");
  await isAt(moved, "So Plan it, they say");
  expect(editor.app.errors).toEqual([]);
});

it.each([
  ["at the end of others", "End", " one more line", "Plan one more line", "Plan"],
  ["in place of others", "Control+a", "Something else", "Something else", ""],
])("brings words back that were written %s, deleted again and left", async (_, place, words, written, left) => {
  const block = paragraph("Plan");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await press(editor, place);
  await editor.page.keyboard.type(words, { delay: 20 });
  await bodyOf(editor, block.id).toBe(html(written));
  // One Backspace for each character typed, so the words go exactly as they came. In the first
  // case "Plan" is left; in the second nothing is, because typing had replaced it.
  for (const _ of words) await editor.page.keyboard.press("Backspace", { delay: 20 });
  await bodyOf(editor, block.id).toBe(html(left));
  // Writing and deleting are two steps, although the text ends up as it began in the first case.
  // The first undo brings the deleted words back, and the second takes back that they were
  // written.
  await press(editor, "Escape", "Control+z");
  await bodyOf(editor, block.id).toBe(html(written));
  await press(editor, "Control+z");
  await bodyOf(editor, block.id).toBe("<p>Plan</p>");
  expect([await editor.undoSteps(), editor.app.errors]).toEqual([0, []]);
});

it.each([
  ["while writing", []],
  ["after it", ["Escape"]],
])("undoes words that begin with those in whose place they were written, %s", async (_, keys) => {
  const block = paragraph("Plan");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  // Typing over the selection puts "Plan" in the place of the same word. The stored text then
  // looks unchanged, though the writing has begun, and the letters that come after the pause
  // continue it.
  await press(editor, "Control+a");
  await editor.page.keyboard.type("Plan");
  // Until that is saved, after its first letter.
  await delay(700);
  await editor.page.keyboard.type("ned");
  await bodyOf(editor, block.id).toBe("<p>Planned</p>");
  await press(editor, ...keys, "Control+z");
  await bodyOf(editor, block.id).toBe("<p>Plan</p>");
  await press(editor, "Control+z");
  // The body reads "Plan" before and after this undo, so it can't tell whether anything was taken
  // back. The number of steps can, and it has to reach 0.
  await eventually(() => editor.undoSteps()).toBe(0);
  await bodyOf(editor, block.id).toBe("<p>Plan</p>");
});

it("undoes what was written with a pause in it, as far as there was nothing, and leaves no step behind", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, [shape("rectangle", [200, 200, 400, 200])]));
  const [block] = await editor.children();
  const id = block?.id ?? "";
  await editor.click(editor.block(id));
  // Leaves one step behind that isn't about words. The undo steps counted later must come back to
  // exactly this one.
  await press(editor, "ArrowRight");
  // A letter that is a shortcut wherever no text is asked for.
  await editor.page.keyboard.type("Not");
  await bodyOf(editor, id).toBe("<p>Not</p>");
  // A pause of this length parts the typing into two steps, so that " shy" can be taken back
  // without "Not".
  await new Promise((resolve) => setTimeout(resolve, 400));
  await editor.page.keyboard.type(" shy");
  await bodyOf(editor, id).toBe("<p>Not shy</p>");
  await press(editor, "Control+z");
  await bodyOf(editor, id).toBe("<p>Not</p>");
  await press(editor, "Control+z");
  // The shape had no body at first, and the undo has to bring it back to none. An empty paragraph
  // would look the same on the slide but would be a change that stays.
  await bodyOf(editor, id).toBeUndefined();
  expect(await editor.undoSteps()).toBe(1);
  await press(editor, "Control+y", "Control+y");
  await bodyOf(editor, id).toBe("<p>Not shy</p>");
  // While writing, the two parts were undone one after the other. Once the text is left they are a
  // single step, so one undo goes from "Not shy" back to nothing, and only the move remains.
  await press(editor, "Escape", "Control+z");
  await bodyOf(editor, id).toBeUndefined();
  // The slides are compared too, as a letter that went to a shortcut instead of the text could
  // have added or removed one.
  expect([await editor.undoSteps(), await editor.app.sub("document/slide-ids")]).toEqual([1, editor.deck.slideIds]);
});

it("undoes and redoes words that were cut and put back", async () => {
  // Only the first is lower without them.
  const blocks = [paragraph("one two"), shape("rectangle", [200, 400, 900, 200], { body: html("one two") })];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  // Both blocks go through the same keys: cut, paste, two undos and two redos. The last state has
  // the words again, so each redo has to repeat its own step and not just the final result.
  for (const { id } of blocks) {
    await writeIn(editor, id);
    await press(editor, "Control+a");
    for (const [key, body] of [
      ["Control+x", ""],
      ["Control+v", "one two"],
      ["Control+z", ""],
      ["Control+z", "one two"],
      ["Control+Shift+z", ""],
      ["Control+Shift+z", "one two"],
    ] as const) {
      await press(editor, key);
      await bodyOf(editor, id).toBe(html(body));
    }
    await press(editor, "Escape", "Escape");
  }
});

it("formats the selection from the toolbar, and undoes step by step while writing", async () => {
  const block = text("paragraph", [200, 800, 900, 52], "one two");
  // The deck gets two more slides, and the second one is hidden before it is opened. This decides
  // below which slide an address with a number means.
  const deck = await createDeck(ostrel, [block], [], []);
  // A skipped slide has no number.
  await deck.writer.push(deck.documentId, [setOp(deck.slideIds[1] ?? "", "visibility", "hidden")]);
  const editor = await openEditor(ostrel, deck);
  const { page } = editor;
  const hasFocus = () => eventually(() => writing(editor).evaluate((element) => element === document.activeElement));
  await writeIn(editor, block.id);
  await press(editor, "Control+Shift+ArrowLeft");
  // The size is typed in points of the slide but stored relative to the text: this style has 32,
  // so 64 becomes 2em on the selected word, while "one " stays as it is.
  await page.getByTestId("inline-editor-font-size-input").fill("64");
  await press(editor, "Enter");
  const large = '<span style="font-size:2em">two</span>';
  await bodyOf(editor, block.id).toBe(`<p>one ${large}</p>`);
  // Each tool of the bar takes the focus for a moment. It has to come back to the text after it,
  // or the next keys and the next Control+z would go elsewhere.
  await hasFocus().toBe(true);
  await page.getByTestId("inline-editor-font-size-input").click();
  // The first closes the list.
  await press(editor, "9", "Escape", "Escape");
  await hasFocus().toBe(true);

  await press(editor, "Control+k");
  const field = page.getByRole("textbox", { name: "Link" });
  // Under the bar, which is under the words.
  const topOf = async (part: Locator) => (await part.boundingBox())?.y ?? 0;
  expect(await topOf(field)).toBeGreaterThan(await topOf(page.getByTestId("text-toolbar")));
  // An address of this kind is refused with a message, and the field stays open with what was
  // typed in it, so that it can be replaced right away. Nothing is stored for it.
  await field.fill("javascript:alert(1)");
  await press(editor, "Enter");
  await page.getByRole("alert").getByText("This leads nowhere").waitFor();
  await field.fill("#2");
  await press(editor, "Enter");
  // "#2" stands for the second slide that has a number. The slide at index 1 is hidden and has
  // none, so the link leads to the one at index 2. What is stored is the slide's id, and not the
  // number that was typed.
  await bodyOf(editor, block.id).toBe(`<p>one <a href="#slide-${deck.slideIds[2]}">${large}</a></p>`);
  await hasFocus().toBe(true);

  await page.getByTestId("color-picker:text-toolbar/color").click();
  await eventually(() => topOf(page.locator(".color-picker-popover"))).toBeGreaterThan(
    await topOf(page.getByTestId("text-toolbar")),
  );
  await press(editor, "Escape");
  await page.locator(".color-picker-popover").waitFor({ state: "detached" });
  await hasFocus().toBe(true);

  await page.getByTestId("inline-editor-text-toolbar-font-align").click();
  await page.getByTestId("inline-editor-text-toolbar-align-right").click();
  await eventually(() => editor.app.sub("editor/block", block.id)).toMatchObject({ textAlign: "right" });
  await hasFocus().toBe(true);
  // The steps go back one at a time while the text stays open: first the alignment of the whole
  // block, then the link, then the size of the word. The link's removal must leave the size inside
  // it alone.
  await press(editor, "Control+z");
  await eventually(() => editor.app.sub("editor/block", block.id)).not.toMatchObject({ textAlign: "right" });
  await press(editor, "Control+z");
  await bodyOf(editor, block.id).toBe(`<p>one ${large}</p>`);
  await press(editor, "Control+z");
  await bodyOf(editor, block.id).toBe("<p>one two</p>");

  await page.getByTestId("inline-editor-text-selection-list-type").click();
  await page.getByRole("button", { name: "Checklist" }).click();
  // Presses near the left edge of the first item, where the box to tick is drawn, and not on its
  // words.
  await writing(editor)
    .locator("li")
    .click({ position: { x: 6, y: 12 } });
  await bodyOf(editor, block.id).toBe('<ul data-checked="true"><li><p>one two</p></li></ul>');
  expect(editor.app.errors).toEqual([]);
});

it("draws emoji in words that have a font of their own where the system lacks them, and stores no more than that font", async () => {
  // The span names one font only. The further ones, among them that for emoji, are added when the
  // text is drawn, and they have to be there both on the slide and in the text editor, or the
  // emoji would change when writing begins.
  const inLobster = (words: string) => `<p>At <span style="font-family:&quot;Lobster&quot;">${words}</span></p>`;
  const block = text("paragraph", [200, 800, 900, 52], inLobster("night 🚂"));
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  const fontIn = (place: Locator) => place.getByText("night 🚂").evaluate((span) => getComputedStyle(span).fontFamily);
  expect(await fontIn(editor.block(block.id))).toMatch(/^Lobster, .*"Noto Color Emoji"/);
  await writeIn(editor, block.id);
  expect(await fontIn(writing(editor))).toMatch(/^Lobster, .*"Noto Color Emoji"/);
  await press(editor, "End", "!");
  // Writing on takes the drawn span through the text editor and back into storage. The fallbacks
  // must be dropped on the way; otherwise the stored name would differ from the font that was
  // chosen.
  await bodyOf(editor, block.id).toBe(inLobster("night 🚂!"));
});

it("makes larger what is small and what is large, and gives all words the size typed for them", async () => {
  const sized = (em: number, words: string) => `<span style="font-size:${em}em">${words}</span>`;
  const card = shape("rectangle", [200, 200, 900, 500], { body: html(`<p>${sized(3, "31")}</p><p>nights</p>`) });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card]));
  const { page } = editor;
  const size = page.getByTestId("inline-editor-font-size-input");
  const larger = page.getByTestId("inline-editor-font-size-arrow-up");
  const stored = () => eventually(() => editor.app.sub("editor/block", card.id));
  await editor.click(editor.block(card.id));
  await larger.click();
  // The base size of this shape is 40, so one step up to 48 is a factor of 1.2. It is set on the
  // block and not on the words, which keeps "31" at three times the size of "nights".
  await stored().toMatchObject({ fontSize: 1.2, body: card.body });
  // The keys that bring a size back don't ask for it: that would make all words alike.
  await size.focus();
  await press(editor, "ArrowUp", "ArrowDown", "Enter");
  expect([await editor.undoSteps(), await editor.app.sub("editor/block", card.id)]).toMatchObject([
    1,
    { fontSize: 1.2, body: card.body },
  ]);

  await writeIn(editor, card.id);
  await press(editor, "Control+a");
  await larger.click();
  // With the words selected, each goes up from its own size. "31" is drawn at 3 times 48 = 144 and
  // gets 160, which is 3.33333em; "nights" has 48 and gets 56, which is 1.16667em.
  await bodyOf(editor, card.id).toBe(`<p>${sized(3.33333, "31")}</p><p>${sized(1.16667, "nights")}</p>`);
  await press(editor, "Control+z", "Control+End");
  await page.keyboard.type("!");
  await press(editor, "Control+a");
  await size.fill("60");
  await press(editor, "Enter");
  // A typed size is meant for all that is selected. As this is the whole text, it goes to the
  // block, 60 / 40 = 1.5, and the span around "31" disappears, for it would make that word larger
  // than asked for.
  await stored().toMatchObject({ fontSize: 1.5, body: "<p>31</p><p>nights!</p>" });
  await larger.click();
  await stored().toMatchObject({ fontSize: 1.6, body: "<p>31</p><p>nights!</p>" });
  // The first undo takes back the step from 60 to 64, the second the typed size, and with it the
  // span of "31" returns. The "!" was written before both and stays.
  await press(editor, "Control+z", "Control+z");
  await stored().toMatchObject({ fontSize: 1.2, body: `<p>${sized(3, "31")}</p><p>nights!</p>` });
});

it("keeps the toolbar under the selected words when a panel opens or closes beside the slide", async () => {
  const headline = text("headline-medium", [200, 200, 1400, 120], "Three seasons");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline]));
  const { page, app } = editor;
  await app.dispatch(["option-panels/open", "design"]);
  await writeIn(editor, headline.id);
  await page.keyboard.press("Control+a");
  const toolbar = page.getByTestId("text-toolbar");
  await toolbar.waitFor();
  // Measured from the bottom of the words to the top of the bar, both in the window. The slide
  // itself changes its place and size when the panel goes, so the position of the bar alone would
  // tell nothing.
  const gap = async () => {
    const words = await editor.block(headline.id).boundingBox();
    return ((await toolbar.boundingBox())?.y ?? 0) - (words ? words.y + words.height : 0);
  };
  const before = await gap();
  const { width: narrow } = await app.sub("canvas/size");
  await page.keyboard.press("Control+.");
  // A wider canvas means that the panel has closed. The gap may be compared only after that, and
  // it may differ by less than 8 pixels, as the words are drawn at another scale.
  await eventually(async () => (await app.sub("canvas/size")).width).toBeGreaterThan(narrow);
  expect(Math.abs((await gap()) - before)).toBeLessThan(8);
});

it("keeps a button of the toolbar under the pointer while it makes a word larger", async () => {
  const headline = text("headline-medium", [700, 200, 1000, 120], "News from the teams");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline]));
  await writeIn(editor, headline.id);
  await editor.page.keyboard.press("Control+Shift+ArrowLeft");
  const larger = editor.page.getByTestId("text-toolbar").getByRole("button", { name: "Increase" });
  const { x = 0, y = 0 } = (await larger.boundingBox()) ?? {};
  // All four presses go to the point that was measured once at the beginning. The word grows with
  // each one, and a bar that followed it would slip away from under the pointer, so that a later
  // press would hit something else.
  for (let press = 0; press < 4; press++) await editor.page.mouse.click(x + 5, y + 3);
  expect(await larger.boundingBox()).toMatchObject({ x, y });
  await bodyOf(editor, headline.id).toMatch(/font-size/);
});

it("keeps the toolbar away while the pointer selects", async () => {
  const block = paragraph("one two three");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.startDrag([204, 225], [150, 0]);
  // The drag goes on while this is checked: the pointer has selected a part of the words but
  // hasn't been let go. The bar would be in the way of the pointer then, so it may come only after
  // the release.
  await selectionOf(editor, block.id).toMatchObject({ kind: "range" });
  expect(await editor.page.getByTestId("text-toolbar").count()).toBe(0);
  await editor.page.mouse.up();
  await editor.page.getByTestId("text-toolbar").waitFor();
});

it("formats what keys have selected, though the browser is still to tell of it when somebody is in a field already", async () => {
  const block = paragraph("Night trains");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.page.evaluate(() => {
    // Stops the events that the browser itself sends, and does so before any listener further down
    // hears of them. Events that a script dispatches aren't trusted and still pass. The editor
    // thus has to read the selection itself when it is needed.
    const withhold = (event: Event) => event.isTrusted && event.stopImmediatePropagation();
    window.addEventListener("selectionchange", withhold, { capture: true });
  });
  await press(editor, "Shift+ArrowLeft");
  const size = editor.page.getByTestId("design-panel").getByRole("textbox", { name: "Font size", exact: true });
  await size.fill("64");
  await size.press("Enter");
  // Shift+ArrowLeft selected the last letter only. If the editor had gone by the selection it last
  // heard of, the size would have gone to the whole text or to nothing.
  await bodyOf(editor, block.id).toMatch(/font-size[^>]*>s</);
});

it("goes on with the text while the panel's choice of its colour is open", async () => {
  const block = paragraph("Night");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  // With the caret alone in the text, a colour is meant for the whole block. That is why the body
  // stays without spans at the end and the colour is found on the block itself.
  await editor.page.getByTestId("color-picker:font-color").click();
  await editor.page.locator(".color-picker-popover [aria-pressed=false]").first().click();
  await editor.page.keyboard.type(" trains");
  await editor.page.locator(".color-swatch.add").click();
  await editor.page.getByRole("slider", { name: "Hue" }).click();
  // Confirms the colour that was picked on the slider. The keys after it must go into the text
  // again, right behind the words typed while the choice was open.
  await editor.page.keyboard.press("Enter");
  await editor.page.keyboard.type(" run");
  await bodyOf(editor, block.id).toBe("<p>Night trains run</p>");
  expect(await editor.app.sub("editor/block", block.id)).toHaveProperty("textColor");
});

function clipboardEvent(editor: Editor, type: "paste" | "cut", data: Record<string, string> = {}) {
  return writing(editor).evaluate(
    (element, [name, entries]) => {
      // Builds the clipboard by hand, since a page may not fill the real one with any format it
      // likes. The event is dispatched on the text being written in, where the handlers of the
      // editor find it as they would a real one.
      const clipboardData = new DataTransfer();
      for (const [format, value] of Object.entries(entries)) clipboardData.setData(format, value);
      element.dispatchEvent(new ClipboardEvent(name, { clipboardData, bubbles: true, cancelable: true }));
      // For a cut, the handler has filled the data by now, as dispatching runs it to its end
      // before going on. The caller gets the plain text that would have landed on the clipboard.
      return clipboardData.getData("text/plain");
    },
    [type, data] as const,
  );
}

/** As the programs put it there, with less of the noise around it. */
const copied = {
  wordProcessor: `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><meta name=ProgId content=Word.Document>
<!--[if gte mso 9]><xml><o:OfficeDocumentSettings/></xml><![endif]--><style><!-- p.MsoNormal {margin:0in;} --></style></head>
<body lang=EN-US><!--StartFragment--><p class=MsoNormal>Plan<o:p></o:p></p>

<p class=MsoNormal><o:p>&nbsp;</o:p></p>

<p class=MsoListParagraphCxSpFirst style='text-indent:-.25in;mso-list:l0 level1 lfo1'><![if !supportLists]><span
style='font-family:Symbol'><span style='mso-list:Ignore'>·<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp;
</span></span></span><![endif]>one<o:p></o:p></p>

<p class=MsoListParagraphCxSpMiddle style='margin-left:1.0in;mso-list:l0 level2 lfo1'><![if !supportLists]><span
style='mso-list:Ignore'>o<span>&nbsp;&nbsp; </span></span><![endif]>two<o:p></o:p></p>

<p class=MsoListParagraphCxSpLast style='mso-list:l1 level1 lfo2'><![if !supportLists]><span
style='mso-list:Ignore'>1.<span>&nbsp;&nbsp; </span></span><![endif]>three<o:p></o:p></p><!--EndFragment--></body></html>`,
  onlineDocument:
    '<meta charset="utf-8"><b style="font-weight:normal;" id="docs-internal-guid-1"><p dir="ltr"><span style="font-size:11pt;color:#ff0000;font-weight:700;white-space:pre-wrap;">a</span></p><br /><ul><li dir="ltr" aria-level="1"><p dir="ltr" role="presentation"><span>b</span></p></li></ul></b><br class="Apple-interchange-newline">',
  spreadsheet: `<html xmlns:x="urn:schemas-microsoft-com:office:excel"><head><style><!--table {mso-displayed-decimal-separator:"\\.";}--></style></head>
<body><table><!--StartFragment--> <col width=87 span=2> <tr height=21> <td class=xl65>Month</td> <td>Beds</td> </tr>
 <tr> <td>Jan</td> <td align=right>3</td> </tr><!--EndFragment--></table></body></html>`,
  mail: '<div dir="ltr">Hi,<div><br></div><div>see below</div></div>',
};

it("pastes what it knows and nothing unsafe, and cuts plain text too", async () => {
  const block = paragraph("x");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  // Each entry has the data that is pasted, the body that must be stored for it, and the plain
  // text that cutting everything must give. An empty paragraph in the body becomes an empty line
  // in the plain text, and the items of a list become lines without their markers.
  for (const [data, stored, plain] of [
    [
      {
        "text/html":
          '<style>p{}</style><h1 onclick="alert(1)">A</h1><img src="x:" onerror="alert(2)"><ul><li><a href="javascript:alert(3)">b</a></li></ul><script>alert(4)</script>',
      },
      "<p>A</p><ul><li><p>b</p></li></ul>",
      "A\nb",
    ],
    [
      { "text/html": copied.wordProcessor },
      "<p>Plan</p><p></p><ul><li><p>one</p><ul><li><p>two</p></li></ul></li></ul><ol><li><p>three</p></li></ol>",
      "Plan\n\none\ntwo\nthree",
    ],
    [
      { "text/html": copied.onlineDocument },
      '<p><span style="color:rgb(255, 0, 0)"><span style="font-weight:700">a</span></span></p><p></p><ul><li><p>b</p></li></ul>',
      "a\n\nb",
    ],
    [{ "text/html": '<p style="color:#fefefe">white on white</p>' }, "<p>white on white</p>", "white on white"],
    [{ "text/html": copied.spreadsheet }, "<p>Month Beds</p><p>Jan 3</p>", "Month Beds\nJan 3"],
    [{ "text/html": copied.mail }, "<p>Hi,</p><p></p><p>see below</p>", "Hi,\n\nsee below"],
    [{ "text/plain": "<b>\r\n\r\nc" }, "<p>&lt;b&gt;</p><p></p><p>c</p>", "<b>\n\nc"],
  ] as const) {
    // The paste replaces whatever is there, so the rounds don't depend on each other, and the cut
    // at the end of each leaves one empty paragraph for the next.
    await press(editor, "Control+a");
    await clipboardEvent(editor, "paste", data);
    await bodyOf(editor, block.id).toBe(stored);
    await press(editor, "Control+a");
    expect(await clipboardEvent(editor, "cut")).toBe(plain);
    await bodyOf(editor, block.id).toBe("<p></p>");
  }
  // The pasted scripts and handlers would have raised alerts had they run. One block is left, so
  // nothing that was pasted has become a picture or a text of its own on the slide.
  expect([editor.app.alerts, (await editor.children()).length]).toEqual([[], 1]);
});

it("shows a colleague's words at once, leaves the caret at its word, and undoes only one's own", async () => {
  const block = paragraph("one two");
  const deck = await createDeck(ostrel, [block]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await writeIn(mira, block.id);
  await writeIn(jonas, block.id);
  await press(jonas, "Home");
  // The caret has to be known at position 1, the start of the paragraph, before the letters come.
  // Otherwise they could still be written at the end, where writing began.
  await selectionOf(jonas, block.id).toMatchObject({ index: 1 });
  await jonas.page.keyboard.type("zero ");
  await eventually(() => writing(mira).textContent()).toBe("zero one two");

  const input = await mira.app.context.newCDPSession(mira.page);
  // Composes as an input method does. The two characters are provisional but already stored, and
  // the text inserted next replaces them instead of being added behind them.
  await input.send("Input.imeSetComposition", { text: "さん", selectionStart: 2, selectionEnd: 2 });
  await bodyOf(mira, block.id).toBe("<p>zero one twoさん</p>");
  await input.send("Input.insertText", { text: "三" });
  await eventually(() => writing(jonas).textContent()).toBe("zero one two三");
  // Jonas hasn't moved his caret since "zero ", while the other text has changed behind it. His
  // next letters have to go on in the same place.
  await jonas.page.keyboard.type("& ");
  await eventually(() => writing(mira).textContent()).toBe("zero & one two三");
  // The last word of the text was written by Mira, but the last change by Jonas. Her undo takes
  // back her own and leaves both of his, though they came before and after it.
  await press(mira, "Control+z");
  await bodyOf(jonas, block.id).toBe("<p>zero &amp; one two</p>");

  // Both select everything and then write at the same time, so each replaces words that the other
  // is replacing too. The old words must be gone once, and both new ones must be whole, in either
  // order but the same for both.
  await Promise.all([mira, jonas].map((editor) => press(editor, "Control+a")));
  await Promise.all([mira.page.keyboard.type("apple pie"), jonas.page.keyboard.type("burnt fish")]);
  for (const editor of [mira, jonas])
    await eventually(() => writing(editor).textContent()).toMatch(/^(apple pie burnt fish|burnt fish apple pie)$/);
  await bodyOf(mira, block.id).toBe(await writing(jonas).innerHTML());
  expect([mira.app.errors, jonas.app.errors]).toEqual([[], []]);
});

it("undoes while writing what a colleague had corrected, once they have taken that back and all else is undone", async () => {
  const block = paragraph("Coffee goes up. We are ordering ahead.");
  const deck = await createDeck(ostrel, [block]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await writeIn(mira, block.id);
  // Typed, each would be several steps on a busy machine, which pauses between two letters.
  await mira.page.keyboard.insertText(" Ask Omar.");
  await press(mira, "Control+Home", "Control+Shift+ArrowRight");
  await mira.page.keyboard.insertText("Tea");
  await bodyOf(jonas, block.id).toBe("<p>Tea goes up. We are ordering ahead. Ask Omar.</p>");
  await writeIn(jonas, block.id);
  // From the end of the text, one step to the left passes the full stop, and the selection then
  // takes the word "Omar". This replaces a part of the sentence that Mira has added.
  await press(jonas, "ArrowLeft", "Control+Shift+ArrowLeft");
  await jonas.page.keyboard.insertText("Nadia");
  await bodyOf(mira, block.id).toMatch("Ask Nadia.");
  await press(mira, "Control+z");
  await bodyOf(jonas, block.id).toBe("<p>Coffee goes up. We are ordering ahead. Ask Nadia.</p>");
  // Her first step now holds a word that isn't hers any more. Undoing it would delete the
  // colleague's correction, so it is refused with a message, but the step itself is kept for
  // later.
  await press(mira, "Control+z");
  await mira.page.getByText("That step wasn’t undone").waitFor();
  // With the correction taken back, the sentence is again as she wrote it. The step that was
  // refused now works, and it can be redone and undone like any other.
  await press(jonas, "Control+z");
  await bodyOf(mira, block.id).toMatch("Ask Omar.");
  for (const [keys, left] of [
    ["Control+z", ""],
    ["Control+Shift+z", " Ask Omar."],
    ["Control+z", ""],
  ] as const) {
    await press(mira, keys);
    await bodyOf(jonas, block.id).toBe(`<p>Coffee goes up. We are ordering ahead.${left}</p>`);
  }
  expect([await mira.undoSteps(), mira.app.errors, jonas.app.errors]).toEqual([0, [], []]);
});

it("gives the whole text the size chosen with the caret alone in it, and undoes that between the words written around it", async () => {
  const block = paragraph("one");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.page.keyboard.type(" two");
  await bodyOf(editor, block.id).toBe("<p>one two</p>");
  // No words are selected, so the size is stored on the block and no span appears in the body. It
  // becomes a step of its own between the two pieces of writing.
  await editor.app.dispatch(["text-editor/set-font-size", { fontSize: 2 }]);
  await eventually(() => editor.app.sub("editor/block", block.id)).toMatchObject({ fontSize: 2 });
  await editor.page.keyboard.type(" three");
  await bodyOf(editor, block.id).toBe("<p>one two three</p>");
  const state = async () => {
    const { fontSize, body } = (await editor.app.sub("editor/block", block.id)) as TextBlock;
    return [fontSize, body];
  };
  // Three undos go back in the order of the changes: the later words, the size, the earlier words.
  // The size is undefined afterwards, as it was before, and not 1.
  for (const left of [
    [2, "<p>one two</p>"],
    [undefined, "<p>one two</p>"],
    [undefined, "<p>one</p>"],
  ]) {
    await press(editor, "Control+z");
    await eventually(state).toEqual(left);
  }
});

it("undoes one's word, and not the size that a colleague has chosen for the whole text since", async () => {
  const larger = '<span style="font-size:1.5em">poor</span>';
  const block = text("small-text", [200, 200, 600, 200], "", {
    body: html(`<p>A fifth of what ${larger} people earn</p>`),
  });
  const deck = await createDeck(ostrel, [block]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await writeIn(mira, block.id);
  // Two steps to the right pass "A ", and the selection then takes "fifth" with the space behind
  // it. That is why the typed word ends with a space as well.
  await press(mira, "Control+Home", "ArrowRight", "ArrowRight", "Control+Shift+ArrowRight");
  await mira.page.keyboard.type("third ");
  await bodyOf(jonas, block.id).toMatch("A third");
  await jonas.click(jonas.block(block.id));
  // A typed size goes to the whole text and removes the larger size of the single word. Mira's
  // step is older than that change and knows a body in which the span was still there.
  await jonas.page.getByTestId("inline-editor-font-size-input").fill("50");
  await press(jonas, "Enter");
  await eventually(() => mira.app.sub("editor/block", block.id)).toMatchObject({ fontSize: 1.25 });
  await press(mira, "Control+z");
  // The undo brings back her word alone. Restoring the body as it was before she wrote would also
  // bring back the span around "poor", which the colleague's size has removed.
  await bodyOf(jonas, block.id).toBe("<p>A fifth of what poor people earn</p>");
  expect(await jonas.app.sub("editor/block", block.id)).toMatchObject({ fontSize: 1.25 });
});

it("undoes all that one has written while a colleague has made a word larger, and the larger word too", async () => {
  const headline = text("headline-medium", [200, 200, 1400, 120], "Our largest region now");
  const deck = await createDeck(ostrel, [headline]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await writeIn(mira, headline.id);
  await mira.page.keyboard.type(" that we have learned");
  await writeIn(jonas, headline.id);
  await press(jonas, "Control+Home", "Control+Shift+ArrowRight");
  await jonas.page.getByTestId("text-toolbar").getByRole("button", { name: "Increase" }).click();
  await bodyOf(mira, headline.id).toMatch(/font-size.* learned/);
  // She writes on after the first word has got its span, so her words were added to two different
  // states of the text. They still belong to one piece of writing.
  await mira.page.keyboard.type(" together since spring");
  await bodyOf(jonas, headline.id).toMatch(/font-size.* spring/);
  await press(jonas, "Escape", "Escape", "Control+z");
  await bodyOf(mira, headline.id).toBe("<p>Our largest region now that we have learned together since spring</p>");
  // One undo removes both parts of what she wrote. Jonas has undone his size already, so the
  // headline must be exactly the one that the deck was created with.
  await press(mira, "Escape", "Escape", "Control+z");
  await bodyOf(jonas, headline.id).toBe(headline.body);
});

it("leaves no step behind an undo while writing where a colleague's words have made the letters smaller still", async () => {
  const figure = text("headline-big", [1000, 300, 340, 115], "€4.2m");
  const deck = await createDeck(ostrel, [figure]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await writeIn(mira, figure.id);
  // The box is only 340 wide, so each addition can change the size of the letters as well as the
  // words. Both people's writing thus touches the size, and only the words can be told apart by
  // who wrote them.
  await mira.page.keyboard.type("illion");
  await bodyOf(jonas, figure.id).toBe("<p>€4.2million</p>");
  await writeIn(jonas, figure.id);
  await press(jonas, "Home");
  await jonas.page.keyboard.type("about");
  await bodyOf(mira, figure.id).toBe("<p>about€4.2million</p>");
  await press(mira, "Control+z");
  await bodyOf(jonas, figure.id).toBe("<p>about€4.2m</p>");
  // The undo has removed her letters and left the colleague's. The size that had changed with them
  // may not remain as a step that she could still undo.
  await eventually(() => mira.undoSteps()).toBe(0);
});

it.each([paragraph("The"), tableOf([["The"]])])(
  "lets somebody write on in a $type while a colleague groups it and takes the group apart",
  async (block) => {
    const deck = await createDeck(ostrel, [block, text("paragraph", [200, 900, 900, 52], "Other")]);
    const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
    const words = " first bed is dug on the first Saturday of March, at ten";
    await mira.click(mira.block(block.id), { count: 2 });
    await mira.page.locator("#read-layer .ProseMirror:focus").waitFor();
    await press(mira, "Control+End");
    // Not awaited here, so that the typing goes on during the grouping. It has 56 keys at 80 ms
    // each, about four and a half seconds, in which the block gets into a group, out of it and
    // into one again.
    const written = mira.page.keyboard.type(words, { delay: 80 });
    await jonas.app.dispatch(["editor/select-all"]);
    for (const [index, keys] of ["Control+g", "Control+Shift+g", "Control+g"].entries()) {
      await press(jonas, keys);
      // A group counts as one child of the slide, and the two separate blocks as two, so the
      // expected numbers are 1, 2 and 1. Waiting for Mira's side makes sure that each change
      // reaches her while she is writing.
      await eventually(() => mira.children()).toHaveLength(1 + (index % 2));
    }
    await written;
    // Compares the stored block as a string because the words sit in the body of a text but in a
    // cell of a table. The brackets around them make sure that nothing was added before or after.
    for (const { app } of [mira, jonas])
      await eventually(async () => JSON.stringify(await app.sub("editor/block", block.id))).toContain(`>The${words}<`);
  },
);

it("keeps a text of two as high as its words when one of them undoes, while writing and after it", async () => {
  const [block, below] = [paragraph("one"), text("paragraph", [200, 260, 900, 52], "Below")];
  const deck = await createDeck(ostrel, [block, below]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  // Checks three things that must agree for both people: the lines, the height of the box against
  // the drawn words, and the place of the text below. That one began at 260, which is 8 below the
  // end at 252, so its top has to be 200 + 8 plus the height.
  const shows = async (...lines: readonly string[]) => {
    for (const editor of [mira, jonas])
      await bodyOf(editor, block.id).toBe(lines.map((line) => `<p>${line}</p>`).join(""));
    const height = (await mira.drawnBox(mira.block(block.id).locator(".rich-text")))[3];
    await eventually(async () => (await jonas.box(block.id))?.[3]).toBeCloseTo(height, -0.5);
    await eventually(async () => (await jonas.box(below.id))?.[1]).toBeCloseTo(208 + height, -0.5);
  };
  await writeIn(mira, block.id);
  await press(mira, "Enter", "n", "Escape");
  await shows("one", "n");
  await writeIn(jonas, block.id);
  await press(jonas, "Enter", "x", "Enter", "y");
  await shows("one", "n", "x", "y");
  // Mira's line stands between others by now and was written before them. Her undo takes out that
  // line alone, and the box must shrink by one line rather than go back to the height it had then.
  await press(mira, "Control+z");
  await shows("one", "x", "y");

  await writeIn(mira, block.id);
  await press(mira, "Enter");
  await shows("one", "x", "y", "");
  await press(jonas, "Control+Home", "Enter");
  await shows("", "one", "x", "y", "");
  await press(mira, "Control+z");
  await shows("", "one", "x", "y");
});

it("keeps long points between the lines that part their rows, and brings all back with short ones", async () => {
  const rows = [200, 360, 520].flatMap((top, row) => [
    shape("rectangle", [800, top, 960, 2]),
    text("paragraph", [930, top + 55, 700, 51], `Point ${row}`, { verticalAlign: "center" }),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, rows));
  const boxes = () => Promise.all(rows.map(async ({ id }) => (await editor.box(id)) ?? [0, 0, 0, 0]));
  const atFirst = await boxes();
  // Blocks come in pairs of a line and its text, so the text of a row is at an odd index: row 1 is
  // found at 3.
  const write = async (row: number, words: string) => {
    await writeIn(editor, rows[2 * row + 1]?.id ?? "");
    await press(editor, "Control+a");
    await editor.page.keyboard.insertText(words);
    await press(editor, "Escape", "Escape");
  };
  await write(0, "What we have learned since the autumn ".repeat(4));
  await write(1, "The plan, the people and the money ".repeat(3));
  await eventually(async () => (await boxes())[3]?.[3]).toBeGreaterThan(150);
  const now = await boxes();
  // The distance from the end of each block to the top of the next one, for all neighbours from
  // top to bottom. The smallest must be above 5, so no text touches the line over it or the one
  // under it.
  const gaps = now.slice(1).map(([, top], index) => top - (now[index]?.[1] ?? 0) - (now[index]?.[3] ?? 0));
  expect(Math.min(...gaps)).toBeGreaterThan(5);
  // The long texts are taken back in the reverse order here. "Point" is a little shorter than the
  // first words, but it takes one line just as well, so all boxes must be the same as at first.
  await write(1, "Point");
  await write(0, "Point");
  await eventually(boxes).toEqual(atFirst);
});

it.each(["before", "after"])(
  "keeps names and texts in order when one takes a move back %s a colleague makes a name longer",
  async (order) => {
    const items = [300, 620].flatMap((top) =>
      [300, 1000].flatMap((left) => [
        shape("ellipse", [left - 140, top, 110, 110]),
        text("headline-medium", [left, top, 480, 62], "Workshops"),
        text("paragraph", [left, top + 72, 480, 102], "Two new benches, and a lathe that runs again"),
      ]),
    );
    const deck = await createDeck(ostrel, items);
    const [tomas, leyla] = [await openEditor(ostrel, deck, "tomas"), await openEditor(ostrel, deck, "leyla")];
    const tops = () => Promise.all(items.map(async ({ id }) => (await leyla.box(id))?.[1]));
    const atFirst = await tops();
    await tomas.app.dispatch(["editor/select", { blocks: items.map(({ id }) => id) }]);
    await tomas.drag([560, 330], [0, -55]);
    await eventually(async () => (await tops())[0]).toBeLessThan(260);
    // The move is waited for until the other person sees the first ellipse at 300 again, so that
    // "before" and "after" really describe the order in which both changes were made.
    const undo = async () => {
      await press(tomas, "Control+z");
      await eventually(async () => (await tops())[0]).toBe(300);
    };
    if (order === "before") await undo();
    // A click goes to where the text is drawn, which may be its last place for a moment.
    const name = leyla.block(items[1]?.id ?? "");
    await eventually(async () => Math.round((await leyla.drawnBox(name))[1])).toBe((await tops())[1]);
    await writeIn(leyla, items[1]?.id ?? "");
    await leyla.page.keyboard.insertText(" and the harbour shop");
    await eventually(async () => (await tomas.box(items[1]?.id ?? ""))?.[3]).toBeGreaterThan(100);
    if (order === "after") await undo();
    // Only the text under the longer name is lower than at first: 372 plus one more line of the
    // name gives about 434.5. It is measured from the place it had before the move, in both
    // orders, so the move has left no trace.
    await eventually(tops).toEqual(atFirst.with(2, expect.closeTo(434.5, -0.5)));
    await press(leyla, "Control+a");
    await leyla.page.keyboard.insertText("Workshops");
    await eventually(tops).toEqual(atFirst);
  },
);

it("keeps numbered points in order when one has written without a network, and another beside them", async () => {
  const rows = [140, 350, 560, 770].flatMap((top, row) => [
    shape("rectangle", [820, top, 980, 2]),
    text("headline-medium", [820, top + 30, 90, 62], `${row + 1}`),
    text("headline-small", [930, top + 46, 870, 51], "Name"),
    text("paragraph", [930, top + 110, 870, 51], "Words"),
  ]);
  const deck = await createDeck(ostrel, rows);
  const [leyla, tomas] = [await openEditor(ostrel, deck, "leyla"), await openEditor(ostrel, deck, "tomas")];
  const tops = async (editor: Editor) =>
    (await Promise.all(rows.map(({ id }) => editor.box(id)))).map((box) => box?.[1] ?? 0);
  const atFirst = await tops(leyla);
  const write = (editor: Editor, index: number, words: string) => rewrite(editor, rows[index]?.id ?? "", words);
  await leyla.app.context.setOffline(true);
  await write(leyla, 2, "Doors matter more than wheels, and much more than the snoring next door");
  await write(tomas, 7, "A little quieter changes almost nothing, which is why the carpets in March did not help us");
  await leyla.app.context.setOffline(false);
  // How far each block is expected to go down. The name at index 2 gets a second line of 51, so
  // the words under it move by 51 and end at 352. The next row begins at 350 and goes down by 24
  // to 374. Its own words at 484 then get two lines and end at 586, which moves the rows below by
  // 24 more: 560 becomes 608.
  const ways = [0, 0, 0, 51, 24, 24, 24, 24, ...Array.from({ length: 8 }, () => 48)];
  const lowered = atFirst.map((top, index) => expect.closeTo(top + (ways[index] ?? 0), -0.5));
  for (const editor of [leyla, tomas]) await eventually(() => tops(editor)).toEqual(lowered);
  // Each takes back what they have written, now that both know of the other's change. The rows
  // must add up the two returns and end at their first places in both windows.
  await write(leyla, 2, "Name");
  await write(tomas, 7, "Words");
  for (const editor of [leyla, tomas]) await eventually(() => tops(editor)).toEqual(atFirst);
});

it("finds back to where numbered points lay when one writes, the other deletes the next one, and both undo it", async () => {
  const rows = [339, 546, 753].map((top, row) => [
    text("headline-small", [280, top + 56, 1520, 96], `Point ${row}`, { verticalAlign: "center", fontSize: 1.5 }),
    shape("rectangle", [120, top, 1680, 2]),
    shape("rectangle", [120, top + 49, 110, 110]),
  ]);
  const deck = await createDeck(ostrel, rows.flat());
  const people = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")] as const;
  const [mira, tomas] = people;
  const [one = "", two = ""] = rows.map(([point]) => point?.id);
  const boxes = (editor: Editor) => Promise.all(rows.flat().map(({ id }) => editor.box(id)));
  const atFirst = await boxes(mira);
  // Compares the two editors with each other and not with fixed numbers. Whatever the layout is
  // after a step, both people have to arrive at the same one.
  const isSeen = () => eventually(async () => isEqual(await boxes(mira), await boxes(tomas))).toBe(true);
  const write = async (editor: Editor, id: BlockId) => {
    await writeIn(editor, id);
    // The first words need no other line.
    await editor.page.keyboard.type(" now");
    for (const each of people) await bodyOf(each, id).toContain("now");
    await editor.page.keyboard.insertText(" and more words that take some room because there are so many".repeat(3));
    await press(editor, "Escape", "Escape");
    // The last block of the last row has moved, so the longer point has reached down through all
    // the rows before the next step is made.
    await eventually(async () => (await boxes(mira)).at(-1)).not.toEqual(atFirst.at(-1));
  };
  await write(mira, one);
  await isSeen();
  await tomas.click(tomas.block(two));
  await press(tomas, "Delete");
  await eventually(() => mira.box(two)).toBeUndefined();
  await isSeen();
  for (const editor of people) {
    const steps = await editor.undoSteps();
    await press(editor, "Control+z");
    // Waits for the number of steps to go down, because the boxes alone might not yet show that
    // the undo was done. The first undo removes the long words while the next point is still
    // deleted, and the second brings that point back.
    await eventually(() => editor.undoSteps()).toBeLessThan(steps);
    await isSeen();
  }
  for (const editor of people) await eventually(() => boxes(editor)).toEqual(atFirst);
});

it("finds back to where all lay when two have written in rows at once, but for what one has moved since", async () => {
  const rows = [345, 495, 645, 795].flatMap((top) => [
    shape("rectangle", [1000, top, 800, 2]),
    text("paragraph", [1080, top + 46, 460, 51], "Name", { verticalAlign: "center" }),
    text("headline-small", [1560, top + 37, 240, 70], "8p"),
  ]);
  const deck = await createDeck(ostrel, rows);
  const people = [await openEditor(ostrel, deck, "leyla"), await openEditor(ostrel, deck, "tomas")] as const;
  const [leyla, tomas] = people;
  const tops = async (editor: Editor) =>
    (await Promise.all(rows.map(({ id }) => editor.box(id)))).map((box) => Math.round(box?.[1] ?? 0));
  const atFirst = await tops(leyla);
  const write = (editor: Editor, index: number, words: string) => rewrite(editor, rows[index]?.id ?? "", words);
  const long = "Trees planted, watered and cared for in all the woods";
  // Both write at the same moment, in the second and in the fourth row, so neither has seen the
  // other's push when making room for their own words.
  await Promise.all([write(leyla, 4, long), write(tomas, 10, long)]);
  for (const editor of people)
    await eventually(async () => (await tops(editor)).at(-1)).toBeGreaterThan(atFirst.at(-1) ?? 0);
  // One person shortens both names, including the one that the other has lengthened. Giving the
  // room back may therefore not depend on who has needed it.
  await write(tomas, 10, "Name");
  await write(tomas, 4, "Name");
  for (const editor of people) await eventually(() => tops(editor)).toEqual(atFirst);

  await leyla.click(leyla.block(rows[2]?.id ?? ""));
  // Moves a price in the first row by hand, above the rows that are written in afterwards. From
  // now on this is its place, and the comparison changes from the first layout to the one measured
  // here.
  await press(leyla, "Shift+ArrowUp", "Escape");
  const moved = await tops(leyla);
  expect(moved).not.toEqual(atFirst);
  await eventually(() => tops(tomas)).toEqual(moved);
  await write(tomas, 4, long);
  await write(tomas, 4, "Name");
  for (const editor of people) await eventually(() => tops(editor)).toEqual(moved);
});

it.each([
  ["upper", 0],
  ["lower", 1],
] as const)(
  "lets who opens the deck later bring back what two have pushed in the same moment, with the %s words stored last",
  async (_, last) => {
    const column = [
      text("headline-medium", [200, 240, 600, 62], "Lunch"),
      text("paragraph", [200, 330, 600, 51], "Leeks"),
      text("paragraph", [200, 410, 600, 51], "Bread"),
    ];
    const deck = await createDeck(ostrel, column);
    const people = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")] as const;
    const tops = (editor: Editor) => Promise.all(column.map(async ({ id }) => (await editor.box(id))?.[1] ?? 0));
    const write = (editor: Editor, index: number, words: string) => rewrite(editor, column[index]?.id ?? "", words);
    const atFirst = await tops(people[0]);
    // The one whose words are to be stored last writes first, but the saving is held back. The
    // other then writes and is saved at once, so neither layout takes the other's longer words
    // into account.
    const release = await holdPushes(people[last]);
    const long = "We buy on the day, so all changes when the market does";
    // Each person writes in the text that has their own index: the first in the headline, the
    // second in the words below it.
    for (const index of [last, 1 - last] as const) await write(people[index] as Editor, index, long);
    release();
    for (const editor of people) for (const { id } of column.slice(0, 2)) await bodyOf(editor, id).toContain(long);

    // The third person opens the deck only now and has seen none of the changes happen. Everything
    // needed to bring the column back has to be found in the stored deck. The last comparison
    // allows for less than 5 units, half of 10.
    const tomas = await openEditor(ostrel, deck, "tomas");
    await write(tomas, 1, "Leeks");
    await write(tomas, 0, "Lunch");
    await eventually(() => tops(tomas)).toEqual(atFirst.map((top) => expect.closeTo(top, -1)));
  },
);

it("sets a list smaller that has no room on the slide for what two people have added", async () => {
  const lines = (...words: readonly string[]) => `<ol>${words.map((one) => `<li><p>${one}</p></li>`).join("")}</ol>`;
  // Six items in 307 units are about 51 each. With two more from each person there are ten, which
  // would need some 512 and end at 1092, beyond the edge of the slide at 1080. The list can't stay
  // at its size.
  const list = text("headline-small", [200, 580, 1400, 307], lines(..."ABCDEF"));
  const deck = await createDeck(ostrel, [list]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const release = await holdPushes(jonas);
  for (const [editor, word] of [
    [jonas, "J"],
    [mira, "M"],
  ] as const) {
    await writeIn(editor, list.id);
    await press(editor, "Enter", word, "Enter", word, "Escape", "Escape");
  }
  release();
  for (const editor of [mira, jonas]) {
    // Counts the items that were added, two with J and two with M, to know that both people's
    // lines have come together. Only from then on does the height say anything.
    await eventually(async () => [...(await editor.block(list.id).innerText()).matchAll(/[JM]/g)].length).toBe(4);
    await eventually(async () => {
      const [, top = 0, , height = 0] = (await editor.box(list.id)) ?? [];
      return top + height;
    }).toBeLessThan(1040);
  }
});

it("sets all values smaller when one gets longer in rows that a colleague's headline has pushed to the slide's foot", async () => {
  const headline = text("headline-medium", [1160, 110, 640, 95], "A pier");
  const rows = [724, 806, 888].flatMap((top) => [
    shape("rectangle", [1160, top, 640, 2]),
    text("small-text", [1160, top + 23, 170, 42], "Client", { verticalAlign: "center" }),
    text("small-text", [1340, top + 23, 460, 42], "Orra", { verticalAlign: "center", textAlign: "right" }),
  ]);
  const deck = await createDeck(ostrel, [headline, ...rows]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  // The right-aligned texts form a column of values, the rest are the lines and the names on the
  // left. The two groups are told apart because one is expected to get smaller and the other to
  // stay where it is.
  const values = rows.filter(({ textAlign }) => textAlign === "right");
  const others = rows.filter((one) => !values.includes(one));
  const boxes = (editor: Editor, blocks = rows) => Promise.all(blocks.map(({ id }) => editor.box(id)));
  const atFirst = await boxes(mira);
  const write = (words: string) => rewrite(jonas, values[0]?.id ?? "", words);
  await rewrite(mira, headline.id, "A pier where passengers wait over the water ".repeat(6));
  // The last block began at 911, so the rows are now close to the foot of the slide. Another line
  // in one of the values finds no room below, which is what makes the size change.
  await eventually(async () => (await boxes(jonas)).at(-1)?.[1]).toBeGreaterThan(980);
  const lowered = await boxes(jonas, others);
  await write("Vesper Line and the whole town of Orra");
  // Words that have met a colleague's get their room anew.
  await jonas.app.dispatch(["editor/settled"]);
  const sizes = values.map(async ({ id }) => ((await jonas.app.sub("editor/block", id)) as TextBlock).fontSize);
  // A set of one entry says that all values have the same size, and that entry must be a number:
  // had none of them been made smaller, it would be undefined.
  expect([...new Set(await Promise.all(sizes))]).toEqual([expect.any(Number)]);
  for (const editor of [jonas, mira]) await eventually(() => boxes(editor, others)).toEqual(lowered);
  await write("Orra");
  await rewrite(mira, headline.id, "A pier");
  for (const editor of [jonas, mira]) await eventually(() => boxes(editor)).toEqual(atFirst);
});

it("lets rows come back together though somebody has put a text among them that lies on a line there", async () => {
  const rows = [200, 360, 520].flatMap((top, row) => [
    shape("rectangle", [800, top, 960, 2]),
    text("paragraph", [830, top + 55, 60, 51], `${row + 1}`),
    text("paragraph", [930, top + 55, 500, 51], "Point", { verticalAlign: "center" }),
  ]);
  const deck = await createDeck(ostrel, rows);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const [point, second] = [rows[2]?.id ?? "", rows[5]?.id ?? ""];
  const tops = async (editor: Editor) =>
    (await Promise.all(rows.map(({ id }) => editor.box(id)))).map((box) => box?.[1]);
  const atFirst = await tops(mira);
  const write = async (words: string) => {
    await writeIn(mira, point);
    await press(mira, "Control+a");
    await mira.page.keyboard.insertText(words);
    await press(mira, "Escape", "Escape");
  };
  await write("What we have learned since the autumn ".repeat(4));
  await eventually(async () => (await tops(tomas))[3]).toBeGreaterThan(380);
  const [left = 0, top = 0] = (await tomas.box(second)) ?? [];
  // Takes the text in the second row, near its left top corner, to the right and 75 units down,
  // into a place where one of the lines runs once the rows come back up.
  await tomas.drag([left + 30, top + 25], [250, 75]);
  await eventually(async () => (await tops(mira))[5]).toBeGreaterThan(top + 50);
  await write("Point");
  // Everything except the text that was dragged, at index 5, must be in its first place. A text
  // that now lies across a line may not keep the rows apart.
  await eventually(async () => (await tops(mira)).toSpliced(5, 1)).toEqual(atFirst.toSpliced(5, 1));
  // The move is undone after the rows have come back. The text must land in the row's first place
  // and not in the lowered one from which it was dragged.
  await press(tomas, "Control+z");
  for (const editor of [mira, tomas]) await eventually(() => tops(editor)).toEqual(atFirst);
});

it("sets a longer price smaller rather than let it cross the line below it on its card", async () => {
  const card = shape("rectangle", [200, 200, 560, 700]);
  const price = text("headline-big", [240, 400, 480, 115], "€29");
  const line = shape("rectangle", [240, 600, 480, 2]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card, price, line]));
  await writeIn(editor, price.id);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("€4.50 per child");
  const height = async () => (await editor.box(price.id))?.[3] ?? 0;
  await eventually(height).toBeGreaterThan(130);
  // From the top of the price at 400 to the line at 600 there are 200 units. Two lines in full
  // size would need about 230, so a height between 130 and 200 means two lines in smaller letters.
  expect(await height()).toBeLessThanOrEqual(200);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("€29");
  await eventually(() => editor.box(price.id)).toEqual([240, 400, 480, 115]);
});

it("makes room for a name's second line on a card beside another one, and takes it back", async () => {
  const offers = [120, 693].flatMap((left) => [
    shape("rectangle", [left, 340, 533, 620]),
    text("headline-medium", [left + 48, 388, 437, 62], "Medium"),
    text("headline-big", [left + 48, 500, 437, 115], "€29"),
  ]);
  // Skips the three blocks of the first card and the frame of the second, which leaves the name
  // and the price on the second card.
  const [, , , , name, price] = offers;
  const editor = await openEditor(ostrel, await createDeck(ostrel, offers));
  const topOfPrice = async () => (await editor.box(price?.id ?? ""))?.[1];
  await writeIn(editor, name?.id ?? "");
  await editor.page.keyboard.insertText(" cabin for four guests");
  // The price began at 500. A second line of the name takes 62 more units, and the price has to go
  // down by about as much, though another card of the same build stands beside this one.
  await eventually(topOfPrice).toBeGreaterThan(555);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("Medium");
  await eventually(topOfPrice).toBe(500);
});

it("lets a row of hills along the slide's edge go down together for a title that has grown up to the slide's margin", async () => {
  // The words stand at the bottom of their box, so the figure first grows upwards, up to the
  // margin at the top of the slide. Only what is still missing then is taken from the hills below.
  const figure = text("headline-big", [560, 485, 800, 115], "50,000", { verticalAlign: "bottom" });
  const hills = [0, 480, 960, 1440].map((left) => shape("ellipse", [left, 800, 480, 280]));
  const editor = await openEditor(ostrel, await createDeck(ostrel, [figure, ...hills]));
  const tops = () => Promise.all(hills.map(async ({ id }) => (await editor.box(id))?.[1] ?? 0));
  await writeIn(editor, figure.id);
  await editor.page.keyboard.insertText(
    " bicycles that we have mended in the last eighteen months, and a few others that we found",
  );
  await eventually(async () => Math.max(...(await tops()))).toBeGreaterThan(800);
  // All four have the same top, so none of them stays behind, even where the figure is not above
  // it: it spans 560 to 1360, and the first hill ends at 480. They reach the edge at 1080 already,
  // so going down takes them beyond it.
  expect(new Set(await tops()).size).toBe(1);
  expect((await editor.box(figure.id))?.[1]).toBeGreaterThanOrEqual(110);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("50,000");
  await eventually(tops).toEqual([800, 800, 800, 800]);
});

it("leaves a label its second line, for which a bar makes way, when only one of two who write in it undoes", async () => {
  const label = text("paragraph", [200, 300, 560, 51], "Boarded in a minute");
  const bar = shape("rectangle", [200, 358, 1500, 60]);
  const deck = await createDeck(ostrel, [label, bar]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  for (const editor of [mira, jonas]) await writeIn(editor, label.id);
  await press(jonas, "Home");
  await Promise.all([
    mira.page.keyboard.type(" that one writes", { delay: 60 }),
    jonas.page.keyboard.type(" when there is time", { delay: 60 }),
  ]);
  // Whoever types slowly has several steps.
  await eventually(async () => {
    // Presses within the poll, once for each attempt, until the last of Mira's letters is gone. It
    // stops as soon as only the other person's words are left, so it can't go on to undo anything
    // else.
    await press(mira, "Control+z");
    return writing(jonas).textContent();
  }).toBe(" when there is timeBoarded in a minute");
  for (const editor of [mira, jonas]) {
    // What Jonas has put in front still needs the second line. Mira's undo may not give that
    // line's room back, though it was made while she was writing too; only his own undo lets the
    // bar return to 358.
    await eventually(() => editor.box(label.id)).toEqual([200, 300, 560, 102]);
    await eventually(async () => (await editor.box(bar.id))?.[1]).toBeGreaterThan(402);
  }
  await press(jonas, "Control+z");
  for (const editor of [mira, jonas]) await eventually(() => editor.box(bar.id)).toEqual([200, 358, 1500, 60]);
});

/**
 * Long enough for several lines in each of the texts that it is written into.
 */
const LONG = "Ship the warehouse link before the end of this year or of the next one, in all of the towns";

it.each<[string, readonly [AppEvent[0], object], readonly [AppEvent[0], object]]>([
  [
    "one makes narrower, and the other gives larger letters",
    ["editor/set-layout", { width: 400 }],
    ["editor/set-attributes", { textStyle: "headline-big" }],
  ],
  [
    "one writes in, and the other makes narrower",
    ["editor/set-attributes", { body: html(`<p>${LONG}</p>`) }],
    ["editor/set-layout", { width: 320 }],
  ],
  ["one makes narrower, and the other moves", ["editor/set-layout", { width: 400 }], ["editor/set-layout", { y: 700 }]],
])("brings a text back, with what is below it, that %s, when both undo", async (_, ...changes) => {
  const heading = text("headline-small", [700, 626, 520, 51], "Ship the warehouse link");
  const below = text("paragraph", [700, 698, 520, 102], "Forty customers are waiting. Goal: live by November.");
  const deck = await createDeck(ostrel, [heading, below, text("small-text", [120, 1000, 800, 33], "Harbour Lane")]);
  const people = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")] as const;
  const shown = async ({ app }: Editor) => {
    const texts = ((await app.sub("editor/current-slide"))?.children ?? []) as readonly TextBlock[];
    return texts.map(({ frame, fontSize }) => [fontSize, roundTo(rectToUnits(frame), 0)]);
  };
  const atFirst = await shown(people[0]);
  // Makes a change and waits twice: until it shows in the editor where it was made, and until each
  // person has the same layout. The next change thus builds on a state that both know.
  const changeBy = async (editor: Editor, change: () => Promise<unknown>) => {
    const before = await shown(editor);
    await change();
    await eventually(() => shown(editor)).not.toEqual(before);
    for (const each of people) await eventually(() => shown(each)).toEqual(await shown(editor));
  };
  // The first change is made by the first person and the second by the other, both on the heading.
  // The text below only makes way.
  for (const [index, [name, given]] of changes.entries()) {
    const editor = people[index] ?? people[0];
    await changeBy(editor, () => editor.app.dispatch([name, [heading.id], given] as AppEvent));
  }
  // The undos come in the same order as the changes and not in reverse. The earlier change is
  // taken back while the later one still stands on top of it, and the heading must be as at first
  // after both.
  for (const editor of people) await changeBy(editor, () => press(editor, "Control+z"));
  expect(await shown(people[0])).toEqual(atFirst);
});

it("keeps words on their cards when two have made them go down, and take it back in any order", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const rows = [200, 400, 600].map((top) => [
    shape("rectangle", [200, top, 700, 140]),
    text("paragraph", [230, top + 40, 300, 52], "Some words"),
  ]) as readonly (readonly [ReturnType<typeof shape>, TextBlock])[];
  const deck = await createDeck(ostrel, [title, ...rows.flat()]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const top = async (editor: Editor, { id }: { id: BlockId }) => Math.round((await editor.box(id))?.[1] ?? 0);
  const tops = (editor: Editor) => Promise.all(rows.flat().map((one) => top(editor, one)));
  // Leaves the text and clears the selection before the keys, so that they apply to the deck and
  // not to the words. The expected tops are in the order card, words, card, words, and have to
  // hold for both people.
  const undo = async (editor: Editor, keys: string, expected: readonly number[]) => {
    await press(editor, "Escape", "Escape", keys);
    for (const each of [mira, tomas]) await eventually(() => tops(each)).toEqual(expected);
  };
  const atFirst = await tops(mira);
  await writeIn(mira, title.id);
  await mira.page.keyboard.type(" for all");
  // The title gets a second line, which moves every card together with its words by the same 88
  // units.
  const lowered = atFirst.map((y) => y + 88);
  await eventually(() => tops(tomas)).toEqual(lowered);
  await writeIn(tomas, rows[0]?.[1].id ?? "");
  await tomas.page.keyboard.type(
    " that need so many lines that they reach the next ones, though they are set in letters that are as small as one can still read them from the last row of chairs in this hall, and no smaller",
  );
  await eventually(async () => (await tops(mira))[3]).toBeGreaterThan(lowered[3] ?? 0);
  // The long words run out of the first card and reach the words on the second one. Those, at
  // index 3, go down by this much in addition to the 88.
  const way = ((await tops(mira))[3] ?? 0) - (lowered[3] ?? 0);

  // Mira's undo takes the 88 from all and leaves the additional way, since the words that caused
  // it are still there. After the other undo her step can be redone and undone as if his had not
  // been between them.
  await undo(mira, "Control+z", atFirst.with(3, (atFirst[3] ?? 0) + way));
  await undo(tomas, "Control+z", atFirst);
  await undo(mira, "Control+Shift+z", lowered);
  await undo(mira, "Control+z", atFirst);
});

it("leaves what a colleague's headline has pushed down where it is when one writes on a card there", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const note = text("paragraph", [200, 160, 700, 52], "Those who are sure");
  const card = shape("rectangle", [200, 300, 700, 240]);
  const words = text("paragraph", [230, 330, 300, 52], "Some words");
  const deck = await createDeck(ostrel, [title, note, card, words]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const tops = () => Promise.all([note, card, words].map(async ({ id }) => Math.round((await mira.box(id))?.[1] ?? 0)));
  const height = async ({ id }: TextBlock) => (await mira.box(id))?.[3];
  await writeIn(mira, note.id);
  await mira.page.keyboard.type(" stand at the window, all the others at the door, and nobody between");
  // The note has made room for its own second line before the title is touched, so there are two
  // reasons for the later positions: one's own words and the colleague's headline.
  await eventually(() => height(note)).toBeGreaterThan(100);
  await press(mira, "Escape", "Escape");
  await writeIn(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  await eventually(async () => (await tops())[0]).toBeGreaterThan(250);
  const pushed = await tops();
  await writeIn(mira, words.id);
  await mira.page.keyboard.type(" that nobody can see");
  await eventually(() => height(words)).toBeGreaterThan(100);
  // The words on the card get another line, for which the card has room. Making that room may not
  // be taken as an occasion to lay out anew what the headline has pushed down.
  expect(await tops()).toEqual(pushed);
});

it("lowers cards that have come up since when a headline gets its longer words back", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const card = shape("rectangle", [200, 200, 700, 140]);
  const words = text("paragraph", [230, 240, 300, 52], "Some words");
  const deck = await createDeck(ostrel, [title, card, words]);
  const mira = await openEditor(ostrel, deck);
  const box = async ({ id }: { id: BlockId }) => (await mira.box(id)) ?? [0, 0, 0, 0];
  // Tells whether the title's end lies more than one unit below the top of the card, that is,
  // whether the words would run into it.
  const isOnCard = async () => {
    const [, top, , height] = await box(title);
    return top + height > (await box(card))[1] + 1;
  };
  await writeIn(mira, title.id);
  await mira.page.keyboard.type(" for all");
  await eventually(async () => (await box(card))[1]).toBeGreaterThan(250);
  await press(mira, "Escape", "Escape");
  const tomas = await openEditor(ostrel, deck, "tomas");
  await writeIn(tomas, title.id);
  await press(tomas, "Control+a", ..."Votes", "Escape", "Escape");
  await eventually(async () => (await box(title))[3]).toBeLessThan(130);
  await writeIn(mira, words.id);
  await mira.page.keyboard.type(" that need so many lines");
  await eventually(async () => (await box(card))[1]).toBeLessThan(250);
  // The title gets its second line back by an undo, but the card has come up since and stands
  // higher than when that line was first written. The undo has to make room from the present state
  // and can't rely on the earlier one.
  await press(tomas, "Control+z");
  await eventually(async () => (await box(title))[3]).toBeGreaterThan(150);
  await eventually(isOnCard).toBe(false);
});

it("keeps the letters that somebody has chosen when a colleague writes on in that text", async () => {
  const name = text("headline-medium", [200, 200, 900, 62], "Coffee");
  const deck = await createDeck(ostrel, [name]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const stored = ({ app }: Editor) => eventually(() => app.sub("editor/block", name.id));
  await mira.app.dispatch(["editor/set-attributes", [name.id], { fontSize: 0.9 }]);
  await stored(tomas).toMatchObject({ fontSize: 0.9 });
  await writeIn(tomas, name.id);
  await press(tomas, ..." at");
  await stored(mira).toMatchObject({ body: "<p>Coffee at</p>" });
  // The size chosen by one person has to survive the other's writing in two goes, with a save
  // between them. It is a choice and not a result of missing room.
  await press(tomas, ..." eight", "Escape", "Escape");
  await stored(mira).toMatchObject({ fontSize: 0.9, body: "<p>Coffee at eight</p>" });
  await press(mira, "Control+z");
  // The undo takes back the size only, and the words stay. The expected block has no size at all,
  // and the frame is left open, since it depends on how the longer words are laid out.
  await stored(tomas).toEqual({ ...name, body: "<p>Coffee at eight</p>", frame: expect.anything() });
});

it("writes the rest of an address nowhere when a colleague takes the words that it is for", async () => {
  const block = paragraph("Our plan");
  const deck = await createDeck(ostrel, [block]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const field = mira.page.getByRole("textbox", { name: "Link" });
  await writeIn(mira, block.id);
  await press(mira, "Control+Shift+ArrowLeft", "Control+k");
  // Half an address is in the field when the colleague replaces the linked words. The field has to
  // close by itself, as there is nothing left that it could apply to.
  await field.pressSequentially("exam");
  await writeIn(tomas, block.id);
  await press(tomas, "Control+a", ..."Lunch");
  await field.waitFor({ state: "detached" });
  await bodyOf(mira, block.id).toBe("<p>Lunch</p>");
  // She writes on without noticing. These keys may go neither into the new words nor into a link,
  // and the Enter that follows may not begin a new line. The "!" typed by the other person shows
  // that the text is still in order for both.
  await press(mira, ..."ple.org");
  // Longer than somebody who writes on without looking up would wait.
  await mira.page.waitForTimeout(1600);
  await press(mira, "Enter");
  await press(tomas, "!");
  await bodyOf(mira, block.id).toBe("<p>Lunch!</p>");
  await bodyOf(tomas, block.id).toBe("<p>Lunch!</p>");
});

it("leaves the words below a name as they are when it gets larger after a colleague has written in it", async () => {
  const card = shape("rectangle", [200, 200, 400, 330]);
  const name = text("headline-medium", [230, 230, 340, 62], "Yuna");
  const words = text("paragraph", [230, 300, 340, 104], "Your lead. You meet on Tuesdays");
  const deck = await createDeck(ostrel, [card, name, words]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const stored = ({ app }: Editor, { id }: TextBlock) => eventually(() => app.sub("editor/block", id));
  await writeIn(tomas, name.id);
  await press(tomas, "Control+a", ..."Ms Lindqvist, music", "Escape", "Escape");
  await stored(mira, name).toMatchObject({ body: "<p>Ms Lindqvist, music</p>" });
  // The name gets larger twice after the colleague's longer words have come in. Each step waits
  // until the other person has it, so the room is made anew each time and from both people's
  // changes.
  for (const fontSize of [1.6, 2]) {
    await mira.app.dispatch(["editor/set-attributes", [name.id], { fontSize }]);
    await stored(tomas, name).toMatchObject({ fontSize });
  }
  // The text below may go down or the card may fill up, but its letters keep their size: no size
  // may have been stored for it.
  await stored(tomas, words).not.toHaveProperty("fontSize");
});

it("makes room for a colleague's lines when a text gets its old width back", async () => {
  const name = text("headline-medium", [200, 200, 360, 62], "Yuna");
  const below = text("paragraph", [200, 270, 360, 52], "Your lead");
  const deck = await createDeck(ostrel, [name, below]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const box = async ({ id }: { id: BlockId }) => (await tomas.box(id)) ?? [0, 0, 0, 0];
  await mira.app.dispatch(["editor/select", { blocks: [name.id] }]);
  await mira.drag(mira.handle("right"), [-20, 0]);
  await eventually(async () => (await box(name))[2]).toBeLessThan(350);
  // The colleague writes while the box is narrower. His words take two lines there, and the lines
  // are laid out for a width that the undo then changes.
  await writeIn(tomas, name.id);
  await press(tomas, "Control+a", ..."Ms Lindqvist, music", "Escape", "Escape");
  await eventually(async () => (await mira.box(name.id))?.[3]).toBeGreaterThan(100);
  await press(mira, "Control+z");
  await eventually(async () => (await box(name))[2]).toBe(360);
  // The undo restores the width of 360 but not the height of 62 that went with it, because the
  // words are others now. The text below has to stay clear of the higher box.
  await eventually(async () => (await box(name))[3]).toBeGreaterThan(100);
  const [, top, , height] = await box(name);
  expect((await box(below))[1]).toBeGreaterThanOrEqual(top + height);
});

it("undoes and redoes a move of what has only made way for a colleague's headline since", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const cards = [200, 600].map((left) => shape("rectangle", [left, 200, 300, 140]));
  const deck = await createDeck(ostrel, [title, ...cards]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const topsFor = (editor: Editor) =>
    Promise.all(cards.map(async ({ id }) => Math.round((await editor.box(id))?.[1] ?? 0)));
  const tops = () => topsFor(tomas);
  await mira.click([700, 300]);
  await press(mira, "Shift+ArrowDown");
  await eventually(async () => (await tops())[1]).toBeGreaterThan(200);
  const [, lower = 0] = await tops();
  await writeIn(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  // The moved card has two reasons for its place: the move by hand and the 88 units for the
  // headline. They add up, and each has to be taken back by itself.
  await eventually(() => topsFor(mira)).toEqual([288, lower + 88]);
  await press(mira, "Control+z");
  // The undo removes the move only. The card goes to 288, level with the other one, and not to 200
  // where it was when the move was made, as the headline still needs the room.
  await eventually(tops).toEqual([288, 288]);
  await press(tomas, "Control+a", ..."Votes");
  await eventually(() => topsFor(mira)).toEqual([200, 200]);
  await press(mira, "Control+Shift+z");
  // Redone when the headline is short, the move leads to the place it led to the first time,
  // without the 88.
  await eventually(tops).toEqual([200, lower]);
  // Moved while it makes way, taken back when it needn't any more.
  await press(mira, "Control+z");
  await eventually(tops).toEqual([200, 200]);
  await press(tomas, "Control+a", ..."Three votes for all");
  await eventually(() => topsFor(mira)).toEqual([288, 288]);
  await press(mira, "Shift+ArrowDown");
  await eventually(async () => (await tops())[1]).toBeGreaterThan(288);
  await press(tomas, "Control+a", ..."Votes");
  await eventually(async () => (await topsFor(mira))[0]).toBe(200);
  await press(mira, "Control+z");
  await eventually(tops).toEqual([200, 200]);
});

it("brings a card back as it was, with the words on it, when both undo its move and a longer headline", async () => {
  const title = text("headline-big", [120, 110, 1680, 115], "One box, paid for twice");
  const cards = [120, 692, 1264].flatMap((left) => [
    shape("rectangle", [left, 340, 536, 620]),
    text("headline-small", [left + 48, 680, 448, 56], "We rescue servers"),
    text("paragraph", [left + 48, 752, 448, 98], "Bought by weight"),
  ]);
  const deck = await createDeck(ostrel, [title, ...cards]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const boxes = (editor: Editor) => Promise.all([title, ...cards].map(({ id }) => editor.box(id)));
  const atFirst = await boxes(mira);
  const changeBy = async (editor: Editor, change: () => Promise<unknown>) => {
    const before = await boxes(editor);
    await change();
    await eventually(() => boxes(editor)).not.toEqual(before);
    for (const each of [mira, tomas]) await eventually(() => boxes(each)).toEqual(await boxes(editor));
  };
  // Moves the first card with its two texts, while the other two cards stay. Undoing must bring
  // all three back together.
  const move = async () => {
    await mira.app.dispatch(["editor/select", { blocks: cards.slice(0, 3).map(({ id }) => id) }]);
    await press(mira, "Shift+ArrowUp");
  };
  const changes: readonly [Editor, () => Promise<unknown>][] = [
    [mira, move],
    [tomas, () => rewrite(tomas, cards[1]?.id ?? "", "We rescue servers from the scrapyard")],
    [mira, move],
    [tomas, () => rewrite(tomas, title.id, "One box, paid for twice, and still warm in every cellar of the town")],
  ];
  for (const [editor, change] of changes) {
    await changeBy(editor, change);
    // Mira's moves are only the first half of a round. What follows is done after each of the
    // longer texts, when both have made one change.
    if (editor === mira) continue;
    const changed = await boxes(mira);
    // The one who moved the card undoes first, although her change is the older one. The redo then
    // goes in the other order, and the last undo in that order too, so each change is taken back
    // once below and once on top of the other.
    for (const each of [mira, tomas]) await changeBy(each, () => press(each, "Control+z"));
    expect(await boxes(mira)).toEqual(atFirst);
    for (const each of [tomas, mira]) await changeBy(each, () => press(each, "Control+Shift+z"));
    expect(await boxes(mira)).toEqual(changed);
    // Ends the round in the first layout, which the next move and the next headline start from.
    for (const each of [tomas, mira]) await changeBy(each, () => press(each, "Control+z"));
    expect(await boxes(mira)).toEqual(atFirst);
  }
});

it.each<[string, (editor: Editor) => Promise<void>]>([
  ["gets shorter", (editor) => press(editor, "Control+a", ..."Votes")],
  ["is undone", (editor) => press(editor, "Escape", "Control+z")],
])(
  "brings a card back beside those that a colleague's headline has moved, and up with them when that %s",
  async (_, takeBack) => {
    // The title ends at 135 and the cards begin at 200. A second line of 115 would reach 250, so
    // both cards have to go down, in this case to 288.
    const title = text("headline-big", [200, 20, 700, 115], "Three votes");
    const cards = [200, 600].map((left) => shape("rectangle", [left, 200, 300, 140]));
    const deck = await createDeck(ostrel, [title, ...cards]);
    const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
    const tops = () => Promise.all(cards.map(async ({ id }) => (await tomas.box(id))?.[1]));
    await mira.click([700, 300]);
    await press(mira, "Delete");
    await eventually(tops).toEqual([200, undefined]);
    await writeIn(tomas, title.id);
    await tomas.page.keyboard.type(" for all");
    await eventually(async () => (await mira.box(cards[0]?.id ?? ""))?.[1]).toBe(288);
    await press(mira, "Control+z");
    // The deleted card was at 200 and has never made way itself. It has to come back at 288 in
    // line with its neighbour and be remembered as lowered, or it would be left behind when the
    // headline gets short again.
    await eventually(tops).toEqual([288, 288]);
    await takeBack(tomas);
    await eventually(tops).toEqual([200, 200]);
  },
);

it("brings texts back beside the others when a colleague's headline has moved these since they were deleted", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const rows = [180, 260, 340].map((top) => text("paragraph", [200, top, 600, 52], "Same room"));
  const deck = await createDeck(ostrel, [title, ...rows]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  // Leaves out the title, the first child, and gives the tops as the slide is resolved, in units
  // of 1080. A deleted row is missing from the list, so the length shows the deletion too.
  const tops = async ({ app }: Editor) => {
    const slide = await app.sub("slide/resolved", deck.slideIds[0] ?? "");
    return slide?.children.slice(1).map(({ frame }) => Math.round(frame.yStart * 1080));
  };
  await writeIn(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  await eventually(async () => (await tops(mira))?.[0]).toBeGreaterThan(200);
  const lowered = await tops(mira);
  // The rows have gone down, so the press goes to the measured place of the second one plus 26,
  // the middle of its 52 units.
  await mira.click([300, (lowered?.[1] ?? 0) + 26]);
  await press(mira, "Delete");
  await eventually(() => tops(tomas)).toHaveLength(2);
  await press(tomas, "Control+a", ..."Votes");
  await eventually(() => tops(mira)).toEqual([180, 340]);
  // Deleted while it was lowered, brought back when nothing needs to be low. The row must return
  // to 260, the place between its neighbours, and not to the one it had at the moment it was
  // deleted.
  await press(mira, "Control+z");
  await eventually(() => tops(tomas)).toEqual([180, 260, 340]);
});

it("keeps a row level when a colleague deletes the headline that has moved it, and its writer undoes the words", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const row = [200, 600].flatMap((left) => [
    shape("rectangle", [left, 200, 300, 4]),
    text("paragraph", [left, 240, 300, 52], "Same room"),
  ]);
  const deck = await createDeck(ostrel, [...row, title]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  // The order is line and text on the left, line and text on the right, then the title. A block
  // that has been deleted has no box and counts as 0, which the expected lists below use.
  const tops = (editor: Editor) =>
    Promise.all([...row, title].map(async ({ id }) => Math.round((await editor.box(id))?.[1] ?? 0)));
  const expectTops = async (...expected: readonly number[]) => {
    for (const each of [mira, tomas]) await eventually(() => tops(each)).toEqual(expected);
  };
  await tomas.click([650, 266]);
  await press(tomas, "Delete");
  await expectTops(200, 240, 200, 0, 20);
  await writeIn(mira, title.id);
  await press(mira, "End", ..." for all", "Escape", "Escape");
  await expectTops(288, 328, 288, 0, 20);
  await press(tomas, "Control+z");
  // The text on the right was deleted at 240 and comes back at 328, with the 88 that the others
  // have gone down in the meantime.
  await expectTops(288, 328, 288, 328, 20);
  await press(tomas, "Escape");
  await tomas.click([300, 80]);
  // With the title gone, nothing needs the room any more, and the row goes back up. The title
  // itself is the 0 at the end.
  await press(tomas, "Delete");
  await expectTops(200, 240, 200, 240, 0);
  // The words she would undo are in a block that doesn't exist now, so the step is refused with a
  // message. It has to remain available, as the same key works once the title is back.
  await press(mira, "Control+z");
  await mira.page.getByText("That step wasn’t undone").waitFor();
  await press(tomas, "Control+z");
  // Undoing the deletion brings back the long title, and the row has to make way for it again by
  // the same 88 units, including the text that was deleted and restored before.
  await expectTops(288, 328, 288, 328, 20);
  await press(mira, "Control+z");
  await expectTops(200, 240, 200, 240, 20);
});

it("pastes the words of a copied text into the notes, and nothing onto the slide", async () => {
  const block = text("paragraph", [200, 800, 900, 52], '<p style="color:red">Night <b>trains</b></p><p>run</p>');
  const deck = await createDeck(ostrel, [block]);
  const editor = await openEditor(ostrel, deck);
  await editor.click(editor.block(block.id));
  await press(editor, "Control+c");
  await editor.app.dispatch(["option-panels/open", "speaker-notes"]);
  await editor.page.getByTestId("speaker-notes-editor").getByRole("textbox").click();
  await press(editor, "Control+v");
  const slide = async () => (await deck.writer.snapshot(deck.documentId)).data.entities[deck.slideIds[0] ?? ""];
  // Colour and bold are dropped and the two paragraphs are kept, so the notes take the words and
  // their lines. The slide still has its one child: the copied block was not pasted a second time.
  await eventually(slide).toMatchObject({ notes: "<p>Night trains</p><p>run</p>", children: [block.id] });
});

it("pastes what was cut into its row, though the headline has moved the rows since", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const [first, second] = [200, 400].map((top) => [
    shape("rectangle", [200, top, 1200, 4]),
    text("paragraph", [200, top + 40, 300, 52], "Same room"),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, ...(first ?? []), ...(second ?? [])]));
  const tops = async () => {
    const slide = await editor.app.sub("slide/resolved", editor.deck.slideIds[0] ?? "");
    return slide?.children.slice(1).map(({ frame }) => Math.round(frame.yStart * 1080));
  };
  // The press lands on the text of the second row, which covers 440 to 492.
  await editor.click([250, 465]);
  await press(editor, "Control+x");
  await eventually(tops).toEqual([200, 240, 400]);
  await writeIn(editor, title.id);
  await press(editor, "End", ..." for all", "Escape", "Escape");
  await eventually(tops).toEqual([288, 328, 488]);
  await press(editor, "Control+v");
  // The text was cut at 440, and its row has gone down by 88 since. It is pasted at 528, which is
  // the same place relative to its line, and goes back to 440 with the row when the headline gets
  // short.
  await eventually(tops).toEqual([288, 328, 488, 528]);
  await writeIn(editor, title.id);
  await press(editor, "Control+a", ..."Votes");
  await eventually(tops).toEqual([200, 240, 400, 440]);
});

it("keeps every label above its bar when one after another needs a second line, and when they are short again", async () => {
  const rows = [260, 480, 700].map((top, row) => ({
    label: text("paragraph", [200, top, 600, 52], `Label ${row}`),
    bar: shape("rectangle", [200, top + 70, 1400, 70]),
  }));
  const editor = await openEditor(
    ostrel,
    await createDeck(
      ostrel,
      rows.flatMap(({ label, bar }) => [label, bar]),
    ),
  );
  const boxes = () =>
    Promise.all(rows.map(({ label, bar }) => Promise.all([editor.box(label.id), editor.box(bar.id)])));
  // Goes through labels and bars from top to bottom and compares the end of each with the top of
  // the next. One unit of overlap is allowed for rounding, and the first has nothing above it.
  const isClear = async () => {
    const all = (await boxes()).flat().map((box) => box ?? [0, 0, 0, 0]);
    return all.every(([, top], index) => {
      const [, above = 0, , height = 0] = all[index - 1] ?? [];
      return index === 0 || above + height <= top + 1;
    });
  };
  const tops = async () => (await boxes()).map(([, bar]) => bar?.[1]);
  const atFirst = await tops();
  const write = async (row: number, words: string) => {
    const before = await editor.box(rows[row]?.label.id ?? "");
    await writeIn(editor, rows[row]?.label.id ?? "");
    await press(editor, "Control+a", ...words, "Escape", "Escape");
    // The height of the label must have changed before the layout is judged. Otherwise the check
    // could pass on the state before the new words were laid out.
    await eventually(async () => (await editor.box(rows[row]?.label.id ?? ""))?.[3]).not.toBe(before?.[3]);
  };
  for (const row of [1, 0, 2]) {
    await write(row, "Words that need a second line above this bar");
    await eventually(isClear).toBe(true);
  }
  // The labels get short in another order than they got long, so the room can't simply be given
  // back by going through the earlier steps in reverse.
  for (const row of [0, 2, 1]) {
    await write(row, "Short");
    await eventually(isClear).toBe(true);
  }
  expect(await tops()).toEqual(atFirst);
});

it("takes back what was pasted, and brings back what was cut, when a colleague's headline has moved it since", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const cards = [200, 600].map((left) => shape("rectangle", [left, 200, 300, 140]));
  const deck = await createDeck(ostrel, [title, ...cards]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const tops = async ({ app }: Editor) => {
    const slide = await app.sub("slide/resolved", deck.slideIds[0] ?? "");
    return slide?.children.slice(1).map(({ frame }) => Math.round(frame.yStart * 1080));
  };
  await mira.click([700, 300]);
  await press(mira, "Control+x");
  await eventually(() => tops(tomas)).toEqual([200]);
  await press(mira, "Control+v");
  await eventually(() => tops(tomas)).toEqual([200, 200]);
  await writeIn(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  await eventually(() => tops(mira)).toEqual([288, 288]);
  // The cut and the paste are two steps, each with one card appearing or going. Both were made
  // while the cards stood at 200, but whatever comes back now has to appear at 288 beside the
  // other.
  for (const [key, expected] of [
    ["Control+z", [288]],
    ["Control+z", [288, 288]],
    ["Control+Shift+z", [288]],
    ["Control+Shift+z", [288, 288]],
  ] as const) {
    await press(mira, key);
    await eventually(() => tops(tomas)).toEqual(expected);
  }
  await press(tomas, "Control+a", ..."Votes");
  // Whichever way the card has come back, it has to count as one that made way and to come up with
  // the other one.
  await eventually(() => tops(mira)).toEqual([200, 200]);
});

it("lets what was moved a little by hand while it made way come up with the others, as a group does, also after a reload", async () => {
  const rows = [200, 360, 520].flatMap((top) => [
    shape("rectangle", [800, top, 960, 2]),
    text("headline-small", [830, top + 20, 700, 51], "Point"),
    text("paragraph", [830, top + 80, 700, 51], "Caption"),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, rows));
  // Picks the heading of the first row, the heading of the second, and both texts of the third,
  // which are grouped below.
  const [first = "", second = "", ...third] = [1, 4, 7, 8].map((index) => rows[index]?.id ?? "");
  const tops = async () => (await editor.children()).map(({ frame }) => Math.round(rectToUnits(frame).yStart));
  await rewrite(editor, first, "What we have learned since the autumn ".repeat(4));
  await eventually(async () => (await tops())[4]).toBeGreaterThan(400);
  await editor.click(editor.block(second));
  await press(editor, "Shift+ArrowDown", "Shift+ArrowDown", "Escape");
  await editor.app.dispatch(["editor/select", { blocks: third }]);
  await press(editor, "Control+g", "Shift+ArrowUp", "Escape");
  // Nine blocks have become eight, since the group stands for the two texts in it.
  await eventually(async () => (await tops()).length).toBe(8);
  await editor.page.reload();
  await editor.app.ready();
  await rewrite(editor, first, "Point");
  // Each press with Shift has moved by 10. The second heading comes back to 380 + 20 = 400 and the
  // group to 540 - 10 = 530, each as far from its first place as it was moved by hand. All the
  // others are exactly where they began.
  await eventually(tops).toEqual([200, 220, 280, 360, 400, 440, 520, 530]);
});

it("brings a text that was pushed down back as far from its place as a colleague has moved it, who came later", async () => {
  const heading = text("headline-big", [120, 350, 900, 96], "Heat", { verticalAlign: "bottom" });
  const below = text("paragraph", [120, 560, 900, 52], "Heating takes half of it");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [heading, below]));
  const top = async (one: Editor) => Math.round(rectToUnits((await one.children())[1]?.frame ?? below.frame).yStart);
  // Besides being long, these words contain the ones that the step to the colleague waits for in
  // the stored deck.
  await rewrite(editor, heading.id, "What all of us that asked would like to know ".repeat(3));
  await eventually(() => top(editor)).toBeGreaterThan(580);
  const tomas = await byColleague(editor);
  await tomas.click(tomas.block(below.id));
  await press(tomas, "Shift+ArrowDown", "Shift+ArrowDown", "Escape");
  await rewrite(tomas, heading.id, "Heat");
  // Two presses of 10 units were made on the lowered text by somebody who never saw it at 560.
  // When the heading is short again, the text stands at 580: its first place plus the move.
  await eventually(() => top(tomas)).toBe(580);
});

it("lets a copy that a colleague has made among rows that make way come up with them", async () => {
  const title = text("headline-big", [200, 20, 700, 115], "Three votes");
  const rows = [240, 440].map((top) => text("paragraph", [200, top, 300, 52], "Same room"));
  const lines = [200, 400].map((top) => shape("rectangle", [200, top, 1200, 4]));
  const deck = await createDeck(ostrel, [title, ...lines, ...rows]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const tops = async () => {
    const slide = await tomas.app.sub("slide/resolved", deck.slideIds[0] ?? "");
    return slide?.children.slice(1).map(({ frame }) => Math.round(frame.yStart * 1080));
  };
  await writeIn(tomas, title.id);
  await tomas.page.keyboard.type(" for all");
  await eventually(async () => (await mira.box(lines[0]?.id ?? ""))?.[1]).toBe(288);
  await mira.click([250, 337]);
  await press(mira, "Control+d");
  await eventually(async () => (await tops())?.length).toBe(5);
  // Where the copy lands beside its original is not fixed here but read. What counts is that it
  // comes up by the same 88 units as the rest, though it was made while they were low and has
  // never been anywhere else.
  const copy = (await tops())?.at(-1) ?? 0;
  await press(tomas, "Control+a", ..."Votes");
  await eventually(tops).toEqual([200, 400, 240, 440, copy - 88]);
});

it.each<[string, moved: readonly number[], deleted: number]>([
  ["it and its neighbours", [0, 1, 2], 1],
  ["what is below it", [1, 2], 0],
  ["what is above it", [0], 1],
])(
  "brings a deleted text back to its place when a colleague has undone a move of %s since",
  async (_, moved, deleted) => {
    const texts = [200, 400, 600].map((top) => text("paragraph", [200, top, 700, 54], `At ${top}`));
    const deck = await createDeck(ostrel, texts);
    const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
    const tops = () => Promise.all(texts.map(async ({ id }) => (await tomas.box(id))?.[1]));
    const blocks = moved.map((index) => texts[index]?.id ?? "");
    const topOfMoved = async () => (await mira.box(blocks.at(-1) ?? ""))?.[1];
    const top = await topOfMoved();
    await tomas.app.dispatch(["editor/select", { blocks }]);
    // Eight presses of 10 units make the 80 that are waited for next.
    await press(tomas, ...Array.from({ length: 8 }, () => "Shift+ArrowDown"));
    await eventually(topOfMoved).toBe((top ?? 0) + 80);
    await mira.click(mira.block(texts[deleted]?.id ?? ""));
    await press(mira, "Delete");
    await eventually(async () => (await tops())[deleted]).toBeUndefined();
    // The deleted text isn't there when the move is undone, so this undo can't carry it along. In
    // the first case it was moved itself and deleted at its lowered place, in the others only its
    // neighbours were moved.
    await press(tomas, "Control+z");
    await eventually(topOfMoved).toBe(top);
    await press(mira, "Control+z");
    // In all cases the text must stand in its first place between the others, as no move is left.
    await eventually(tops).toEqual([200, 400, 600]);
  },
);

it("takes a label along that has come back onto its card when a move of that is undone", async () => {
  const card = shape("rectangle", [200, 200, 400, 300]);
  const label = text("paragraph", [240, 240, 300, 52], "Fares");
  const deck = await createDeck(ostrel, [card, label]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const tops = () => Promise.all([card, label].map(async ({ id }) => (await tomas.box(id))?.[1]));
  await mira.click([260, 260]);
  await press(mira, "Delete");
  await eventually(tops).toEqual([200, undefined]);
  await tomas.drag([400, 400], [0, 120], ["Control"]);
  await eventually(async () => (await mira.box(card.id))?.[1]).toBe(320);
  await press(mira, "Control+z");
  // The label was deleted at 240, and the card has gone down by 120 since. It comes back on the
  // card at 360, 40 below the card's top as before.
  await eventually(tops).toEqual([320, 360]);
  await press(tomas, "Control+z");
  // The move that is undone was made while the label was deleted, so it never included it. The
  // label has to go up with the card all the same, and down again with the redo.
  await eventually(tops).toEqual([200, 240]);
  await press(tomas, "Control+Shift+z");
  await eventually(tops).toEqual([320, 360]);
});

it("takes keys that follow a press in a panel for the text that is being written in", async () => {
  const block = paragraph("One");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  const button = (name: string) => editor.page.getByRole("button", { name, exact: true });
  await writeIn(editor, block.id);
  await press(editor, ..." two");
  await button("Align left").click();
  // The button has had the press, but no field was opened, so the keys belong to the text. The
  // last letter of "two" is replaced by "p".
  await press(editor, "Backspace", "p");
  await button("Design").click();
  // The caret goes in front of the "p", "x" is written there and Delete removes the "p". The "a"
  // comes and goes again, which leaves "One twx". Arrow and delete keys are thus tested as well as
  // letters.
  await press(editor, "ArrowLeft", "x", "Delete", "a", "Backspace");
  await bodyOf(editor, block.id).toBe("<p>One twx</p>");
  await button("Share").click();
  const layer = editor.page.locator("[data-layer-open]");
  await layer.waitFor();
  // An open layer takes Escape for itself and closes. The text has to stay open behind it, as the
  // next keys select all of it and replace it.
  await press(editor, "Escape");
  await layer.waitFor({ state: "detached" });
  await press(editor, "Control+a", "n");
  await bodyOf(editor, block.id).toBe("<p>n</p>");

  await button("Design").click();
  await editor.page.getByText("Width follows the text").click();
  // A space would press the control that was just used if that still had the focus. Here it has to
  // become a space in the text, also after the choice from the list further down.
  await press(editor, " ", "o", "k", "Backspace");
  await editor.page.getByTestId("inspector-text-type").click();
  await editor.page.getByText("Headline", { exact: true }).last().click();
  await press(editor, " ", "x");
  await bodyOf(editor, block.id).toBe("<p>n o x</p>");
  expect(editor.app.errors).toEqual([]);
});

it("loses no key to another slide, a lost network or a closed window", async () => {
  const block = paragraph("a");
  const deck = await createDeck(ostrel, [block], []);
  const editor = await openEditor(ostrel, deck);
  const [first = "", second = ""] = deck.slideIds;
  await writeIn(editor, block.id);
  await editor.page.keyboard.type("bc");
  // Goes to another slide right after the last key, with no pause in which the letters could have
  // been saved.
  await editor.app.dispatch(["editor/go-to-slide", second]);
  await editor.app.dispatch(["editor/go-to-slide", first]);
  await bodyOf(editor, block.id).toBe("<p>abc</p>");

  await writeIn(editor, block.id);
  let isCutOff = true;
  // The requests that save are dropped while the flag is set, and the reload happens in that
  // state. The last three letters are then neither on the server nor in the page's memory.
  await editor.app.context.route("**/push-transaction", (route) => (isCutOff ? route.abort() : route.continue()));
  await editor.page.keyboard.type("def");
  await editor.page.reload();
  isCutOff = false;
  // Once saving works again, the reloaded page has to bring the letters to the server by itself.
  // Another person, who can know them only from there, must see them all.
  await bodyOf(await openEditor(ostrel, deck, "jonas"), block.id).toBe("<p>abcdef</p>");
});

it("sets what is written smaller where it would leave its card or be broken, and in its own size once there is room, for two", async () => {
  const card = shape("rectangle", [200, 300, 600, 300]);
  const list = text("paragraph", [230, 330, 540, 51], "Sheds");
  const figure = text("headline-big", [1000, 300, 340, 115], "€4.2m");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card, list, figure]));
  const other = await openEditor(ostrel, editor.deck, "tomas");
  const sizeIn = async ({ app }: Editor, id: BlockId) => ((await app.sub("editor/block", id)) as TextBlock).fontSize;
  const endOf = async (id: BlockId) => {
    const [, top = 0, , height = 0] = (await editor.box(id)) ?? [];
    return top + height;
  };
  const [listAtFirst, figureAtFirst] = [await editor.box(list.id), await editor.box(figure.id)];

  await writeIn(editor, figure.id);
  await press(editor, "Control+a");
  // Eleven characters don't fit into the width of 340 in this size. Rather than break the number,
  // the letters get smaller, and the box stays as it was.
  await editor.page.keyboard.type("€14,250,000");
  await eventually(() => sizeIn(editor, figure.id)).toBeDefined();
  expect(await editor.box(figure.id)).toEqual(figureAtFirst);
  // Six characters fewer leave "€14,2", which has as many as the first figure. The size has to be
  // given up again and the box be the first one.
  await press(editor, ...Array(6).fill("Backspace"), "Escape");
  await eventually(() => editor.box(figure.id)).toEqual(figureAtFirst);

  await writeIn(editor, list.id);
  for (const word of ["Hedges", "Gates", "Ponds", "Paths", "Walls", "Trees", "Wells", "Roofs", "Steps", "Lawns"]) {
    await press(editor, "Enter");
    await editor.page.keyboard.type(word);
  }
  await eventually(() => sizeIn(editor, list.id)).toBeDefined();
  // Eleven lines of 51 would take 561 units and end at 891, but the card ends at 600. A size is
  // stored, and the list has to end within the card.
  expect(await endOf(list.id)).toBeLessThanOrEqual(600);
  await press(editor, "Escape");
  await eventually(() => sizeIn(other, list.id)).toBeDefined();
  // The second person's page starts anew and knows the list only with its smaller size. Shortening
  // it there must bring back the first box and remove the size, also for the person who wrote the
  // long list.
  await other.page.reload();
  await other.app.ready();
  await writeIn(other, list.id);
  await press(other, "Control+a");
  await other.page.keyboard.type("Sheds");
  await eventually(() => editor.box(list.id)).toEqual(listAtFirst);
  await eventually(() => sizeIn(editor, list.id)).toBeUndefined();
});

it("sets a word that a longer name pushes to the footer smaller, but never so small that nobody can read it", async () => {
  const name = text("headline-small", [120, 875, 540, 51], "The bathing pier");
  const place = text("small-text", [120, 935, 540, 42], "Lake Orra");
  const blocks = [image([120, 345, 540, 515]), name, place, text("small-text", [120, 1000, 800, 42], "A footer")];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  // Reads the size as it is drawn, because it may come from the block, from its style or from
  // both.
  const sizeOfPlace = () =>
    editor
      .block(place.id)
      .locator("p")
      .evaluate((words) => Number.parseFloat(getComputedStyle(words).fontSize));
  const size = await sizeOfPlace();
  await rewrite(editor, name.id, "The bathing pier of Lake Orra, rebuilt in larch");
  await eventually(sizeOfPlace).toBeLessThan(size);
  // The name takes the room that the place had, and the footer at 1000 keeps it from going down
  // far. It may shrink for that, but to no less than 55 percent.
  expect((await sizeOfPlace()) / size).toBeGreaterThan(0.55);
});

it("leaves a heading its size while only its frame, and none of its words, reaches under the text that gets longer", async () => {
  // The frame covers 210 to 1070 across and the other text begins at 1040, so they share 30 units.
  // The words of the heading are short and end well before that.
  const heading = text("headline-medium", [210, 874, 860, 96], "The tide bridge", { fontSize: 2.2 });
  const words = text("paragraph", [1040, 806, 760, 102], "Two hundred metres on one mast. It is the only way home.");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [heading, words]));
  await rewrite(editor, words.id, `${wordsOf(words)} It is closed when the wind is strong, and on Mondays.`);
  // The longer text ends below 946 now and began at 806, so it stands beside the heading at 874
  // and the frames do overlap. Neither the size nor the frame of the heading may have changed.
  await eventually(async () => (await editor.box(words.id))?.[3]).toBeGreaterThan(140);
  expect(await editor.app.sub("editor/block", heading.id)).toMatchObject({ fontSize: 2.2, frame: heading.frame });
});

it("leaves a text that a colleague has made narrower its size when the words above get others in as many lines", async () => {
  const heading = text("headline-medium", [120, 300, 1200, 62], "Next door, people are cold");
  const words = text("paragraph", [120, 780, 900, 52], "Heating");
  const footer = text("small-text", [120, 1000, 800, 42], "A footer");
  const deck = await createDeck(ostrel, [heading, words, footer]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const height = async () => (await mira.box(words.id))?.[3];
  await rewrite(jonas, words.id, `${LONG}, ${LONG}`);
  await eventually(height).toBeGreaterThan(150);
  const wide = await height();
  await jonas.app.dispatch(["editor/set-layout", [words.id], { width: 860 }]);
  await eventually(height).toBeGreaterThan(200);
  // Other words in the same single line need no other room. This change must not be taken as a
  // reason to lay out the text below anew and store a size for it.
  await rewrite(mira, heading.id, "Next door, people freeze");
  await bodyOf(jonas, heading.id).toContain("freeze");
  await press(jonas, "Control+z");
  // The undo gives back the width, and the height has to be the one measured before, without a
  // size. Had something been stored on the text in between, the two would differ.
  await eventually(height).toBe(wide);
  expect(await jonas.app.sub("editor/block", words.id)).not.toHaveProperty("fontSize");
});

it("undoes a word that was written anew and longer as a whole after a colleague's words have taken other room", async () => {
  // Higher than its words need, by less than anybody sees.
  const heading = text("headline-medium", [120, 300, 900, 63], "The tide bridge");
  const words = text("paragraph", [120, 560, 900, 52], "Heating");
  const deck = await createDeck(ostrel, [heading, words]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  await rewrite(jonas, words.id, `${LONG}, ${LONG}`);
  await eventually(async () => (await mira.box(words.id))?.[3]).toBeGreaterThan(150);
  await writeIn(mira, heading.id);
  await press(mira, "Control+Shift+ArrowLeft");
  // Each piece is waited for on the other side before the next is typed, so one word reaches the
  // server in three parts: "bridg", "bridge" and "bridge by night". The undo afterwards has to
  // take them back as one.
  for (const [typed, stored] of Object.entries({ bridg: "bridg", e: "bridge", " by night": "bridge by night" })) {
    await mira.page.keyboard.type(typed);
    await bodyOf(jonas, heading.id).toBe(`<p>The tide ${stored}</p>`);
  }
  await press(mira, "Escape", "Escape", "Control+z");
  await bodyOf(jonas, heading.id).toBe("<p>The tide bridge</p>");
});

it("sets a text that grows upwards smaller from point to point, and keeps it off the footer, once it has reached the title", async () => {
  const title = text("headline-medium", [120, 110, 650, 182], "The north is our largest region", { fontSize: 2.2 });
  // The words stand at the bottom of their box, so each new point pushes the top upwards towards
  // the title, which ends at 292. The footer at 1000 limits the other side.
  const words = text("paragraph", [120, 896, 560, 54], "Revenue", { verticalAlign: "bottom", fontSize: 1 });
  const footer = text("small-text", [120, 1000, 800, 33], "Harbour Lane");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, words, footer]));
  const stored = async () => (await editor.app.sub("editor/block", words.id)) as TextBlock;
  const sizes: number[] = [];
  await writeIn(editor, words.id);
  for (let point = 10; point < 24; point++) {
    await press(editor, "Enter", ...`${point}`);
    await eventually(async () => (await stored()).body).toContain(`${point}`);
    // A text without a size of its own counts as 1, so the list of sizes can be compared
    // throughout.
    sizes.push((await stored()).fontSize ?? 1);
    expect((await stored()).frame.yEnd * 1080).toBeLessThan(1000);
  }
  // Sorted from large to small, the sizes must be in the order in which they came. A size that
  // went up again after a further point would show as letters that jump while one writes.
  expect(sizes).toEqual(sizes.toSorted((a, b) => b - a));

  await rewrite(editor, words.id, "Move every note to its place, and talk only about those that move twice");
  await rewrite(editor, title.id, `${LONG}, ${LONG}`);
  await eventually(async () => {
    // The title has to be higher than 300 before its end is compared with the top of the words, so
    // the poll waits for the long title. Both boxes are read one right after the other.
    const [[, top = 0, , height = 0] = [], [, next = 0] = []] = [
      await editor.box(title.id),
      await editor.box(words.id),
    ];
    return height > 300 && next >= top + height;
  }).toBe(true);
});

// In the first case the card ends at 530 and its words at 494, which leaves 36 units, less than
// another line of the heading takes. In the second the card ends at 1080, the edge of the slide,
// and the heading gets more words to use up the larger rest.
it.each([
  ["in the middle of the slide", 300, 230, " for the stand by the window"],
  ["at its foot", 720, 360, " for the stand by the window and for the long one beside the garden door"],
])(
  "keeps what stands below the heading of a card %s on it, and as large as it was once the heading is short again",
  async (_, cardTop, cardHeight, more) => {
    const sentence = "We start in March and mend for twelve weeks";
    const cards = [200, 800].flatMap((left) => [
      shape("rectangle", [left, cardTop, 560, cardHeight]),
      text("headline-medium", [left + 30, cardTop + 20, 500, 62], "Time"),
      text("paragraph", [left + 30, cardTop + 92, 500, 102], sentence),
    ]);
    const [, heading, words] = cards;
    const editor = await openEditor(ostrel, await createDeck(ostrel, cards));
    const boxes = () => Promise.all(cards.map(({ id }) => editor.box(id)));
    const box = async () => (await editor.box(words?.id ?? "")) ?? [];
    const atFirst = await boxes();
    await writeIn(editor, heading?.id ?? "");
    await editor.page.keyboard.insertText(more);
    // The words began 92 below the card's top, so from 140 on they have made way by most of a
    // line. Only then is it worth checking that they still end on the card.
    await eventually(async () => (await box())[1]).toBeGreaterThan(cardTop + 140);
    const [, top = 0, , height = 0] = await box();
    expect(top + height).toBeLessThan(cardTop + cardHeight);
    await press(editor, "Control+a");
    await editor.page.keyboard.insertText("Time");
    await eventually(boxes).toEqual(atFirst);
  },
);

it("lets a longer heading reach up to the icon of its card before any letters get smaller, and brings it back", async () => {
  const heading = text("headline-medium", [230, 600, 500, 62], "Time");
  const words = text("paragraph", [230, 672, 500, 102], "We start in March and mend for twelve weeks");
  const blocks = [shape("rectangle", [200, 300, 560, 500]), image([230, 330, 100, 100]), heading, words];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  const boxes = () => Promise.all([heading, words].map(async ({ id }) => (await editor.box(id)) ?? []));
  const atFirst = await boxes();
  await rewrite(editor, heading.id, "Time for the stand by the window and one for the shed");
  await eventually(async () => (await boxes())[0]?.[3]).toBeGreaterThan(180);
  const [[, top = 0] = [], [, wordsTop = 0, , height = 0] = []] = await boxes();
  // The icon ends at 430. The heading may use the empty space between it and its old top at 600,
  // but has to stay at least 10 units away.
  expect(top).toBeGreaterThan(440);
  // An unchanged height tells that the letters below have kept their size, and the second value
  // that they still end above 800, where the card does.
  expect([height, wordsTop + height < 800]).toEqual([atFirst[1]?.[3], true]);
  await rewrite(editor, heading.id, "Time");
  await eventually(boxes).toEqual(atFirst);
});

it("keeps the headings of a row of cards on a line while two people write below them, and brings them back", async () => {
  const cards = [120, 692, 1264].map((left) => ({
    card: shape("rectangle", [left, 340, 536, 620]),
    icon: image([left + 48, 392, 130, 130]),
    heading: text("headline-small", [left + 48, 680, 448, 51], "We rescue servers"),
    words: text("paragraph", [left + 48, 752, 448, 102], "Bought by weight, and good for ten years"),
  }));
  const deck = await createDeck(ostrel, cards.flatMap(Object.values));
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const tops = (editor: Editor) => Promise.all(cards.map(async ({ heading }) => (await editor.box(heading.id))?.[1]));
  // Makes a change and returns the new top that all three headings share, in both editors. The
  // test goes by this one number: a row in which one heading had moved alone would fail here.
  const levelAfter = async (change: () => Promise<unknown>) => {
    const before = await tops(mira);
    await change();
    await eventually(() => tops(mira)).not.toEqual(before);
    const [top] = await tops(mira);
    for (const editor of [mira, tomas]) await eventually(() => tops(editor)).toEqual([top, top, top]);
    return top;
  };
  const [first, second] = cards.map(({ words }) => words.id);
  const long = "Bought by weight from offices that close or move, and tested twice in our own hall before they go";
  // The longer words under the first heading find too little room below and lift it. The other two
  // headings go up with it, though their own words are as short as before.
  const raised = await levelAfter(() => rewrite(mira, first ?? "", long));
  expect(raised).toBeLessThan(680);
  expect(await levelAfter(() => rewrite(tomas, second ?? "", `${long} to the cellars of our town`))).toBeLessThan(
    raised ?? 0,
  );
  // The even longer words of the second person have lifted the row further. Undoing them leaves
  // the height that the first person's words need, and only when these are short too is the row
  // back at 680.
  expect(await levelAfter(() => press(tomas, "Control+z"))).toBe(raised);
  expect(await levelAfter(() => rewrite(mira, first ?? "", "Bought by weight"))).toBe(680);
});

it("sets a long name below a picture smaller together with the words below it, and these not by themselves", async () => {
  const columns = [120, 690].map((left) => [
    image([left, 312, 534, 430]),
    text("headline-small", [left, 766, 534, 51], "Beetles"),
    text("paragraph", [left, 838, 534, 52], "Two of them rare"),
  ]);
  const [, name, words] = columns[0] ?? [];
  const footer = text("small-text", [120, 1000, 800, 42], "A footer");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [...columns.flat(), footer]));
  const height = async () => (await editor.box(words?.id ?? ""))?.[3] ?? 0;
  const atFirst = await height();
  await rewrite(editor, name?.id ?? "", "Beetles and their young in the old oaks of the northern edge, near the gate");
  // The height of the words below the name gets less, though they themselves haven't changed: they
  // are set smaller along with the name. The limit of 0.7 keeps them from having to give up all
  // the room alone.
  await eventually(height).toBeLessThan(atFirst);
  expect((await height()) / atFirst).toBeGreaterThan(0.7);
});

it("sets large closing words smaller rather than push the address below them off the slide", async () => {
  // The label above and the address below limit the closing words on both sides. The address ends
  // at 872, and the words in their large size would soon push it beyond 1080.
  const label = text("small-text", [120, 60, 1000, 42], "Ember");
  const words = text("headline-big", [120, 356, 1120, 384], "Come and feel the pipes", {
    fontSize: 4,
    verticalAlign: "bottom",
  });
  const address = text("headline-small", [120, 770, 1120, 102], "Nadia Okoro<br>nadia@ember.example");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [label, words, address]));
  const boxes = () => Promise.all([label, words, address].map(({ id }) => editor.box(id)));
  const atFirst = await boxes();
  await writeIn(editor, words.id);
  for (const more of [
    " on Friday at noon,",
    " bring the children",
    " and a warm coat",
    " and all who live next door",
  ]) {
    await editor.page.keyboard.insertText(more);
    await bodyOf(editor, words.id).toContain(more.trim());
    // Checked after each addition: the words begin below the slide's top edge, and the address
    // ends on the slide. A size that was set too late would show in one of the steps.
    const [above = [], , below = []] = await boxes();
    expect(above[1]).toBeGreaterThan(0);
    expect((below[1] ?? 0) + (below[3] ?? 0)).toBeLessThanOrEqual(1080);
  }
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("Come and feel the pipes");
  await eventually(boxes).toEqual(atFirst);
});

it.each(["heading", "words"])(
  "keeps a card in order when one has lengthened its %s without a network, and another the rest",
  async (offline) => {
    const card = shape("rectangle", [200, 300, 560, 330]);
    const heading = text("headline-medium", [230, 320, 500, 62], "Time");
    const words = text("paragraph", [230, 392, 500, 102], "We start in March and mend for twelve weeks");
    const deck = await createDeck(ostrel, [card, heading, words]);
    const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
    const write = async (editor: Editor, { id }: TextBlock, body: string) => {
      await writeIn(editor, id);
      await press(editor, "Control+a");
      await editor.page.keyboard.insertText(body);
      await press(editor, "Escape", "Escape");
    };
    // The person without a network writes the text that the case names, and the other person
    // writes the other one. Both changes are long enough to need another line.
    const longer = [
      () => write(offline === "heading" ? jonas : mira, heading, "Time for the stand by the window, and for the shed"),
      () => write(offline === "words" ? jonas : mira, words, `${wordsOf(words)}, and then we ride through the valley`),
    ];
    const room = (editor: Editor) => Promise.all([heading, words].map(({ id }) => editor.box(id)));
    const atFirst = await room(mira);

    await jonas.app.context.setOffline(true);
    // Done one after the other, but neither person can know of the other's change: each has made
    // room on the card as if only their own text had grown.
    for (const lengthen of longer) await lengthen();
    await jonas.app.context.setOffline(false);
    for (const editor of [mira, jonas]) {
      await bodyOf(editor, heading.id).toContain("shed");
      await bodyOf(editor, words.id).toContain("valley");
      await eventually(async () => {
        const [, top = 0, , height = 0] = (await editor.box(words.id)) ?? [];
        const drawn = (await editor.drawnBox(editor.block(words.id).locator(".rich-text")))[3];
        // Two conditions together: the words end on the card, which goes down to 630, and their
        // box is as high as the lines drawn in it. A size taken from one person with a height from
        // the other would fail the second.
        return [top + height <= 630, Math.abs(height - drawn) < 1];
      }).toEqual([true, true]);
    }
    await write(mira, words, wordsOf(words));
    await write(mira, heading, "Time");
    for (const editor of [mira, jonas]) await eventually(() => room(editor)).toEqual(atFirst);
  },
);

it("keeps what a colleague has moved and sized by hand, and written elsewhere, while somebody writes without a network", async () => {
  const heading = text("headline-small", [1312, 680, 448, 56], "Homes get the heat");
  const words = text("paragraph", [1312, 752, 448, 98], "Hot water all year, for a fixed fee", { fontSize: 0.9 });
  const other = text("headline-small", [168, 680, 448, 56], "We rescue servers");
  const deck = await createDeck(ostrel, [shape("rectangle", [1264, 340, 536, 620]), heading, words, other]);
  const editor = await openEditor(ostrel, deck);
  await editor.app.context.setOffline(true);
  await rewrite(editor, words.id, `${wordsOf(words)} that never goes up in winter`);
  // Builds a change as another person's editor would send it, with the old value taken from the
  // block as the deck was created.
  const change = ({ id: entity, ...block }: TextBlock, attribute: "frame" | "fontSize" | "body", value: unknown) =>
    ({ op: "set", entity, attribute, oldValue: block[attribute], value }) as const;
  // A little lower than before by 4 units, to go with the smaller letters that are sent in the
  // same transaction.
  const lower = { ...words.frame, yEnd: words.frame.yEnd - 4 / 1080 };
  for (const ops of [
    [change(heading, "frame", move(heading.frame, [0, -58 / 1080]))],
    [change(words, "frame", lower), change(words, "fontSize", 0.85)],
    [change(other, "body", "<p>We rescue old servers</p>")],
  ])
    await deck.writer.push(deck.documentId, ops);
  await editor.app.context.setOffline(false);
  await eventually(async () => {
    const [, , , height = 0] = (await editor.box(words.id)) ?? [];
    const drawn = (await editor.drawnBox(editor.block(words.id).locator(".rich-text")))[3];
    const isFitting = Math.abs(height - drawn) < 1;
    // The heading stays where the colleague has put it, 680 - 58 = 622, and the chosen size of
    // 0.85 is kept. Only the height may follow from the longer words that were written offline,
    // and it has to match what is drawn.
    return [await editor.box(heading.id), await editor.app.sub("editor/block", words.id), isFitting];
  }).toEqual([[1312, 622, 448, 56], expect.objectContaining({ fontSize: 0.85 }), true]);
});

it("undoes a text's move beside a colleague's change on a slide that came with others", async () => {
  const texts = ["Homes", "one"].map((words, row) => text("paragraph", [200, 300 + 500 * row, 448, 52], words));
  // The texts are those of a duplicated slide, so they came into the deck together with a whole
  // slide and not one by one. Their ids are read from it afterwards.
  const editor = await onCopy("Control+d")(await openEditor(ostrel, await createDeck(ostrel, texts)));
  const { documentId, writer } = editor.deck;
  const [moved = "", other = ""] = idsOf(await editor.children());
  const place = await editor.box(moved);
  await editor.drag(editor.block(moved), [600, 200]);
  await eventually(async () => (await writer.details(documentId)).documentDetails).toHaveLength(3);
  await editor.app.context.setOffline(true);
  // The undo is made without a network, and meanwhile somebody aligns the other text on the same
  // slide. Both changes meet when the connection is back.
  await press(editor, "Control+z");
  await writer.push(documentId, [setOp(other, "textAlign", "right")]);
  await editor.app.context.setOffline(false);
  // Without this wait the box could be read before the two changes have met, when the undone move
  // is only known locally.
  await eventually(() => editor.app.state((db) => db.document?.seqId)).toBe(5);
  expect(await editor.box(moved)).toEqual(place);
});

it("shrinks the text of a shape while it is typed", async () => {
  const block = shape("rectangle", [300, 300, 300, 120], { textFit: 1 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.page.keyboard.type("Far more words than such a small shape has room for");
  // Checked on the element being written in, so the words have to shrink with the typing and not
  // only when the text is left. The shape is 120 high, and 96 of that is what the words may take.
  await eventually(async () => (await editor.drawnBox(writing(editor)))[3]).toBeLessThanOrEqual(96);
});

it("shrinks the text of a shape rather than break a word", async () => {
  const block = shape("rectangle", [300, 300, 260, 260], { textFit: 1 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.page.keyboard.type("Responsibilities");
  await press(editor, "Escape");
  const lines = () =>
    editor.block(block.id).evaluate((shape) => {
      const range = document.createRange();
      range.selectNodeContents(shape.querySelector("p") ?? shape);
      // A range over the paragraph gives one rectangle for each line that its words are drawn on.
      // A single long word has one, unless it has been broken.
      return range.getClientRects().length;
    });
  await eventually(lines).toBe(1);
});

it("keeps one's last keys when a colleague's save comes over them after one has left the text", async () => {
  const block = paragraph("one");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  await writeIn(editor, block.id);
  await editor.page.keyboard.type(" two");
  await press(editor, "Escape");
  await bodyOf(editor, block.id).toBe("<p>one two</p>");
  const { documentId, writer } = editor.deck;
  await eventually(async () => JSON.stringify(await writer.snapshot(documentId))).toContain("one two");
  // The old value is the text without " two", so this change was made by somebody who didn't know
  // of those letters. Taking its value as it is would delete them; the two have to be joined.
  await writer.push(documentId, [
    { op: "set", entity: block.id, attribute: "body", value: "<p>zero one</p>", oldValue: "<p>one</p>" },
  ]);
  await bodyOf(editor, block.id).toBe("<p>zero one two</p>");
});

it("keeps the last keys of somebody who has closed the window when a colleague's save comes over them", async () => {
  const block = paragraph("one");
  const deck = await createDeck(ostrel, [block]);
  const [mira, jonas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const held: Route[] = [];
  let isHolding = true;
  // Holds what Jonas saves until the flag changes, so his word stays on the way while the other
  // person's is stored. Requests made after that go through at once.
  await jonas.app.context.route("**/push-transaction", (route) =>
    isHolding ? void held.push(route) : route.continue(),
  );
  await writeIn(jonas, block.id);
  await jonas.page.keyboard.type(" three");
  await eventually(() => held.length).toBe(1);

  await writeIn(mira, block.id);
  await press(mira, "Control+Home");
  await mira.page.keyboard.type("zero ");
  // Her word must be on the server before her window closes. The held save then arrives for a text
  // that has changed since it was sent.
  await eventually(async () => JSON.stringify(await deck.writer.snapshot(deck.documentId))).toContain("zero one");
  await mira.page.close();
  isHolding = false;
  for (const route of held) await route.continue();
  // Both words are there, though the only person left in the deck is the one whose save came late.
  await bodyOf(jonas, block.id).toBe("<p>zero one three</p>");
});

it("parts words with the same first letter that two people begin in front of one word, on a slow network", async () => {
  const blocks = ["one", "two"].map((word, row) => text("paragraph", [200, 200 + 200 * row, 900, 52], `four ${word}`));
  const deck = await createDeck(ostrel, blocks);
  const editors = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  for (const { app, page } of editors) {
    const network = await app.context.newCDPSession(page);
    // Each request takes at least 100 ms more, so both people have typed further letters before
    // they see each other's first ones. The value of -1 leaves the throughput unlimited.
    const limits = { offline: false, latency: 100, downloadThroughput: -1, uploadThroughput: -1 };
    await network.send("Network.emulateNetworkConditions", limits);
  }
  for (const [row, { id }] of blocks.entries()) {
    for (const editor of editors) {
      await writeIn(editor, id);
      // Both words have three letters, so three steps from the end put the caret right in front of
      // them, for both people at the same place.
      await press(editor, "ArrowLeft", "ArrowLeft", "ArrowLeft");
    }
    await Promise.all(
      ["nearly ", "not "].map(async (words, index) => {
        // The first begins at once, the second 200 ms later in the first row and 400 ms later in
        // the second. Typing "nearly " takes about 770 ms, so the two overlap in both rows. As
        // both words begin with "n", the equal letters may not be taken for one.
        await delay(index * (200 + 200 * row));
        await editors[index]?.page.keyboard.type(words, { delay: 110 });
      }),
    );
    const word = ["one", "two"][row];
    for (const editor of editors)
      await bodyOf(editor, id).toMatch(new RegExp(`^<p>four (nearly not|not nearly) ${word}</p>$`));
  }
});

it("saves notes to the slide that they were typed on, and shows a colleague's", async () => {
  const deck = await createDeck(ostrel, [], []);
  const editor = await openEditor(ostrel, deck);
  const { page } = editor;
  const [first = "", second = ""] = deck.slideIds;
  const notes = page.getByRole("textbox", { name: "Speaker notes" });
  // On its word, which belongs to the button.
  await page.getByText("Notes", { exact: true }).click({ force: true });
  await eventually(() => notes.evaluate((field) => field.matches(":focus"))).toBe(true);
  await page.keyboard.type("say n");
  // Selects the "n" only, so the italic span must hold this one letter.
  await press(editor, "Shift+ArrowLeft");
  const toolbar = page.locator("#speaker-notes-inline-editor");
  // Words below it mustn't show through.
  expect(await toolbar.evaluate((bar) => getComputedStyle(bar).backgroundColor)).not.toBe("rgba(0, 0, 0, 0)");
  await toolbar.getByRole("button", { name: "Italic" }).click();
  // The slide is left right after the button, perhaps before the notes have been saved. They
  // belong to the slide on which they were typed, and the field has to be empty for the next one.
  await editor.app.dispatch(["editor/go-to-slide", second]);
  await eventually(() => editor.app.sub("slide/resolved", first)).toMatchObject({
    notes: '<p>say <span style="font-style:italic">n</span></p>',
  });
  await eventually(() => notes.textContent()).toBe("");
  await deck.writer.push(deck.documentId, [setOp(second, "notes", "<p>Theirs</p>")]);
  await eventually(() => notes.textContent()).toBe("Theirs");
  await notes.click();
  // The undo takes back the "!" and leaves what the colleague has written there.
  await press(editor, "Control+End", "!", "Control+z");
  await eventually(() => notes.textContent()).toBe("Theirs");
  // Whoever has just written here doesn't mean the slide.
  await page.getByText("Speaker notes", { exact: true }).click();
  // With the focus out of the field, Backspace may delete neither a letter nor the slide. The redo
  // after it still has its step and brings back the "!".
  await press(editor, "Backspace", "Control+Shift+z");
  await eventually(() => notes.textContent()).toBe("Theirs!");
  // The field is left and entered again between the two sentences, which makes them two steps. One
  // undo therefore removes " Two." and keeps " One.".
  for (const words of [" One.", " Two."]) {
    await notes.click();
    await press(editor, "Control+End");
    await page.keyboard.type(words);
    await page.getByText("Speaker notes", { exact: true }).click();
  }
  await press(editor, "Control+z");
  await eventually(() => notes.textContent()).toBe("Theirs! One.");
  // Both slides are still there, so none of the keys pressed beside the field has been applied to
  // a slide.
  expect([(await editor.app.sub("document/slide-ids")).length, editor.app.errors]).toEqual([2, []]);
});
