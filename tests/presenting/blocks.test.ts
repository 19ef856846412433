// What the blocks of a slide do while it is presented.
import { demoVideos } from "backend/seed/videos";
import { entityMap, id } from "model/entities/fixtures";
import type { Block, DocumentId } from "model/types";
import { block, html, image, shape, text } from "playground/stories/slides/samples";
import type { Page } from "playwright-core";
import { button, counts, playerAt, slideId, workspaceId } from "tests/presenting/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/** The blocks of the first slide are 1001, 1002 and so on. */
async function deckOf(...lists: readonly (readonly Block[])[]): Promise<DocumentId> {
  // Gives every block a new id from its slide and place, whatever it had before: the first block
  // of the second slide is 1 × 1000 + 1000 + 0 + 1 = 2001. Tests can thus name a block without
  // keeping it.
  const blocks = lists.map((list, slide) =>
    list.map((one, place) => ({ ...one, id: id((slide + 1) * 1000 + place + 1) })),
  );
  const slides = blocks.map((list, slide) => ({
    id: slideId(slide + 1),
    kind: "slide" as const,
    children: list.map((one) => one.id),
  }));
  // A function, because the document's id is only known when the deck is created and its entity
  // must carry it.
  const entities = (documentId: DocumentId) =>
    entityMap(
      { id: documentId, kind: "document", slides: slides.map((slide) => slide.id) },
      ...slides,
      ...blocks.flat(),
    );
  return (await (await Writer.signIn(ostrel.backend, "mara")).createDeck(undefined, { entities })).documentId;
}

/**
 * Muted, since browsers tend to block films that start by themselves with sound; looping, so that
 * a film never ends and then reads as paused.
 */
const video = (autoplay: boolean) =>
  block("video", [160, 90, 1600, 900], {
    sources: [{ type: "mux", playbackId: demoVideos.viaduct.playbackId }],
    muted: true,
    loop: true,
    autoplay,
  });

/**
 * One value for each video in the page, in document order. `[true, false]` means that two are
 * mounted and the first is running.
 */
const playing = (page: Page) =>
  page.locator("video").evaluateAll((all: HTMLVideoElement[]) => all.map(({ paused }) => !paused));

test("a video plays only while its slide shows, and the reader plays one that waits before it pages on", async () => {
  const documentId = await deckOf([], [video(true)], [video(false)], []);
  const app = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  const { page } = app;
  // The first slide is empty, so this paused film belongs to the next slide: it is mounted ahead
  // but mustn't run yet.
  await eventually(() => playing(page)).toEqual([false]);
  await page.keyboard.press("ArrowRight");
  await eventually(() => playing(page)).toEqual([true, false]);
  await page.keyboard.press("ArrowRight");
  await eventually(() => playing(page)).toEqual([false, false]);

  await app.navigate({ name: "reader-slide", params: { workspaceId, documentId, slideId: slideId(3) } });
  await page.getByTestId("current-slide").locator("video").waitFor();
  // The first press starts the waiting film instead of turning the page; only the second leads on
  // to slide 4.
  await page.keyboard.press("ArrowRight");
  await eventually(() => playing(page)).toEqual([false, true]);
  await page.keyboard.press("ArrowRight");
  await eventually(() => playing(page)).toEqual([false]);
  const place = () => page.getByTestId("reader-slide-current").textContent();
  expect(await place()).toBe("4 / 4");

  // A menu's arrows are its own.
  await button(page, "Presentation menu").click();
  await page.locator(".popover:focus-within").waitFor();
  for (const key of ["ArrowUp", "Escape", "ArrowLeft"]) await page.keyboard.press(key);
  // One step back from 4: the arrow pressed inside the menu turned nothing, Escape closed the
  // menu, and only the last key reached the slides.
  await eventually(place).toBe("3 / 4");
});

test("a click brings a picture forward and puts it back, and a link leads to its slide", async () => {
  const link = html(`<p><a href="#slide-${slideId(3)}">To the end</a></p>`);
  // By their places these become 1001, 1002 and 1003; the picture clicked below is 1001.
  const first = [
    image([100, 100, 500, 300]),
    shape("ellipse", [1400, 100, 300, 300]),
    text("paragraph", [100, 900, 600, 80], link),
  ];
  const app = await ostrel.open({ as: "mara", at: playerAt(await deckOf(first, [], [])) });
  const { page } = app;
  const forward = () => page.locator(".block-highlighted").count();
  await page.locator(".block-highlightable").waitFor();
  await page.getByTestId(id(1001)).click();
  await eventually(forward).toBe(1);
  // The pointer only gets there when it lies above the veil.
  await page.locator(".block-highlighted").hover();
  // A corner of the veil, away from the picture, as a click in the middle could hit the picture
  // itself.
  await page.locator(".highlight-backdrop").click({ position: { x: 5, y: 5 } });
  await eventually(forward).toBe(0);
  await page.getByTestId(id(1001)).click();
  await eventually(forward).toBe(1);
  await page.keyboard.press("Escape");
  await eventually(forward).toBe(0);

  await page.getByTestId(id(1001)).click();
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("ArrowLeft");
  // Waits until the first slide is back, so that the count after it can be read once. Turning the
  // page has to put the picture back just as the veil and Escape do.
  await counts(page, "1 / 3");
  expect(await forward()).toBe(0);
  await page.getByRole("link", { name: "To the end" }).click();
  await counts(page, "3 / 3");
  expect(app.errors).toEqual([]);
});

test("a clicker turns the slides though somebody has clicked into a film, and into a page once the pointer has left it", async () => {
  const embeds = ["https://player.vimeo.com/video/1", "https://board.example/"].map((url) =>
    block("embed", [100, 100, 500, 300], { url }),
  );
  const at = playerAt(await deckOf(...embeds.map((one) => [one]), []));
  const { page } = await ostrel.open({ as: "mara", at });
  // Both outside pages are replaced by a single input that fills the frame's width, so a click
  // puts the keyboard focus inside the frame. The route comes after the window was opened, hence
  // the reload.
  await page.route(/vimeo|board\.example/, (route) =>
    route.fulfill({ contentType: "text/html", body: `<input style="position: fixed; inset: 0; width: 100%">` }),
  );
  await page.reload();
  const field = (number: number) => page.getByTestId(id(number)).frameLocator("iframe").locator("input");
  await field(1001).click();
  // The pointer still lies over the film, and the key must turn the slide all the same.
  await page.keyboard.press("PageDown");
  await counts(page, "2 / 3");

  await field(2001).click();
  // It gets the keys a moment after the click.
  await eventually(() => field(2001).evaluate((input) => input.ownerDocument.hasFocus())).toBe(true);
  await page.keyboard.type("Why?");
  // On the other kind of page the keys belong to the frame as long as the pointer is over it.
  expect(await field(2001).inputValue()).toBe("Why?");
  // Near the left edge and outside the frame, whose box starts 100 units in. Leaving it gives the
  // keys back to the slides.
  await page.mouse.move(5, 300);
  await page.keyboard.press("PageDown");
  await counts(page, "3 / 3");
});
