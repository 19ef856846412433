/*
 * Follows templates from their making to their deletion: saved from a presentation, started from a
 * name, generated for a brand, published, duplicated and thrown away. The tests act in the
 * browser, then ask the backend through a `Writer` what came of it, because the dialogs alone
 * wouldn't show a duplicate or a changed original. Publishing is the dividing line: edits to a
 * template stay in its draft until then. Several buttons are double-clicked on purpose, and a
 * comparison with a list of fixed length shows that only one document was made.
 */
import { recording } from "backend/seed/compose/media";
import type { Entity } from "model/types";
import { block, text } from "playground/stories/slides/samples";
import { addDeck, fromCardMenu, params, press, told } from "tests/dashboard/support";
import { createDeck, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { documentsNamed, startedDeck } from "tests/templates/support";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpOstrel();

afterEach(() => ostrel.backend.setFaults([]));

test("a presentation saved as a template stays as it is, and later changes reach others when they are published", async () => {
  const deck = await createDeck(ostrel, [text("headline-big", [200, 200, 900, 200], "Hello")], []);
  const { writer } = deck;
  // Kept for comparison: saving as a template must copy and leave the source exactly as it was.
  const before = await writer.snapshot(deck.documentId);
  const { app, page } = await openEditor(ostrel, deck);
  await page.getByTestId("title-bar-presentation-menu-btn").click();
  await press(app, "Save as template");
  const name = page.getByTestId("template-name-input");
  expect(await name.inputValue()).toBe("Plans");
  await name.fill("   ");
  expect(await page.getByRole("button", { name: "Save as template" }).isDisabled()).toBe(true);
  // The spaces around the name are dropped, as the template is looked up as "Greeting" below; a
  // name of spaces alone counts as empty and keeps the button disabled.
  await name.fill("  Greeting ");
  await page.getByRole("button", { name: "Save as template" }).dblclick();
  await press(app, "Open template");

  const publish = page.getByTestId("publish-template-button");
  await eventually(() => publish.textContent()).toBe("Published");
  const made = await documentsNamed(writer, workspace, "Greeting");
  expect(made).toMatchObject([{ documentType: "template" }]);
  expect(await writer.snapshot(deck.documentId)).toEqual(before);
  const published = async () =>
    (await writer.client.call("/fetch-template", { templateId: made[0]?.documentId ?? "" })).slides;
  // The copied slides must have ids of their own, so none of the deck's ids may turn up in the
  // template.
  expect((await published()).filter(({ id }) => deck.slideIds.includes(id))).toEqual([]);

  await app.dispatch(["editor/add-slide"]);
  // The label tells whether the draft is ahead of the published version: the new slide turns it
  // back to "Publish", while others still get 2 slides. The failed attempt has to leave it that
  // way, so that the second click can bring the count to 3.
  await eventually(() => publish.textContent()).toBe("Publish");
  expect(await published()).toHaveLength(2);
  await ostrel.backend.setFaults([{ path: "/publish-template", status: 500, times: 1 }]);
  await publish.click();
  await told(app, "The template wasn’t published");
  await publish.click();
  await eventually(() => publish.textContent()).toBe("Published");
  expect(await published()).toHaveLength(3);
});

test.each([
  ["can't be fetched", "/fetch-document-snapshot", 500, "Check your connection"],
  ["is too large", "/push-transaction", 413, "it is too large"],
])("saving one that %s is said, and frees the dialog", async (why, path, status, message) => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  // The deck is named after the case, so that the search by name at the end doesn't find the other
  // case's documents.
  await addDeck(writer, why);
  const app = await ostrel.open({ as: "mira", at: { name: "home", params } });
  await fromCardMenu(app, why, "Save as template");
  // Set only once the dialog is open, and without a limit, so the attempt fails however often the
  // request is repeated.
  await ostrel.backend.setFaults([{ path, status }]);
  await app.page.getByTestId("template-name-input").press("Enter");
  await told(app, message);

  await ostrel.backend.setFaults([]);
  // The same field takes Enter again, which shows that the failure has neither closed the dialog
  // nor left it locked.
  await app.page.getByTestId("template-name-input").press("Enter");
  await app.page.getByText("Your template is in the library").waitFor();
  const types = async () =>
    (await documentsNamed(writer, workspace, why)).map(({ documentType }) => documentType).sort();
  // Sorting puts `undefined` last, whatever order the documents come in. It stands for the
  // original, which has no type; a second "template" would mean that the failed attempt had left
  // one behind.
  await eventually(types).toEqual(["template", undefined]);
});

test("in the library the details copy a template's link, duplicate it, and delete it when the person agrees", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const [{ documentId: templateId = "" } = {}] = await documentsNamed(writer, workspace, "Depot update");
  const at = { name: "library", params: { ...params, libraryFolderKey: "templates" } } as const;
  // Reading the clipboard back from the page needs these permissions.
  const app = await ostrel.open({ as: "mara", at, permissions: ["clipboard-read", "clipboard-write"] });
  const { page } = app;
  const details = page.getByTestId("template-details-modal-body");
  async function choose(option: string): Promise<void> {
    await page.getByTestId("template-options-trigger").click();
    await page.locator(".popover").getByText(option).click();
  }
  await app.dispatch(["template-details/open", templateId]);
  await choose("Copy link");
  await eventually(() => page.evaluate(() => navigator.clipboard.readText())).toContain(
    `/new-presentation/${templateId}`,
  );

  await choose("Duplicate");
  await details.waitFor({ state: "detached" });
  // The copy is searched for by part of its name, since it needn't be called exactly like the
  // original. What is in the trash is left out, so deleting shows up as one entry fewer.
  const kept = async () =>
    Object.values(await writer.live(workspace, "dirent")).flatMap((dirent) =>
      dirent.entryType === "document" && dirent.name.includes("Depot update") && !dirent.trashedAt ? dirent : [],
    );
  await eventually(kept).toMatchObject([{ documentType: "template" }, { documentType: "template" }]);

  await app.dispatch(["template-details/open", templateId]);
  await choose("Delete");
  await press(app, "Cancel");
  // Choosing it a second time also shows that cancelling left the details open.
  await choose("Delete");
  await page.locator(".confirmation-dialog-mask .button.error").click();
  await details.waitFor({ state: "detached" });
  // One entry must be left, and it must be the copy: `[true]` would mean that the wrong one was
  // deleted, and two entries that nothing was.
  await eventually(async () => (await kept()).map(({ documentId }) => documentId === templateId)).toEqual([false]);
  await app.navigate({ name: "trash", params });
  await page.getByTestId("trash-row").getByText("From Templates").waitFor();
  expect(app.errors).toEqual([]);
});

test("a template from a name alone is a draft, which nobody is offered until it is published", async () => {
  const app = await ostrel.open({ as: "mira", at: { name: "private-space", params } });
  // The shortcut in the next step needs a page that is already there to hear it.
  await app.page.getByTestId("dashboard-title").waitFor();
  await app.page.keyboard.press("t");
  await app.page.getByTestId("template-name-input").fill("Minutes");
  await app.page.keyboard.press("Enter");
  await app.page.getByText("Draft template").waitFor();
  const offered = async () => (await app.sub("templates/workspace")).map(({ name }) => name);
  expect(await offered()).not.toContain("Minutes");
  await app.page.getByTestId("publish-template-button").click();
  await eventually(offered).toContain("Minutes");
});

test("the generator says when it knows no brand, and makes a template and a presentation of one that it knows", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  const app = await ostrel.open({ as: "mira", at: { name: "generate", params } });
  const { page } = app;
  const cover = page.locator(".template-generator .slide").first();
  const field = page.getByRole("textbox", { name: "Your company’s web address" });
  await cover.getByText("Vesper line").waitFor();
  await field.fill("nobody.example");
  await field.press("Enter");
  await page.getByText("No brand is known at “nobody.example”").waitFor();

  // Scheme, capitals and path are there on purpose: the brand has to be found from an address as
  // people paste it.
  await field.fill("https://www.Kiln.example/about");
  await field.press("Enter");
  await cover.getByText("Kiln").waitFor();
  await press(app, "Colour #7a2e1b");
  // 300 by 100 gives the ratio 3, which is expected of the look first and of the image on the
  // slide later.
  const logo = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="100"><path d="M0 0h300v100H0z"/></svg>';
  await page
    .getByTestId("template-generator-logo")
    .setInputFiles({ name: "logo.svg", mimeType: "image/svg+xml", buffer: Buffer.from(logo) });
  // The file is read in its own time; creating before the ratio is known could make a template
  // without the logo.
  await eventually(async () => (await app.sub("template-generator/state")).look?.logoRatio).toBe(3);
  await page.getByTestId("template-generator-create").dblclick();

  const deck = await startedDeck(app);
  // The colour pressed above, #7a2e1b, is checked by its parts: 7a is 122, 2e is 46 and 1b is 27.
  expect(deck.slides).toMatchObject([
    {
      theme: { name: "Brand: Accent", backgroundColor: { r: 122, g: 46, b: 27 } },
      children: [{ type: "shape" }, { imageRatio: 3 }, {}],
    },
  ]);
  await page.getByTestId("slide-picker-add-all-button").click();
  // The opening slide is there already.
  await eventually(() => app.sub("document/slide-ids")).toHaveLength(8);
  const types = async () =>
    (await documentsNamed(writer, workspace, "Kiln")).map(({ documentType }) => documentType).sort();
  // The double click must have made one of each. Unlike the deck saved as a template above, this
  // presentation carries its type explicitly.
  await eventually(types).toEqual(["presentation", "template"]);
  expect((await writer.client.call("/fetch-template", { templateId: deck.templateId ?? "" })).slideCount).toBe(8);
});

test("the first slide isn't added twice when it has a recording, or links to another slide", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mira");
  // Made in advance, because the link's address and the recording refer to the slides before the
  // document exists.
  const slideIds = [crypto.randomUUID(), crypto.randomUUID()];
  const speaker = block("clip", [1400, 600, 300, 300], {});
  const link = text("paragraph", [100, 100, 900, 200], `<p><a href="#slide-${slideIds[1]}">Timetable</a></p>`);
  const clip = recording(slideIds, 0);
  const { documentId: templateId } = await writer.createDeck(workspace, {
    documentType: "template",
    entities(id) {
      const entities: readonly Entity[] = [
        { id, kind: "document", template: true, slides: slideIds },
        { id: slideIds[0] ?? "", kind: "slide", children: [speaker.id, link.id], clips: [clip.id] },
        { id: slideIds[1] ?? "", kind: "slide", children: [] },
        speaker,
        link,
        clip,
      ];
      // The document's entities are keyed by id, so the list is turned into such a record.
      return Object.fromEntries(entities.map((entity) => [entity.id, entity]));
    },
  });
  await writer.client.call("/publish-template", { editorId: writer.editorId, documentId: templateId });
  const app = await ostrel.open({ as: "mira", at: { name: "home", params } });
  await app.dispatch(["document/create-from-template", { templateId, tracking: {} }]);
  await startedDeck(app);
  await app.page.getByTestId("slide-picker-add-all-button").click();
  // The presentation opens with the first slide, and adding the rest may bring only the second: 1
  // + 1 = 2. A count of 3 would mean that the recording or the link had kept the first slide from
  // being recognised as already there.
  await eventually(() => app.sub("document/slide-ids")).toHaveLength(2);
});
