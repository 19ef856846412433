/*
 * Drives the comments panel, the inbox and the list for mentions in real browser windows, with a
 * backend behind them. Tests act through the page and read back in two ways: messages gives what a
 * window shows, and stored what the backend holds, so a comment that only looks posted is told
 * from one that is. mention writes a comment directly where typing it isn't the point. What one
 * window does reaches the others in its own time, so such checks are polled with eventually.
 */
import type { Page } from "playwright-core";
import { button, deckOf, openTogether } from "tests/collaboration/support";
import type { EditedDeck, Editor } from "tests/editor/support";
import { demoEditorId, demoPeople } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/**
 * The child selectors keep out the reply fields inside the threads, so this finds the field for a
 * new thread alone.
 */
const newField = (page: Page) => page.locator(".comments-add > .comment-reply .comment-area");
const messages = (page: Page) => page.locator(".comment-message").allTextContents();
/**
 * Pairs of id and comment, asked of the backend by the deck's writer and so independent of any
 * window. Deleted comments are left out.
 */
const stored = async ({ writer, documentId }: EditedDeck) =>
  Object.entries(await writer.live(["document", documentId], "comment"));

/**
 * The shortcut closes an open panel, so this may be called only while the panel is closed;
 * otherwise the wait for the field would run out.
 */
async function openPanel({ page }: Editor): Promise<void> {
  await page.keyboard.press("Alt+c");
  await newField(page).waitFor();
}

/**
 * Types at the place where the click puts the caret, so a draft already in the field becomes part
 * of what is posted.
 */
async function post(page: Page, text: string): Promise<void> {
  await newField(page).click();
  await page.keyboard.type(text);
  await page.keyboard.press("Control+Enter");
}

/** Mira's, written without a window. */
async function mention(deck: EditedDeck, editorId: string, own: object = {}): Promise<string> {
  const { writer, documentId, slideIds } = deck;
  const id = crypto.randomUUID();
  // The backend learns whom to notify from the id in data-editor-id. The name inside is mere
  // filler, and the window shows the person's real one.
  const message = `<p>Look, <span class="mention" data-editor-id="${editorId}">@You</span></p>`;
  // Lies on the second slide unless own says otherwise, so a test that uses the default needs a
  // deck of two for it to have a place.
  const comment = {
    documentId,
    editorId: writer.editorId,
    slideId: slideIds[1] ?? "",
    message,
    createdAt: 1,
    updatedAt: 1,
  };
  // own is spread last and so wins over the values above, as with { resolved: true }.
  await writer.set(["document", documentId], "comment", id, { ...comment, ...own });
  return id;
}

it("a mention rings the bell, and the click in the inbox leads to the slide and the thread", async () => {
  const deck = await deckOf(ostrel, "One", "Two");
  const mira = await openTogether(ostrel, deck, "mira");
  const jonas = await ostrel.open({ as: "jonas" });
  const [bell, count] = [jonas.page.getByTestId("inbox-bell"), jonas.page.getByTestId("inbox-count")];
  await bell.click();
  await jonas.page.locator(".inbox").waitFor();
  await jonas.page.keyboard.press("Escape");
  // The bare label means that nothing is waiting, so the count of 1 further down stands for the
  // new mention alone.
  await eventually(() => bell.getAttribute("aria-label")).toBe("Notifications");

  await mira.app.dispatch(["editor/go-to-slide", deck.slideIds[1] ?? ""]);
  await openPanel(mira);
  await newField(mira.page).click();
  await mira.page.keyboard.type("See www.example.com and <b>ask</b> @jo");
  await eventually(() => mira.page.locator(".mention-list-item").allTextContents()).toEqual([
    expect.stringContaining("Jonas Berg"),
  ]);
  // The first takes the name, and the second makes a line that isn't posted.
  for (const key of ["Enter", "Enter", "Control+Enter"]) await mira.page.keyboard.press(key);

  await eventually(() => count.textContent()).toBe("1");
  await jonas.page.locator(".toast-alert", { hasText: "Mira Sato mentioned you" }).waitFor();
  await bell.click();
  await jonas.page.locator(".notification-item", { hasText: "Mira Sato mentioned you in Plans" }).click();
  const thread = jonas.page.locator(".comment-thread.active");
  // Picking a name puts a space behind it, hence the one at the end.
  await eventually(() => thread.locator(".comment-message").textContent()).toBe(
    "See www.example.com and <b>ask</b> @Jonas Berg ",
  );
  // One paragraph: the empty line from the second Enter was dropped.
  expect(await thread.locator(".comment-message p").count()).toBe(1);
  expect(await thread.getByRole("link").getAttribute("href")).toBe("https://www.example.com/");
  expect(await jonas.sub("editor/current-slide-id")).toBe(deck.slideIds[1]);
  // Following the notification is what marks it as read.
  expect((await jonas.sub("notifications/list", "user"))[0]?.readAt).toBeDefined();

  // He may answer, react and resolve, but not change her words.
  await thread.hover();
  // The pointer has to be over the comment first, since that is when its buttons matter; only then
  // does the absence of More mean that he may not edit.
  expect(await button(thread, "More").count()).toBe(0);
  await button(thread, "Reply").click();
  await jonas.page.keyboard.type("Seen");
  await button(thread, "Reply").click();
  await eventually(() => messages(mira.page)).toEqual([expect.stringContaining("See"), "Seen"]);
  // Both pick the first reaction, so they share one label, which counts 2.
  for (const { page } of [jonas, mira]) {
    await page.getByTestId("reactions-toggle").click();
    await page.locator(".reaction-popover-item").first().click();
  }
  await eventually(() => mira.page.locator(".reaction-label").textContent()).toBe("2");
  await post(jonas.page, "And the prices?");
  await eventually(() => messages(mira.page)).toHaveLength(3);
  const first = jonas.page.locator(".comment-thread", { hasText: "Seen" });
  await first.getByTestId("comment").first().hover();
  // The other thread comes under the pointer.
  await button(first, "Resolve").dblclick();
  // The double click resolved one thread only. Had its second half hit the thread that moved up,
  // both would be gone from Mira's panel.
  await button(mira.page, "Show 1 resolved comment").waitFor();
  expect(await messages(mira.page)).toEqual(["And the prices?"]);

  // His address still names the thread, which is hidden now.
  await jonas.page.keyboard.press("Escape");
  await bell.click();
  // The same notification a second time: the way to a thread must work although the address
  // doesn't change, and although the thread is folded away as resolved.
  await jonas.page.locator(".notification-item", { hasText: "Mira Sato mentioned you in Plans" }).click();
  await thread.getByText("Seen").waitFor();

  // His window's copy still has the slide when the notification leads there.
  await jonas.navigate({ name: "home", params: { workspaceId: workspace[1] } });
  const removal = { op: "delete-after", entity: deck.documentId, attribute: "slides" } as const;
  // Removed while he is on the home page, so the click has to cope with a slide that goes during
  // the loading.
  await deck.writer.push(deck.documentId, [{ ...removal, value: deck.slideIds[1] ?? "" }]);
  await bell.click();
  await jonas.page.locator(".notification-item", { hasText: "Mira Sato mentioned you in Plans" }).click();
  await jonas.page.getByText("That slide isn’t there any more.").waitFor();
  expect([mira.app.errors, jonas.errors]).toEqual([[], []]);
});

it("the editor's tools keep their places, and its menu stays open, while what it shows of colleagues comes", async () => {
  const deck = await deckOf(ostrel, "One");
  const { page } = await openTogether(ostrel, deck, "mira");
  await openTogether(ostrel, deck, "jonas");
  // Holds back all idle work of the page until the test calls rest(), which makes the moment
  // before the colleagues appear last as long as needed. The script runs at the next load, hence
  // the reload.
  await page.addInitScript(() => {
    const whenIdle = window.requestIdleCallback;
    const rest = new Promise<void>((resolve) => Object.assign(window, { rest: resolve }));
    window.requestIdleCallback = (...given) => {
      void rest.then(() => whenIdle(...given));
      return 0;
    };
  });
  await page.reload();
  await page.getByTestId("reactions-toggle").click();
  const choices = page.locator(".reaction-popover-item");
  await choices.first().waitFor();
  const search = page.getByTestId("titlebar-quick-menu-btn");
  // Measured while the colleagues are still missing, to be compared once they are there.
  const place = await search.boundingBox();

  await page.evaluate("rest()");
  await page.getByTestId("connected-user").waitFor();
  // Same position and same size: avatars that arrive late must find their room already kept.
  expect(await search.boundingBox()).toEqual(place);
  expect(await choices.count()).toBeGreaterThan(0);
});

it("what is typed outlives another slide, a reload and a lost network, and is no draft once posted", async () => {
  const deck = await deckOf(ostrel, "One", "Two");
  const mira = await openTogether(ostrel, deck, "mira");
  const { page, app } = mira;
  const goTo = (place: number) => app.dispatch(["editor/go-to-slide", deck.slideIds[place] ?? ""]);
  await openPanel(mira);
  await page.locator(".comment-area:focus").waitFor();
  // The next slide's field doesn't call back whoever has left it by keyboard.
  await page.keyboard.press("Shift+Tab");
  await goTo(1);
  // The label names the slide, so this waits for the new field and not for the old one on its way
  // out.
  await eventually(() => newField(page).getAttribute("aria-label")).toBe("Comment on slide 2");
  expect(await page.locator(".comment-area:focus").count()).toBe(0);
  await goTo(0);
  await page.keyboard.press("Alt+c");
  await newField(page).waitFor({ state: "detached" });
  // Opening the panel afresh takes the focus, whereas changing the slide after leaving the field
  // didn't.
  await openPanel(mira);
  await page.locator(".comment-area:focus").waitFor();
  await page.keyboard.type("Half a");
  await goTo(1);
  // A draft belongs to its slide, so the second slide's field starts out empty and the text is
  // back on the first.
  await eventually(() => newField(page).textContent()).toBe("");
  await goTo(0);
  await eventually(() => newField(page).textContent()).toBe("Half a");

  await newField(page).click();
  await page.keyboard.type(" thought");
  await page.reload();
  // The panel isn't opened again here; it comes back with the page, and the draft in it.
  await eventually(() => newField(page).textContent()).toBe("Half a thought");

  await app.context.setOffline(true);
  await post(page, ", whole");
  // Shown at once from the window's own copy, though nothing can reach the backend.
  await eventually(() => messages(page)).toEqual(["Half a thought, whole"]);
  await newField(page).click();
  await page.keyboard.type("Never mind");
  // Escape throws the draft away, and the reload further down proves that it stays away.
  await page.keyboard.press("Escape");
  await app.context.setOffline(false);
  // Exactly one comment, so the waiting post was neither lost nor sent twice when the network
  // returned.
  await eventually(async () => (await stored(deck)).map(([, { message }]) => message)).toEqual([
    "<p>Half a thought, whole</p>",
  ]);
  await page.reload();
  await eventually(() => messages(page)).toEqual(["Half a thought, whole"]);
  // Neither the posted text nor the discarded one may come back as a draft.
  expect(await newField(page).textContent()).toBe("");

  await newField(page).click();
  await page.keyboard.type("A draft");
  await goTo(1);
  await eventually(() => newField(page).textContent()).toBe("");
  await newField(page).click();
  await page.keyboard.type("Written while ");
  const removal = {
    op: "delete-after",
    entity: deck.documentId,
    attribute: "slides",
    value: deck.slideIds[1] ?? "",
  } as const;
  await deck.writer.push(deck.documentId, [removal]);
  // The window falls back to the first slide, which already has a draft of its own.
  await eventually(() => mira.app.sub("editor/current-slide-id")).toBe(deck.slideIds[0]);
  // Typed without a click, so the focus must have survived the change of slide.
  await page.keyboard.type("the slide went");
  // The two texts are joined, with the one being typed first and the older draft below it.
  // Replacing either would lose somebody's words.
  expect(await newField(page).innerText()).toMatch(/^Written while the slide went\s+A draft$/);
});

it("a draft follows into the person's other window, and goes there too when it is posted; one too long is kept", async () => {
  const deck = await deckOf(ostrel, "One");
  const mira = await openTogether(ostrel, deck, "mira");
  const { page } = mira;
  await openPanel(mira);
  await page.locator(".comment-area:focus").waitFor();
  await page.keyboard.press("Alt+c");
  await newField(page).waitFor({ state: "detached" });
  await openPanel(mira);
  await page.locator(".comment-area:focus").waitFor();
  await page.keyboard.type("Half a");
  // A second window of the same person, which has to take over the draft without any typing of its
  // own.
  const other = await mira.app.openSecond(deck.route);
  await other.dispatch(["option-panels/open", "comments"]);
  await eventually(() => newField(other.page).textContent()).toBe("Half a");
  await page.keyboard.type(" thought");
  await eventually(() => newField(other.page).textContent()).toBe("Half a thought");
  await page.keyboard.press("Control+Enter");
  // Posting must empty this field too, or the same comment could be posted from here again.
  await eventually(() => newField(other.page).textContent()).toBe("");

  // 21 characters times 15,000 make 315,000, put in below as a single insertion, since pressing
  // that many keys would take far too long.
  const log = "a line of a long log ".repeat(15_000);
  await newField(page).click();
  await page.keyboard.insertText(log);
  await page.keyboard.press("Control+Enter");
  await page.getByText("This comment is too long").waitFor();
  // The refused text has to stay complete in the field, so the length is compared and not just
  // that something is there.
  expect(await newField(page).textContent()).toHaveLength(log.length);
  expect(await messages(page)).toEqual(["Half a thought"]);
});

it("an author changes and deletes only what is their own; a reply that is being typed survives its thread", async () => {
  const deck = await deckOf(ostrel, "One");
  const [mira, jonas] = [await openTogether(ostrel, deck, "mira"), await openTogether(ostrel, deck, "jonas")];
  await Promise.all([mira, jonas].map(openPanel));
  async function choose(action: string): Promise<void> {
    await mira.page.getByTestId("comment").first().hover();
    await button(mira.page, "More").click();
    await button(mira.page, action).click();
  }
  async function deleteFirst(): Promise<void> {
    await choose("Delete");
    await button(mira.page.getByRole("alertdialog").or(mira.page.getByRole("dialog")), "Delete").click();
  }

  await post(mira.page, "Red");
  // Who writes on means no shortcut.
  await mira.page.keyboard.type("n");
  // Still one slide, so the letter went into a field and didn't set off a shortcut.
  expect(await mira.app.sub("document/slide-ids")).toHaveLength(1);
  await choose("Edit");
  await mira.page.keyboard.type(" or blue?");
  // Selects the whole line, so the strong element takes in the old word as well as what was added.
  await mira.page.keyboard.press("Shift+Home");
  await button(mira.page, "Bold").click();
  await button(mira.page, "Save").click();
  await eventually(() => jonas.page.locator(".comment-message strong").textContent()).toBe("Red or blue?");

  await button(jonas.page, "Reply").click();
  await jonas.page.keyboard.type("Blue");
  // Waits until the reply is recorded as unsent. Only then is it certain that the deletion meets a
  // draft that exists.
  await eventually(() => jonas.app.state((db) => Object.keys(db.comments?.unsent ?? {}).length)).toBe(1);
  await deleteFirst();
  const stranded = jonas.page.locator(".comments-stranded", { hasText: "Blue" });
  await stranded.waitFor();
  // Again without a click: the field moves to another part of the panel and must keep the caret,
  // or the mark would be lost.
  await jonas.page.keyboard.type("!");
  await button(stranded, "Reply").click();
  // With its thread gone, the reply is posted as a comment that stands by itself.
  await eventually(() => messages(mira.page)).toEqual(["Blue!"]);

  // Neither the page nor the backend lets her at his.
  const [[id = "", comment] = []] = await stored(deck);
  // Sent as events, past the buttons that she doesn't get to see. The removal after them goes to
  // the backend without the page, so both places have to refuse by themselves.
  await mira.app.dispatch(["comments/edit", id, "<p>Red</p>"]);
  await mira.app.dispatch(["comments/delete-confirmed", id]);
  await deck.writer.remove(["document", deck.documentId], "comment", id);
  // The whole comment is compared, so a changed time would show as well as a changed text.
  expect(await stored(deck)).toEqual([[id, comment]]);
  expect(await messages(mira.page)).toEqual(["Blue!"]);
});

it("a thread that a colleague resolves stays while one writes in it, and is open for both once one press posts the reply", async () => {
  const deck = await deckOf(ostrel, "One");
  const [mira, jonas] = [await openTogether(ostrel, deck, "mira"), await openTogether(ostrel, deck, "jonas")];
  await Promise.all([mira, jonas].map(openPanel));
  await post(mira.page, "Red?");
  await button(jonas.page, "Reply").click();
  await jonas.page.keyboard.type("Or ");
  await mira.page.getByTestId("comment").hover();
  await button(mira.page, "Resolve").click();
  // The thread is marked as resolved for him but isn't folded away, because his reply is
  // unfinished.
  await jonas.page.locator(".comment-thread.resolved").waitFor();
  await jonas.page.keyboard.type("blue");

  // Empty, it folds, and moves what is below.
  await newField(jonas.page).click();
  // A single press has to be enough, even if the layout shifts under the pointer between pressing
  // and releasing.
  await jonas.page.getByTestId("comments-panel-submit-reply-btn").click();
  // Both messages are visible without unfolding anything, so the reply has opened the thread
  // again.
  await eventually(() => messages(mira.page)).toEqual(["Red?", "Or blue"]);
  expect(await messages(jonas.page)).toEqual(["Red?", "Or blue"]);

  // Whoever thanks in a thread that they found resolved leaves it so.
  await mira.page.getByTestId("comment").first().hover();
  await button(mira.page, "Resolve").click();
  await button(jonas.page, "Show 1 resolved comment").click();
  await button(jonas.page, "Reply").click();
  await jonas.page.keyboard.type("Thanks");
  await jonas.page.keyboard.press("Control+Enter");
  await eventually(() => messages(jonas.page)).toEqual(["Red?", "Or blue", "Thanks"]);
  // Still resolved after the reply. The difference to the case above is that he began to write
  // when the thread was already resolved.
  await button(mira.page, "Show 1 resolved comment").waitFor();
});

it("in a private presentation only those who may read its comments are offered for a mention", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  const { documentId } = await writer.createDeck(writer.privateSpace);
  await writer.share(documentId, demoPeople.leyla.email, "comment");
  // Jonas may open the presentation but not read its comments, so a mention couldn't lead him
  // anywhere.
  await writer.share(documentId, demoPeople.jonas.email, "view");
  const route = { name: "document", params: { workspaceId: workspace[1], documentId } } as const;
  // The deck is put together by hand, since it lies in the private space. slideIds can stay empty,
  // as nothing here reads it.
  const mira = await openTogether(ostrel, { documentId, slideIds: [], route, writer }, "mira");
  await openPanel(mira);
  await newField(mira.page).click();
  await mira.page.getByTestId("comments-panel-mentions-btn").click();
  await eventually(() => mira.page.locator(".mention-list-item").allTextContents()).toEqual([
    expect.stringContaining("Leyla"),
  ]);
  // Escape closes the list, and leaves the text.
  await mira.page.keyboard.press("Escape");
  await eventually(() => mira.page.locator(".mention-list-item").count()).toBe(0);
  // The button typed the sign, and that remains when the list is closed.
  expect(await newField(mira.page).textContent()).toBe("@");
});

it("a guest who may only comment is led to a resolved thread in the reader, and comments in the player and on a phone", async () => {
  const deck = await deckOf(ostrel, "One", "Two");
  await deck.writer.share(deck.documentId, demoPeople.petra.email, "comment");
  const { editorId } = await Writer.signIn(ostrel.backend, "petra");
  // Resolved from the start, so the thread would be folded away if the notification didn't ask for
  // it.
  await mention(deck, editorId, { resolved: true });
  const petra = await ostrel.open({ as: "petra" });
  const { page } = petra;
  await page.getByTestId("inbox-bell").click();
  await page.locator(".notification-item", { hasText: "mentioned you in Plans" }).click();
  await page.locator(".comment-thread.active.resolved", { hasText: "Mira Sato" }).waitFor();

  await page.setViewportSize({ width: 390, height: 780 });
  await page.locator(".phone-slide-comments").waitFor();
  await newField(page).click();
  await page.keyboard.type("From the train");
  // A tap outside takes the focus from the field, and the text has to be there for the button all
  // the same.
  await page.locator(".phone-slide-comments h2").click();
  await eventually(() => newField(page).evaluate((field) => field.matches(":focus"))).toBe(false);
  // Pressed twice to see that it posts once; the full list compared in the player further down
  // would show a second copy.
  await page.locator(".comments-add").getByRole("button", { name: "Post" }).dblclick();
  await eventually(() => messages(page)).toContain("From the train");
  await button(page, "React").click();
  await button(page, "React with 🎉").click();
  await page.locator(".phone-reaction.user-reacted").waitFor();

  await page.setViewportSize({ width: 1280, height: 800 });
  const params = { workspaceId: workspace[1], documentId: deck.documentId, slideId: deck.slideIds[1] ?? "" };
  await petra.navigate({ name: "player-slide", params });
  await page.getByTestId("player-action-open-comments").click();
  // Opening the panel in the player puts the caret in the field, so the next key needs no click.
  await eventually(() => newField(page).evaluate((field) => field.matches(":focus"))).toBe(true);
  await page.keyboard.type("@");
  await page.locator(".mention-list-item").first().waitFor();
  // Closes the list, and neither the panel nor the player.
  await page.keyboard.press("Escape");
  // The first of three steps that Escape goes through: the list, then the text, then the panel.
  // Each press may undo only the innermost one.
  await page.locator(".mention-list-item").first().waitFor({ state: "detached" });
  // The next cancels the comment, and the next closes the panel.
  await page.keyboard.press("Escape");
  await eventually(() => newField(page).textContent()).toBe("");
  await page.keyboard.press("Escape");
  await newField(page).waitFor({ state: "detached" });
  await page.getByTestId("player-action-open-comments").click();
  // The spaces are the point: in the player they are also a key for turning pages, and must not be
  // that while somebody writes.
  await post(page, "Spaces don't turn pages");
  // The resolved mention isn't listed here, since nothing led to it this time.
  await eventually(() => messages(page)).toEqual(["From the train", "Spaces don't turn pages"]);
  await page.getByTestId("comment").last().hover();
  await button(page.getByTestId("comment").last(), "More").click();
  await button(page, "Edit").click();
  await page.keyboard.type("!");
  await page.keyboard.press("Control+Enter");
  await eventually(async () => (await stored(deck)).map(([, { message }]) => message)).toContain(
    "<p>Spaces don't turn pages!</p>",
  );
  expect(petra.errors).toEqual([]);
});

it("a guest whose right changes while they look can write when it allows that, and never loses their words", async () => {
  const deck = await deckOf(ostrel, "One");
  const { writer, documentId } = deck;
  const share = await writer.share(documentId, demoPeople.petra.email, "view");
  // Changes the right on the same link, so her access is altered while her window stays open.
  const allow = (privilege: "view" | "comment" | "edit") =>
    writer.client.call("/set-share-link-privilege", { ...share, privilege });
  await mention(deck, writer.editorId, { slideId: deck.slideIds[0] });
  const theirs = "Look, @Mira Sato";
  const petra = await ostrel.open({ as: "petra", at: deck.route });
  const { page } = petra;
  const openComments = page.getByTestId("player-action-open-comments");
  await eventually(() => petra.state(({ route }) => route?.name)).toMatch(/^player/);

  // The page hears of the right before it holds what that needs.
  await ostrel.backend.setFaults([{ path: "/pull-objects", delay: 6000 }]);
  await allow("comment");
  await openComments.click();
  await post(page, "From the player");
  await page.getByText("can’t be posted yet").waitFor();
  await ostrel.backend.setFaults([]);
  // Only the older comment: the refused post must not show as if it had gone through.
  await eventually(() => messages(page)).toEqual([theirs]);
  await newField(page).click();
  // Nothing is typed again, so what gets posted proves that the field kept the words after the
  // refusal.
  await page.keyboard.press("Control+Enter");
  await eventually(async () => (await stored(deck)).map(([, { message }]) => message)).toContain(
    "<p>From the player</p>",
  );
  await newField(page).click();
  await page.keyboard.type("Half a thought");
  await allow("view");
  await newField(page).waitFor({ state: "detached" });
  // With the right to comment gone, the window also has to drop what it holds of the document's
  // comments.
  await eventually(() => petra.state(({ objects }) => Object.keys(objects.document ?? {}))).toEqual([]);

  await page.setViewportSize({ width: 390, height: 780 });
  await petra.navigate({ name: "reader-document", params: { workspaceId: workspace[1], documentId } });
  await allow("edit");
  await page.locator(".phone-comments-bar").click();
  // The draft outlived the loss of the right, the change to a phone's size and another view of the
  // presentation.
  await eventually(() => newField(page).textContent()).toBe("Half a thought");
  await eventually(() => messages(page)).toEqual([theirs, "From the player"]);
  await newField(page).click();
  await page.keyboard.press("Control+Enter");
  // The mention, the one from the player and the finished draft.
  await eventually(() => stored(deck)).toHaveLength(3);
  expect(petra.errors).toEqual([]);
});

it("a guest who has become a member still owns what they wrote before", async () => {
  const deck = await deckOf(ostrel, "One");
  const { writer, documentId, slideIds } = deck;
  await writer.share(documentId, demoPeople.petra.email, "comment");
  const petra = await Writer.signIn(ostrel.backend, "petra");
  // The deck is copied with petra as its writer, so the comment is hers from her time as a guest.
  await mention({ ...deck, writer: petra }, writer.editorId, { slideId: slideIds[0] });
  const emails = [demoPeople.petra.email];
  await writer.client.call("/create-invitations", { editorId: writer.editorId, emails });
  const app = await ostrel.open({ as: "petra" });
  const { page } = app;
  // Her mails may include one about the shared presentation, so the invitation is picked by its
  // kind.
  const invitation = (await ostrel.backend.mails(emails[0])).findLast(({ kind }) => kind === "workspace-invitation");
  await page.goto(invitation?.link ?? "");
  // Waits until her window knows the workspace, written as its keyspace joined by a comma. Before
  // that she would open the presentation as a guest still.
  await eventually(() => app.state(({ knownKeyspaces }) => Object.keys(knownKeyspaces ?? {}))).toContain(
    workspace.join(),
  );
  await app.navigate(deck.route);
  await page.getByTestId("comment-toggle").click();
  await page.getByTestId("comment").hover();
  // This button is missing on other people's comments, so finding it already shows that hers is
  // recognised.
  await button(page, "More").click();
  await button(page, "Edit").click();
  await page.keyboard.type("!");
  await page.keyboard.press("Control+Enter");
  await eventually(async () => (await stored(deck)).map(([, { message }]) => message)).toEqual([
    expect.stringMatching(/!<\/p>$/),
  ]);
});

it.each([
  ["comment", "This comment has been deleted."],
  ["slide", /slide/i],
  ["presentation", /deleted/],
] as const)("a notification whose %s is gone says so", async (gone, said) => {
  const deck = await deckOf(ostrel, "One", "Two");
  const { writer, documentId, slideIds } = deck;
  const commentId = await mention(deck, demoEditorId("leyla"));
  // Finds the entry that belongs to the document. Entries without a documentId are passed over,
  // and with no match the id is an empty string.
  const [direntId = ""] = Object.entries(await writer.live(workspace, "dirent")).flatMap(([id, dirent]) =>
    "documentId" in dirent && dirent.documentId === documentId ? id : [],
  );
  // Removed before leyla opens her window, yet the notification is still in her inbox to be
  // clicked.
  if (gone === "comment") await writer.remove(["document", documentId], "comment", commentId);
  if (gone === "presentation") await writer.remove(workspace, "dirent", direntId);
  if (gone === "slide")
    await writer.push(documentId, [
      {
        op: "delete-after",
        entity: documentId,
        attribute: "slides",
        value: slideIds[1] ?? "",
        anchors: slideIds.slice(0, 1),
      },
    ]);

  const { page } = await ostrel.open({ as: "leyla" });
  await page.getByTestId("inbox-bell").click();
  // Picked by the comment's id in its link, since other notifications may read the same.
  await page.locator(`.notification-item[href*="${commentId}"]`).click();
  // What is gone decides where the answer appears, as a short message or as a page, so the texts
  // of both are joined and searched.
  await eventually(async () => (await page.locator(".toast-alert, .error-page").allTextContents()).join()).toMatch(
    said,
  );
});
