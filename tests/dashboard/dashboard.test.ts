/*
 * Drives the dashboard in a browser and checks what it shows, or what the backend then holds. A
 * test opens the app as a demo person at some route, where needed after a Writer has put folders
 * and presentations into the backend without a page, and then acts through the helpers of the
 * dashboard support module. Results arrive late, so they are awaited with eventually, told or a
 * locator, while a plain expect stands where the state must already be right. Faults set on the
 * backend have to be cleared before the step that should succeed.
 */
import { demoFolder } from "backend/seed/folders";
import { buildPath } from "lib/router";
import type { Locator } from "playwright-core";
import {
  addDeck,
  addFolder,
  card,
  dragOnto,
  dropOnto,
  fromCardMenu,
  heading,
  named,
  params,
  press,
  tile,
  titles,
  told,
  treeRow,
  workspaceId,
} from "tests/dashboard/support";
import { drop } from "tests/import-export/import-support";
import { demoEditorId, demoPeople, demoWorkspaces } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const dashboard = { name: "dashboard", params } as const;
/**
 * The second workspace, Night School in the page. Its id is part of the test id by which the
 * dialogs offer it as a target.
 */
const studio = demoWorkspaces.studio.workspaceId;

test("a new presentation is made once, where the dashboard is, and the way back from it makes no other", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const { folderId } = demoFolder("halfBaked");
  const app = await ostrel.open({ as: "mara", at: { name: "private-folder", params: { ...params, folderId } } });
  // Waits until the app's state has an open document, which is how the test knows that the editor
  // was reached.
  const inEditor = () => eventually(() => app.state((db) => db.document?.id)).toBeDefined();
  // Two clicks reach the button, and the second must not make a second presentation.
  await app.page.getByTestId("titlebar-create-presentation-btn").dblclick();
  await inEditor();
  // The array of one also checks the number: two entries named Untitled would fail here, as would
  // one outside the folder the dashboard was showing.
  await eventually(() => named(writer, writer.privateSpace, "Untitled")).toMatchObject([{ parent: folderId }]);

  // By its address a new presentation belongs to the whole workspace, not to the private folder,
  // so it is looked up in the other keyspace.
  await app.goto("/app/new");
  await inEditor();
  await eventually(() => named(writer, workspace, "Untitled")).toHaveLength(1);
  await app.page.goBack();
  // The card shows that the dashboard is back. Only then does the count below mean something, as
  // it is read once and would miss a presentation made later.
  await card(app, "Untitled").first().waitFor();
  expect(await named(writer, workspace, "Untitled")).toHaveLength(1);

  await fromCardMenu(app, "Board meeting, May", "Duplicate");
  await told(app, "“Board meeting, May” is duplicated");
  await press(app, "Show");
  await eventually(() => app.sub("document/title")).toBe("Copy of Board meeting, May");
  expect(app.errors).toEqual([]);
});

test("by keyboard alone a folder is made and moved, and the workspaces are sorted", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  const { keyboard } = app.page;
  // Pressing on a locator focuses the element first, so a menu item is reached without the
  // pointer.
  const choose = (testId: string) => app.page.getByTestId(testId).press("Enter");
  // A bare key press waits for nothing and goes to whatever has the focus, so the page must have
  // its folders before the shortcut is typed.
  await treeRow(app, "Season two").waitFor();
  await keyboard.press("f");
  await app.page.getByTestId("rename-modal-name-input").waitFor();
  await keyboard.type("Tickets");
  await keyboard.press("Enter");
  await eventually(() => heading(app)).toBe("Tickets");
  await treeRow(app, "Tickets").getByTestId("folder-options-trigger").press("Enter");
  await choose("folder-menu-move-folder");
  await choose("folder-item-Autumn timetable");
  await keyboard.press("Enter");
  // The breadcrumbs name the folders above the open one. Both must be there, because the target
  // lies one level down, inside Season two.
  await eventually(() => app.page.locator(".breadcrumbs-item").allTextContents()).toEqual([
    "Season two",
    "Autumn timetable",
  ]);
  await treeRow(app, "Tickets").waitFor();

  await app.page
    .getByTestId("droppable-workspace-switcher")
    .getByRole("button", { name: "Go to Night School" })
    .focus();
  // Space takes hold of the workspace, an arrow moves it by one place and Space lets it go. The
  // arrow must wait for the dragging class, or it would come before anything is held.
  await keyboard.press("Space");
  await app.page.locator(".workspace-switcher-current.dragging").waitFor({ state: "attached" });
  await keyboard.press("ArrowUp");
  await keyboard.press("Space");
  await eventually(async () => (await app.sub("workspaces/list")).map(({ name }) => name)).toEqual([
    "Night School",
    "Vesper Line",
    "Ostrel",
  ]);
  expect(app.errors).toEqual([]);
});

test("a list is sorted as chosen, and is found where it was after a presentation", async () => {
  const { folderId } = demoFolder("weeklyBriefings");
  const app = await ostrel.open({ as: "mara", at: { name: "folder", params: { ...params, folderId } } });
  await app.page.getByTestId("sort-selector").click();
  // The order before the choice, kept as the material for the expected one: the same titles,
  // sorted here, must come back from the page.
  const byChange = await titles(app);
  await press(app, "Name");
  // The numeric collator puts “Plan 2” before “Plan 10”, where a plain comparison of strings would
  // turn them round.
  await eventually(() => titles(app)).toEqual(byChange.toSorted(new Intl.Collator("en", { numeric: true }).compare));

  const scrolled = () => app.page.locator(".dashboard").evaluate((column) => column.scrollTop);
  const last = app.page.getByTestId("presentation-card").last();
  // Slides are drawn only for cards near the view. The count doesn't wait, so it tells the state
  // before the scroll below brings the last card in.
  expect(await last.locator(".slide").count()).toBe(0);
  await last.scrollIntoViewIfNeeded();
  await last.locator(".slide").waitFor();
  // Read after the slide is drawn, so that the offset is the settled one to which the way back
  // must return.
  const offset = await scrolled();
  await last.click();
  await app.page.getByTestId("back-to-dashboard").click();
  await eventually(scrolled).toBe(offset);
});

test("a double click opens one folder, and leads back to no other than the presentation's", async () => {
  const app = await ostrel.open({ as: "mara", at: { name: "home", params } });
  const doubleClick = async (button: Locator) => {
    // The delay holds the button down for 100 ms in each click, which gives the page time to
    // change between the first and the second. The second may then land on whatever has taken the
    // place of the first target.
    await button.dblclick({ delay: 100 });
    await eventually(() => heading(app)).toBe("Season two");
    await app.page.waitForLoadState("networkidle");
    // The heading is read again once the network is quiet, since a second navigation would show
    // itself only after the first heading had been right.
    expect(await heading(app)).toBe("Season two");
  };
  await doubleClick(tile(app, "Season two"));
  const { documentId } = await addDeck(
    await Writer.signIn(ostrel.backend, "mara"),
    "Seats",
    demoFolder("seasonTwo").folderId,
  );
  // The presentation is opened by its route and not from its folder, so the way back has to come
  // from where it is filed.
  await app.navigate({ name: "document", params: { workspaceId, documentId } });
  await doubleClick(app.page.getByTestId("back-to-dashboard"));
});

test("a collapsed folder opens under a drag that rests on it, and a drop on the trash deletes", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const folderId = await addFolder(writer, "Scraps");
  await addFolder(writer, "Bits", folderId);
  await addDeck(writer, "Rust", folderId);
  const app = await ostrel.open({ as: "mara", at: { name: "folder", params: { ...params, folderId } } });
  await card(app, "Rust").hover();
  await app.page.mouse.down();
  await treeRow(app, "People on board").hover();
  // Here only a move tells the row of the drag, where a browser would go on telling it.
  await eventually(() => app.sub("dashboard/drag-item")).toBeDefined();
  await treeRow(app, "People on board").hover({ position: { x: 100, y: 10 } });
  // This row lies inside the collapsed folder and appears only when the folder has opened under
  // the resting drag.
  await treeRow(app, "Weekly briefings").waitFor();
  // The mouse button is still down from above, so only the second half of a drag is needed here.
  await dropOnto(app, app.page.getByTestId("trash-folder-item"));
  await told(app, "“Rust” is in the trash");
  await dragOnto(app, tile(app, "Bits"), treeRow(app, "Yard and workshop"));
  await eventually(() => named(writer, workspace, "Bits")).toMatchObject([{ parent: demoFolder("yard").folderId }]);
});

test("into another workspace a private presentation moves privately, after a failure too, and a shared one is copied", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  // The same signed-in client under the editor id that this person has in the other workspace, so
  // that both private spaces can be read.
  const there = new Writer(writer.client, demoEditorId("mara", "studio"));
  await addDeck(writer, "Lessons", undefined, writer.privateSpace);
  const app = await ostrel.open({ as: "mara", at: { name: "private-space", params } });
  await fromCardMenu(app, "Lessons", "Move to another workspace");
  await app.page.getByTestId(`selectable-button-${studio}`).click();
  // The backend refuses the push, so the first attempt must end in an error on the card.
  await ostrel.backend.setFaults([{ path: "/push-transaction", status: 413 }]);
  await press(app, "Move to Night School");
  await app.page.locator(".presentation-card-error").waitFor();
  await ostrel.backend.setFaults([]);
  // The same button is pressed again after the failure, so the dialog has to have stayed open with
  // its target still chosen.
  await press(app, "Move to Night School");
  await told(app, "“Lessons” is now in your private space in Night School");
  await eventually(() => named(writer, writer.privateSpace, "Lessons")).toEqual([]);
  // Gone from one space and exactly once in the other: the failed attempt must not have left a
  // second entry behind.
  expect(await named(there, there.privateSpace, "Lessons")).toHaveLength(1);

  await app.page.getByTestId("shared-space-item").getByRole("link").click();
  await fromCardMenu(app, "A shelf in every carriage", "Duplicate to my workspace");
  await app.page.getByTestId(`selectable-button-${studio}`).click();
  await press(app, "Duplicate to Night School");
  await told(app, "A copy of “A shelf in every carriage”");
  // One excerpt for the presentation moved before and one for the copy.
  await eventually(async () => Object.keys(await there.live(there.privateSpace, "excerpt"))).toHaveLength(2);
  await fromCardMenu(app, "A shelf in every carriage", "Leave");
  await press(app, "Leave presentation");
  await card(app, "A shelf in every carriage").waitFor({ state: "detached" });
});

test("a list that didn't load says so, and comes when it is tried again", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  await card(app, "Board meeting, May").waitFor();
  // Objects and editors are fetched by separate requests. Both fail with 503, so that the folder
  // list and the team page each have something to recover.
  await ostrel.backend.setFaults(["/pull-objects", "/fetch-editors"].map((path) => ({ path, status: 503 })));
  await app.page.getByRole("button", { name: "Go to Ostrel" }).click();
  await app.page.getByTestId("dashboard-failed").waitFor();
  await app.dispatch(["router/navigate-to-route", "workspace-editors"]);
  await app.page.getByTestId("team-tab").waitFor();
  await app.page.getByTestId("dashboard-failed").waitFor();
  // By a key: once the backend answers, the list may come by itself, and the button is gone before it is clicked.
  await app.page.getByRole("button", { name: "Try again", exact: true }).focus();
  await ostrel.backend.setFaults([]);
  await app.page.keyboard.press("Enter");
  // The address comes with the editors and the row below with the objects, so one press of the
  // button must have fetched both again.
  await app.page.getByText("mara@vesper.example").waitFor();
  await treeRow(app, "mim").waitFor();
});

test("on a phone the places are a page, a row opens the reader, and nobody gets an empty presentation", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard, viewport: { width: 390, height: 800 } });
  await app.page.getByTestId("show-places-phone").click();
  await treeRow(app, "Season two").getByRole("link").click();
  await tile(app, "Spring plans").click();
  await app.page.getByTestId("workspace-settings-phone").click();
  await app.page.getByTestId("phone-settings").waitFor();
  await app.page.getByRole("button", { name: /Notifications/ }).click();
  await eventually(() => app.address).toContain("/app/notifications/");
  await press(app, "Back");
  // More than one link can carry this name, and a click needs a single match.
  await app.page
    .getByRole("link", { name: /Board meeting, May/ })
    .last()
    .click();
  await eventually(() => app.address).toContain("/app/reader/");
  // The route that makes a presentation on a wide screen must offer templates here, and going back
  // must end at the dashboard.
  await app.goto({ name: "new-in-workspace", params });
  await app.page.getByTestId("use-template-button").first().waitFor();
  await app.page.goBack();
  await eventually(() => app.address).toBe(buildPath(dashboard));
});

test("a guest sees how many presentations are new, can make none in the workspace, and can leave it", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  await writer.share((await addDeck(writer, "Berths")).documentId, demoPeople.petra.email, "view");
  const app = await ostrel.open({ as: "petra" });
  await eventually(() => app.page.locator(".workspace-switcher-badge").textContent()).toBe("1");
  const notice = app.page.getByTestId("create-workspace-unsupported-for-guests-dialog");
  // Three ways to bring a presentation in: the button and two kinds of dropped file. One byte will
  // do as content, since the notice is expected and not an import.
  for (const bringIn of [
    () => app.page.getByTestId("titlebar-create-presentation-btn").click(),
    () => drop(app.page.locator(".import-drop-zone"), { "My version.ostrel": new Uint8Array([1]) }),
    () => drop(app.page.locator(".import-drop-zone"), { "Slides.pptx": new Uint8Array([1]) }),
  ]) {
    await bringIn();
    await notice.waitFor();
    await app.page.keyboard.press("Escape");
    // The notice must be gone before the next round, or the old one would satisfy the next wait.
    await notice.waitFor({ state: "detached" });
  }
  await app.page.getByTestId("workspace-name").click();
  await press(app, "Leave workspace");
  // The button that opens the dialog has the same name as the one that confirms, so the search is
  // limited to the dialog.
  await app.page
    .getByRole("dialog", { name: "Leave workspace" })
    .getByRole("button", { name: "Leave workspace" })
    .click();
  await eventually(() => app.sub("workspaces/list")).toEqual([]);
  await eventually(() => app.address).not.toContain("guest-workspace");
});
