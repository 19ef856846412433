/*
 * Drives the library pages in a browser against a test backend: uploads of pictures, videos and
 * fonts, renaming, deleting, and the menu of a template. Each test opens its own window through
 * the shared `ostrel`, acts as a person would, and then looks at the page or at what
 * `storedAssets` reads from the backend. Saving and uploading take time, so those results are
 * polled with `eventually` or awaited on a locator. Held requests and faults are set up ahead of
 * the step that should meet them.
 */
import { text } from "playground/stories/slides/samples";
import type { Route } from "playwright-core";
import { press, told } from "tests/dashboard/support";
import { createDeck, openEditor } from "tests/editor/support";
import { confirm, folderRoute, fontFile, itemCard, photo, upload } from "tests/library/support";
import { demoWorkspaces } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { writeIn } from "tests/text/support";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Signs in afresh and reads the stored assets on every call, so a check on the result doesn't lean
 * on what the page under test believes. Only the values are kept; a caller that needs the ids has
 * to read `live` itself.
 */
async function storedAssets() {
  return Object.values(await (await Writer.signIn(ostrel.backend, "mara")).live(workspace, "library-asset"));
}
const storedNames = async () => (await storedAssets()).map(({ name }) => name);

test("images go up side by side: one is cancelled, one fails alone, and one arrives after its workspace was left", async () => {
  const app = await ostrel.open({ as: "mara", at: folderRoute("images") });
  const before = await storedNames();
  // Requests for an upload address that the test has not answered yet, by file name: a body that
  // mentions `red-marigold.webp` is filed under `red-marigold`. The handler neither fulfils nor
  // continues the route, so each upload hangs until the test lets it go.
  const held = new Map<string, Route>();
  await app.page.route("**/asset/upload-url", (route) => {
    held.set(
      route
        .request()
        .postData()
        ?.match(/([\w-]+)\.webp/)?.[1] ?? "",
      route,
    );
  });
  await upload(app, "images", [...["young-grass", "red-marigold", "pastel-hills"].map(photo), "package.json"]);
  await itemCard(app, "upload", "package").getByText("Not an image that can be read").waitFor();
  // All three requests have to be open together. If the uploads queued up, the second would never
  // come while the first is held, and the poll would run out.
  await eventually(() => held.size).toBe(3);

  await press(app, "Cancel the upload of young-grass");
  // Only this one gets an answer; `pastel-hills` stays under way, so the failure has to be
  // confined to its own card.
  await held.get("red-marigold")?.fulfill({ status: 403 });
  await told(app, "red-marigold.webp");
  await itemCard(app, "upload", "red-marigold").getByText("The upload failed").waitFor();
  expect(await itemCard(app, "upload", "young-grass").count()).toBe(0);

  // `dispatchEvent` returns false when a listener has called `preventDefault` on a cancelable
  // event, so the negation is true while the page would ask before it closes.
  const asksBeforeClosing = () =>
    app.page.evaluate(() => !dispatchEvent(new Event("beforeunload", { cancelable: true })));
  await app.navigate({ name: "dashboard", params: { workspaceId: demoWorkspaces.studio.workspaceId } });
  // The other workspace is on screen now, yet the held upload still has to guard the window.
  expect(await asksBeforeClosing()).toBe(true);
  await held.get("pastel-hills")?.continue();
  // Compared with the names from before, so that seeded pictures don't matter. Exactly one new
  // name also shows that the cancelled and the refused upload stored nothing.
  await eventually(async () => (await storedNames()).filter((name) => !before.includes(name))).toEqual([
    "pastel-hills",
  ]);
  await eventually(asksBeforeClosing).toBe(false);
});

test("an image is renamed and deleted in its details, and its file stays for the slides that show it", async () => {
  const app = await ostrel.open({ as: "mira", at: folderRoute("images") });
  await upload(app, "images", [photo("drop-of-water")]);
  await app.page.getByRole("link", { name: "Open drop-of-water" }).click();
  const details = app.page.getByTestId("asset-details-modal");
  await details.getByTestId("editable-label--label").click();
  // `keyboard.type` goes to whatever has the focus, so the input must exist first. The newline at
  // the end of the name is the Enter that saves it.
  await eventually(() => app.page.locator(".editable-label-input").count()).toBe(1);
  await app.page.keyboard.type("Dew\n");
  await eventually(storedNames).toContain("Dew");
  // Has to be read before the deletion, since the address of the file is needed once the asset is
  // no longer listed.
  const dew = (await storedAssets()).find(({ name }) => name === "Dew");

  await details.getByTestId("library-options-menu").click();
  await press(app, "Delete");
  await confirm(app);
  await eventually(storedNames).not.toContain("Dew");
  await eventually(() => app.address).toMatch(/\/library\/images$/);
  expect((await fetch(dew?.mediaKind === "image" ? dew.url : "")).status).toBe(200);

  await upload(app, "images", [photo("young-grass")]);
  await itemCard(app, "image", "young-grass").first().getByTestId("editable-label--label").click();
  // No Enter follows, so the new name is still a draft and the backend goes on holding
  // `young-grass`, which is what the filter below looks for.
  await app.page.keyboard.type("Meadow");
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const stored = await writer.live(workspace, "library-asset");
  const meadows = Object.keys(stored).filter((id) => stored[id]?.name === "young-grass");
  // Every asset of that name goes, so the card being renamed loses its record whichever of them
  // came first.
  for (const id of meadows) await writer.remove(workspace, "library-asset", id);
  await told(app, "somebody has deleted it from the library");
  expect(app.errors).toEqual([]);
});

test("an uploaded video plays in its details, after a failure at the second try", async () => {
  const app = await ostrel.open({ as: "mara", at: folderRoute("videos") });
  await upload(app, "videos", ["src/backend/resources/videos/breakfast/video.mp4"]);
  const link = app.page.getByRole("link", { name: "Open video", exact: true });
  await link.waitFor({ timeout: 90_000 });
  // Without `times` the fault lasts until the empty list takes it away, so it must be cleared
  // before the second try.
  await ostrel.backend.setFaults([{ path: "/mux/playback-token", status: 403 }]);
  await link.click();
  await app.page.getByText("This video couldn’t be loaded").waitFor();
  await ostrel.backend.setFaults([]);
  await press(app, "Try again");
  await eventually(() => app.page.getByTestId("video-current-time").textContent()).not.toBe("0:00");
});

test("a font added in the editor is in a colleague's library at once, and stays in the presentation when it is deleted", async () => {
  const block = text("headline-big", [200, 200, 1200, 300], "Night train");
  const deck = await createDeck(ostrel, [block]);
  // Both windows are open before the font exists, so the card has to turn up in the colleague's
  // library without a reload.
  const [editor, tomas] = await Promise.all([
    openEditor(ostrel, deck),
    ostrel.open({ as: "tomas", at: folderRoute("fonts") }),
  ]);
  const { page } = editor;
  const add = (...files: string[]) => page.getByTestId("font-upload-input").setInputFiles(files);
  await writeIn(editor, block.id);
  await page.keyboard.press("Shift+ArrowLeft");
  await page.getByTestId("inspector-text-family-btn").first().click();
  await page.getByTestId("inspector-upload-font-btn").click();

  await add("package.json");
  await page.getByText("This file is no font").waitFor();
  await page.locator(".font-upload").getByRole("button", { name: "Back" }).click();
  // The same file is given twice: three entries, two of them with equal label, weight and style,
  // which keeps the confirm button off. Removing one leaves 900 normal and 400 italic, the "2
  // styles" on the card later.
  await add(fontFile("900-normal"), fontFile("400-italic"), fontFile("900-normal"));
  await page.locator(".font-file-item").nth(2).waitFor({ timeout: 90_000 });
  await page.getByRole("button", { name: "Same label, weight and style" }).last().waitFor();
  expect(await page.getByTestId("font-upload-confirm").isDisabled()).toBe(true);
  await page
    .getByRole("button", { name: /^Remove lato/ })
    .last()
    .click();
  await page.getByTestId("font-manager-font-family-control").getByTestId("editable-label--label").click();
  await page.keyboard.type("Sleeper Sans");
  await page.getByTestId("font-upload-confirm").click();

  const card = itemCard(tomas, "font", "Sleeper Sans");
  await card.getByText("2 styles").waitFor();
  // Looked up before the font is deleted, as the family name checked at the end is built from this
  // id.
  const fontId = (await tomas.sub("fonts/workspace-families")).find((one) => one.fontFamily === "Sleeper Sans")?.id;
  await card.getByTestId("library-options-menu").click();
  await press(tomas, "Delete");
  await confirm(tomas);
  await card.waitFor({ state: "detached" });

  await tomas.goto(deck.route);
  // Runs inside the page and can't see the test's variables, hence the argument. A face that is
  // merely declared doesn't count; it must have loaded.
  const isDrawn = (name: string) =>
    [...document.fonts].some((face) => face.family.includes(name) && face.status === "loaded");
  await eventually(() => tomas.page.evaluate(isDrawn, `font-${fontId}`)).toBe(true);
});

test("a member has the menu of their own templates only, and starts a presentation from one", async () => {
  const app = await ostrel.open({ as: "leyla", at: folderRoute("templates") });
  const menuOf = (name: string) => itemCard(app, "library-template", name).getByTestId("library-options-menu");
  // The click waits for the card, so the count of 0 after it isn't read from a page that is still
  // empty.
  await menuOf("Station notices").click();
  expect(await menuOf("House slides").count()).toBe(0);
  await app.page.locator(".popover-item", { hasText: "New presentation" }).click();
  await eventually(() => app.address).toContain("/app/presentation/");
});
