/*
 * Checks what one person's dashboard or editor does when somebody else changes the same folders
 * and presentations. The other side is either a second window or a Writer that changes the backend
 * directly, and the tests compare the notices, the lists and the stored entries afterwards.
 * Several of them rest on a strict order: a dialog, a drag or an offline spell is begun first, the
 * other person acts, and only then is the first action finished.
 */
import { randomUUID } from "node:crypto";
import type { Keyspace } from "api/objects";
import { demoFolder } from "backend/seed/folders";
import type { Route } from "lib/router";
import {
  addDeck,
  addFolder,
  card,
  dragOnto,
  fromCardMenu,
  heading,
  named,
  openCardMenu,
  params,
  press,
  tile,
  titles,
  told,
  treeRow,
} from "tests/dashboard/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Makes a folder with the given presentations and opens it in two windows, for two members of the
 * workspace. The folder exists before either window opens, so both start from the same list. The
 * returned writer acts as the first of the two.
 */
async function bothIn(name: string, decks: readonly string[]) {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const folderId = await addFolder(writer, name);
  for (const deck of decks) await addDeck(writer, deck, folderId);
  const at: Route = { name: "folder", params: { ...params, folderId } };
  const viewport = { width: 1400, height: 1000 };
  const [mara, tomas] = await Promise.all([
    ostrel.open({ as: "mara", at, viewport }),
    ostrel.open({ as: "tomas", at, viewport }),
  ]);
  // The shared folders come last, and push the rows below them from under a drag.
  await Promise.all([treeRow(mara, "Livery sketches").waitFor(), treeRow(tomas, "Board papers").waitFor()]);
  return { writer, folderId, at, mara, tomas };
}

test("folders that one person makes, fills, renames and deletes follow in the other's window, and so does the trash", async () => {
  const { mara, tomas, writer } = await bothIn("Depot", ["Brakes", "Wheels", "Scrap"]);
  // The dialog stays open in this window while the other one deletes the presentation. The notice
  // below must then say that there is nothing left to move.
  await fromCardMenu(tomas, "Scrap", "Move to folder");
  await fromCardMenu(mara, "Scrap", "Delete");
  await press(mara, "Move to trash");
  // The deleted card had the focus, which must pass to the title of another card and not get lost.
  await mara.page.locator(".presentation-card .card-title:focus").waitFor();
  await told(tomas, "Nothing was moved: somebody else has just moved or deleted it.");

  await mara.page.locator(".dashboard-header").getByTestId("folder-options-trigger").click();
  await mara.page.getByTestId("folder-menu-create-subfolder").click();
  await mara.page.getByTestId("rename-modal-name-input").fill("Spares");
  await mara.page.keyboard.press("Enter");
  await eventually(() => heading(mara)).toBe("Spares");
  await mara.page.getByText("This folder is empty").waitFor();

  // The new tile pushes the cards down, from under a pointer that has already taken one.
  await tile(tomas, "Spares").waitFor();
  // Dropped on the tile, the card must end up in the new folder that the other person has open at
  // this moment.
  await dragOnto(tomas, card(tomas, "Brakes"), tile(tomas, "Spares"));
  await told(tomas, "Moved to Spares");
  await fromCardMenu(tomas, "Wheels", "Move to folder");
  // Nothing is chosen yet, so there is nowhere to move to.
  expect(await tomas.page.getByTestId("modal-submit-button").isDisabled()).toBe(true);
  await tomas.page.getByTestId("folder-item-Spares").click();
  await press(tomas, "Move to Spares");
  // Sorted, because only the contents matter here and not the order in which the two came.
  await eventually(async () => (await titles(mara)).sort()).toEqual(["Brakes", "Wheels"]);

  await fromCardMenu(mara, "Wheels", "Rename");
  await mara.page.getByRole("textbox").fill("Axles");
  await mara.page.keyboard.press("Enter");
  await fromCardMenu(mara, "Axles", "Delete");
  await press(mara, "Move to trash");
  // Two presentations were in the folder and one has gone to the trash, so the tile in the other
  // window must count one.
  await tile(tomas, "Spares").getByText("1 presentation").waitFor();

  await tile(tomas, "Spares").click({ button: "right" });
  await tomas.page.getByRole("menuitem", { name: "Delete" }).click();
  await tomas.page.getByTestId("dashboard-confirm-folder-delete-button").click();
  await told(tomas, "“Spares” is in the trash");
  // She still has the deleted folder open, so she must be told, and taken to the folder above it.
  await told(mara, "“Spares” was deleted, moved or is no longer shared with you");
  await eventually(() => heading(mara)).toBe("Depot");

  await mara.page.getByTestId("trash-folder-item").click();
  // Finds a row of the trash by the exact title of what was deleted.
  const row = (name: string) =>
    mara.page.getByTestId("trash-row").filter({ has: mara.page.getByTitle(name, { exact: true }) });
  expect(await row("Spares").textContent()).toMatch(/From Depot.*by Tomas Okafor.*30 days left/);
  await row("Axles").getByTestId("trash-row-menu").click();
  await press(mara, "Restore");
  // The presentation was deleted before its folder was. With the folder now in the trash too, it
  // can't return there and goes to the top of the workspace.
  await told(mara, "The folder of “Axles” is deleted, so it is now in Everyone");
  await tomas.page.getByTestId("home-folder-item").getByRole("link").click();
  await card(tomas, "Axles").waitFor();

  await row("Spares").getByTestId("trash-row-menu").click();
  await press(mara, "Delete for good");
  // The confirmation may be an alert dialog or a dialog with this name. Looking only inside it
  // keeps the menu item with the same label out.
  await mara.page
    .getByRole("alertdialog")
    .or(mara.page.getByRole("dialog", { name: /for good/ }))
    .getByRole("button", { name: "Delete for good" })
    .click();
  // Brakes was still in the folder and goes for good with it. Axles had been restored before, so
  // it must remain.
  await eventually(() => named(writer, workspace, "Brakes")).toEqual([]);
  expect(await named(writer, workspace, "Axles")).toHaveLength(1);
  expect([...mara.errors, ...tomas.errors]).toEqual([]);
});

test("a move that changes who sees a presentation asks first, and neither doubles nor loses it", async () => {
  const { mara, tomas, writer } = await bothIn("Signals", ["Lamps"]);
  // Counts the entries named Lamps in the workspace and in the private space. [1, 0] means shared
  // and [0, 1] private, while [1, 1] would be doubled and [0, 0] lost.
  const places = async () =>
    Promise.all([workspace, writer.privateSpace].map(async (space) => (await named(writer, space, "Lamps")).length));

  await dragOnto(mara, card(mara, "Lamps"), treeRow(mara, "Half-baked"));
  await mara.page.getByRole("dialog", { name: "Make it private?" }).waitFor();
  await press(mara, "Cancel");
  // Cancelling must leave things as they were, so the same drag can be made again below.
  expect(await places()).toEqual([1, 0]);
  await dragOnto(mara, card(mara, "Lamps"), treeRow(mara, "Half-baked"));
  await press(mara, "Move");
  // In the notice that tells of it, which stays for some seconds only.
  await press(mara, "Show");
  // Once private, the presentation must vanish from the other window without a reload.
  await card(tomas, "Lamps").waitFor({ state: "detached" });
  expect(await places()).toEqual([0, 1]);

  // Within her own space, but into a folder that Tomas shares.
  await dragOnto(mara, card(mara, "Lamps"), treeRow(mara, "Board papers"));
  const question = mara.page.getByRole("dialog", { name: "Change who sees it?" });
  await question.getByText(/The people of that shared folder can then open it\.$/).waitFor();
  await press(mara, "Move");
  await treeRow(tomas, "Board papers").getByRole("link").click();
  // The other member can take it out of the shared folder into one of the workspace, which widens
  // its audience again and so asks once more.
  await dragOnto(tomas, card(tomas, "Lamps"), treeRow(tomas, "Signals"));
  await tomas.page.getByRole("dialog", { name: "Show it to everyone?" }).waitFor();
  await press(tomas, "Move");
  // After the private space, the shared folder and the way back there must still be just one.
  await eventually(places).toEqual([1, 0]);
  expect([...mara.errors, ...tomas.errors]).toEqual([]);
});

test("offline only moves within a space are made, and whoever was second hears that theirs didn't hold", async () => {
  const { mara, tomas, writer } = await bothIn("Timetables", ["Nights", "Days"]);
  await card(mara, "Nights").waitFor();
  await treeRow(mara, "Half-baked").waitFor();
  // Once they have opened, the dialogs are surely loaded.
  await fromCardMenu(mara, "Nights", "Move to folder");
  await press(mara, "Close");
  await mara.context.setOffline(true);
  // The app has to know that it is offline before the drag, or it would treat the move as an
  // ordinary one.
  await eventually(() => mara.sub("app/offline")).toBe(true);
  // This target is in the private space. Such a move changes the keyspace, so it must be refused
  // while offline.
  await dragOnto(mara, card(mara, "Nights"), treeRow(mara, "Half-baked"));
  await mara.page.getByRole("dialog", { name: "You are offline" }).waitFor();
  await mara.page.keyboard.press("Escape");
  // This target is in the same space, so the move is made at once on the device and the card
  // leaves the list.
  await dragOnto(mara, card(mara, "Nights"), treeRow(mara, "Yard and workshop"));
  await card(mara, "Nights").waitFor({ state: "detached" });
  await fromCardMenu(mara, "Days", "Rename");
  await mara.page.keyboard.type("Long days");
  await mara.page.keyboard.press("Enter");

  // Meanwhile the other person, who is online, moves both presentations, so these moves reach the
  // backend first.
  for (const name of ["Nights", "Days"]) await dragOnto(tomas, card(tomas, name), treeRow(tomas, "Season two"));
  // Gives the parent of each entry with the name. Comparing it with an array of one also shows
  // that no second entry has come about.
  const parents = async (name: string) => (await named(writer, workspace, name)).map(({ parent }) => parent);
  const there = [demoFolder("seasonTwo").folderId];
  // Both moves must be stored before the first window comes back, or it would not be the second to
  // arrive.
  for (const name of ["Nights", "Days"]) await eventually(() => parents(name)).toEqual(there);
  await mara.context.setOffline(false);
  await told(mara, "It is in Season two");
  // The move made offline came later and must not replace the stored one.
  expect(await parents("Nights")).toEqual(there);
  // Nobody else has touched its name.
  await eventually(() => parents("Long days")).toEqual(there);
});

test("a drop doesn't go into the folder that takes the place of one deleted under the pointer", async () => {
  const { writer, folderId, mara } = await bothIn("Sidings", ["Bolt"]);
  const first = await addFolder(writer, "East", folderId);
  await addFolder(writer, "West", folderId);
  await tile(mara, "West").waitFor();
  await card(mara, "Bolt").hover();
  await mara.page.mouse.down();
  await tile(mara, "East").hover();
  // The folder must be the marked target before it is deleted, or the test would not reach the
  // case it is about.
  await eventually(() => mara.sub("dashboard/drop-target")).toEqual({ type: "folder", id: first });
  await writer.remove(workspace, "dirent", first);
  // Once East is gone, West can slide under the pointer, which hasn't moved.
  await tile(mara, "East").waitFor({ state: "detached" });
  await mara.page.mouse.up();
  // The drag has to be over before the parent is read, so that a wrong drop would have had its
  // chance.
  await eventually(() => mara.sub("dashboard/drag-item")).toBeUndefined();
  // Still in the folder where it began, and not in West.
  expect((await named(writer, workspace, "Bolt")).map(({ parent }) => parent)).toEqual([folderId]);
});

test("a presentation made offline in a folder that is deleted meanwhile keeps its name, and the next window says where it is", async () => {
  const [owner, writer] = await Promise.all([
    Writer.signIn(ostrel.backend, "tomas"),
    Writer.signIn(ostrel.backend, "mara"),
  ]);
  const mara = await ostrel.open({ as: "mara" });
  // Makes a presentation with the button, waits for its slide and gives its id, so it works
  // without network once the page has loaded its parts.
  const create = async () => {
    await mara.page.getByTestId("titlebar-create-presentation-btn").click();
    await mara.page.locator("#read-layer .slide").waitFor();
    return (await mara.sub("document/current-id")) ?? "";
  };
  // One folder in the workspace and one lent from another person's private space. Their deletion
  // must lead to different places: the top of the workspace, and the own private space.
  const common = await addFolder(writer, "Short-lived");
  const lent = await addFolder(owner, "Lent", undefined, owner.privateSpace);
  await owner.shareFolder(lent, writer, "edit");
  await treeRow(mara, "Lent").waitFor();
  // With the first one comes all of the page that the others need without network.
  const first = await create();
  const sent = "SELECT * FROM documents WHERE seqId > 0 AND documentId = ?";
  // The first presentation must have reached the backend before the network is cut, so that only
  // the later ones wait on the device.
  await eventually(() => ostrel.backend.sql(sent, first)).toHaveLength(1);

  await mara.navigate({ name: "folder", params: { ...params, folderId: common } });
  await mara.context.setOffline(true);
  await mara.dispatch(["document/rename", await create(), "Shifts"]);
  // An entry that points to a document id which nothing else uses. Entries are enough here, as
  // only their names and places are checked.
  const listing = (name: string) =>
    ["dirent", randomUUID(), { entryType: "document", documentId: randomUUID(), name, parent: common }] as const;
  await mara.dispatch(["objects/set", workspace, listing("Crews"), listing("Halts")]);
  // Not awaited yet: the navigation stops at a question about leaving, and waiting for it here
  // would block the press that answers it.
  const left = mara.navigate({ name: "shared-folder", params: { ...params, folderId: lent } });
  await press(mara, "Leave anyway");
  await left;
  await mara.dispatch(["document/rename", await create(), "Rotas"]);
  await eventually(() => mara.sub("document/title")).toBe("Rotas");
  // Both folders disappear while the first window can't hear of it.
  await writer.remove(workspace, "dirent", common);
  await owner.remove(owner.privateSpace, "dirent", lent);
  // The page is closed before the network returns, so what was made offline can only come from the
  // device's storage, through the next window.
  await mara.page.close();
  await mara.context.setOffline(false);
  const next = await mara.openSecond({ name: "home", params });
  await Promise.all([
    ...["Shifts", "Crews", "Halts"].map((name) =>
      told(next, new RegExp(`The folder of .*“${name}”.* is deleted, so .* now in Everyone`)),
    ),
    told(next, "“Rotas” is now in Only me: its folder is deleted or no longer shared with you"),
  ]);
  // An entry without a parent reads as “top”, which makes the expected value visible in a failure.
  const parents = async (keyspace: Keyspace, name: string) =>
    (await named(writer, keyspace, name)).map(({ parent }) => parent ?? "top");
  expect(await parents(workspace, "Shifts")).toEqual(["top"]);
  await eventually(() => parents(writer.privateSpace, "Rotas")).toEqual(["top"]);
});

test("a folder shared for viewing gives nothing out and takes nothing in; one shared for editing can be renamed", async () => {
  const at: Route = { name: "shared-folder", params: { ...params, folderId: demoFolder("liveries").folderId } };
  const [mara, tomas] = await Promise.all([
    ostrel.open({ as: "mara", at }),
    ostrel.open({ as: "tomas", at: { name: "home", params } }),
  ]);
  const liveries = "Three liveries for the new carriages";
  await openCardMenu(mara, liveries);
  // The whole list is compared, so an item for moving, renaming or deleting would fail the test.
  await eventually(() => mara.page.locator(".popover-item-text").allTextContents()).toEqual([
    "Copy link for this folder’s people",
    "Open in the desktop app",
  ]);
  await mara.page.keyboard.press("Escape");
  expect(await card(mara, liveries).locator("[draggable=true]").count()).toBe(0);
  expect(await mara.page.getByTestId("titlebar-create-presentation-btn").count()).toBe(0);

  // This other folder is shared for editing, so its new name must also reach the other window.
  await treeRow(mara, "Harbour: platform nine").click({ button: "right" });
  await mara.page.getByRole("menuitem", { name: "Rename" }).click();
  await mara.page.getByTestId("rename-modal-name-input").fill("Platform ten");
  await press(mara, "Save");
  await treeRow(tomas, "Platform ten").waitFor();

  const [viewer, owner] = await Promise.all([
    Writer.signIn(ostrel.backend, "mara"),
    Writer.signIn(ostrel.backend, "mira"),
  ]);
  // Writes past the page, straight to the backend, which must hold to the viewing right by itself.
  // The owner's folder therefore can't be found under the new name.
  await viewer.set(owner.privateSpace, "dirent", demoFolder("liveries").folderId, {
    entryType: "folder",
    name: "Mine",
  });
  expect(await named(owner, owner.privateSpace, "Mine")).toEqual([]);
});

test("whoever has a presentation open that a colleague puts in the trash, or its folder, hears it and can bring it back", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const folderId = await addFolder(writer, "Kiosk");
  const { documentId, direntId, dirent } = await addDeck(writer, "Prices", folderId);
  const tomas = await ostrel.open({ as: "tomas", at: { name: "document", params: { ...params, documentId } } });
  // The title bar names the folder, which shows that the window knows where the presentation is
  // filed before that changes.
  await tomas.page.locator(".title-bar-headline").getByText("Kiosk").waitFor();

  // These two fields put an entry in the trash. The same pair is spread into the presentation's
  // entry, then into those of the two folders.
  const trashed = { trashedAt: Date.now(), trashedBy: writer.editorId };
  await writer.set(workspace, "dirent", direntId, { ...dirent, ...trashed });
  await told(tomas, "Mara Lindqvist put this presentation in the trash");
  await press(tomas, "Restore");
  await told(tomas, "“Prices” is back in Kiosk");

  // The whole entry is written again, so its type and name have to be repeated beside the trash
  // fields.
  await writer.set(workspace, "dirent", folderId, { entryType: "folder", name: "Kiosk", ...trashed });
  await told(tomas, "Mara Lindqvist put “Kiosk”, the folder of this presentation, in the trash");
  await press(tomas, "Restore");
  await told(tomas, "“Kiosk” is back in Everyone");
  // Only the last notice may be left; the earlier ones would still tell of a state that has
  // passed.
  expect(await tomas.page.locator(".toast-alert").count()).toBe(1);

  // Only its owner can bring back a folder that she has lent him.
  const lent = await addFolder(writer, "Lent", undefined, writer.privateSpace);
  const inside = await addDeck(writer, "Fares", lent, writer.privateSpace);
  await writer.shareFolder(lent, await Writer.signIn(ostrel.backend, "tomas"), "edit");
  await tomas.navigate({ name: "document", params: { ...params, documentId: inside.documentId } });
  await tomas.page.locator(".title-bar-headline").getByText("Lent").waitFor();
  await writer.set(writer.privateSpace, "dirent", lent, { entryType: "folder", name: "Lent", ...trashed });
  await told(tomas, "Mara Lindqvist put “Lent”, the folder of this presentation, in the trash");
  // Checked after the notice is there, because the count doesn't wait and would be zero before it
  // came.
  expect(await tomas.page.getByRole("button", { name: "Restore" }).count()).toBe(0);
});

test("a headline is written on without a word about its presentation’s name when the folder is in the trash", async () => {
  const [owner, member] = await Promise.all([
    Writer.signIn(ostrel.backend, "mara"),
    Writer.signIn(ostrel.backend, "tomas"),
  ]);
  const lent = await addFolder(owner, "Larder", undefined, owner.privateSpace);
  await owner.shareFolder(lent, member, "edit");
  const tomas = await ostrel.open({
    as: "tomas",
    at: { name: "shared-folder", params: { ...params, folderId: lent } },
  });
  await tomas.page.getByTestId("titlebar-create-presentation-btn").click();
  await tomas.page.getByTestId("title-bar-add-text-btn").click();
  await tomas.page.getByText("Headline", { exact: true }).click();
  await tomas.page.keyboard.type("Jars");
  // The headline gives the presentation its name while its folder is still there. This is the
  // renaming that must later stay silent.
  await eventually(() => tomas.sub("document/title")).toBe("Jars");

  const trashed = { trashedAt: Date.now(), trashedBy: owner.editorId };
  await owner.set(owner.privateSpace, "dirent", lent, { entryType: "folder", name: "Larder", ...trashed });
  await told(tomas, "Mara Lindqvist put “Larder”, the folder of this presentation, in the trash");
  // The typing goes on in the same text without a click, so the notice must not have taken the
  // focus away.
  await tomas.page.keyboard.type(" and tins");
  await press(tomas, "Present");
  // The presented slide shows the full headline, so the text was taken in although the folder is
  // in the trash.
  await tomas.page.getByTestId("current-slide").getByText("Jars and tins").waitFor();
  // The notice about the folder may still be leaving.
  expect((await tomas.page.locator(".toast-alert").allTextContents()).join()).not.toContain("renamed");
});

test("whoever has a presentation open that was shared with them sees where a colleague files it", async () => {
  const [writer, member] = await Promise.all([
    Writer.signIn(ostrel.backend, "mara"),
    Writer.signIn(ostrel.backend, "tomas"),
  ]);
  // Shared directly with the member, the presentation has no folder that he can see at first, and
  // the title bar must say so.
  const { documentId } = await addDeck(writer, "Menus", undefined, writer.privateSpace);
  await writer.share(documentId, "tomas@vesper.example", "edit");
  const lent = await addFolder(writer, "Pantry", undefined, writer.privateSpace);
  await writer.shareFolder(lent, member, "edit");
  const tomas = await ostrel.open({ as: "tomas", at: { name: "document", params: { ...params, documentId } } });
  const placed = (name: string) => tomas.page.locator(".title-bar-headline").getByText(name).waitFor();
  await placed("Shared with me");
  // The second folder is made while this list is built, before either move. The moves then go from
  // a lent folder to one of the workspace.
  for (const [name, targetKeyspace, folderId] of [
    ["Pantry", writer.privateSpace, lent],
    ["Galley", workspace, await addFolder(writer, "Galley")],
  ] as const) {
    // The move is made by a call to the backend, so the open window learns of it only from there.
    await writer.client.call("/move-document", { editorId: writer.editorId, documentId, targetKeyspace, folderId });
    await placed(name);
  }
});

test("a guest hears that the presentation they have open was put in the trash, or its folder, and that it is back", async () => {
  const writer = await Writer.signIn(ostrel.backend, "mara");
  const folderId = await addFolder(writer, "Ferries");
  const { documentId, direntId, dirent } = await addDeck(writer, "Piers", folderId);
  await writer.share(documentId, "petra@harbour.example", "edit");
  const guest = await ostrel.open({ as: "petra", at: { name: "document", params: { ...params, documentId } } });
  const folder = { entryType: "folder", name: "Ferries" } as const;
  const trashed = { trashedAt: Date.now(), trashedBy: writer.editorId };

  // The presentation's own entry comes first and then that of its folder. The guest must get the
  // same notice for both, without the folder's name.
  for (const [id, entry] of [
    [direntId, dirent],
    [folderId, folder],
  ] as const) {
    await writer.set(workspace, "dirent", id, { ...entry, ...trashed });
    await told(guest, "This presentation is in the trash");
    // The guest has the right to edit the presentation, but not to bring it back.
    expect(await guest.page.getByRole("button", { name: "Restore" }).count()).toBe(0);
    // Writing the entry without the trash fields restores it.
    await writer.set(workspace, "dirent", id, entry);
    // The notice must go by itself when the entry is back. This also keeps the second round from
    // being satisfied by the notice of the first.
    await eventually(() => guest.page.locator(".toast-alert").count()).toBe(0);
  }
});
