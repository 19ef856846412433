/*
 * Checks the PowerPoint import from the user's side: by drop and by file input, with success,
 * failure, partial loss and a dialog that is closed halfway. The decks are put together from
 * fixtures when the module loads, and the tests share them. Results are read from three places:
 * what the dialog says, the entities in the app's state, and what a separately signed-in `Writer`
 * finds in the backend.
 */
import {
  graphic,
  picture,
  pptxFile,
  preset,
  shape,
  solid,
  words,
  xfrm,
} from "app/import-export/importer/pptx/fixtures";
import { entitySchema } from "model/specs/entities";
import { expect, it } from "vitest";
import { eventually, setUpOstrel } from "../support/browser";
import { Writer, workspace } from "../support/documents";
import { gate } from "../support/sync";
import { chooseFile, drop, home, importDialog, importFile, openImported, photo } from "./import-support";

const ostrel = setUpOstrel();

/**
 * Both relations are declared as images, but the part behind `broken` holds plain text.
 */
const related = { image: ["image", "../media/a.png"], broken: ["image", "../media/b.png"] } as const;
const parts = { "ppt/media/a.png": await photo(1), "ppt/media/b.png": "no picture" };
/**
 * The box reaches from 500 down to 900. With its text anchored to the bottom and no inset there,
 * the words must end at 900.
 */
const low = shape(xfrm([100, 500, 800, 400]), words("At the bottom"), { body: '<a:bodyPr anchor="b" bIns="0"/>' });
/**
 * The same unwrapped words in the same width, so the height alone decides what becomes of them: of
 * the boxes 50 and 500 high, the first test expects one as a shape and one as a text block.
 */
const label = (height: number) =>
  shape(xfrm([1000, 500, 200, height]) + preset("rect") + solid("1F6F5C"), words("Bring a warm coat"), {
    body: '<a:bodyPr wrap="none"/>',
  });
/**
 * Both slides show the same media part, which is why one upload is expected for two pictures.
 */
const deck = pptxFile(
  [
    { shapes: picture("image") + low + label(50) + label(500), related },
    { shapes: picture("image"), related },
  ],
  parts,
);
const isUpload = (method: string) => method === "PUT";

it("makes a presentation of a file that is dropped on a list, and sends each picture once", async () => {
  const app = await ostrel.open({ as: "mira", at: home });
  let uploads = 0;
  app.page.on("request", (request) => isUpload(request.method()) && uploads++);
  await drop(app.page.locator(".import-drop-zone"), { "Harbour plans.pptx": deck });
  await importDialog(app).getByText("Everything came along").waitFor();
  expect(uploads).toBe(1);

  const writer = await Writer.signIn(ostrel.backend, "mira");
  // Looked up in the backend and not in the page, so this proves that the presentation was stored.
  // It has the file's name without the extension.
  const dirent = Object.values(await writer.live(workspace, "dirent")).find(({ name }) => name === "Harbour plans");
  expect(dirent).toBeDefined();
  const entities = await openImported(app);
  // A valid entity adds nothing to the list, so a failure shows the explanations themselves.
  expect(Object.values(entities).flatMap((entity) => entitySchema.explain(entity) ?? [])).toEqual([]);
  const blocksWith = (words: string) =>
    Object.values(entities).flatMap((entity) =>
      entity.kind === "block" && "body" in entity && entity.body?.includes(words) ? entity : [],
    );
  // Frames are fractions of a slide 1080 high. The end is strict, at 900 / 1080 = 0.8333; the
  // start is looser, since it depends on how tall the text turns out. At about 864 the block is
  // one line high, not the 400 of its box.
  expect(blocksWith("At the bottom")).toMatchObject([
    { frame: { yStart: expect.closeTo(864 / 1080, 2), yEnd: expect.closeTo(900 / 1080, 4) } },
  ]);
  // Broken into lines, the words would run out of the low shape.
  expect(
    blocksWith("Bring a warm coat")
      .map((block) => block.type)
      .sort(),
  ).toEqual(["shape", "text"]);
  // An image has a natural width once the browser has decoded it, so a broken address would stay
  // at 0.
  await eventually(() =>
    app.page
      .locator("#read-layer img")
      .last()
      .evaluate((image: HTMLImageElement) => image.naturalWidth),
  ).toBeGreaterThan(0);
  expect(app.errors).toEqual([]);
});

it("says what went wrong with a file, and imports the next", async () => {
  const app = await ostrel.open({ as: "mira", at: home });
  const dialog = importDialog(app);
  await app.dispatch(["modal/open", "pptx-importer"]);
  // Both files hold the same good deck, so it is the name `b.key` that brings the message.
  await drop(dialog.locator(".drop-zone"), { "a.pptx": deck, "b.key": deck });
  await dialog.getByText("Only .pptx files can be imported").waitFor();
  await app.page.keyboard.press("Escape");
  await app.dispatch(["modal/open", "pptx-importer"]);
  // A .pptx is a zip, which keeps its directory at the end; the first 2000 bytes can't be opened.
  await chooseFile(app, "cut.pptx", deck.slice(0, 2000));
  await dialog.getByText("Check that it opens without a password").waitFor();
  await dialog.getByRole("button", { name: "try again" }).click();
  // Goes offline before the file is chosen, so that this attempt fails for want of a network, with
  // a deck that is fine.
  await app.context.setOffline(true);
  await chooseFile(app, "whole.pptx", deck);
  await dialog.getByText("Once you’re back online").waitFor();
  await app.context.setOffline(false);
  await dialog.getByRole("button", { name: "try again" }).click();
  // Needs no expectation after it, as it throws unless the import succeeds.
  await importFile(app, "whole.pptx", deck);
});

it("counts what became a note, also a picture that is broken or doesn't arrive", async () => {
  const app = await ostrel.open({ as: "mira", at: home });
  // Uploads are refused and other requests pass. So the sound picture is lost on its way, the
  // broken one can't be read, and the chart isn't supported: three notes for three causes.
  await app.page.route("**", (route) =>
    isUpload(route.request().method()) ? route.fulfill({ status: 403 }) : route.fallback(),
  );
  const [right, below] = [xfrm([1000, 100, 800, 400]), xfrm([100, 600, 800, 400])];
  const shapes = picture("image") + picture("broken", right) + graphic("chart", "", below);
  await importFile(app, "holes.pptx", pptxFile([{ shapes, related }], parts));
  await importDialog(app).getByText("3 elements couldn’t be brought along").waitFor();
  expect(await importDialog(app).getByText("Everything came along").count()).toBe(0);
  await openImported(app);
  const notes = app.page.locator("#read-layer").getByText("We don't support importing this element yet.");
  await eventually(() => notes.count()).toBe(3);
});

it("goes on when its dialog is closed, into the place that the picker named, and says so", async () => {
  const app = await ostrel.open({ as: "mira", at: { ...home, name: "private-space" } });
  // Holds back the request for the preset shapes, which keeps the import unfinished while the
  // dialog is closed.
  const held = gate();
  await app.page.route("**/pptx-preset-shapes.edn", (route) => held.promise.then(() => route.continue()));
  await app.dispatch(["templates/new-presentation"]);
  await app.page.locator('[data-test-id="new-presentation-import-btn"]').click();
  await chooseFile(app, "Mine.pptx", deck);
  await importDialog(app).getByText("The import goes on.").waitFor();
  await importDialog(app).getByRole("button", { name: "Close" }).click();
  // `dispatchEvent` returns false when a listener prevented the default, so the negation is true
  // while the page objects to being left.
  const browserAsks = () => app.page.evaluate(() => !dispatchEvent(new Event("beforeunload", { cancelable: true })));
  expect(await browserAsks()).toBe(true);
  // Released only after the closing and the warning were checked; sooner, the import might be over
  // before them.
  held.open();
  await app.page
    .locator(".toast-alert", { hasText: "was imported into" })
    .getByRole("button", { name: "Open" })
    .click();
  await app.page.locator("#read-layer").getByText("At the bottom").waitFor();
  // Once the import is done the page may be left without a question.
  await eventually(browserAsks).toBe(false);
  const writer = await Writer.signIn(ostrel.backend, "mira");
  expect(Object.values(await writer.live(writer.privateSpace, "dirent")).map(({ name }) => name)).toContain("Mine");
});
