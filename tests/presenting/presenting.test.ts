/*
 * Drives browser windows through presenting a deck: keys and buttons, full screen, leading and
 * following, speaker view, notes, comments, recordings, lost network and view-only access. The
 * tests share one backend and one signed-in `mara`, who also changes decks from outside the
 * windows; those that change a deck work on one made for them. In a deck from `makeTalk` the text
 * "Stop n" stands on slide n and slide 3 starts hidden, so its five slides count as four. A test
 * typically acts in one window and polls another with `shows`, `counts` or `eventually`, because
 * changes reach the other windows with a delay.
 */
import { html } from "model/entities/fixtures";
import type { Op } from "model/types";
import { image } from "playground/stories/slides/samples";
import type { Page } from "playwright-core";
import { createDeck, openEditor } from "tests/editor/support";
import {
  button,
  counts,
  makeTalk,
  openSpeakerView,
  playerAt,
  seasonTwo,
  shows,
  slideId,
  welcomeAboard,
  workspaceId,
} from "tests/presenting/support";
import { demoPeople } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { setOp, Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel({
  async prepare(backend) {
    mara = await Writer.signIn(backend, "mara");
  },
});
/**
 * Filled by `prepare` once the sign-in is done, so it can be used inside a test but not while the
 * module is still being evaluated, for instance in a `test.each` table.
 */
let mara: Writer;

/**
 * Takes a slide out of the document's `slides` list and nothing more. The slide's own entity stays
 * in the snapshot, which the test about notes on a removed slide relies on.
 */
const removal = (documentId: string, number: number): Op => ({
  op: "delete-after",
  entity: documentId,
  attribute: "slides",
  value: slideId(number),
});

/**
 * Looks at the current slide of the speaker view alone and compares its whole text. The result is
 * a polling promise, so a caller that doesn't await it checks nothing.
 */
const speakerShows = (popup: Page, text: string) =>
  eventually(() => popup.locator(".current-slide-module .slide").textContent()).toBe(text);

test("from the editor into full screen, through the deck by a clicker's keys, and back to the slide left", async () => {
  const documentId = await makeTalk(mara);
  // Slide 3 is hidden, so playing from it lands on the next slide that shows. That is slide 4, the
  // third of the four that count, hence "3 / 4" together with "Stop 4".
  const app = await ostrel.open({
    as: "mara",
    at: { name: "slide", params: { workspaceId, documentId, slideId: slideId(3) } },
  });
  const { page } = app;
  await page.getByTestId("title-bar-play-btn").click();
  await counts(page, "3 / 4");
  await shows(page, "Stop 4");
  await eventually(() => app.sub("window/full-screen")).toBe(true);
  // `count()` doesn't wait, so the absence of the button is checked only after full screen has
  // been reported.
  expect(await page.getByTestId("player-edit-btn").count()).toBe(0);

  // Starts on slide 4. PageUp passes over the hidden 3 to 2, Home goes to 1, and ArrowLeft has
  // nowhere to go from there. Space leads to 2, PageDown over the hidden slide to 4, End to 5,
  // where ArrowRight changes nothing.
  for (const [key, stop] of [
    ["PageUp", 2],
    ["Home", 1],
    ["ArrowLeft", 1],
    [" ", 2],
    ["PageDown", 4],
    ["End", 5],
    ["ArrowRight", 5],
    // Makes a new presentation elsewhere.
    ["Control+n", 5],
  ] as const) {
    await page.keyboard.press(key);
    await shows(page, `Stop ${stop}`);
  }
  await button(page, "Slide 2").click();
  await eventually(() => app.address).toContain(slideId(2));
  // The announcement counts as the player does, without the hidden slide: 4, though the deck holds
  // 5.
  await eventually(() => page.getByTestId("slide-announcement").textContent()).toBe("Slide 2 of 4. Stop 2");
  // Enter must not press the clicked button again.
  for (const key of ["ArrowRight", "Enter"]) await page.keyboard.press(key);
  await shows(page, "Stop 4");
  // The button that has the focus must not be pressed as well.
  await button(page, "previous").focus();
  await page.keyboard.press(" ");
  await shows(page, "Stop 5");

  // The first Escape only ends full screen and brings the edit button back, the second leaves the
  // player. Waiting in between keeps the second from arriving while the first is still being
  // handled. The editor then opens on slide 5, where the talk was left, and not on slide 3, where
  // it began.
  await page.keyboard.press("Escape");
  await page.getByTestId("player-edit-btn").waitFor();
  await eventually(() => app.sub("window/full-screen")).toBe(false);
  await page.keyboard.press("Escape");
  const editor = `/app/presentation/${workspaceId}/${documentId}/${slideId(5)}`;
  await eventually(() => app.address).toBe(editor);

  // Full screen comes when the talk has been left already.
  const late = await page.evaluateHandle(() => {
    const seen: boolean[] = [];
    document.addEventListener("fullscreenchange", () => seen.push(document.fullscreenElement !== null));
    const root = document.documentElement;
    const ask = root.requestFullscreen.bind(root);
    let come = () => {};
    // The promise stays pending until `come` is called, and only then is the real request made.
    // That lets the test leave the player while full screen is still on its way.
    root.requestFullscreen = () =>
      new Promise((resolve) => {
        come = () => resolve(ask());
      });
    // Wrapped in a function of its own, because `come` is still the empty one here and gets its
    // real value only when full screen is asked for.
    return { seen, come: () => come() };
  });
  await page.getByTestId("title-bar-play-btn").click();
  await page.getByTestId("current-slide").waitFor();
  // One Escape is enough this time, as full screen hasn't come yet. When it does come, the editor
  // is already open, and the page has to end it by itself: two changes are expected, the last of
  // them to `false`.
  await page.keyboard.press("Escape");
  await eventually(() => app.address).toBe(editor);
  await late.evaluate(({ come }) => come());
  // It may have ended again before the page hears of its beginning.
  await eventually(() => late.evaluate(({ seen }) => seen)).toEqual([expect.any(Boolean), false]);
  expect(app.errors).toEqual([]);
});

test("presenter, speaker view and a follower keep the same slide, also while the deck changes", async () => {
  const documentId = await makeTalk(mara);
  const app = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const follower = await ostrel.open({ as: "tomas", at: playerAt(documentId) });
  const { page } = app;
  await page.getByRole("button", { name: /Take the lead/ }).click();
  await page.getByText("are leading").waitFor();
  await follower.page.getByText("is leading").waitFor();
  const popup = await openSpeakerView(page);
  // The main window bears this longer title while a speaker view is open. Once the popup is closed
  // further down, it is back to "Plans".
  await eventually(() => Promise.all([popup.title(), page.title()])).toEqual(["Plans", "👋 🎤 Share | Plans"]);
  const allShow = (text: string) =>
    Promise.all([shows(page, text), speakerShows(popup, text), shows(follower.page, text)]);

  await popup.getByText("Breathe first").waitFor();
  await popup.keyboard.press("PageDown");
  await allShow("Stop 2");
  await page.keyboard.press("ArrowRight");
  await allShow("Stop 4");
  // A follower's own arrow key must move nobody while somebody leads, neither the follower nor the
  // others.
  await follower.page.keyboard.press("ArrowLeft");
  await allShow("Stop 4");

  // Without slide 1 the deck counts 2, 4 and 5, so the slide on the screen stays and becomes the
  // second of three. Removing slide 4 then takes away the one being shown, and all three windows
  // go on to 5.
  await mara.push(documentId, [removal(documentId, 1)]);
  await counts(page, "2 / 3");
  await allShow("Stop 4");
  await mara.push(documentId, [removal(documentId, 4)]);
  await allShow("Stop 5");
  // Skipped, it stays on the screen until the presenter leaves it.
  await mara.push(documentId, [setOp(slideId(5), "visibility", "hidden"), setOp(slideId(3), "visibility", undefined)]);
  // Slide 5 is hidden now but still counted while it is on the screen, after 2 and the newly shown
  // 3: "3 / 3". ArrowLeft leaves it, and it drops out of the count, which makes slide 3 "2 / 2".
  await counts(page, "3 / 3");
  await allShow("Stop 5");
  await page.keyboard.press("ArrowLeft");
  await counts(page, "2 / 2");
  await allShow("Stop 3");

  await button(follower.page, "Stop following").click();
  await follower.page.getByText("You no longer follow Mara Lindqvist").waitFor();
  await button(popup, "Previous slide").click();
  await shows(page, "Stop 2");
  // Waits until the follower's window has heard that the presenter is on slide 2. Without this,
  // "Stop 3" below would hold merely because the news hadn't arrived, and would say nothing about
  // having stopped following.
  await eventually(
    async () => Object.values(await follower.sub("presence/connected-users", documentId))[0]?.slideId,
  ).toBe(slideId(2));
  await shows(follower.page, "Stop 3");

  // Who follows somebody that doesn't lead has no other sign of it, least of all when a key does nothing.
  await button(page, "Stop leading").click();
  await follower.page.getByRole("button", { name: "Mara Lindqvist: Follow" }).click();
  const notice = follower.page.getByText("You are following Mara Lindqvist");
  await notice.waitFor();
  // The notice goes away by itself. It has to be gone before the key is pressed, so that the next
  // wait can only be met by a notice that the key brought back.
  await notice.waitFor({ state: "detached" });
  await shows(follower.page, "Stop 2");
  await follower.page.keyboard.press("ArrowRight");
  await notice.waitFor();
  await shows(follower.page, "Stop 2");

  // The newer lead holds, and ends with its window.
  await follower.page.getByRole("button", { name: /Take the lead/ }).click();
  // The former follower leads from slide 2 now, so one key brings all three windows to 3, the
  // previous leader's speaker view included.
  await follower.page.keyboard.press("ArrowRight");
  await allShow("Stop 3");
  await follower.page.close();
  await page.getByText("Tomas Okafor is no longer here").waitFor();
  await eventually(() => app.sub("multipresenter/state")).toEqual({ leading: false });

  await popup.close();
  await eventually(() => page.title()).toBe("Plans");
  const second = await openSpeakerView(page);
  // Leaving the player through its edit button has to close the speaker view with it.
  await page.getByTestId("player-edit-btn").click();
  await eventually(() => second.isClosed()).toBe(true);
  expect([...app.errors, ...follower.errors]).toEqual([]);
});

test.each(["player", "editor"])(
  "what somebody in the audience writes stays whole and on its slide, though the leader followed from the %s goes on meanwhile",
  async (from) => {
    const documentId = await makeTalk(mara);
    const leader = await ostrel.open({ as: "mara", at: playerAt(documentId) });
    const inEditor = { name: "slide", params: { workspaceId, documentId, slideId: slideId(1) } } as const;
    const follower = await ostrel.open({ as: "tomas", at: from === "editor" ? inEditor : playerAt(documentId) });
    const { page } = follower;
    // Two ways of being led in the player: following somebody in the editor and then pressing
    // play, or being in the player when that person takes the lead.
    if (from === "editor") {
      await button(page, "Mara Lindqvist").click();
      await page.getByText("You are following Mara Lindqvist").waitFor();
      await page.getByTestId("title-bar-play-btn").click();
    } else {
      await leader.page.getByRole("button", { name: /Take the lead/ }).click();
      await page.getByText("is leading").waitFor();
    }
    await page.getByTestId("player-action-open-comments").click();
    // Asks the follower's own window where the leader is. Once it answers with the new slide, the
    // move has arrived there, and a slide that still hasn't changed is being held back on purpose.
    // Callers finish the returned expectation with a matcher and await it.
    const leaderIsAt = () =>
      eventually(async () => Object.values(await follower.sub("presence/connected-users", documentId))[0]?.slideId);

    // Expects both on slide 1 and a text field with the focus, or about to get it. The leader
    // moves on in the middle of the sentence; the writer's window stays on "Stop 1" until
    // Control+Enter sends the text, and then catches up with "Stop 2".
    async function writeWhileLed(): Promise<void> {
      await page.locator("[role=textbox]:focus").waitFor();
      await page.keyboard.type("Is this ");
      await leader.page.keyboard.press("ArrowRight");
      await leaderIsAt().toBe(slideId(2));
      await page.keyboard.type("true?");
      await shows(page, "Stop 1");
      await page.keyboard.press("Control+Enter");
      await shows(page, "Stop 2");
    }

    await writeWhileLed();
    // Brings both back to slide 1, so that the reply is written under the same conditions as the
    // comment.
    await leader.page.keyboard.press("ArrowLeft");
    await page.getByTestId("comments-panel-reply-btn").click();
    await writeWhileLed();

    await leader.page.keyboard.press("ArrowLeft");
    await shows(page, "Stop 1");
    // The same once more with notes in the speaker view. There Escape ends the writing, and only
    // then does the player follow to slide 2. The two typed halves must come out joined, after the
    // "Breathe first" that was there.
    const popup = await openSpeakerView(page);
    await button(popup, "Edit").click();
    await popup.locator(".ProseMirror:focus").waitFor();
    await popup.keyboard.type(" and");
    await leader.page.keyboard.press("ArrowRight");
    await leaderIsAt().toBe(slideId(2));
    await popup.keyboard.type(" smile");
    await popup.keyboard.press("Escape");
    await shows(page, "Stop 2");
    // The fallback to an empty object gives `undefined` for a missing slide, so the polling goes
    // on where a direct access would throw.
    await eventually(async () =>
      Reflect.get((await mara.snapshot(documentId)).data.entities[slideId(1)] ?? {}, "notes"),
    ).toBe(html("<p>Breathe first and smile</p>"));

    // The comment and its reply have the same text, and both must belong to slide 1, although the
    // leader was on slide 2 when they were sent.
    await eventually(async () =>
      Object.values(await mara.live(["document", documentId], "comment")).map(({ message, slideId }) => [
        message,
        slideId,
      ]),
    ).toEqual(Array(2).fill(["<p>Is this true?</p>", slideId(1)]));
  },
);

test("who presents in full screen can free themselves there from a colleague who takes the lead", async () => {
  const documentId = await makeTalk(mara);
  const presenter = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const { page } = presenter;
  await button(page, "enter fullscreen").click();
  await eventually(() => presenter.sub("window/full-screen")).toBe(true);
  const colleague = await ostrel.open({ as: "tomas", at: playerAt(documentId) });
  await colleague.page.getByRole("button", { name: /Take the lead/ }).click();
  const notice = page.getByText("You are following Tomas Okafor");
  await notice.waitFor();
  await notice.waitFor({ state: "detached" });
  // While following, the key does nothing. Once the presenter is free, a single key goes from
  // slide 1 to 2; had the earlier press been carried out late, the deck would end up on 4.
  await page.keyboard.press("ArrowRight");
  await shows(page, "Stop 1");
  await button(page, "Stop following").click();
  await page.keyboard.press("ArrowRight");
  await shows(page, "Stop 2");
  expect(await presenter.sub("window/full-screen")).toBe(true);
  expect([...presenter.errors, ...colleague.errors]).toEqual([]);
});

test("Escape closes a comment's menu in the player first, then the comments", async () => {
  const { page } = await ostrel.open({ as: "mara", at: playerAt(await makeTalk(mara)) });
  await button(page, "Comments").click();
  const field = page.locator(".comment-area");
  // Typing waits for the focus, because keys pressed outside a field are commands of the player.
  await field.and(page.locator(":focus")).waitFor();
  await page.keyboard.type("Shorter?");
  await page.keyboard.press("Control+Enter");
  await page.getByText("Shorter?").hover();
  await button(page, "More").click();
  const item = page.getByText("Delete", { exact: true });
  await item.waitFor();
  await page.keyboard.press("Escape");
  await item.waitFor({ state: "detached" });
  // Checked once the menu is gone: the first Escape may take the menu alone, and the comment field
  // has to be there still for the second.
  expect(await field.count()).toBe(1);
  await page.keyboard.press("Escape");
  await field.waitFor({ state: "detached" });
});

test("whom somebody follows in the editor they follow in the player too, until they stop or lead themselves", async () => {
  const documentId = await makeTalk(mara);
  const leader = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const inEditor = { name: "slide", params: { workspaceId, documentId, slideId: slideId(1) } } as const;
  const follower = await ostrel.open({ as: "tomas", at: inEditor });
  const { page } = follower;
  const frame = page.locator(".follow-frame");
  // Holds once the follower's window knows the leader to be on that slide. The comparison is with
  // a list of one, so it also expects nobody else to be listed.
  const hasSeen = (slide: string) =>
    eventually(async () =>
      Object.values(await follower.sub("presence/connected-users", documentId)).map(({ slideId }) => slideId),
    ).toEqual([slide]);

  async function followIntoPlayer(): Promise<void> {
    await button(page, "Mara Lindqvist").click();
    await frame.waitFor();
    await play();
  }
  // Ends in the player but out of full screen. The Escape has to wait until full screen is
  // reported, since without full screen the same key would leave the player.
  async function play(): Promise<void> {
    await page.getByTestId("title-bar-play-btn").click();
    await page.getByTestId("player-slide-count").waitFor();
    await eventually(() => follower.sub("window/full-screen")).toBe(true);
    await page.keyboard.press("Escape");
    await page.getByTestId("player-edit-btn").waitFor();
  }
  // Works only outside full screen, the state `play` ends in, for there a single Escape leaves the
  // player.
  async function backToEditor(): Promise<void> {
    await page.keyboard.press("Escape");
    await page.locator("#read-layer .slide").waitFor();
  }

  // The leader goes from 1 to 2 and the follower's player goes along. Back in the editor the frame
  // is still there, and the next step, from 2 over the hidden slide to 4, moves the editor too.
  await followIntoPlayer();
  await leader.page.keyboard.press("ArrowRight");
  await shows(page, "Stop 2");
  await backToEditor();
  await frame.waitFor();
  await leader.page.keyboard.press("ArrowRight");
  await eventually(() => follower.address).toContain(slideId(4));

  await play();
  await button(page, "Mara Lindqvist: Stop following").click();
  await leader.page.keyboard.press("ArrowLeft");
  // The leader's step back must have reached this window before "Stop 4" can prove that it is no
  // longer followed.
  await hasSeen(slideId(2));
  await shows(page, "Stop 4");
  await backToEditor();
  expect(await frame.count()).toBe(0);

  await followIntoPlayer();
  await shows(page, "Stop 2");
  // Taking the lead ends the following and turns it round: the earlier leader's window now goes
  // along with this one from 2 to 4. In the editor no frame may be left.
  await page.getByRole("button", { name: /Take the lead/ }).click();
  await leader.page.getByText("is leading").waitFor();
  await leader.page.keyboard.press("ArrowRight");
  await page.keyboard.press("ArrowRight");
  await Promise.all([shows(page, "Stop 4"), shows(leader.page, "Stop 4")]);
  await backToEditor();
  expect(await frame.count()).toBe(0);
  expect([...leader.errors, ...follower.errors]).toEqual([]);
});

test("whom somebody follows in the editor they follow in the reader too, until they read on by themselves", async () => {
  const documentId = await makeTalk(mara);
  const leader = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const params = { workspaceId, documentId, slideId: slideId(1) };
  const follower = await ostrel.open({ as: "tomas", at: { name: "slide", params } });
  const { page } = follower;
  // Two ways of reading on by oneself, turning the page and opening the comments. Each pass has to
  // follow anew from the editor, as the one before ended the following.
  for (const [index, takeOver] of [
    () => page.keyboard.press("ArrowLeft"),
    () => page.getByTestId("reader-toggle-comments-btn").click(),
  ].entries()) {
    await follower.navigate({ name: "slide", params });
    await button(page, "Mara Lindqvist").click();
    await page.locator(".follow-frame").waitFor();
    await follower.navigate({ name: "reader-slide", params });
    await leader.page.keyboard.press("ArrowRight");
    // The leader isn't reset between the passes: the first step goes from 1 to 2, the second from
    // 2 to 4.
    await eventually(() => follower.address).toContain(slideId([2, 4][index] ?? 0));
    await takeOver();
    await page.getByText("You no longer follow Mara Lindqvist").waitFor();
    expect(await follower.sub("presence/followed-user")).toBeUndefined();
  }
  expect([...leader.errors, ...follower.errors]).toEqual([]);
});

test("of two who follow each other in the player, only the later goes after the other", async () => {
  const documentId = await makeTalk(mara);
  const { page } = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const { page: later } = await ostrel.open({ as: "tomas", at: playerAt(documentId) });
  await button(page, "Tomas Okafor: Follow").click();
  await later.keyboard.press("ArrowRight");
  await shows(page, "Stop 2");
  // Following back ends the first following, otherwise each window would wait for the other and
  // neither could lead. From then on a key in the first window moves both, from 2 to 4.
  await button(later, "Mara Lindqvist: Follow").click();
  await page.getByText("You no longer follow Tomas Okafor").waitFor();
  await page.keyboard.press("ArrowRight");
  await Promise.all([shows(page, "Stop 4"), shows(later, "Stop 4")]);
});

test("notes typed in the speaker view land on their slide, though the slide changes, the window closes or the player reloads at once", async () => {
  const documentId = await makeTalk(mara);
  const app = await ostrel.open({ as: "mara", at: playerAt(documentId, slideId(2)) });
  const popup = await openSpeakerView(app.page);
  // Gives the notes of slides 2, 4 and 5 in that order, the order in which the test writes them.
  const notes = async () => {
    const { entities } = (await mara.snapshot(documentId)).data;
    return [2, 4, 5].map((number) => Reflect.get(entities[slideId(number)] ?? {}, "notes"));
  };
  // For a slide without notes, as only that one offers this button. The focus is awaited so that
  // the text goes into the notes and isn't taken for commands.
  async function write(speaker: Page, text: string): Promise<void> {
    await button(speaker, "Add notes for this slide").click();
    await speaker.locator(".ProseMirror:focus").waitFor();
    await speaker.keyboard.type(text);
  }

  await write(popup, "Ask a question");
  await app.page.keyboard.press("ArrowRight");
  await speakerShows(popup, "Stop 4");
  // The rest of the sentence turns no slide.
  await popup.keyboard.type(" or two ");
  await write(popup, "Wait");
  // Closes straight after the typing, with no pause for saving. The player must keep both its
  // slide and the text "Wait" for slide 4.
  await popup.evaluate(() => window.close());
  await shows(app.page, "Stop 4");

  await app.page.keyboard.press("ArrowRight");
  await write(await openSpeakerView(app.page), "Bow");
  await app.page.reload();
  // The first entry is "Ask a question" without " or two ": what was typed after the slide had
  // changed may end up neither on slide 2 nor on slide 4.
  await eventually(notes).toEqual(["Ask a question", "Wait", "Bow"].map((text) => html(`<p>${text}</p>`)));
  await shows(app.page, "Stop 5");

  const speaker = await openSpeakerView(app.page);
  await button(speaker, "Edit").click();
  await speaker.locator(".ProseMirror:focus").waitFor();
  await speaker.keyboard.type(" low");
  // As when a person turns to the main window. Here each window keeps its own focus.
  await speaker.locator(".ProseMirror").blur();
  await app.navigate({ name: "dashboard", params: { workspaceId } });
  await eventually(async () => (await notes())[2]).toBe(html("<p>Bow low</p>"));
  expect(app.errors).toEqual([]);
});

test("who writes the notes of a slide that is taken away is told, and the rest of the sentence turns no slide", async () => {
  const documentId = await makeTalk(mara);
  const app = await ostrel.open({ as: "mara", at: playerAt(documentId, slideId(2)) });
  const popup = await openSpeakerView(app.page);
  await button(popup, "Add notes for this slide").click();
  await popup.locator(".ProseMirror:focus").waitFor();
  await popup.keyboard.type("Ask a question");
  await mara.push(documentId, [removal(documentId, 2)]);
  await shows(app.page, "Stop 4");
  // The slide is gone and the player stands on 4, but the writer is still in the sentence. Its
  // spaces and the Enter would turn slides if they counted as commands.
  await popup.keyboard.type(" and wait ");
  await popup.keyboard.press("Enter");
  await popup.getByText("What you wrote is kept with it").waitFor();
  await speakerShows(popup, "Stop 4");

  // A clicker's key counts again, and turning the slide also removes the notice. The step back
  // with ArrowLeft shows that ordinary keys work again too.
  await popup.keyboard.press("PageDown");
  await shows(app.page, "Stop 5");
  await popup.getByText("What you wrote is kept with it").waitFor({ state: "detached" });
  await popup.keyboard.press("ArrowLeft");
  await shows(app.page, "Stop 4");
  // The removed slide is no longer in the list, yet its entity can still be read. It holds what
  // was written before the removal, without the " and wait " that came later.
  const notes = async () => Reflect.get((await mara.snapshot(documentId)).data.entities[slideId(2)] ?? {}, "notes");
  await eventually(notes).toBe(html("<p>Ask a question</p>"));
});

test("the speaker view's grid, typed number and stopwatch work, and its settings outlive the page", async () => {
  const documentId = await makeTalk(mara);
  const app = await ostrel.open({ as: "mara", at: { name: "reader-document", params: { workspaceId, documentId } } });
  await app.page.getByTestId("reader-btn").click();
  const [popup] = await Promise.all([app.page.waitForEvent("popup"), button(app.page, "Speaker view").click()]);

  await button(popup, "All slides").click();
  await popup.getByRole("dialog").getByRole("button", { name: "Slide 3" }).click();
  await shows(app.page, "Stop 4");
  // A number beyond the deck goes to the last slide and 0 to the first. Letters are no number and
  // leave the deck where it is, on 5. The line break at the end of the typed text acts as Enter.
  for (const [typed, stop] of [
    ["999", 5],
    ["abc", 5],
    ["0", 1],
  ] as const) {
    await popup.getByTitle("Go to slide").click();
    await popup.keyboard.type(`${typed}\n`);
    await shows(app.page, `Stop ${stop}`);
  }

  const time = () => popup.getByRole("timer").textContent();
  // The stopwatch has to have moved first, otherwise "00:00" after the reset would prove nothing.
  // The reset also stops it, as the start button shows.
  await eventually(time).not.toBe("00:00");
  await button(popup, "Start again").click();
  await button(popup, "Start the stopwatch").waitFor();
  expect(await time()).toBe("00:00");

  const notesWidth = async (window: Page) =>
    (await window.getByTestId("studio-v2--module--notes").boundingBox())?.width ?? 0;
  const before = await notesWidth(popup);
  const { x = 0, y = 0 } = (await button(popup, "Width of the notes").boundingBox()) ?? {};
  await popup.mouse.move(x + 5, y + 50);
  await popup.mouse.down();
  // Drags the handle 100 pixels to the right, with steps in between so that the page sees a
  // movement and not one jump.
  await popup.mouse.move(x + 105, y + 50, { steps: 3 });
  await popup.mouse.up();
  // A precision of -0.5 allows a difference of 10^0.5 / 2, about 1.6 pixels.
  expect(await notesWidth(popup)).toBeCloseTo(before + 100, -0.5);
  await button(popup, "Larger text").click();
  await button(popup, "View").click();
  await popup.getByRole("switch", { name: "Clock" }).click();

  await app.page.reload();
  // The reload closes the speaker view, so the clock, the text size and the width found in the
  // next one must have been stored.
  await eventually(() => popup.isClosed()).toBe(true);
  const again = await openSpeakerView(app.page);
  await again.locator(".studio-v2--clock").waitFor();
  expect(await again.locator(".studio-notes").evaluate((notes) => getComputedStyle(notes).fontSize)).toBe("22px");
  expect(await notesWidth(again)).toBeCloseTo(before + 100, -0.5);
  expect(app.errors).toEqual([]);
});

test("notes show in whatever deck has some until they are switched off, though other choices were made in one without", async () => {
  const talk = playerAt(await makeTalk(mara));
  const bare = playerAt((await mara.createDeck()).documentId);
  const app = await ostrel.open({ as: "mara", at: bare });
  // The count in a row is checked before its switch is pressed, so it shows the effect of the rows
  // above. Changing the clock in a deck without notes doesn't hide them in the talk, nor does the
  // next-slide switch; after "Speaker notes" is switched off, the talk shows none.
  for (const [at, notes, choice] of [
    [bare, 0, "Clock"],
    [talk, 1, "Next slide"],
    [talk, 1, "Speaker notes"],
    [talk, 0, "Clock"],
  ] as const) {
    await app.navigate(at);
    await app.page.reload();
    const popup = await openSpeakerView(app.page);
    expect(await popup.getByTestId("studio-v2--module--notes").count()).toBe(notes);
    await button(popup, "View").click();
    await popup.getByRole("switch", { name: choice }).click();
  }
  expect(app.errors).toEqual([]);
});

test("in the speaker view Space moves on after a click and a clicker out of the notes; a button reached by Tab keeps Space", async () => {
  const { page } = await ostrel.open({ as: "mara", at: playerAt(await makeTalk(mara)) });
  const popup = await openSpeakerView(page);
  await button(popup, "Slide 2").click();
  // The click left its mark on a button, but Space must go on to slide 4 and not press "Slide 2"
  // again.
  await popup.keyboard.press(" ");
  await shows(page, "Stop 4");
  await button(popup, "Edit").click();
  await popup.locator(".ProseMirror:focus").waitFor();
  // A click on a tool beside the notes must not end the writing: the text, spaces included, still
  // goes into them and the slide stays. PageUp, a clicker's key, does turn the slide from within
  // the notes.
  await button(popup, "Larger text").click();
  await popup.keyboard.type(" and so on");
  await popup.locator(".ProseMirror:focus", { hasText: "and so on" }).waitFor();
  await shows(page, "Stop 4");
  await popup.keyboard.press("PageUp");
  await shows(page, "Stop 2");
  await button(popup, "Edit").click();
  await popup.locator(".ProseMirror:focus").waitFor();
  await popup.keyboard.type("Well");
  await popup.keyboard.press("Escape");
  await button(popup, "Edit").waitFor();
  await popup.keyboard.press(" ");
  await shows(page, "Stop 4");
  await popup.keyboard.press("PageUp");
  await shows(page, "Stop 2");

  // Tab reaches the button after "View", and Space presses it, which takes the deck from 2 back to
  // 1. Had Space counted as the command to go on, slide 4 would be showing.
  await button(popup, "View").focus();
  await popup.keyboard.press("Tab");
  await popup.keyboard.press(" ");
  await shows(page, "Stop 1");

  await button(page, "Comments").click();
  await page.locator(".comment-area:focus").waitFor();
  await page.keyboard.press("Escape");
  await page.locator(".comment-area").waitFor({ state: "detached" });
  // With the comments closed by Escape, Space belongs to the player again and moves from 1 to 2
  // instead of opening them once more.
  await page.keyboard.press(" ");
  await shows(page, "Stop 2");
});

test("a blocked speaker view is said, and opens from the notice", async () => {
  const { page } = await ostrel.open({ as: "mara", at: playerAt(seasonTwo) });
  await page.evaluate(() => {
    const { open } = window;
    // Answers a single call with `null`, as a browser does when it blocks a popup, and puts the
    // real function back at once, so that the button in the notice can open the window.
    window.open = () => {
      window.open = open;
      return null;
    };
  });
  await button(page, "speaker view").click();
  await page.getByText("The browser blocked the speaker view").waitFor();
  const [popup] = await Promise.all([page.waitForEvent("popup"), button(page, "Open speaker view").click()]);
  await popup.locator(".current-slide-module .slide").waitFor();
  await page.getByText("The browser blocked the speaker view").waitFor({ state: "detached" });
});

test("a recording moves the deck on in one unbroken video, and can be sought in", async () => {
  const app = await ostrel.open({ as: "mara", at: playerAt(welcomeAboard) });
  const { page } = app;
  await counts(page, "1 / 6");
  expect(await button(page, "play").count()).toBe(0);
  await page.keyboard.press(" ");
  await counts(page, "2 / 6");
  // This one element is kept for the rest of the test. Time and playing state are read from it, so
  // a player that put a new video in its place on the next slide would fail.
  const video = await page.getByTestId("clip-video").elementHandle();
  const time = () => video?.evaluate((element: HTMLVideoElement) => element.currentTime);

  const scrubber = page.getByRole("slider");
  const { width = 0 } = (await scrubber.boundingBox()) ?? {};
  // The slider covers the part of the recording that belongs to this slide, five seconds: 0.8 of
  // it is second 4. A precision of 0 allows half a second either way.
  await scrubber.click({ position: { x: width * 0.8, y: 12 } });
  await eventually(time).toBeCloseTo(4, 0);
  // In the page, which is on the next slide five seconds later.
  const pausedOnThird = page.waitForFunction((element) => {
    if (document.querySelector("[data-test-id=player-slide-count]")?.textContent !== "3 / 6") return undefined;
    const isPlaying = element instanceof HTMLVideoElement && element.isConnected && !element.paused;
    document.querySelector<HTMLElement>("button[aria-label=pause]")?.click();
    // An object counts as true even when `isPlaying` is false, so the wait ends at the first look
    // at slide 3. A bare `false` would be taken for "not yet" and be asked again.
    return { isPlaying };
  }, video);
  // Pressed only after the wait above has been started, so that the change to slide 3 isn't
  // missed.
  await page.keyboard.press(" ");
  expect(await (await pausedOnThird).jsonValue()).toEqual({ isPlaying: true });

  await button(page, "play").waitFor();
  await page.keyboard.press("ArrowRight");
  // Slide 4 begins at second 10 of the same video, after two parts of five seconds.
  await eventually(time).toBeCloseTo(10, 0);
  await scrubber.click({ position: { x: width * 0.9, y: 12 } });
  await button(page, "play").click();
  await counts(page, "5 / 6");
  await eventually(() => page.getByTestId("clip-video").count()).toBe(0);
  // Slide 5 has no video, and the count is looked at again to see that the deck stays there.
  await counts(page, "5 / 6");
  expect(app.errors).toEqual([]);
});

test("for whom somebody leads, a recording stops at its end", async () => {
  const leader = await ostrel.open({ as: "mara", at: playerAt(welcomeAboard) });
  const { page, errors } = await ostrel.open({ as: "tomas", at: playerAt(welcomeAboard) });
  await leader.page.getByRole("button", { name: /Take the lead/ }).click();
  await page.getByText("is leading").waitFor();
  await leader.page.keyboard.press("ArrowRight");
  await counts(page, "2 / 6");
  await button(page, "play").click();
  // The pause button proves that playing has begun. Without this step the wait for "play" could be
  // met by the button as it was before the click.
  await button(page, "pause").waitFor();
  await button(page, "play").waitFor();
  await counts(page, "2 / 6");
  expect([...errors, ...leader.errors]).toEqual([]);
});

/** For two seconds of the page's own time: a busy machine may keep it from asking for anything. */
const asksForNothing = (page: Page) =>
  page.evaluate(async () => {
    const fetched = () => performance.getEntriesByType("resource").length;
    const before = fetched();
    // Twenty rounds of at least 100 ms. Each also waits for an idle moment, so a page too busy to
    // send its requests makes the rounds longer instead of passing for quiet.
    for (let step = 0; step < 20; step++) {
      await new Promise((done) => setTimeout(done, 100));
      await new Promise((done) => requestIdleCallback(done));
    }
    return fetched() === before;
  });

/**
 * Expects the deck on its first slide and turns it up to slide number `slides`, one key for each.
 */
async function showsAllPictures(app: AppWindow, slides: number): Promise<void> {
  for (let number = 2; number <= slides; number++) {
    await app.page.keyboard.press("ArrowRight");
    await counts(app.page, `${number} / ${slides}`);
    await app.ready();
    // A placeholder is no image and has no `naturalWidth`, so a slide still showing one fails
    // until the picture is there. A slide without pictures passes, as `every` holds for an empty
    // list.
    const pictures = app.page.getByTestId("current-slide").locator("img, .media-placeholder");
    await eventually(() =>
      pictures.evaluateAll((all: HTMLImageElement[]) => all.every((one) => one.naturalWidth > 0)),
    ).toBe(true);
  }
}

test("an open presentation goes on to its end without network, every picture and font in place", async () => {
  const app = await ostrel.open({ as: "mara", at: playerAt(seasonTwo) });
  const { page } = app;
  await counts(page, "1 / 7");
  // The network may go only when the page has stopped loading things ahead, otherwise a picture
  // still on its way would be lost.
  await eventually(() => asksForNothing(page)).toBe(true);
  await app.context.setOffline(true);
  const missed: string[] = [];
  // Notes only failed pictures, fonts, scripts and styles. Other requests are left out, as they
  // may well fail without network.
  page.on(
    "requestfailed",
    (request) => /image|font|script|style/.test(request.resourceType()) && missed.push(request.url()),
  );

  await showsAllPictures(app, 7);
  await counts(page, "7 / 7");
  expect(missed).toEqual([]);

  const typeface = (window: Page) => window.locator("body").evaluate((body) => getComputedStyle(body).fontFamily);
  const speakerView = await openSpeakerView(page);
  // The computed family is just the declared list of names and is the same whether or not a font
  // file has arrived, hence the further check below.
  expect(await typeface(speakerView)).toBe(await typeface(page));
  // Fails where the file doesn't come.
  expect(await speakerView.evaluate(async () => (await document.fonts.load("1em Lato")).length)).toBeGreaterThan(0);
});

test("a deck that was only opened in the editor can be presented without network, with its photos", async () => {
  const photo = (name: string) =>
    image([200, 200, 600, 600], { url: `${ostrel.backend.addresses.files}/photos/${name}.webp`, imageRatio: 1.5 });
  // The last one is far below what the slide list shows.
  const slides = [[], [photo("paint-brushes")], [], [], [], [], [], [], [photo("still-lake-at-dawn")]];
  // A low window keeps the ninth slide out of sight in the list, so its photo has to be fetched
  // without ever having been shown there.
  const viewport = { width: 1400, height: 500 };
  const { app } = await openEditor(ostrel, await createDeck(ostrel, ...slides), "mira", { viewport });
  await eventually(() => asksForNothing(app.page)).toBe(true);
  await app.context.setOffline(true);
  await button(app.page, "Present").click();
  await counts(app.page, "1 / 9");
  await showsAllPictures(app, 9);
});

test("somebody who may only view gets no speaker view and no way to edit, and leaves to the dashboard", async () => {
  const documentId = await makeTalk(mara);
  await mara.share(documentId, demoPeople.petra.email, "view");
  const app = await ostrel.open({ as: "petra", at: playerAt(documentId) });
  await shows(app.page, "Stop 1");
  // The slide has been seen by now, so a count of 0 means that the buttons are withheld and not
  // merely late.
  expect([await button(app.page, "speaker view").count(), await button(app.page, "Edit").count()]).toEqual([0, 0]);
  await button(app.page, "hide controls").click();
  await app.page.getByTestId("player-slide-count").waitFor({ state: "detached" });
  // With the controls hidden, the first Escape only brings them back, as the count shows. The
  // second leaves, and for this person that leads to the dashboard and not to the editor.
  await app.page.keyboard.press("Escape");
  await counts(app.page, "1 / 4");
  await app.page.keyboard.press("Escape");
  await eventually(() => app.address).toContain("/app/dashboard");
});
