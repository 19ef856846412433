// Each kind of link, from making it to taking it away, and its visits.
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { told } from "tests/dashboard/support";
import { button, makeTalk, seasonTwo, shows, slideId } from "tests/presenting/support";
import { editorAt, makeLink } from "tests/sharing/support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { setOp, Writer } from "tests/support/documents";
import { expect, onTestFinished, test } from "vitest";

const ostrel = setUpOstrel({
  async prepare(backend) {
    // The variable is declared further down. That works because the assignment follows an await,
    // and by then the module has run past the declaration.
    mara = await Writer.signIn(backend, "mara");
  },
});
let mara: Writer;

async function openDialog(documentId: string, tab = "invite"): Promise<AppWindow> {
  // Without these the browser wouldn't let copy() read the clipboard.
  const permissions = ["clipboard-read", "clipboard-write"];
  const owner = await ostrel.open({ as: "mara", at: editorAt(documentId), permissions });
  await owner.page.getByTestId("title-bar-share-btn").click();
  // The dialog opens on the invite tab, so only the others need a click.
  if (tab !== "invite") await owner.page.getByTestId(`share-dialog-${tab}-tab`).click();
  return owner;
}

async function copy(owner: AppWindow, testId: string, notice: string): Promise<string> {
  await owner.page.getByTestId(testId).click();
  // The notice comes before the reading, or the clipboard might still hold what was copied
  // earlier.
  await told(owner, notice);
  return owner.page.evaluate(() => navigator.clipboard.readText());
}

const rows = (page: Page) => page.getByTestId("presentation-analytics-modal-container").locator("tbody tr");
/**
 * Only the next request to this path fails, so a test can see the error and then succeed by doing
 * the same again.
 */
const failOnce = (path: string) => ostrel.backend.setFaults([{ path, status: 500, times: 1 }]);
/**
 * total() gives 0 where sum() would give null, so a presentation without visits has a number too.
 */
const opensOf = (documentId: string) =>
  ostrel.backend.sql<{ opens: number }>(
    "SELECT total(opens) AS opens FROM viewings WHERE documentId = ?",
    documentId,
  )[0]?.opens;

test("a guest is invited, lowered, removed and brought back, and their view is listed", async () => {
  const documentId = await makeTalk(mara);
  const owner = await openDialog(documentId);
  const { page } = owner;
  const field = page.getByTestId("invite-tab-invite-input-field");
  const row = page.getByTestId("invitee-list-element");
  // Finds the button by the privilege it shows now. Each call therefore also checks that the step
  // before has arrived, or was taken back.
  async function choose(now: string, next: string) {
    await page.getByTestId("share-dialog").getByRole("button", { name: now, exact: true }).click();
    await page.locator(".share-privilege-picker").getByRole("button", { name: next }).click();
  }
  await field.and(page.locator(":focus")).waitFor();
  expect(await page.getByRole("option", { name: "Mira Sato" }).count()).toBe(0);
  // Typed without a click, as the field has the focus already. The capital letter checks that her
  // own address is recognised in any case.
  await page.keyboard.type("Mara@vesper.example");
  await page.getByText("That is your own address.").waitFor();
  await field.fill("petra@harbour.example");
  // What is written here stays while another tab shows.
  for (const tab of ["external", "invite"]) await page.getByTestId(`share-dialog-${tab}-tab`).click();
  // Inviting a member asks for confirmation first. Cancelling must keep the address, since nothing
  // fills the field in again before the next tries.
  await button(page, "Invite").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await choose("Member", "Can edit");
  await failOnce("/create-share-link");
  await button(page, "Invite").click();
  await page.getByText("Nobody was invited").waitFor();
  // The failed try has left address and privilege in place, so a second click is enough. Only
  // success empties the field.
  await button(page, "Invite").click();
  await row.getByText("Petra Novak").waitFor();
  await eventually(() => field.inputValue()).toBe("");

  const guest = await ostrel.open({ as: "petra", at: editorAt(documentId) });
  await guest.page.getByTestId("title-bar-share-btn").click();
  await guest.page.getByTestId("share-dialog-external-tab").click();
  // Waited for before the count below, which looks just once and would also find nothing in a
  // dialog that isn't drawn yet.
  await eventually(() => guest.page.getByTestId("public-link-checkbox").isDisabled()).toBe(true);
  expect(await guest.page.getByTestId("presentation-views-open-modal-btn").count()).toBe(0);
  const guestMay = () => guest.state((db) => [...(db.document?.meta?.permissions ?? [])]);

  await failOnce("/set-share-link-privilege");
  // The change fails, and the button has to return to “Can edit”, which the next call then looks
  // for.
  await choose("Can edit", "Can view");
  await page.getByText("is as it was").waitFor();
  await choose("Can edit", "Can view");
  // Petra's window stays open throughout, so this shows that the lower privilege reaches it
  // without a reload.
  await eventually(guestMay).toEqual(["document:read"]);

  await choose("Can view", "Remove");
  // The filter takes the button that shows the word, not one that merely has it as its label.
  // Undoing brings the row back with “Can view”, where the second removal begins.
  await button(page, "Undo").filter({ hasText: "Undo" }).click();
  await choose("Can view", "Remove");
  await guest.page.getByText("You can’t open this presentation any more").waitFor();
  // The window was told; had it asked, the browser would complain.
  expect(guest.errors.filter((error) => error.startsWith("Failed to load"))).toEqual([]);
  await eventually(() => row.count()).toBe(0);

  await page.getByTestId("presentation-views-open-modal-btn").click();
  await button(page, "Members").click();
  // The name and the mark “you” are neighbours in the row, and their texts join without a space.
  await rows(page).filter({ hasText: "Mara Lindqvistyou" }).waitFor();
  await page.getByRole("tab", { name: "Guests and others" }).click();
  await rows(page).filter({ hasText: "Petra Novak" }).first().waitFor();
});

test("the open dialog shows when somebody who was invited without an account has joined", async () => {
  const documentId = await makeTalk(mara);
  await mara.share(documentId, "ada@quay.example", "edit");
  const { page } = await openDialog(documentId);
  const row = page.getByTestId("invitee-list-element").filter({ hasText: "ada@quay.example" });
  await row.getByText("Has no account yet").waitFor();
  await ostrel.backend.signUp("ada@quay.example");
  // The account was made while the dialog stood open, so the row has to change by itself.
  await row.getByText("Has no account yet").waitFor({ state: "detached" });
  // Joining turns the invited row into a member of the list and doesn't add a second one.
  expect(await row.count()).toBe(1);
});

test("a managed link asks for code and consent, shows the visit on the deck as it was, and ends when it is off", async () => {
  const documentId = await makeTalk(mara);
  const owner = await openDialog(documentId, "external");
  const { page } = owner;
  await page.getByTestId("create-managed-link-button").click();
  await page.getByTestId("managed-link-name-input").fill("Harbour office");
  await page.getByTestId("managed-link-access-code-input").fill("night-train");
  await page.getByTestId("managed-link-toggle-advanced-tracking-consent").check();
  await failOnce("/create-managed-link");
  await page.getByTestId("managed-link-save-button").click();
  await page.getByText("The link couldn’t be saved").waitFor();
  // A double click must make one link only. A second would show at the end, where the list has to
  // be empty after one deletion.
  await page.getByTestId("managed-link-save-button").dblclick();
  const url = await copy(owner, "managed-link-copy-button", "Link copied");

  const visitor = await ostrel.open({ at: url });
  // The wrong code first: the form has to come back and accept the right one.
  for (const code of ["day-train", "night-train"]) {
    await visitor.page.getByLabel("Access code").fill(code);
    // Both answers are new pages. The wait starts before the click, as a quick load could
    // otherwise be missed.
    await Promise.all([visitor.page.waitForEvent("load"), button(visitor.page, "Open presentation").click()]);
  }
  await visitor.page.getByRole("link", { name: "Allow and open" }).click();
  await shows(visitor.page, "Stop 1");
  for (const [key, stop] of [
    ["ArrowRight", 2],
    ["ArrowLeft", 1],
  ] as const) {
    await visitor.page.keyboard.press(key);
    await shows(visitor.page, `Stop ${stop}`);
  }
  // Stops 1, 2 and 1 again make three opens. They must have arrived before the next line hides
  // slide 2, so that the visit belongs to the deck as it was.
  await eventually(() => opensOf(documentId)).toBe(3);
  await mara.push(documentId, [setOp(slideId(2), "visibility", "hidden")]);

  const toggle = page.getByTestId("managed-link-checkbox");
  await failOnce("/disable-managed-link");
  await toggle.click();
  await page.getByText("couldn’t be switched off and still works").waitFor();
  // The switch turns at once and has to go back when the request fails.
  await eventually(() => toggle.isChecked()).toBe(true);
  // The visitor may only move on after the backend has answered, or the step could still be
  // allowed.
  await Promise.all([page.waitForResponse(/disable-managed-link/), toggle.click()]);
  await visitor.page.keyboard.press("ArrowRight");
  await visitor.page.getByText("This link is not available").waitFor();

  await page.locator(".analytics-managed-link-views-button").last().click();
  await page.getByText("This link is switched off.").waitFor();
  // Slide 1 was opened at the start and again on the way back.
  await button(page, "Slide 1: 2 views").waitFor();
  // Two different slides of the four there were, although one of them is hidden by now.
  await rows(page).filter({ hasText: "2/4" }).click();
  await page.getByLabel("Slide 2: Opened once").getByText("Stop 2").waitFor();
  // Counted as the visitor saw them: the deck's third slide is skipped, so “Stop 4” comes third.
  // Slide 2 above is shown although it has been hidden since.
  await page.getByLabel("Slide 3: Not opened").getByText("Stop 4").waitFor();

  await page.keyboard.press("Escape");
  await page.getByTestId("title-bar-share-btn").click();
  await button(page, "Options of Harbour office").click();
  await page.getByTestId("delete-managed-link").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete link" }).click();
  await eventually(() => mara.client.call("/fetch-managed-links", { documentId, editorId: mara.editorId })).toEqual([]);
});

/** Another site: "127.0.0.1" is not "localhost" to a browser. */
async function serveForeignPage(body: string): Promise<string> {
  const server = createServer((_, response) => response.setHeader("content-type", "text/html").end(body));
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await new Promise<void>((listening) => server.listen(0, "127.0.0.1", listening));
  onTestFinished(() => void server.close());
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
}

test("the public link and its embed play for everybody until they are switched off; no other page can be framed", async () => {
  const documentId = await makeTalk(mara);
  const owner = await openDialog(documentId, "embed");
  const { page } = owner;
  // There is nothing to embed until the public link is on.
  expect(await page.getByTestId("copy-embed-btn").isDisabled()).toBe(true);
  await page.getByRole("switch", { name: "Public link" }).click();
  const code = await copy(owner, "copy-embed-btn", "Embed code copied");
  await page.getByTestId("share-dialog-external-tab").click();
  const url = await copy(owner, "public-link-copy-button", "Link copied");

  const visitor = await ostrel.open({ at: "/help" });
  // Installed before the presentation loads, so that its timers run on this clock and the minute
  // further down can be skipped.
  await visitor.page.clock.install();
  await visitor.goto(url);
  await shows(visitor.page, "Stop 1");
  const site = await ostrel.open({ at: await serveForeignPage(code) });
  const slide = site.page.frameLocator("iframe").getByTestId("current-slide");
  await slide.getByText("Stop 1").waitFor();
  await site.page.frameLocator("iframe").getByRole("button", { name: "next", exact: true }).click();
  await slide.getByText("Stop 2").waitFor();
  // Frame 0 is the page itself and frame 1 the embed, whose address keeps up with the slide.
  await eventually(() => site.page.frames()[1]?.url()).toBe(
    `${ostrel.backend.url}/embed/${documentId}?slide-id=${slideId(2)}`,
  );
  // One open by the visitor and two in the embed.
  await eventually(() => opensOf(documentId)).toBe(3);
  expect([...site.errors, ...visitor.errors]).toEqual([]);
  // DENY makes a browser refuse to show these in a frame. The embed's own address is not in the
  // list, as it has to be framed.
  for (const address of [url, "/app", "/link/any", "/help", "/outbox", "/static/app/any/index.html"]) {
    expect((await fetch(new URL(address, url))).headers.get("x-frame-options")).toBe("DENY");
  }
  const lured = await ostrel.open({ at: "/help" });
  // As in a page that the browser doesn't take for secure.
  await lured.page.addInitScript(() => Reflect.deleteProperty(Crypto.prototype, "randomUUID"));
  // The script above runs in every new document before the page's own code, in frames too, so it
  // had to be added before this load.
  await lured.page.goto(await serveForeignPage(code));
  await lured.page.frameLocator("iframe").getByText("Stop 1").first().waitFor();
  // Sends the embedded app to a page of the workspace from within. It must end at the error and
  // not show the app inside a foreign site.
  await lured.page
    .frames()[1]
    ?.evaluate(() => window.ostrel.dev?.dispatch(["router/navigate-to-path", "/app/playbook"]));
  await lured.page.frameLocator("iframe").getByText("This link leads nowhere").waitFor();

  await page.getByTestId("public-link-checkbox").click();
  await page.getByTestId("public-link-copy-button").waitFor({ state: "detached" });
  // Somebody who only looks at one slide is told within a minute.
  await visitor.page.clock.fastForward("01:00");
  // The embed is not given a minute to find out; its next step is what tells it.
  await site.page.frameLocator("iframe").getByRole("button", { name: "next", exact: true }).click();
  await visitor.page.getByText("This link leads nowhere").waitFor();
  await site.page.frameLocator("iframe").getByText("This link leads nowhere").waitFor();

  // The browser's own reload tries again too, and leads nobody to the log-in page.
  await visitor.page.reload();
  await visitor.page.getByText("This link leads nowhere").waitFor();
  // The address has to be that of the error page, as the text alone wouldn't rule out a later
  // redirect.
  await visitor.page.waitForURL("**/app/error");

  await page.locator(".analytics-managed-link-views-button").click();
  await page.getByText("The public link is switched off.").waitFor();
  // The visitor, the foreign site and the lured window are one visit each, and they stay listed
  // after the link is off.
  expect([await page.locator(".total-count").textContent(), await rows(page).count()]).toEqual(["3", 3]);
});

test("the chart follows the last period chosen, says when it can't, and leaves the list alone", async () => {
  const { page } = await ostrel.open({ as: "mara", at: editorAt(seasonTwo) });
  const path = "/presentation-analytics/fetch-external-visits";
  const total = () => page.locator(".total-count").textContent();
  async function choose(period: string) {
    await page.locator(".timeframe-dropdown").click();
    await page.locator(".popover").getByRole("button", { name: period }).click();
  }
  await page.getByTestId("presentation-views-open-modal-btn").click();
  await button(page, "Public link").click();
  await button(page, "Load more").click();
  // More than the first page has to be loaded, so that a list wrongly started afresh would show by
  // its length.
  await eventually(() => rows(page).count()).toBe(100);

  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Holds back the first request only. “Last week” is asked for first and answered last, while
  // “Last year” passes freely.
  await page.route(`**${path}`, (route) => held.then(() => route.continue()), { times: 1 });
  await choose("Last week");
  await choose("Last year");
  await eventually(total).toBe("140");
  // The wait is set up before release() runs, so the late answer can't slip by. finished() makes
  // sure that its body has arrived as well.
  await Promise.all([page.waitForResponse(`**${path}`).then((late) => late.finished()), release()]);
  // The answer for the week was overtaken and must not replace the year's 140.
  expect(await total()).toBe("140");

  await failOnce(path);
  await choose("Last week");
  await button(page, "Try again").click();
  // Trying again has to ask for the week that was chosen last, which has fewer visits than the
  // whole.
  await eventually(async () => Number(await total())).toBeLessThan(140);
  // Three changes of period and one failure later, the rows loaded at the start are still there.
  expect(await rows(page).count()).toBe(100);
});

test("an address opens a link's analytics, and without the flag the older modal lists the same visits", async () => {
  const { linkId } = await makeLink(mara, seasonTwo, { name: "Unsent" });
  const { params } = editorAt(seasonTwo);
  const app = await ostrel.open({
    as: "mara",
    at: { name: "document-analytics", params: { ...params, customLink: linkId } },
  });
  const { page } = app;
  await page.getByRole("heading", { name: "Unsent" }).waitFor();
  await page.getByText("No visits yet").waitFor();
  await page.keyboard.press("Escape");

  // Set while the app runs, so the same window now shows the older modal.
  await app.dispatch(["feature-flags/set-override", "advanced-analytics-mvp", false]);
  await page.getByRole("button", { name: /^Who has looked: \d+ views/ }).click();
  await rows(page).getByRole("button", { name: "Harbour office, final round" }).first().click();
  await eventually(() => page.locator(".total-count").textContent()).toBe("58");
  await failOnce("/presentation-analytics/fetch-managed-link-views");
  await button(page, "Load more").click();
  // The failure concerns only the next page, and trying again continues the list where it stopped.
  await button(page, "Try again").click();
  await page.getByText("That’s all").waitFor();
  // The rows agree with the total above: each visit once, with none doubled by the second try.
  await eventually(() => rows(page).count()).toBe(58);
});
