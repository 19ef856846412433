/*
 * Runs the version history against a real page, with pushes through the deck's writer or a second
 * editor playing the colleague. The first two tests paste an old version as a new slide and
 * restore a deleted slide, then check what undo takes back. The last two let an editor write while
 * offline, delete the same slide or text on the server, and only then reconnect, so that the two
 * changes collide. Changes arrive some time after they are pushed, so results that depend on the
 * server are polled or waited for.
 */
import { button, deckOf, openTogether } from "tests/collaboration/support";
import type { Editor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel({ env: { OSTREL_TEST_FAULTS: "1" } });

const openHistory = ({ page }: Editor) => page.getByTestId("version-history-toggle").getByRole("button").click();
const slidesOf = ({ app }: Editor) => app.sub("document/slide-ids");

/** "Night" becomes "Night train". */
async function writeOffline(editor: Editor): Promise<void> {
  // The editor is still offline on return, so that the caller can push a conflicting change first.
  // The caller has to end it with setOffline(false), or the words never reach the server.
  const { page, app } = editor;
  await app.context.setOffline(true);
  await editor.click([600, 300], { count: 2 });
  // Keys go to whatever has the focus, so typing waits until the double click has opened the text.
  // End then puts the caret behind the last word, wherever the click had set it.
  await page.locator("#read-layer .ProseMirror:focus").waitFor();
  await page.keyboard.press("End");
  await page.keyboard.type(" train");
  await page.keyboard.press("Escape");
}

it("an earlier version comes back as a new slide, in one step that can be undone", async () => {
  const deck = await deckOf(ostrel, "One", "Beds sold");
  const jonas = await openTogether(ostrel, deck, "jonas");
  const { page } = jonas;
  const { entities } = (await deck.writer.snapshot(deck.documentId)).data;
  // The id isn't known beforehand, so the text block is found by its words. This has to happen
  // before the push below replaces them.
  const headline =
    Object.values(entities).find((entity) => "body" in entity && entity.body?.includes("Beds"))?.id ?? "";
  const seqId = await deck.writer.push(deck.documentId, [setOp(headline, "body", "<p>Nearly full</p>")]);
  // Every change that comes has the versions asked for anew, which would end the error below by itself.
  await eventually(() => jonas.app.state(({ document }) => document?.seqId)).toBe(seqId);

  // The fault has to be in place before the panel opens, since opening it sends the request. It is
  // lifted before "Try again", so the second request gets through.
  await ostrel.backend.setFaults([{ path: "/fetch-slide-versions", status: 500 }]);
  await openHistory(jonas);
  await page.getByText("The history couldn’t be loaded").waitFor();
  await ostrel.backend.setFaults([]);
  await button(page, "Try again").click();
  // Only the second slide was changed, so the first one, which is open, has nothing to list.
  await page.getByText("This slide has no earlier versions.").waitFor();

  await button(page, "All slides").click();
  await button(page.getByRole("dialog"), "Slide 2").click();
  const [shown, paste] = [page.locator(".slide-history-slide"), page.getByTestId("paste-as-new-slide-button")];
  await eventually(() => shown.innerText()).toContain("Nearly full");
  // The newest version is chosen at first, and that one can't be pasted. ArrowLeft goes one
  // version back.
  expect(await paste.isDisabled()).toBe(true);
  await page.keyboard.press("ArrowLeft");
  await eventually(() => shown.innerText()).toContain("Beds sold");
  expect(await page.getByTestId("version-info").textContent()).toMatch(/^Created by.*Mira Sato/);

  // A colleague's change makes the line longer, and leaves the choice.
  await deck.writer.push(deck.documentId, [setOp(headline, "body", "<p>Full by June</p>")]);
  // The three are "Beds sold", "Nearly full" and "Full by June". The count grows from two to three
  // while the first stays chosen.
  await eventually(() => page.getByRole("slider").getAttribute("aria-valuetext")).toContain("Version 1 of 3");
  // The second click of the pair must not paste another slide: the next checks allow one new slide
  // at the end, made the current one, and one undo step.
  await paste.dblclick();
  await eventually(() => page.locator("#read-layer").innerText()).toContain("Beds sold");
  expect(await slidesOf(jonas)).toEqual([...deck.slideIds, await jonas.app.sub("editor/current-slide-id")]);
  expect(await jonas.undoSteps()).toBe(1);
  // The number of slides goes from 3 to 2 with Delete, back to 3 with the first undo, and to 2
  // with the second, which takes back the pasting itself.
  await page.keyboard.press("Delete");
  await eventually(() => slidesOf(jonas)).toEqual(deck.slideIds);
  await page.keyboard.press("Control+z");
  await eventually(async () => (await slidesOf(jonas)).length).toBe(3);
  await page.keyboard.press("Control+z");
  await eventually(() => slidesOf(jonas)).toEqual(deck.slideIds);
  // Undoing the paste leaves the colleague's latest text on the source slide as it was.
  await eventually(() => page.locator("#read-layer").innerText()).toContain("Full by June");
});

it("a slide that a colleague deleted is restored to its place, for both, and can be undone", async () => {
  const deck = await deckOf(ostrel, "One", "Two", "Three", "Four");
  const [first = "", second = "", third = "", fourth = ""] = deck.slideIds;
  const [mira, jonas] = [await openTogether(ostrel, deck, "mira"), await openTogether(ostrel, deck, "jonas")];
  const { page } = jonas;
  await openHistory(jonas);
  await page.getByTestId("deleted-slides-tab").click();
  await page.getByText("No deleted slides").waitFor();

  await page.getByTestId("slide-history-tab").click();
  await button(page.getByRole("dialog"), "Slide 3").click();
  // The third slide is open in the history when it goes, so the panel has to keep showing it, now
  // marked as deleted. Two dispatches make two separate deletions.
  for (const slideId of [third, second]) await mira.app.dispatch(["slides/delete-confirmed", [slideId]]);
  await page.locator(".slide-history-breadcrumb", { hasText: "Deleted slide" }).waitFor();
  expect(await page.locator(".slide-history-slide").innerText()).toContain("Three");
  await page.getByTestId("deleted-slides-tab").click();
  const tiles = page.locator(".versioning-overlay-slide-wrapper", { hasText: "Mira Sato" });
  await eventually(() => tiles.count()).toBe(2);
  // Nothing is chosen yet, so there is nothing to restore.
  expect(await page.getByTestId("restore-button").isDisabled()).toBe(true);
  await tiles.filter({ hasText: "Three" }).click();
  await page.getByTestId("restore-button").click();
  // The second slide stays deleted, so the third has lost its former neighbour and still has to
  // land between the first and the fourth. Reading the order from Mira's editor shows that the
  // restoration reached the colleague.
  await eventually(() => slidesOf(mira)).toEqual([first, third, fourth]);
  expect(await jonas.app.sub("editor/current-slide-id")).toBe(third);

  // Jonas's undo takes back his own restoration.
  await page.keyboard.press("Control+z");
  await eventually(() => slidesOf(mira)).toEqual([first, fourth]);
  expect([mira.app.errors, jonas.app.errors]).toEqual([[], []]);
});

it("what somebody wrote offline on a slide that a colleague deleted is told of, with the way back to it", async () => {
  const deck = await deckOf(ostrel, "Night", "Two");
  const { documentId, slideIds, writer } = deck;
  const jonas = await openTogether(ostrel, deck, "jonas");
  const { page } = jonas;
  await writeOffline(jonas);
  const first = { entity: documentId, attribute: "slides", value: slideIds[0] ?? "" } as const;
  // Pushed while Jonas is offline, so the deletion is already on the server when his words arrive.
  await writer.push(documentId, [{ op: "delete-after", ...first }]);
  await jonas.app.context.setOffline(false);

  await button(page, "Show deleted slides").waitFor();
  // Once the slide is back, the notice has to go without a click.
  await writer.push(documentId, [{ op: "insert-before", ...first }]);
  await button(page, "Show deleted slides").waitFor({ state: "detached" });

  await jonas.app.dispatch(["editor/go-to-slide", first.value]);
  // This time nothing is typed: having the text open when its slide is deleted is enough for the
  // notice.
  await jonas.click([600, 300], { count: 2 });
  await page.locator("#read-layer .ProseMirror:focus").waitFor();
  await writer.push(documentId, [{ op: "delete-after", ...first }]);
  await button(page, "Show deleted slides").click();
  // The tile shows "Night train", so the words written offline were kept with the deleted slide.
  await page.locator(".versioning-overlay-slide-wrapper", { hasText: "Night train" }).click();
  await page.getByTestId("restore-button").click();
  await eventually(() => slidesOf(jonas)).toEqual(slideIds);
});

it("a text that was rewritten offline comes back, with its words, after a colleague deleted it", async () => {
  const deck = await deckOf(ostrel, "Night", "Two");
  const {
    documentId,
    slideIds: [first = "", second = ""],
    writer,
  } = deck;
  const jonas = await openTogether(ostrel, deck, "jonas");
  const { page } = jonas;
  const text = (await jonas.children())[0]?.id ?? "";
  const place = { entity: first, attribute: "children", value: text } as const;
  await writeOffline(jonas);
  // Jonas leaves for the other slide, so that bringing the text back also has to take him to the
  // first one.
  await jonas.app.dispatch(["editor/go-to-slide", second]);
  await writer.push(documentId, [{ op: "delete-after", ...place }]);
  await jonas.app.context.setOffline(false);

  await button(page, "Bring it back").click();
  await jonas.block(text).getByText("Night train").waitFor();
  expect(await jonas.app.sub("editor/current-slide-id")).toBe(first);
  // The same id, and only once: the text itself returns, not a copy beside it.
  expect((await jonas.children()).map(({ id }) => id)).toEqual([text]);

  // The colleague brings it back, too.
  await jonas.click([600, 300], { count: 2 });
  await page.locator("#read-layer .ProseMirror:focus").waitFor();
  // An open text without new words also brings the notice, and the colleague's insertion then
  // removes it.
  await writer.push(documentId, [{ op: "delete-after", ...place }]);
  await button(page, "Bring it back").waitFor();
  await writer.push(documentId, [{ op: "insert-before", ...place }]);
  await button(page, "Bring it back").waitFor({ state: "detached" });
});
