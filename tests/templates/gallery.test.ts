/*
 * Goes through the template picker as a person does: searching, filtering, looking at details and
 * starting a presentation by mouse, key or touch. The backend is shared by the tests, and a
 * `Writer` prepares documents on it or reads what a click has made. Faults set on single paths
 * stand in for a failing gallery and are cleared after each test. Since the pages update in their
 * own time, most checks are repeated through `eventually` and not made once.
 */
import { randomUUID } from "node:crypto";
import { addFolder, params, press, told } from "tests/dashboard/support";
import { swipe } from "tests/presenting/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { cardNames, documentsNamed, galleryTemplate, picker, startedDeck, templateCard } from "tests/templates/support";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpOstrel();
/**
 * The options are spread last, so a test can add a viewport or touch, and could replace the person
 * or the address too.
 */
const openPicker = (options = {}) => ostrel.open({ as: "mira", at: { name: "template-picker", params }, ...options });

afterEach(() => ostrel.backend.setFaults([]));

test("a failed use is said and can be repeated; a double click makes one presentation, in the chosen folder", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  const folderId = await addFolder(writer, "Pitches");
  const template = await galleryTemplate(ostrel.backend, writer, "Seed round");
  const app = await ostrel.open({ as: "mira", at: { name: "folder", params: { ...params, folderId } } });
  await app.page.getByTestId("templates-item").click();
  await eventually(() => app.page.getByTestId("folder-picker-folder-name").textContent()).toBe("Pitches");
  const use = templateCard(picker(app), "Seed round").getByTestId("use-template-button");

  // The fault is used up by one request, so the double click that follows succeeds without the
  // faults being reset.
  await ostrel.backend.setFaults([{ path: "/fetch-template", status: 500, times: 1 }]);
  await use.click();
  await told(app, "The presentation couldn’t be made");
  await use.dblclick();

  const deck = await startedDeck(app);
  expect(deck).toMatchObject({ templateId: template.id, template: false });
  expect(deck.slides.map(({ theme, children }) => [theme.name, children.length])).toEqual([
    [template.slides[0]?.theme.name, template.slides[0]?.children.length],
  ]);
  // An array must match in length as well: a second presentation from the double click would fail
  // here, as would one outside the chosen folder.
  await eventually(() => documentsNamed(writer, workspace, "Seed round")).toMatchObject([{ parent: folderId }]);
  // Its second half hasn't opened the template's details on the way.
  await app.page.goBack();
  await eventually(() => app.address).toMatch(/new-presentation$/);
});

test("the details go through the slides by key, and leave the picker as it was", async () => {
  const app = await openPicker();
  const { page } = app;
  const shown = () => page.locator(".gallery-player-thumbs .selected").getAttribute("aria-label");
  await page.getByTestId("template-search-bar-input").fill("seed investors");
  await eventually(() => cardNames(picker(app))).toEqual(["Seed round"]);
  await page.getByRole("link", { name: "Seed round" }).click();
  await page.getByTestId("gallery-player-nav-next").waitFor();
  // The keys are pressed on whatever has the focus, so the dialog must have taken it first.
  await eventually(() => page.locator(":focus").getAttribute("data-test-id")).toBe("folder-picker-cta-btn");

  // Each step starts from the slide that the one before it reached. ArrowLeft stays at 1, as
  // nothing comes before it; ArrowRight goes to 2; with Shift the key is ignored and 2 remains;
  // ArrowDown moves on by six, to 8. End is compared with the number of thumbnails, so the
  // template may grow.
  for (const [key, slide] of [
    ["ArrowLeft", 1],
    ["ArrowRight", 2],
    ["Shift+ArrowRight", 2],
    ["ArrowDown", 8],
    ["End", await page.locator(".gallery-player-thumbs > button").count()],
    ["Home", 1],
  ] as const) {
    await page.keyboard.press(key);
    await eventually(shown).toBe(`Slide ${slide}`);
  }
  await page.locator(".gallery-footer").getByTestId("folder-picker-button").click();
  await page.getByTestId("folder-picker-private-folders").waitFor();
  // While the folder list is open the key belongs to it. If the slides heard it too, the selection
  // would go from 1 to 7.
  await page.keyboard.press("ArrowDown");
  expect(await shown()).toBe("Slide 1");

  // Escape closes one layer at a time: the folder list, then the details, and in the search field
  // it clears the query. Waiting for each layer to go keeps the next press from meeting the wrong
  // one.
  await page.keyboard.press("Escape");
  await page.getByTestId("folder-picker-private-folders").waitFor({ state: "detached" });
  await page.keyboard.press("Escape");
  await page.getByTestId("template-details-modal-body").waitFor({ state: "detached" });
  expect(await cardNames(picker(app))).toEqual(["Seed round"]);
  await page.getByTestId("template-search-bar-input").press("Escape");
  await eventually(async () => (await cardNames(picker(app))).length).toBeGreaterThan(10);
  expect(app.errors).toEqual([]);
});

test("categories narrow the gallery, and turn in a circle where they don't fit", async () => {
  const { client } = await Writer.signIn(ostrel.backend, "mira");
  // The last category is used because it is reached by a single step backwards from the start,
  // which is the turn in question.
  const last = (await client.call("/fetch-template-categories", {})).at(-1);
  const app = await openPicker({ viewport: { width: 480, height: 800 }, hasTouch: true });
  const filter = app.page.getByRole("button", { name: last?.name, exact: true });
  await press(app, "Earlier categories");
  await filter.click();
  await eventually(async () => (await cardNames(picker(app))).length).toBe(last?.templateIds.length);
  const row = await app.page.locator(".categories-carousel").boundingBox();
  // A precision of -1 allows a difference of less than 5 pixels, so borders and rounding don't
  // matter.
  const isFirst = (one: typeof filter) =>
    eventually(async () => (await one.boundingBox())?.x).toBeCloseTo(row?.x ?? 0, -1);
  await isFirst(filter);
  await swipe(app.page, -60, (row?.y ?? 0) + 16);
  // Swiping on from the last category brings "All" to the front, which closes the circle. It only
  // turns the row: the card count checked next is still that of the chosen category.
  await isFirst(app.page.getByRole("button", { name: "All", exact: true }));
  expect(await cardNames(picker(app))).toHaveLength(last?.templateIds.length ?? 0);
});

test("without the gallery the workspace's templates are still offered, and it can be tried again", async () => {
  // Without `times` the fault lasts until it is cleared, so the gallery stays unavailable while
  // the other tab is tried.
  await ostrel.backend.setFaults([{ path: "/templates", status: 500 }]);
  const app = await openPicker();
  await picker(app).getByText("The gallery couldn’t be loaded").waitFor();
  await app.page.getByTestId("template-picker-workspace-tab").click();
  await templateCard(picker(app), "House slides").locator(".slide").waitFor();

  await ostrel.backend.setFaults([]);
  await app.page.getByTestId("template-picker-gallery-tab").click();
  await press(app, "Try again");
  await templateCard(picker(app), "Seed round").waitFor();
});

test("a template's card shows what others get, and not what has been changed since", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  const { documentId } = await writer.createDeck(workspace, { documentType: "template" });
  await writer.client.call("/publish-template", { editorId: writer.editorId, documentId });
  const { slides } = await writer.client.call("/fetch-template", { templateId: documentId });
  // Empties the first slide in the draft only; the published version keeps its blocks.
  const version = await writer.push(documentId, [setOp(slides[0]?.id ?? "", "children", [])]);
  const excerpts = async () => Object.values(await writer.live(workspace, "excerpt"));
  // The excerpt has to reach the emptied version before the card is looked at. Otherwise the
  // blocks could be there just because the excerpt was out of date, and the test would prove
  // nothing.
  await eventually(async () => (await excerpts()).find((one) => one.documentId === documentId)?.seqId).toBe(version);

  const app = await openPicker();
  await app.page.getByTestId("template-picker-workspace-tab").click();
  await picker(app).locator(`[data-template-id="${documentId}"] .slide .position`).first().waitFor();
});

test("the address of a template that doesn't exist says so, and leads to the others", async () => {
  const at = { name: "template-details", params: { ...params, templateId: randomUUID() } } as const;
  const app = await ostrel.open({ as: "mira", at });
  await app.page.getByText("This template isn’t there").waitFor();
  await app.page.keyboard.press("Escape");
  await eventually(() => app.address).toMatch(/new-presentation$/);
});

test("the row on the dashboard starts a presentation from the workspace's own templates", async () => {
  const app = await ostrel.open({ as: "jonas", at: { name: "dashboard", params } });
  const teaser = app.page.getByTestId("templates-teaser");
  await teaser.getByTestId("teaser-see-all").press("Enter");
  await picker(app).waitFor();
  await app.page.keyboard.press("Escape");
  // Closing the picker must give the focus back to the control that opened it, for people who work
  // by keyboard.
  await teaser.locator("[data-test-id=teaser-see-all]:focus").waitFor();
  await teaser.getByTestId("templates-teaser-source").click();
  await app.page.getByText("This workspace", { exact: true }).click();
  // The row has room for the first four, in the order of the subscription, so the first button
  // must start from `own[0]`.
  const own = (await app.sub("templates/workspace")).slice(0, 4);
  await eventually(() => cardNames(teaser)).toEqual(own.map(({ name }) => name));
  await teaser.getByTestId("use-template-button").first().press("Enter");
  expect((await startedDeck(app)).templateId).toBe(own[0]?.id);
  expect(app.errors).toEqual([]);
});
