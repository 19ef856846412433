/*
 * Browser tests of what becomes of a change that can't be saved as usual, because access was
 * taken, the deck deleted, the push refused, the disk full, the local copy damaged or the data too
 * new. A typical test opens a deck, sets faults on the backend's push path, types, causes the
 * trouble and then looks at the page, the local store and the backup. The backend and Mara's
 * Writer are shared between the tests. afterEach clears the faults, so a test that needs pushes to
 * go through again midway clears them itself.
 */
import { readFile } from "node:fs/promises";
import * as edn from "lib/codec/edn";
import { deck, transactionOf } from "model/entities/fixtures";
import type { DocumentValue } from "model/types";
import { drop } from "tests/import-export/import-support";
import { demoEditorId, demoPeople } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { dashboard, deckRoute, secondText, shownText, storedCount, textIn, type, typing } from "tests/sync/pages";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpOstrel({
  async prepare(backend) {
    mara = await Writer.signIn(backend, "mara");
  },
});
/**
 * Assigned by prepare above, which may run only after this declaration has been reached. The
 * helpers and tests read it when they are called, not while the file loads.
 */
let mara: Writer;

afterEach(() => ostrel.backend.setFaults([]));

/**
 * Without a times entry the fault stays until the next setFaults call, so what is typed meanwhile
 * waits in the local transactions.
 */
const holdPushes = () => ostrel.backend.setFaults([{ path: "/push-transaction", drop: "request" }]);

async function expectErrorPage(app: AppWindow, code: string): Promise<void> {
  await eventually(() => app.state(({ errorPage }) => errorPage?.page.code)).toBe(code);
  await app.page.getByTestId("error-action-btn").waitFor();
}

async function downloadBackup({ page }: AppWindow): Promise<Buffer> {
  // The wait is set up before the click, or a download that starts at once could be missed.
  const [download] = await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: "Download backup" }).click(),
  ]);
  return readFile(await download.path());
}

/**
 * The backup is EDN text of a whole document value, so textIn reads it just as it reads a
 * snapshot.
 */
const textInBackup = async (app: AppWindow) => textIn(edn.read(String(await downloadBackup(app))) as DocumentValue);

/**
 * The deck is Mara's in either case, and Petra gets in by a share link that lets her edit. For
 * Mara there is no link, and the placeholder only keeps the returned shape the same.
 */
async function openAs(person: "mara" | "petra") {
  const made = await mara.createDeck();
  const link = person === "petra" ? await mara.share(made.documentId, demoPeople.petra.email, "edit") : undefined;
  const app = await ostrel.open({ as: person, at: deckRoute(made.documentId) });
  return { ...made, app, link: link ?? { editorId: "", shareLinkId: "" } };
}

test.each(["revoked", "deleted"])(
  "a presentation that is %s leaves the device, and what was unsent goes into a backup",
  async (fate) => {
    const { app, link, direntId, documentId } = await openAs("petra");
    // The hold comes before the typing, so that the text is certain to be unsent when access ends.
    await holdPushes();
    await type(app, "Never sent");
    if (fate === "revoked") await mara.client.call("/revoke-share-link", link);
    else await mara.remove(workspace, "dirent", direntId);
    await expectErrorPage(app, "document-access-lost");
    // The items are awaited in order, so the two counts are taken after the backup has been
    // downloaded.
    expect([await textInBackup(app), await storedCount(app, "doc"), await storedCount(app, "transactions")]).toEqual([
      "Never sent",
      0,
      0,
    ]);
    await eventually(() => app.state(({ syncErrors }) => syncErrors)).toEqual([]);
    // Its card would show them.
    expect(await app.sub("document/local-first-slide", documentId)).toBeUndefined();
  },
);

test("whoever comes back keeps the page that they open, and gets what was unsent in a deck deleted since", async () => {
  const { app, direntId } = await openAs("petra");
  const next = await app.openSecond("/app");
  // An empty page runs none of the application's code, so this window takes no part until it comes
  // back below.
  await next.page.goto("about:blank");
  await holdPushes();
  await type(app, "Never sent");
  // Closing the page before the change is in the local store would lose it, and nothing would be
  // left to back up.
  await eventually(() => storedCount(app, "transactions")).toBeGreaterThan(0);
  await app.page.close();
  await mara.remove(workspace, "dirent", direntId);
  // Pushes work again before the return, so that it is the deletion, and not the fault, that keeps
  // the change from being sent.
  await ostrel.backend.setFaults([]);
  await next.goto("/app");
  expect(await textInBackup(next)).toBe("Never sent");
  await eventually(() => next.state(({ syncErrors }) => syncErrors)).toEqual([]);
  expect(await next.state(({ errorPage }) => errorPage?.page.code)).toBeUndefined();
});

test("who may only view from now on keeps following, without their unsent change and without an error", async () => {
  const { app, link, documentId } = await openAs("petra");
  await holdPushes();
  await type(app, "Never sent");
  await mara.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
  expect(await textInBackup(app)).toBe("Never sent");
  // Cleared before Mara pushes, because the fault is set on the backend's path and not on Petra's
  // window.
  await ostrel.backend.setFaults([]);
  await mara.push(documentId, [typing("News for readers")]);
  await shownText(app, "News for readers").waitFor();
  expect(
    await app.state(({ syncErrors, document }) => [syncErrors, document?.meta?.permissions.has("document:write")]),
  ).toEqual([[], false]);
  await app.page.getByRole("button", { name: "Next slide" }).click();
  await eventually(() => app.state(({ route }) => route?.name)).toBe("slide");
  expect(await app.ready()).toBe("slide");
});

test.each(["taken", "lowered"])(
  "notes that are being written when the right is %s go into the backup",
  async (fate) => {
    const { app, link } = await openAs("petra");
    await app.dispatch(["option-panels/open", "speaker-notes"]);
    const notes = app.page.getByTestId("speaker-notes-editor").getByRole("textbox");
    await notes.pressSequentially("Never sent");
    // Not awaited yet: the call has to overlap with the typing in the loop below.
    const changed =
      fate === "taken"
        ? mara.client.call("/revoke-share-link", link)
        : mara.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
    // Without a pause in which they would be saved.
    const backup = app.page.getByRole("button", { name: "Download backup" });
    // The dots keep the editor busy until the loss of the right shows. They land in the notes too,
    // so the check is for contained text and not for equality.
    while (!(await backup.isVisible())) await app.page.keyboard.press(".");
    await changed;
    expect(String(await downloadBackup(app))).toContain("Never sent");
  },
);

test("a refused change is taken out into a backup that opens again, and the next ones are saved", async () => {
  const { app, documentId } = await openAs("mara");
  // With times at 1 only the first push is refused, so the text typed second, into another block,
  // goes through.
  await ostrel.backend.setFaults([{ path: "/push-transaction", status: 400, times: 1 }]);
  await type(app, "Refused");
  await type(app, "Accepted", secondText);
  const backup = await downloadBackup(app);
  await shownText(app, "Refused").waitFor({ state: "detached" });
  await eventually(async () => textIn((await mara.snapshot(documentId)).data, secondText)).toBe("Accepted");
  await app.page.getByText("was not accepted").waitFor({ state: "detached" });

  await app.navigate(dashboard);
  // Importing the download as a file shows that it holds a complete presentation and not just the
  // refused op.
  await drop(app.page.locator(".import-drop-zone"), { "Plans.ostrel": backup });
  await shownText(app, "Refused").waitFor();
});

test("the browser asks before a reload takes a refused change that nobody has downloaded", async () => {
  const { app } = await openAs("mara");
  await ostrel.backend.setFaults([{ path: "/push-transaction", status: 400, times: 1 }]);
  await type(app, "Refused");
  // The button shows that the page has learned of the refusal. It is left unclicked, so the change
  // exists nowhere else when the reload comes.
  await app.page.getByRole("button", { name: "Download backup" }).waitFor();
  await app.page.reload();
  expect(app.alerts).toHaveLength(1);
});

test("a new presentation that is too large is taken back", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  await ostrel.backend.setFaults([{ path: "/push-transaction", status: 413 }]);
  const documentId = crypto.randomUUID();
  const document = {
    documentId,
    entities: deck(1, 1, documentId),
    editorId: demoEditorId("mara"),
    keyspace: workspace,
    name: "Huge",
  };
  // Only plain data can leave the page, so the rejected promise is turned into its status there.
  const failure = await app.page.evaluate(
    async (made) => (await window.ostrel.dev?.createDocument(made))?.pushed.catch((error) => error.data.status),
    document,
  );
  expect([failure, await app.sub("document/title", documentId)]).toEqual([413, undefined]);
  // The dirent is looked up at the backend too, since an entry in the dashboard would otherwise
  // outlive its presentation.
  await eventually(async () =>
    Object.values(await mara.live(workspace, "dirent")).map(({ name }) => name),
  ).not.toContain("Huge");
  await eventually(() => app.state(({ syncErrors }) => syncErrors)).toEqual([]);
});

test("with a full disk the change is still sent before the page says so", async () => {
  const { app, documentId } = await openAs("mara");
  // The deck has to be stored before put is broken, so that the failure concerns the change and
  // not the opening.
  await eventually(() => storedCount(app, "doc")).toBeGreaterThan(0);
  // At once: other things that the page stores would fail first, and close the document.
  await app.page.evaluate(
    (sent) => {
      // Replacing the method on the prototype affects each object store in this page, while the
      // network still works.
      IDBObjectStore.prototype.put = () => {
        throw new DOMException("The disk is full", "QuotaExceededError");
      };
      window.ostrel.dev?.transact(sent);
    },
    transactionOf([typing("The last word")], { documentId }),
  );
  await expectErrorPage(app, "storage-failed");
  expect(textIn((await mara.snapshot(documentId)).data)).toBe("The last word");
});

test("a damaged local copy is deleted only after what was unsent in it has been sent", async () => {
  const { app, documentId } = await openAs("mara");
  await holdPushes();
  await type(app, "Worth keeping");
  await eventually(() => storedCount(app, "transactions")).toBe(1);
  // The deck's page is left before its store is altered. The help page has the same origin, so a
  // script in it can open the same database.
  await app.goto("/help/centre");
  await app.page.waitForURL("**/help/centre");
  await app.page.evaluate(async (id) => {
    const opening = indexedDB.open(`ostrel-document-${id}`);
    await new Promise((resolve) => opening.addEventListener("success", resolve));
    const transaction = opening.result.transaction("doc", "readwrite");
    // A lone opening bracket is no complete value, so this record can be stored but not parsed.
    transaction.objectStore("doc").put({ k: "[", v: "[" }, `["document-manager","${id}"]\n[`);
    // Complete means that the whole transaction has been written, which the success of the put
    // alone doesn't say. Closing the connection afterwards keeps it from blocking a later deletion
    // of the database.
    await new Promise((resolve) => transaction.addEventListener("complete", resolve));
    opening.result.close();
  }, documentId);
  // The deck now opens onto an unreadable record beside a readable unsent change, with a backend
  // that takes pushes.
  await ostrel.backend.setFaults([]);
  await app.goto(deckRoute(documentId));
  await expectErrorPage(app, "sync-storage-invalid");
  expect([textIn((await mara.snapshot(documentId)).data), await storedCount(app, "doc")]).toEqual(["Worth keeping", 0]);
});

test("a change by a newer application stops the sync with a message, and what was unsent stays", async () => {
  const { app, documentId } = await openAs("mara");
  await mara.push(documentId, [typing("Understood")]);
  // The first change arrives unaltered, which shows that the page was following before its answers
  // are tampered with.
  await shownText(app, "Understood").waitFor();
  // This backend takes no such change, so its answer is altered on the way.
  await app.page.route("**/fetch-document-details", async (route) => {
    // The real answer is passed on with its schema version raised from 2 to 3; a body without that
    // text passes unchanged.
    const response = await route.fetch();
    await route.fulfill({
      response,
      body: (await response.text()).replace('"~:schema-version",2', '"~:schema-version",3'),
    });
  });
  // Blocked in this page and not by a backend fault, because Mara's own push below has to go
  // through.
  await app.page.route("**/push-transaction", (route) => route.abort());
  await type(app, "Waiting", secondText);
  await mara.push(documentId, [typing("From the future")]);
  await expectErrorPage(app, "unsupported-schema-version");
  // With the routes gone, the stored change can be sent from the dashboard. Errors of handlers
  // that are still running are ignored, so they don't fail the test.
  await app.page.unrouteAll({ behavior: "ignoreErrors" });
  await app.goto(dashboard);
  await eventually(async () => textIn((await mara.snapshot(documentId)).data, secondText)).toBe("Waiting");
});

test("a shared folder comes and goes with its share, and no error is made of it", async () => {
  const jonas = await Writer.signIn(ostrel.backend, "jonas");
  const app = await ostrel.open({ as: "mara", at: dashboard });
  const folderId = await jonas.createFolder(jonas.privateSpace);
  // Undefined while the folder isn't there, so the same function serves the wait for its coming
  // and for its going.
  const folderAtHand = async () => (await app.sub("objects/object", jonas.privateSpace, folderId))?.id;
  const shareId = await jonas.shareFolder(folderId, mara, "view");
  await eventually(folderAtHand).toBe(folderId);
  await jonas.remove(jonas.privateSpace, "share-info", shareId);
  await eventually(folderAtHand).toBeUndefined();
  expect(await app.state(({ route, syncErrors }) => [route?.name, syncErrors])).toEqual(["dashboard", []]);
});
