// What Ostrel is for, in one go: by pointer and keyboard, from the log-in page to a presentation that is out of the trash again.
import type { Page } from "playwright-core";
import { answerOptIn, button, giveName, heading, signUp } from "tests/app/entering";
import { card, dragOnto, fromCardMenu, press, titles, told, treeRow } from "tests/dashboard/support";
import { downloaded } from "tests/import-export/export-support";
import { chooseFile, importDialog, photo } from "tests/import-export/import-support";
import { openSpeakerView } from "tests/presenting/support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

/**
 * One backend serves all the windows below, which is how Ada, Tom and the visitor meet.
 */
const ostrel = setUpOstrel();

const slide = (page: Page) => page.locator("#read-layer");
/**
 * A locator looks the page up each time it is used, so the same call serves to wait for a dialog
 * and to wait until it is gone.
 */
const dialogs = (page: Page) => page.locator("#modals [role=dialog]");
const beInEditor = (page: Page) => slide(page).locator(".slide").waitFor();

/**
 * Each press is awaited before the next, so the keys arrive in the order given.
 */
async function keys(page: Page, ...pressed: readonly string[]): Promise<void> {
  for (const key of pressed) await page.keyboard.press(key);
}

/** In place of the text that is there. */
async function write(page: Page, there: string, words: string): Promise<void> {
  // What takes the pointer lies over the slide.
  await slide(page).getByText(there).dblclick({ force: true });
  // Until the text has the focus, Control+a would not be confined to it.
  await slide(page).locator(".ProseMirror:focus").waitFor();
  // With all of the text selected, typing replaces it. Callers can therefore name a part of the
  // old text: "All of us" also finds "All of us, 5 pm".
  await keys(page, "Control+a");
  await page.keyboard.type(words);
  await keys(page, "Escape", "Escape");
}

/**
 * Waits until the picker is gone, because callers go on with keys and buttons that are meant for
 * the slide.
 */
async function addSlide(page: Page, layout: string): Promise<void> {
  await page.getByTestId("add-slide-btn").click();
  await page.getByRole("tab", { name: /^Layouts/ }).click();
  await button(page, layout).click();
  await dialogs(page).waitFor({ state: "detached" });
}

/** New in each try: the first one leaves its accounts behind. */
const newAddress = (name: string) => `${name}.${crypto.randomUUID()}@gmail.com`;

/**
 * From the log-in page to the dashboard of a new workspace. Tom's address is invited on the way,
 * and the mail this sends is his only way in later on.
 */
async function enter(ada: AppWindow, address: string, toms: string): Promise<void> {
  const { page } = ada;
  await signUp(ada, address);
  await giveName(ada, "Ada Okoye");
  await page.getByLabel("Name of the workspace").fill("Kiln");
  await button(page, "Personal").click();
  await button(page, "Create workspace").click();
  await page.getByLabel("E-mail address").first().fill(toms);
  // The label counts the addresses filled in, so finding it also shows that Tom's was taken.
  await button(page, "Invite 1 person").click();
  await answerOptIn(ada, "No, thank you");
  await heading(page, "Come in, Ada");
}

/**
 * Adds slides with bullets, a picture, a chart and a table, in this order. The table has to come
 * last and carry the notes: `present` jumps to the end and looks for both there.
 */
async function makeSlides({ page }: AppWindow): Promise<void> {
  await button(page, "Browse templates").click();
  await page.getByRole("link", { name: "Town hall" }).click();
  await button(page, "Use template").click();
  await dialogs(page)
    .getByRole("tab", { name: /^Layouts/ })
    .click();
  await button(page, "Bullet points").click();
  await write(page, "Say why it matters", "Bread\nRolls\nBuns");

  await addSlide(page, "Empty");
  await keys(page, "i");
  // Listening starts before the click, or the event could be missed. It isn't awaited here, since
  // it comes only after the click and the test would wait for ever.
  const choosing = page.waitForEvent("filechooser");
  await button(page, "Upload").click();
  await (await choosing).setFiles({ name: "loaf.png", mimeType: "image/png", buffer: Buffer.from(await photo(1)) });
  // The upload takes a while; the next slide is added only once the picture is in place.
  await slide(page).locator("img").waitFor();

  await addSlide(page, "Empty");
  await page.getByTestId("title-bar-add-chart-btn").click();
  await page.getByTestId("chart-popover-category-CSV file").click();
  // The header row names the series. "Loaves", looked for below, therefore shows that the file was
  // read, and not just that some chart was drawn.
  const csv = Buffer.from("Month,Loaves,Rolls\nJan,120,80\nFeb,180,95\n");
  await page
    .getByTestId("chart-popover-upload-csv-input")
    .setInputFiles({ name: "loaves.csv", mimeType: "text/csv", buffer: csv });
  await button(page, "Insert chart").click();
  await slide(page).getByText("Loaves").waitFor();

  await addSlide(page, "Empty");
  await page.getByTestId("title-bar-add-table-btn").click();
  await button(page, "2 columns × 2 rows").click();
  // What draws tables that can be edited is loaded with the first one, and takes its place.
  await slide(page).locator(".editable-table th").first().dblclick({ force: true });
  // The first words would be lost if they were typed before the table can be edited.
  await page.locator(".table-edit-ui").waitFor();
  // Tab goes on to the next cell, so the four words fill the two rows in reading order: Day and
  // Loaves, then Monday and 40.
  for (const words of ["Day", "Loaves", "Monday", "40"]) {
    await page.keyboard.type(words);
    await keys(page, "Tab");
  }
  await keys(page, "Escape", "Escape", "Escape");
  await slide(page).getByText("Monday").waitFor();
  // The notes go to the slide that is current, which is the one with the table.
  await page.getByTestId("notes-toggle").click();
  await page.getByRole("textbox", { name: "Speaker notes" }).click();
  await page.keyboard.type("Breathe, then say the figures");
}

/** Tom follows the invitation, and finds the presentation. */
async function join(tom: AppWindow, address: string): Promise<void> {
  // It has to be the address that Ada invited, in the window that was opened at the link from the
  // mail.
  await signUp(tom, address);
  await giveName(tom, "Tom Reyes");
  await heading(tom.page, "Come in, Tom");
  await tom.page.getByRole("link", { name: "All presentations" }).first().click();
  await card(tom, "Town hall").getByRole("link", { name: "Town hall" }).click();
  await beInEditor(tom.page);
}

/**
 * Three ways of working at once: a comment that reaches the other person as a notice, changes made
 * at the same moment, and a change made offline. Tom must be in the editor already, as `join`
 * leaves him.
 */
async function workTogether({ page, context }: AppWindow, { page: toms }: AppWindow): Promise<void> {
  await keys(toms, "Alt+c");
  await toms.locator(".comment-area:focus").waitFor();
  await toms.keyboard.type("Is it at five, @ada");
  // Enter picks from this list. Pressed before the list is there, it would only break the line,
  // and nobody would be mentioned.
  await toms.locator(".mention-list-item").waitFor();
  await keys(toms, "Enter", "Control+Enter");
  const notice = page.locator(".toast-alert", { hasText: "Tom Reyes mentioned you" });
  await notice.getByRole("button", { name: "Open" }).click();
  await page.locator(".comment-thread", { hasText: "Is it at five" }).waitFor();

  // The two write at the same time, in different texts of one slide, so neither change may push
  // out the other.
  await Promise.all([
    write(page, "All of us", "All of us, 5 pm"),
    write(toms, "The October town hall", "The January town hall"),
  ]);
  // Two windows with two texts each: everybody must see their own change and the other's.
  for (const one of [page, toms]) {
    for (const words of ["All of us, 5 pm", "The January town hall"]) await slide(one).getByText(words).waitFor();
  }
  // Only Ada's window is cut off. Her change is made meanwhile, and Tom sees it without her doing
  // anything more once she is back. Being offline also causes the messages that the test leaves
  // out at its end.
  await context.setOffline(true);
  await write(page, "All of us", "All of us, 6 pm");
  await context.setOffline(false);
  await slide(toms).getByText("All of us, 6 pm").waitFor();
}

/**
 * "4 pm" is what the template said before `workTogether` changed it to 5 and then 6, so it can
 * only come from an old version. It is pasted as a slide of its own, and the current text stays
 * for the steps that follow.
 */
async function bringBackFirstVersion({ page }: AppWindow): Promise<void> {
  await page.getByTestId("version-history-toggle").click();
  await page.getByRole("slider", { name: "Versions" }).press("Home");
  await dialogs(page).getByText("All of us, 4 pm").waitFor();
  await button(page, "Paste as new slide").click();
  await slide(page).getByText("All of us, 4 pm").waitFor();
}

async function present({ page }: AppWindow): Promise<void> {
  await page.getByTestId("title-bar-play-btn").click();
  const speaker = await openSpeakerView(page);
  // The key is pressed in the speaker's window, and the page has to follow: the notes are looked
  // for in the one, the slide in the other.
  await keys(speaker, "End");
  await speaker.getByText("Breathe, then say the figures").waitFor();
  await page.getByTestId("current-slide").getByText("Monday").waitFor();
  await speaker.close();
  await keys(page, "Escape");
  // Without `exact`, any text that contains "edit" would match as well.
  await page.getByText("Edit", { exact: true }).click();
  await beInEditor(page);
}

/**
 * `tab` is the middle of a test id: "external" finds `share-dialog-external-tab`.
 */
async function openSharing({ page }: AppWindow, tab: string): Promise<void> {
  await page.getByTestId("title-bar-share-btn").click();
  await page.getByTestId(`share-dialog-${tab}-tab`).click();
}

/** Gives the window of somebody who has followed it. */
async function shareLink(ada: AppWindow): Promise<AppWindow> {
  const { page } = ada;
  await openSharing(ada, "external");
  await button(page, "New managed link").click();
  await page.getByTestId("managed-link-name-input").fill("Guild");
  // The dialog has filled in a code by itself. It is read now, while the field is there, because
  // the visitor has to type it.
  const code = await page.getByTestId("managed-link-access-code-input").inputValue();
  await button(page, "Create link").click();
  await page.getByTestId("managed-link-copy-button").click();
  await told(ada, "Link copied");
  await keys(page, "Escape");

  // The link is taken from the clipboard, as a person would do it. That needs the permissions
  // Ada's window was opened with, and the wait for "Link copied" above.
  const visitor = await ostrel.open({ at: await page.evaluate(() => navigator.clipboard.readText()) });
  await visitor.page.getByLabel("Access code").fill(code);
  await keys(visitor.page, "Enter");
  // The visitor must have seen a slide before Ada looks at the views, or there would be none to
  // find.
  await visitor.page.getByTestId("current-slide").getByText("All of us, 6 pm").waitFor();
  await page.getByTestId("presentation-views-open-modal-btn").click();
  await dialogs(page).getByText("Guild").click();
  // The six slides include the four from `makeSlides` and the one that `bringBackFirstVersion`
  // pasted.
  await dialogs(page).getByText("1/6").waitFor();
  await keys(page, "Escape");
  return visitor;
}

async function exportAndImport(ada: AppWindow): Promise<void> {
  const { page } = ada;
  const files = [];
  for (const [tab, name] of [
    ["export-pdf", "Export PDF"],
    ["export-ppt", "Export PowerPoint file"],
  ] as const) {
    await openSharing(ada, tab);
    // The click is handed over as a function, so that `downloaded` decides when it happens.
    files.push(await downloaded(ada, () => button(page, name).click()));
    await dialogs(page).getByText("Next time, send a link").waitFor();
    await keys(page, "Escape");
  }
  // The order matters below too: the second file is the one that gets imported.
  expect(files.map(({ name }) => name)).toEqual(["Town hall.pdf", "Town hall.pptx"]);

  await page.getByTestId("back-to-dashboard").click();
  await page.getByTestId("templates-item").click();
  await page.getByTestId("new-presentation-import-btn").click();
  await chooseFile(ada, "Back again.pptx", files[1]?.bytes ?? Buffer.of());
  await importDialog(ada).getByRole("button", { name: "Open" }).click();
  // The text has gone out into a PowerPoint file and come back, with the latest change in it.
  await slide(page).getByText("All of us, 6 pm").waitFor();
  await page.getByTestId("back-to-dashboard").click();
}

async function fileAndThrowAway(ada: AppWindow): Promise<void> {
  const { page } = ada;
  // The folder doesn't exist yet. The locator is only looked up when it is used, first as the
  // target of the drag.
  const folder = treeRow(ada, "Town halls");
  await button(page, "New folder").click();
  // Typed without a click: a new folder takes its name from the keyboard at once.
  await page.keyboard.type("Town halls");
  await keys(page, "Enter");
  await page.getByRole("link", { name: "All presentations" }).first().click();
  await dragOnto(ada, card(ada, "Town hall"), folder);
  await told(ada, "Moved to Town halls");
  await folder.click();
  // Exactly one title: the imported presentation must not have come along.
  await eventually(() => titles(ada)).toEqual(["Town hall"]);
  await fromCardMenu(ada, "Town hall", "Delete");
  await press(ada, "Move to trash");
  await eventually(() => titles(ada)).toEqual([]);
  await page.getByTestId("trash-folder-item").click();
  await page.getByTestId("trash-row-menu").click();
  await press(ada, "Restore");
  // Restoring has to bring the presentation back into its folder, not just out of the trash.
  await folder.click();
  await eventually(() => titles(ada)).toEqual(["Town hall"]);
}

// Each step builds on what the one before left, so the order is fixed. Three windows take part:
// Ada's throughout, Tom's from his invitation on, and the visitor's from the shared link on. The
// whole may take ten minutes.
test("somebody new makes a presentation with a colleague, presents it, sends it out and finds it again", async () => {
  const permissions = ["clipboard-read", "clipboard-write"];
  const ada = await ostrel.open({ at: "/", viewport: { width: 1440, height: 900 }, permissions });
  const toms = newAddress("tom");
  await enter(ada, newAddress("ada"), toms);
  await makeSlides(ada);
  // Read only now, but sent while Ada was setting up the workspace.
  const [invitation] = await ostrel.backend.mails(toms);
  const tom = await ostrel.open({ at: invitation?.link });
  await join(tom, toms);
  await workTogether(ada, tom);
  await bringBackFirstVersion(ada);
  await present(ada);
  const visitor = await shareLink(ada);
  await exportAndImport(ada);
  await fileAndThrowAway(ada);

  // Whatever any of the three windows complained of fails the test, even where each step went
  // well. Only the lines that come from being offline on purpose are let through.
  const said = [ada, tom, visitor].flatMap(({ errors, warnings }) => [...errors, ...warnings]);
  expect(said.filter((line) => !line.includes("ERR_INTERNET_DISCONNECTED"))).toEqual([]);
}, 600_000);
