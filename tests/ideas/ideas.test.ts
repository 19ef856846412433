/*
 * Tests layout ideas from end to end: how they are previewed, applied and undone, what happens
 * when a colleague edits the same slide, and when no ideas are offered. Most tests make a deck on
 * the backend, open it for one or two people, and read blocks, boxes and undo steps from the
 * editors. Some click a card in the strip; where the exact place matters, layOut sends a handmade
 * idea instead. With two editors, a test waits until one has received the other's change before it
 * goes on, because the order of the edits is what is being tested.
 */
import { demoEditorId, demoWorkspaces } from "backend/seed/cast";
import { delay } from "lib/async/promise";
import type { ResolvedSlide, TextBlock } from "model/types";
import { frameAt, html, image, type Place, text } from "playground/stories/slides/samples";
import { wordsOf } from "slide-design/blocks";
import { type Box, createDeck, type Editor, openEditor } from "tests/editor/support";
import { ordinarySlides } from "tests/ideas/ordinary-slides";
import { cards, createTemplateDeck, createTemplateDeckIn, ideasButton, ideasFor } from "tests/ideas/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { documentsNamed } from "tests/templates/support";
import { press, writeIn } from "tests/text/support";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * A function, so the backend's address is read when a test runs and not while the module loads.
 */
const pictured = () => ordinarySlides(ostrel.backend.url)["title, text and picture"];

/**
 * Gives the addresses of pictures and the words of texts. Blocks without either drop out, and
 * sorting makes two layouts of the same content equal whatever the order of their blocks.
 */
const contentOf = async (editor: Editor) =>
  (await editor.children())
    .flatMap((child) => (child.kind === "block" && (child.type === "image" ? child.url : wordsOf(child))) || [])
    .sort();

test("an idea is previewed by pointing, applied by a click, and undone in one step", async () => {
  const editor = await openEditor(ostrel, await createTemplateDeck(ostrel.backend, "Portfolio", pictured()));
  const { app, page } = editor;
  const [before, content] = [await editor.children(), await contentOf(editor)];
  await ideasButton(editor).hover();
  // A width above 0 shows that the video in the hint has really loaded, not just that its element
  // is there.
  await eventually(() =>
    page.locator(".layout-ideas-hint video").evaluate((video: HTMLVideoElement) => video.videoWidth),
  ).toBeGreaterThan(0);
  await ideasButton(editor).click();
  await cards(editor).nth(1).hover();
  await page.getByText("Click to apply this layout").waitFor();
  // Pointing at a card shows the idea without touching the slide's blocks or adding an undo step.
  expect([await editor.children(), await editor.undoSteps()]).toEqual([before, 0]);

  const [, idea] = await ideasFor(editor, 0);
  // Both clicks of a double click land on the card, yet only one undo step may come of it, as the
  // count below checks.
  await cards(editor).nth(1).dblclick();
  await eventually(async () => (await editor.children()).map(({ frame }) => frame)).toEqual(
    idea?.slide.children.map(({ frame }) => frame),
  );
  await cards(editor).first().waitFor();
  expect([await contentOf(editor), await editor.undoSteps()]).toEqual([content, 1]);

  await page.keyboard.press("Escape");
  await page.keyboard.press("ControlOrMeta+z");
  await eventually(() => editor.children()).toEqual(before);
  expect(app.errors).toEqual([]);
});

test("a colleague's longer headline leaves a new layout in order, and undo brings the old one back with their words", async () => {
  const title = text("headline-big", [120, 110, 1680, 150], "What we ask the board");
  const list = text(
    "paragraph",
    [120, 320, 1500, 160],
    "<ul><li><p>More beds</p></li><li><p>Two gardeners</p></li><li><p>One year</p></li></ul>",
  );
  const deck = await createTemplateDeck(ostrel.backend, "Roadmap", [title, list]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  // The ids come in the order the blocks were given to the deck: title first, then list.
  const [titleId = "", listId = ""] = (await mira.children()).map(({ id }) => id);
  const before = await mira.box(listId);
  await ideasButton(mira).click();
  await cards(mira).nth(2).click();
  await eventually(() => mira.undoSteps()).toBe(1);
  await mira.page.keyboard.press("Escape");
  const laidOut = await mira.box(listId);
  expect(laidOut).not.toEqual(before);
  // Tomas must have the new layout before he writes, so that his words are an edit made within it.
  await eventually(() => tomas.box(listId)).toEqual(laidOut);
  const height = async () => (await mira.box(titleId))?.[3] ?? 0;
  const shorter = await height();
  await writeIn(tomas, titleId);
  await tomas.page.keyboard.type(" today and the city in its January meeting");
  await press(tomas, "Escape", "Escape");
  await eventually(async () => JSON.stringify(await mira.children())).toContain("January meeting");
  expect(await height()).toBeGreaterThan(shorter);
  // The title has grown, yet the list stays where the layout put it.
  expect(await mira.box(listId)).toEqual(laidOut);

  await mira.page.keyboard.press("ControlOrMeta+z");
  // Only x, y and width are compared, since Tomas's longer words may need another height than the
  // old 150.
  await eventually(async () => (await tomas.box(titleId))?.slice(0, 3)).toEqual([120, 110, 1680]);
  // The old title began at y 110, so the list has to start at or below 110 plus the title's
  // present height. A title 240 high, for example, would need the list at 350 or lower.
  await eventually(async () => (await tomas.box(listId))?.[1]).toBeGreaterThanOrEqual(110 + (await height()));
});

/** Puts the slide's only text there in smaller letters, as an idea would. */
async function layOut({ app, deck }: Editor, place: Place): Promise<void> {
  const [slide, frame] = [await app.sub("editor/current-slide"), frameAt(place)];
  // Each child keeps its id and words and gets the same frame, which is why the slide may hold
  // just one text. If no slide is loaded, the list is empty.
  const children = slide?.children.map((child) => ({ ...child, frame, fontSize: 0.6 })) ?? [];
  const info = {
    variant: "source-mirror-x",
    position: 0,
    suggestionScore: 0,
    pairCount: 0,
    sourceTypeCounts: {},
    sourceStat1: 0,
    sourceStat2: 0,
  } as const;
  const idea = { slide: { ...(slide as ResolvedSlide), children }, info, templateId: deck.documentId };
  // Dispatched directly, so that a test decides on the frame itself instead of depending on what
  // ideas are found.
  await app.dispatch(["suggestions/apply-layout", idea]);
}

test("a list gets its own letters back with its old layout when a colleague's points had no room in the new one", async () => {
  const points = [..."ABCDE"].map((point) => `<li><p>${point}</p></li>`).join("");
  const list = text("headline-small", [200, 200, 1400, 256], `<ul>${points}</ul>`);
  const deck = await createDeck(ostrel, [list]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const letters = async ({ app }: Editor) => ((await app.sub("editor/block", list.id)) as TextBlock).fontSize;
  await layOut(mira, [400, 780, 700, 192]);
  // Tomas starts writing only once the smaller letters have reached him, so his two points are
  // added to the new layout.
  await eventually(() => letters(tomas)).toBe(0.6);
  await writeIn(tomas, list.id);
  await press(tomas, "Enter", "F", "Enter", "G", "Escape", "Escape");
  await eventually(() => contentOf(mira)).toContainEqual(expect.stringContaining("G"));
  // Seven points don't fit at 0.6 where five did, so the letters have become smaller still.
  expect(await letters(mira)).toBeLessThan(0.6);
  await press(mira, "Control+z");
  for (const editor of [mira, tomas]) {
    // Five points took 256, about 51 each, so seven take 358. The size is undefined again, as the
    // list had none of its own before; a number left behind would mean the undo was incomplete.
    await eventually(() => editor.box(list.id)).toEqual([200, 200, 1400, 358]);
    expect(await letters(editor)).toBeUndefined();
  }
});

test("a new layout stays as a whole when a colleague has moved something in it before it is undone", async () => {
  const deck = await createTemplateDeck(ostrel.backend, "Portfolio", pictured());
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const picture = (await mira.children()).find((child) => "type" in child && child.type === "image")?.id ?? "";
  await ideasButton(mira).click();
  await cards(mira).nth(2).click();
  await eventually(() => mira.undoSteps()).toBe(1);
  await mira.page.keyboard.press("Escape");
  const laidOut = await mira.box(picture);
  await eventually(() => tomas.box(picture)).toEqual(laidOut);
  await tomas.click(tomas.block(picture));
  // One small move is enough to make the undo touch something that a colleague has changed since.
  await press(tomas, "Shift+ArrowRight");
  await eventually(() => mira.box(picture)).not.toEqual(laidOut);
  const before = await mira.children();
  // The undo is refused as a whole: a notice appears and the blocks stay as they were, including
  // those Tomas never touched.
  await press(mira, "Control+z");
  await eventually(() => mira.page.getByText("That step wasn’t undone").count()).toBe(1);
  expect(await mira.children()).toEqual(before);
});

test("a text goes where a new layout puts it though a colleague has written in it without a network, and back", async () => {
  const block = text("paragraph", [200, 500, 700, 51], "One");
  const deck = await createDeck(ostrel, [block]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const showBoth = async (...box: Box) => {
    for (const editor of [mira, tomas]) await eventually(() => editor.box(block.id)).toEqual(box);
  };
  // Offline before he writes, so Mira applies her layout without knowing of his lines, and he
  // learns of it only when he is back.
  await tomas.app.context.setOffline(true);
  await writeIn(tomas, block.id);
  // A line is about 51.2 high, so two lines make 102 and three make 154.
  for (const [line, height] of [
    ["2", 102],
    ["3", 154],
  ] as const) {
    await press(tomas, "Enter", line);
    await eventually(() => tomas.box(block.id)).toEqual([200, 500, 700, height]);
  }
  await press(tomas, "Escape", "Escape");
  await layOut(mira, [1000, 300, 500, 38]);
  // What is sent first comes back before the rest is sent.
  await tomas.page.route("**/push-transaction", async (route) => {
    await delay(700);
    await route.continue();
  });
  await tomas.app.context.setOffline(false);
  // Mira's place with Tomas's three lines: at letter size 0.6 a line is about 38.4 high, which
  // makes 115 instead of the 38 she sent for one line.
  await showBoth(1000, 300, 500, 115);
  await press(mira, "Control+z");
  // The old place and letters return but not the old height of 51, because his three lines stay
  // and need 154.
  await showBoth(200, 500, 700, 154);
});

test("a double click opens a text while the strip is open", async () => {
  const editor = await openEditor(ostrel, await createTemplateDeck(ostrel.backend, "Portfolio", pictured()));
  const [title] = await editor.children();
  const slide = editor.page.locator("#edit-layer");
  // Measured before the strip opens, to be compared once the double click has closed it and the
  // slide is back in its place.
  const place = await slide.boundingBox();
  await ideasButton(editor).click();
  await cards(editor).first().waitFor();
  // The text's box is read only now, since the open strip changes where the slide lies.
  const { x = 0, y = 0, width = 0, height = 0 } = (await editor.block(title?.id ?? "").boundingBox()) ?? {};
  await editor.page.mouse.dblclick(x + width / 4, y + height / 2);
  await eventually(() => slide.boundingBox()).toEqual(place);
  await editor.page.keyboard.type("Cats ");
  await eventually(() => contentOf(editor)).toContainEqual(expect.stringContaining("Cats "));
});

test("the notice that an idea no longer fits goes with the ideas", async () => {
  const editor = await openEditor(ostrel, await createTemplateDeck(ostrel.backend, "Portfolio", pictured()));
  const notice = editor.page.getByText("that layout no longer fits");
  const [title] = await editor.children();
  await ideasButton(editor).click();
  await cards(editor).first().waitFor();
  // The slide changes, and no new ideas come while somebody writes in a field.
  await editor.page.evaluate(
    async ([id, body]) => {
      // The focused textarea holds back new ideas, so the card clicked below still belongs to the
      // old words.
      document.body.appendChild(document.createElement("textarea")).focus();
      window.ostrel?.dev?.dispatch(["editor/set-attributes", [id], { body }]);
      // Lets waiting microtasks run without ending the task, so the edit is taken in before the
      // click follows.
      await Promise.resolve();
      document.querySelector<HTMLElement>(".suggestion-card")?.click();
    },
    [title?.id ?? "", html("Cats ride free")] as const,
  );
  await notice.waitFor();
  await editor.page.locator(".strip-header").getByRole("button", { name: "Close" }).click();
  // Closing the strip has to take the notice along within four seconds.
  await notice.waitFor({ state: "detached", timeout: 4000 });
});

test("an idea takes back neither an edit that came after it nor a colleague's that is still on its way", async () => {
  const deck = await createTemplateDeck(ostrel.backend, "Portfolio", pictured());
  const editor = await openEditor(ostrel, deck);
  const [title] = await editor.children();
  const titleFrame = async () => (await editor.children()).find(({ id }) => id === title?.id)?.frame;
  await ideasButton(editor).click();
  await cards(editor).first().waitFor();
  // In one task, so that no run comes between the edit and the click.
  await editor.page.evaluate(
    async ({ id, body }) => {
      window.ostrel?.dev?.dispatch(["editor/set-attributes", [id], { body }]);
      await Promise.resolve();
      document.querySelector<HTMLElement>(".suggestion-card")?.click();
    },
    { id: title?.id ?? "", body: html("Cats ride free") },
  );
  await eventually(titleFrame).not.toEqual(title?.frame);
  expect(await contentOf(editor)).toContain("Cats ride free");

  const applied = await titleFrame();
  await cards(editor).first().waitFor();
  await editor.app.context.setOffline(true);
  await cards(editor).first().click();
  // The second layout is now applied on this page but can't be sent, so the colleague's change
  // reaches the backend first.
  await eventually(titleFrame).not.toEqual(applied);
  // The old value has to be the words left by the first half of the test, on which the colleague's
  // edit builds.
  const change = {
    op: "set",
    entity: title?.id ?? "",
    attribute: "body",
    oldValue: html("Cats ride free"),
    value: html("So do parrots"),
  } as const;
  await deck.writer.push(deck.documentId, [change]);
  await editor.app.context.setOffline(false);
  await eventually(() => contentOf(editor)).toContain("So do parrots");
  // His words have arrived and the layout applied offline is still there: the title hasn't gone
  // back to its earlier frame.
  expect(await titleFrame()).not.toEqual(applied);
});

test("a dead picture still gets ideas; an empty slide and one with too much on it show no button", async () => {
  const title = () => text("headline-medium", [200, 60, 1400, 110], "Gone");
  // Points to a photo the backend doesn't have, so the picture can't load.
  const dead = () => image([200, 600, 400, 300], { url: `${ostrel.backend.url}/photos/gone.webp` });
  // Three slides: a title with a dead picture, an empty one, and one with twelve pictures.
  const deck = await createTemplateDeck(
    ostrel.backend,
    "Roadmap",
    [title(), dead()],
    [],
    Array.from({ length: 12 }, dead),
  );
  const editor = await openEditor(ostrel, deck);
  await ideasButton(editor).waitFor();
  expect((await ideasFor(editor, 0)).length).toBeGreaterThan(1);
  for (const index of [1, 2]) {
    expect(await ideasFor(editor, index)).toEqual([]);
    await eventually(() => editor.page.locator(".layout-ideas, .strip-waiting, .slide-suggestions").count()).toBe(0);
  }
  // The strip had been opened before that was known.
  await editor.page.getByText("no other layouts for this slide").waitFor();
});

test("presentations that get no ideas load nothing for them", async () => {
  // One deck made without a template and one from a template that brings no ideas.
  for (const deck of [
    await createDeck(ostrel, pictured()),
    await createTemplateDeck(ostrel.backend, "Weekly meeting", pictured()),
  ]) {
    const editor = await openEditor(ostrel, deck);
    // The list of loaded resources is read only after the network has gone quiet, or a late script
    // could be missed.
    await editor.page.waitForLoadState("networkidle");
    const scripts = await editor.page.evaluate(() => performance.getEntriesByType("resource").map(({ name }) => name));
    expect(scripts.filter((name) => name.includes("suggestions"))).toEqual([]);
    expect(await ideasButton(editor).count()).toBe(0);
  }
});

test("feedback is collected in one presentation for the template, a slide and a comment each time", async () => {
  const keyspace = ["workspace", demoWorkspaces.ostrel.workspaceId] as const;
  const writer = new Writer(await ostrel.backend.signIn("mara"), demoEditorId("mara", "ostrel"));
  const deck = await createTemplateDeckIn(ostrel.backend, writer, keyspace, "Portfolio", [pictured()]);
  const editor = await openEditor(ostrel, deck, "mara");
  const { app, page } = editor;
  await ideasButton(editor).waitFor();
  // Gives one list of comments for each feedback presentation, so the lengths show the number of
  // presentations as well as of comments.
  const collected = async () => {
    const documents = await documentsNamed(writer, keyspace, "Feedback: Portfolio");
    return Promise.all(
      documents.map(async ({ documentId }) => Object.values(await writer.live(["document", documentId], "comment"))),
    );
  };
  for (const [index, message] of ["Too few", "Too <plain>"].entries()) {
    await ideasFor(editor, 0);
    await page.getByRole("button", { name: "Share feedback" }).click();
    await page.locator("[name=message]").fill(message);
    await page.getByRole("button", { name: "Send", exact: true }).click();
    // After the second message the lengths must be [2]; a new presentation for each message would
    // give [1, 1].
    await eventually(async () => (await collected()).map(({ length }) => length)).toEqual([index + 1]);
  }
  const [comments = []] = await collected();
  // The angle brackets typed by the user arrive escaped, as text and not as an element. Sorting
  // makes the order of arrival irrelevant.
  expect(comments.map(({ message }) => message).sort()).toEqual(["<p>Too &lt;plain&gt;</p>", "<p>Too few</p>"]);
  const [{ documentId = "" } = {}] = await documentsNamed(writer, keyspace, "Feedback: Portfolio");
  await app.navigate({
    name: "slide",
    params: { workspaceId: keyspace[1], documentId, slideId: comments[0]?.slideId ?? "" },
  });
  // Compared as sets, so order doesn't count: a slide without a comment would fail here, and so
  // would a comment on a slide that isn't there.
  await eventually(async () => new Set(await app.sub("document/slide-ids"))).toEqual(
    new Set(comments.map(({ slideId }) => slideId)),
  );
  expect(app.errors).toEqual([]);
});
