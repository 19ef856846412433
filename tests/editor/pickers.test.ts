/*
 * Drives the editor's pickers for pictures, shapes, tables, embeds, stickers and colours in a real
 * browser, and checks what lands on the slide. Most tests begin with `start`, which stores a deck
 * of one slide and opens it, then act through the page and read the slide's last child back from
 * the app's state. `page.route` holds, aborts or fakes network answers, so that a test decides
 * when an upload or a search goes on. The undo count shows at the end of several tests that each
 * choice was one step, and that a cancelled one was none.
 */
import { readFileSync } from "node:fs";
import { resourcePath } from "backend/settings";
import { image, shape } from "playground/stories/slides/samples";
import type { Route } from "playwright-core";
import sharp from "sharp";
import { createDeck, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/**
 * Everything passed here goes onto a single slide, as `createDeck` makes one slide per list. The
 * helpers are assigned onto the `Editor` itself and not spread into a new object, because a spread
 * would lose its prototype methods and the private slide measuring that `moveTo` and `click`
 * depend on.
 */
async function start(...children: Parameters<typeof createDeck>[1]) {
  const editor = await openEditor(ostrel, await createDeck(ostrel, children));
  const { page } = editor;
  return Object.assign(editor, {
    open: (kind: string) => page.getByTestId(`title-bar-add-${kind}-btn`).click(),
    tiles: page.locator(".media-popover-search-result-btn"),
    field: page.locator(".media-popover-search input"),
    // Reads the slide anew at each call, so it can be handed to `eventually` as it is. On an empty
    // slide it gives undefined.
    last: async () => (await editor.children()).at(-1),
    async press(...keys: string[]) {
      for (const key of keys) await page.keyboard.press(key);
    },
  });
}

/** Requests to the address wait until they are let go. */
function holding() {
  // Held routes stay in this array after they are continued or aborted, so its length counts the
  // requests so far and an index names one try.
  const held: Route[] = [];
  // A handler that neither continues, fulfils nor aborts leaves the request pending. `void` drops
  // the number that `push` returns.
  return { held, hold: (route: Route) => void held.push(route) };
}

it("shows a picture before its upload has ended, and names each file of the same choice that can't come", async () => {
  const { app, page, open, last } = await start();
  const { held, hold } = holding();
  await page.route(/ostrel-assets\/.*expires=/, hold);
  // 300 × 200 gives the ratio of 1.5 that is expected of the inserted block below.
  const png = await sharp({ create: { width: 300, height: 200, channels: 3, background: "red" } })
    .png()
    .toBuffer();
  // A plain red picture would shrink to very few bytes. With noise the file stays large, so its
  // first half has the header but lacks much of the pixel data.
  const noise = { type: "gaussian", mean: 128, sigma: 60 } as const;
  const webp = await sharp({ create: { width: 300, height: 200, channels: 3, background: "red", noise } })
    .webp()
    .toBuffer();
  await open("image");
  // The first 20 bytes of a PNG are its signature, the start of the header chunk and the width, so
  // the height is already cut off. The third file is whole, but is a PNG that is called a JPEG.
  await page.getByTestId("select-local-image-input").setInputFiles([
    { name: "broken.png", mimeType: "image/png", buffer: png.subarray(0, 20) },
    { name: "half.webp", mimeType: "image/webp", buffer: webp.subarray(0, webp.length / 2) },
    { name: "misnamed.jpg", mimeType: "image/jpeg", buffer: png },
  ]);
  await page.getByText("“broken.png” is damaged").waitFor();
  await page.getByText("“half.webp” is damaged").waitFor();
  // A blob address can only come from this window, so the picture shows while its upload is still
  // held.
  await page.locator("#read-layer img[src^='blob:']").waitFor();
  // The type in the address follows the file's bytes, image/png, and not the name or type it was
  // chosen with.
  expect(await last()).toMatchObject({ imageRatio: 1.5, url: expect.stringMatching(/content-type=image%2Fpng$/) });

  // Just the whole file asks for an upload; the two damaged ones have been turned away before
  // that.
  await eventually(() => held.length).toBe(1);
  // `dispatchEvent` returns false when a listener has prevented the event, which is how a page
  // asks before it is left. That must happen while an upload is under way.
  expect(await page.evaluate(() => dispatchEvent(new Event("beforeunload", { cancelable: true })))).toBe(false);
  // The next try comes by itself.
  await held[0]?.abort("connectionreset");
  // The aborted request still counts, so the second try is the one at index 1.
  await eventually(() => held.length).toBe(2);
  await held[1]?.continue();
  await page.locator("#read-layer img[src*='ostrel-asset-images']").first().waitFor();

  // The file is made inside the page, so its bytes needn't cross from the test's process. It has
  // one byte more than 100 MB, counted as 100,000,000.
  await page.evaluate(() => {
    const huge = new File([new Uint8Array(100_000_001)], "huge.png", { type: "image/png" });
    window.ostrel?.dev?.dispatch(["media/upload-files", [huge]]);
  });
  await page.getByText("“huge.png” is too large. A file of its kind can have up to 100 MB.").waitFor();
  // The one child is the misnamed picture: no refused file has left a block behind.
  expect((await app.sub("editor/current-slide"))?.children).toHaveLength(1);
});

it("puts an uploaded video on its slide, and none that was cancelled", async () => {
  const editor = await start();
  const { app, page, open } = editor;
  const buffer = readFileSync(resourcePath("videos", "breakfast", "video.mp4"));
  const { held, hold } = holding();
  await page.route("**/mux/upload-url", hold);
  await open("image");
  await page
    .getByTestId("select-local-image-input")
    .setInputFiles(["one.mp4", "two.mp4"].map((name) => ({ name, mimeType: "video/mp4", buffer })));
  // Cancelled while requests for an upload address are held, so before any of the video has been
  // sent.
  await page.locator(".upload-indicator", { hasText: "one.mp4" }).getByRole("button").click();
  // Later requests pass freely from here. Those already held still wait for their own `continue`.
  await page.unroute("**/mux/upload-url");
  // The video has been handed over by then.
  await page.route("**/mux/status", (route) => route.abort("connectionreset"), { times: 1 });
  // Continuing a request that the page has given up may reject, and one belongs to the cancelled
  // upload. `allSettled` lets the other go on regardless.
  await Promise.allSettled(held.map((route) => route.continue()));
  // It is ready while its presentation isn't open, and must not be lost with the window.
  const { documentId } = editor.deck;
  await app.navigate({ name: "home", params: { workspaceId: workspace[1] } });
  // The slide is read by its document's id, since no editor is open now. The long timeout leaves
  // room for the video to be processed.
  await expect
    .poll(async () => (await app.sub("document/local-first-slide", documentId))?.children, { timeout: 90_000 })
    .toMatchObject([{ type: "video" }]);
  await app.navigate({ name: "document", params: { workspaceId: workspace[1], documentId } });
  await page.getByTestId("upload-indicator-ready-file-name").getByText("two.mp4").waitFor();
  // An array in `toMatchObject` must also match in length, so a second block from one.mp4 would
  // fail here.
  expect(await editor.children()).toMatchObject([{ type: "video" }]);
  await editor.app.dispatch(["editor/clear-selection"]);
  await page.getByTestId("video-play-button").last().click({ button: "right" });
  await page.getByRole("menuitem").first().waitFor();
});

it("drops late answers, pages on, and has a way on from nothing, failure and no connection", async () => {
  const { app, page, open, tiles, field, press } = await start();
  await open("image");
  // Results come in pages of 30, and bringing the last tile into sight fetches the next, which
  // makes 60.
  await eventually(() => tiles.count()).toBe(30);
  await tiles.last().scrollIntoViewIfNeeded();
  await eventually(() => tiles.count()).toBe(60);

  const { held, hold } = holding();
  await page.route(/query=dog/, hold);
  await field.fill("dog");
  // The request for "dog" must be out before the text changes, or there would be no late answer to
  // drop.
  await eventually(() => held.length).toBe(1);
  await field.fill("qqzx");
  await page.getByText("Nothing found for “qqzx”").waitFor();
  // The wait is set up before the request is let go, so that its end can't be missed. The answer
  // to "dog" then arrives when "qqzx" is already shown, and must add no tiles.
  await Promise.all([page.waitForEvent("requestfinished", (one) => /query=dog/.test(one.url())), held[0]?.continue()]);
  // Fails just once, so that "Try again" gets a real answer.
  await page.route(/query=cat/, (route) => route.fulfill({ status: 500 }), { times: 1 });
  expect(await tiles.count()).toBe(0);

  await field.fill("cat");
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByRole("button", { name: "Playful cat" }).focus();
  // The two presses start from a focused tile and end with an empty field. The picker is still
  // open then, as the field can be read.
  await press("Escape", "Escape");
  expect(await field.inputValue()).toBe("");
  await app.context.setOffline(true);
  await page.getByText("Searching needs a connection.").waitFor();
  expect(await page.getByTestId("upload-file-button").count()).toBe(0);
  // The failed search and the lost connection were brought about on purpose, so what they reported
  // is discarded.
  app.errors.length = 0;
});

it("replaces a picture by keyboard in one step, and opens with that search the next time", async () => {
  const picture = image([100, 100, 400, 800]);
  const editor = await start(picture);
  const { app, page, field, press, last } = editor;
  await editor.click(editor.block(picture.id));
  await app.dispatch(["media-picker/open", "replace-media"]);
  // Keys go to whatever has the focus, so typing has to wait for the field.
  await page.locator(".media-popover-search input:focus").waitFor();
  expect(await page.getByTestId("media-popover-category-Videos").count()).toBe(0);
  await page.keyboard.type("kite");
  await page.locator(".media-popover-search-result-btn[title^=Kite]").first().waitFor();
  // The tile alone could show before the state has settled. Enter takes the first result, so that
  // one must be a kite before the keys are pressed.
  await eventually(async () => (await app.sub("media-search/state")).results?.[0]?.description).toMatch(/^Kite/);
  await press("ArrowDown", "Enter");
  // The same id and frame mean that the block was changed in place, not deleted and inserted anew.
  await eventually(last).toMatchObject({ id: picture.id, frame: picture.frame, url: expect.stringContaining("kite") });
  expect(await editor.undoSteps()).toBe(1);
  await field.waitFor({ state: "detached" });
  await app.dispatch(["media-picker/open", "replace-media"]);
  await eventually(() => field.inputValue()).toBe("kite");
  // Typing begins a new one.
  await page.keyboard.type("lake");
  // If the first key were added to the remembered search, this would read "kitelake".
  expect(await field.inputValue()).toBe("lake");
});

it("inserts from every picker", async () => {
  const editor = await start();
  const { app, page, open, press, last } = editor;
  await open("shape");
  await page.getByRole("button", { name: "Star, outline" }).click();
  await eventually(last).toMatchObject({ shapeType: "star", border: true, fillColor: { a: 0 } });

  await open("table");
  await press("ArrowDown");
  await page.locator(".table-size-cell:focus").waitFor();
  // Reaching the seventh column makes the grid offer an eighth. From there ArrowRight gives 8
  // columns and ArrowDown 2 rows, hence 2 lists of cells with 8 in the first.
  await page.getByRole("button", { name: "7 columns × 1 row" }).focus();
  await page.getByRole("button", { name: "8 columns × 1 row" }).waitFor();
  await press("ArrowRight", "ArrowDown", "Enter");
  await eventually(last).toMatchObject({ type: "table", cells: { length: 2, 0: { length: 8 } } });

  await open("embed");
  await page.getByTestId("embed-popover-category-Vimeo").click();
  await page.getByTestId("embed-popover-url-input").fill("https://example.org/");
  await press("Enter");
  await page.getByText("That address has no player").waitFor();
  await page.route(/vimeo\.com/, (route) => route.fulfill({ contentType: "text/html", body: "" }));
  // The first question about the video fails and the second, from "Try again", goes through. The
  // player's own page is faked throughout.
  await page.route("**/media/embed-metadata*", (route) => route.fulfill({ status: 500 }), { times: 1 });
  await page.getByTestId("embed-popover-url-input").fill("https://vimeo.com/1234");
  await press("Enter");
  await page.getByText("“https://vimeo.com/1234” can’t be embedded.").waitFor();
  // The next key is for the slide, and doesn't press the toolbar's button again.
  expect(await page.locator("button:focus").count()).toBe(0);
  await page.getByRole("button", { name: "Try again" }).click();
  await eventually(last).toMatchObject({ type: "embed", aspectRatio: 16 / 9 });

  await open("image");
  await page.getByTestId("media-popover-category-Icons").click();
  await page.getByTestId("media-popover-icon-row-line").getByRole("button", { name: "Rocket" }).click();
  await eventually(last).toMatchObject({ type: "image", lockProportions: true, fillColor: { a: 1 } });

  await open("sticker");
  await page.getByTestId("wow.apng").hover();
  await page.mouse.down();
  // The drag is made of many small moves, with a short one at the end, before the button is let go
  // over the slide.
  await editor.moveTo([200, 900], 8);
  await editor.moveTo([200, 880], 2);
  await page.mouse.up();
  await eventually(last).toMatchObject({ stickerName: "wow.apng" });
  // A precision of −1 allows a difference of less than 5 px, so the left edge lies between 35 and
  // 45, about 160 px left of the pointer at 200.
  expect((await editor.box((await last())?.id ?? ""))?.[0]).toBeCloseTo(40, -1);
  // Whichever of the two is still set would stay in the list, so an empty one means that the drag
  // has ended and the picker is closed.
  await eventually(() => app.state((db) => [db.mediaDrag, db.popover.open].filter(Boolean))).toEqual([]);

  await app.dispatch(["sticker-picker/open-replace"]);
  await page.getByTestId("hot.apng").click();
  await eventually(last).toMatchObject({ stickerName: "hot.apng" });
  // One step each for the star, table, embed, icon, sticker and the sticker's replacement. The
  // refused address and the failed try add none.
  expect(await editor.undoSteps()).toBe(6);
});

it("offers the colours in use, and takes one by Enter", async () => {
  const [plain, red] = [shape("rectangle", [100, 300, 300, 300]), shape("ellipse", [900, 300, 300, 300])];
  // 238, 75 and 38 are EE, 4B and 26 in hex, the name of the swatch chosen below. The plain shape
  // comes second, so that `last` reads the one being coloured.
  const editor = await start({ ...red, fillColor: { r: 238, g: 75, b: 38, a: 1 } } as typeof red, plain);
  const { page, press, last } = editor;
  await editor.click(editor.block(plain.id));
  await page
    .getByRole("button", { name: /^Fill.*: #/ })
    .last()
    .click();
  await page.getByRole("region", { name: "Your colours" }).getByRole("button", { name: "#EE4B26" }).focus();
  await press("Enter");
  await eventually(last).toMatchObject({ fillColor: { r: 238 } });
  await eventually(() => page.locator(".color-picker-popover").count()).toBe(0);
  expect(await editor.undoSteps()).toBe(1);
});

it("takes back on Escape what is typed or stepped in the colour mixer's fields, and then closes it", async () => {
  const plain = shape("rectangle", [100, 300, 300, 300]);
  const editor = await start(plain);
  const { page, press, last } = editor;
  await editor.click(editor.block(plain.id));
  await page
    .getByRole("button", { name: /^Fill.*: #/ })
    .last()
    .click();
  await page.getByRole("button", { name: "Mix a colour" }).click();
  const hex = page.getByRole("textbox", { name: "Hex", exact: false });
  await hex.fill("00ff00");
  await press("Escape");
  await page.getByRole("textbox", { name: "Opacity" }).last().focus();
  await press("ArrowDown", "Escape");
  // Both Escapes have put the old value back: the shape equals the one it was made from, and
  // nothing is left to undo.
  expect([await editor.undoSteps(), await last()]).toEqual([0, plain]);
  // With no change left to take back, the same key now closes the mixer.
  await press("Escape");
  await hex.waitFor({ state: "detached" });
  expect(await editor.undoSteps()).toBe(0);
});

it("opens without a network what hasn't been opened before", async () => {
  const editor = await start();
  const { app, page, open, press, last } = editor;
  // The last that is fetched while nobody does anything.
  await page.waitForEvent("requestfinished", (request) => /\/slack-(?!nudge)/.test(request.url()));
  // From here whatever opens for the first time has to come from what the window has already
  // loaded.
  await app.context.setOffline(true);
  await open("shape");
  await page.getByRole("button", { name: "Star, outline" }).click();
  await eventually(last).toMatchObject({ shapeType: "star" });
  await open("table");
  await page.locator(".table-size-cell").first().click();
  await eventually(last).toMatchObject({ type: "table" });
  await open("sticker");
  await page.getByText("Stickers need a connection").waitFor();
  await press("Escape", "Escape");
  await app.dispatch(["option-panels/open", "speaker-notes"]);
  await page.locator(".speaker-notes-editor [contenteditable]").waitFor();
  await page.getByRole("button", { name: "Outline" }).click();
  await page.getByRole("button", { name: "New outline" }).waitFor();
  await press("Escape", "Control+k");
  await page.getByTestId("quick-insert-menu").locator("input:focus").waitFor();
  await press("Escape");
  app.errors.length = 0;
});
