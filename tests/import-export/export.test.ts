/*
 * Exports decks from the editor as a user does and examines the files that come out. PowerPoint
 * files are unzipped to check that their parts are sound, or imported again so that an outline of
 * the deck can be compared before and after. PDF files are read for their page count, with
 * cancelling, a failed download and a retry on the way. Files arrive either as a browser download,
 * when the page has no save picker, or in a file that a replaced picker hands over.
 */
import { posix } from "node:path";
import { strFromU8, unzipSync } from "fflate";
import { rectToUnits, roundTo } from "lib/geometry";
import { severalSamples } from "model/chart/core";
import { allBlocks } from "model/entities/groups";
import { documentEntity, resolveSlide } from "model/presentation/resolve";
import type { EntityMap } from "model/types";
import { block, group, html, image, shape, text } from "playground/stories/slides/samples";
import { createDeck, openEditor } from "tests/editor/support";
import { downloaded, readPdf } from "tests/import-export/export-support";
import { home, importFile, openImported } from "tests/import-export/import-support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { setOp } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

async function openTab(app: AppWindow, tab: "export-pdf" | "export-ppt"): Promise<void> {
  await app.dispatch(["share-dialog/open", { source: "test" }]);
  await app.page.getByTestId(`share-dialog-${tab}-tab`).click();
}

/** What another program would have to repair. */
async function flaws(app: AppWindow, bytes: Uint8Array): Promise<readonly string[]> {
  const parts = unzipSync(bytes);
  // Only the XML parts are read as text; pictures and fonts count merely as targets that must
  // exist.
  const texts = Object.entries(parts).flatMap(([path, part]) =>
    /\.(xml|rels)$/.test(path) ? [[path, strFromU8(part)] as const] : [],
  );
  // Parsed in the page, as Node has no `DOMParser`. It doesn't throw on bad XML but returns a
  // document with a `parsererror` element.
  const malformed = await app.page.evaluate(
    (all) => all.filter(([, xml]) => new DOMParser().parseFromString(xml, "text/xml").querySelector("parsererror")),
    texts,
  );
  const found = (xml: string, pattern: RegExp) => [...xml.matchAll(pattern)].map(([, value = ""]) => value);
  const dangling = texts.flatMap(([path, xml]) => {
    // For `ppt/slides/slide1.xml` this looks up `ppt/slides/_rels/slide1.xml.rels`. Without such a
    // part the text is empty, and every `r:id` in the slide counts as dangling.
    const own = texts.find(([other]) => other === path.replace(/[^/]*$/, "_rels/$&.rels"))?.[1] ?? "";
    // Targets are relative to the folder above `_rels`. From `ppt/slides/_rels/slide1.xml.rels`,
    // `../media/image1.png` becomes `ppt/media/image1.png`, a key of `parts`. The pattern wants
    // `Target` as the last attribute, so a link with a `TargetMode` after it isn't looked for in
    // the file.
    const targets = found(xml, / Target="([^"]+)"\/>/g).map((target) => posix.join(path, "../..", target));
    return [
      ...[...targets, ...found(xml, /PartName="\/([^"]+)"/g)].filter((target) => !parts[target]),
      ...found(xml, /r:(?:id|embed)="([^"]+)"/g).filter((id) => !own.includes(`Id="${id}"`)),
    ];
  });
  return [...malformed.map(([path]) => path), ...dangling];
}

it("exports a PowerPoint file that is sound, from the share dialog, and says how much it couldn't hold", async () => {
  // The `&amp;` in the link has to be escaped again in the XML, or `flaws` reports that part as
  // malformed.
  const deck = await createDeck(
    ostrel,
    [text("headline-big", [100, 100, 900, 200], '<p>Night <a href="https://a.example/?a&amp;b">trains</a></p>')],
    [
      image([0, 0, 960, 540], { filter: { grayscale: 1 } }),
      image([0, 0, 96, 54], { url: `${ostrel.backend.addresses.files}/ostrel-assets/gone` }),
      shape("star", [1000, 100, 300, 300], { body: html("New") }),
      block("clip", [1400, 100, 300, 300], {}),
      block("chart", [100, 600, 800, 400], { chartType: "stack-bar", ...severalSamples }),
      block("table", [1000, 600, 800, 400], { cells: [[html("a"), ""]] }),
    ],
  );
  const { app } = await openEditor(ostrel, deck);
  const { page } = app;
  await openTab(app, "export-ppt");
  await page.getByRole("button", { name: "share a link instead" }).click();
  await page.getByTestId("share-dialog-active-tab--external").waitFor();
  await page.getByTestId("share-dialog-export-ppt-tab").click();
  // `decode` rejects when the picture can't be loaded, so a broken logo fails the test.
  await page.locator(".ppt-export-info-banner img").evaluate((logo: HTMLImageElement) => logo.decode());

  // Has to be in place before the double click. Should the dialog close on the first click, the
  // second could land on the page beneath, and this leaves a mark on the body.
  await page.evaluate(() => {
    document.addEventListener("click", ({ target }) => {
      if (!(target as Element).closest(".popover")) document.body.dataset.reached = "yes";
    });
  });
  const { name, bytes } = await downloaded(app, () => page.getByTestId("export-ppt-btn").dblclick());
  expect(await page.locator("body").getAttribute("data-reached"), "what lies beneath the closed dialog").toBeNull();
  expect(name).toBe("Plans.pptx");
  expect(await flaws(app, bytes)).toEqual([]);
  expect(Object.keys(unzipSync(bytes))).toEqual(
    expect.arrayContaining([
      "ppt/slides/slide2.xml",
      "ppt/media/image1.png",
      "ppt/charts/chart1.xml",
      "ppt/fonts/font1.fntdata",
    ]),
  );
  await page.getByText("2 elements couldn’t be exported").waitFor();
  await page.getByTestId("export-pptx-link-incentive-modal").waitFor();
});

/** Of each slide whether it is skipped, its notes, its groups' sizes, its blocks' texts and places, and its style's colours. */
function outline(entities: EntityMap) {
  // Tags and white space are dropped, so only a change of the words themselves counts:
  // `<p>b</p><p>c</p>` becomes `bc`. A table's cells are first joined with commas by `String`.
  const words = (markup: unknown) => String(markup ?? "").replace(/<[^>]*>|\s/g, "");
  return documentEntity(entities)?.slides.map((id) => {
    const slide = resolveSlide(entities, id);
    const blocks = (slide ? allBlocks(slide) : []).map((each) => {
      // Rounded to whole units, so that small losses in converting to the file's units and back
      // don't count.
      const { xStart, yStart, xEnd } = roundTo(rectToUnits(each.frame), 0);
      const content = each.type === "table" ? each.cells : "body" in each ? each.body : "";
      const turn = Math.round(each.rotation ?? 0);
      // A table's right edge is left blank, and no block's bottom edge is listed, so differences
      // there go unnoticed.
      return [each.type, words(content), xStart, yStart, each.type === "table" ? "" : xEnd, turn].join();
    });
    // One number for each group, its count of direct children; blocks outside groups add nothing.
    // The last slide of the test below gives `[2]`.
    const groups = slide?.children.flatMap((child) => (child.kind === "group" ? child.children.length : []));
    const { backgroundColor: ground, textColor: ink, bullet } = slide?.theme ?? {};
    return { visibility: slide?.visibility, notes: words(slide?.notes), groups, blocks, ground, ink, bullet };
  });
}

it("gives the same texts, groups, places, order and colours when the file is imported again", async () => {
  const list = "<ol><li><p>One</p><ul><li><p>and a half</p></li></ul></li><li><p>Two<br>lines</p></li></ol>";
  // The third slide holds the hard cases for places: turns either way from upright, a quarter turn
  // with text, a picture with negative width, and a turned group.
  const deck = await createDeck(
    ostrel,
    [text("headline-big", [100, 80, 1500, 200], "Night &amp; day"), text("paragraph", [100, 400, 900, 300], list)],
    [
      image([0, 0, 960, 540]),
      shape("ellipse", [1000, 100, 300, 300], { body: html("New") }),
      block("table", [1000, 600, 800, 400], { cells: [[html("a"), html("<p>b</p><p>c</p>")]] }),
    ],
    [
      shape("plain-line2", [200, 500, 1200, 20], { rotation: 30 }),
      image([100, 100, 600, 400], { rotation: 350 }),
      image([1600, 600, -600, 400]),
      shape("rectangle", [900, 100, 400, 200], { rotation: 90, body: html("Upright") }),
      group([300, 700, 500, 300], [shape("ellipse", [0, 0, 300, 300]), image([200, 100, 300, 200])], { rotation: 20 }),
    ],
  );
  const [first = "", second = ""] = deck.slideIds;
  await deck.writer.push(deck.documentId, [
    setOp(first, "notes", "<p>Say hello</p>"),
    setOp(second, "visibility", "hidden"),
  ]);
  const { app } = await openEditor(ostrel, deck);
  await app.dispatch(["preferences/dismiss-hint", "export-incentive-pptx"]);
  // Taken from the editor's state, as the imported deck is, so both outlines are resolved in the
  // same way.
  const before = outline(await app.state((db) => ({ ...db.document?.entities })));

  const { name, bytes } = await downloaded(app, () => app.dispatch(["pptx/export"]));
  await app.navigate(home);
  await importFile(app, name, bytes);
  expect(outline(await openImported(app))).toEqual(before);
});

it("saves a PDF, but not after cancelling, and never an error page", async () => {
  const { app } = await openEditor(
    ostrel,
    await createDeck(ostrel, [text("paragraph", [100, 100, 900, 200], "Hello")]),
  );
  const { page } = app;
  let saved = 0;
  page.on("download", () => saved++);
  // Without the picker the page falls back to a download, which `saved` can count.
  await page.evaluate(() => Reflect.set(window, "showSaveFilePicker", undefined));

  // The handler never answers, so the first poll hangs and the export is surely unfinished when
  // Cancel is clicked.
  await page.route("**/fetch-export-job", () => undefined, { times: 1 });
  await openTab(app, "export-pdf");
  // The wait is set up along with the click, as the request might be over before a later wait
  // began.
  await Promise.all([page.waitForRequest("**/fetch-export-job"), page.getByTestId("export-pdf-btn").click()]);
  await page.getByTestId("download-pending").getByRole("button", { name: "Cancel" }).click();
  await eventually(() => app.sub("downloads/all")).toEqual([]);
  expect(app.errors).toEqual([]);

  // The CORS header lets the page read the answer, so it meets a real 502 and not just a failed
  // request.
  const errorPage = { status: 502, body: "Bad gateway", headers: { "access-control-allow-origin": "*" } };
  const promise = page.getByText("Your PDF is on its way");
  // The error is held back until the message is on screen, so the later wait for it to go can't
  // pass before it was ever shown.
  await page.route("**/exports/*", (call) => promise.waitFor().then(() => call.fulfill(errorPage)), { times: 1 });
  await app.dispatch(["pdf/export"]);
  const retry = page.getByTestId("download-failed").getByRole("button", { name: "Try again" });
  await retry.waitFor({ timeout: 100_000 });
  await promise.waitFor({ state: "detached" });
  const { name, bytes } = await downloaded(app, () => retry.click());
  // One download in all: neither the cancelled export nor the error page was saved.
  expect([name, readPdf(bytes).pageSizes.length, saved]).toEqual(["Plans.pdf", 1, 1]);
  await page.getByTestId("download-saved").getByRole("button", { name: "Dismiss" }).click();
  await eventually(() => app.sub("downloads/all")).toEqual([]);
});

it("makes no PDF of a deck without a slide to show, and says why", async () => {
  const deck = await createDeck(ostrel, []);
  const [slideId = ""] = deck.slideIds;
  // The deck's one slide is hidden, which leaves nothing to print.
  await deck.writer.push(deck.documentId, [setOp(slideId, "visibility", "hidden")]);
  const { app } = await openEditor(ostrel, deck);
  await openTab(app, "export-pdf");
  await app.page.getByTestId("export-pdf-btn").click();
  await app.page.getByText("all of them are skipped").waitFor();
  expect(await app.sub("downloads/all")).toEqual([]);
});

it("writes a PDF with a change that is still on its way into the file that was chosen, and a PowerPoint file too", async () => {
  const deck = await createDeck(ostrel, []);
  const { app } = await openEditor(ostrel, deck);
  // The picker now returns a file in the page's own private storage, so nobody has to answer a
  // dialog and the test can read what was written.
  const chosen = await app.page.evaluateHandle(async () => {
    const file = await (await navigator.storage.getDirectory()).getFileHandle("Mine.pdf", { create: true });
    Reflect.set(window, "showSaveFilePicker", async () => file);
    return file;
  });
  // Holds the duplicated slide back until the export has begun. A PDF printed without waiting for
  // the push would have one page.
  await app.page.route("**/push-transaction", async (call) => {
    await app.page.getByText("Preparing “Mine.pdf”").waitFor();
    await call.continue();
  });
  await app.dispatch(["slides/duplicate", deck.slideIds]);
  await app.dispatch(["pdf/export"]);
  await app.page.getByText("Preparing “Mine.pdf”").waitFor();
  await app.page.getByTestId("download-saved").waitFor({ timeout: 100_000 });
  // Only plain values can leave the page, so the bytes cross as an array of numbers.
  const written = async () =>
    Buffer.from(await chosen.evaluate(async (file) => [...new Uint8Array(await (await file.getFile()).arrayBuffer())]));
  expect(readPdf(await written()).pageSizes).toHaveLength(2);

  // The picker gives the same file again, so this export replaces the PDF in it.
  await app.dispatch(["pptx/export"]);
  await app.page.getByText("Your PowerPoint file is saved").waitFor();
  // The path is an array because a plain string would be split at its dots.
  expect(unzipSync(await written())).toHaveProperty(["ppt/slides/slide2.xml"]);
});
