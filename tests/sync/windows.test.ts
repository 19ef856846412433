/*
 * Plays out lost connections, crashes and closed windows in real browser windows, and checks that
 * what was typed still arrives. The usual course is to cut request paths off, edit, wait for the
 * local stores to hold the edits, end the window, open another and lift the faults. The tests
 * share one backend and the writer `mara`, who reads the backend's copy without a window, so a
 * text found there has really been sent. The order matters: a window ended before its edits are
 * stored would test something else.
 */
import { deck, transactionOf } from "model/entities/fixtures";
import type { DocumentId } from "model/types";
import { demoEditorId } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import {
  crash,
  dashboard,
  deckRoute,
  secondText,
  shownText,
  stallDatabases,
  storedCount,
  textIn,
  type,
  typing,
} from "tests/sync/pages";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpOstrel({
  async prepare(backend) {
    // The variable is declared further down, so this callback may only run once the module has
    // been evaluated; an earlier assignment would throw.
    mara = await Writer.signIn(backend, "mara");
  },
});
let mara: Writer;

// A test that fails halfway would otherwise leave its paths cut off for the next one.
afterEach(() => ostrel.backend.setFaults([]));

/**
 * Sets the whole list of faults and doesn't add to it: a path that is left out works again, and a
 * call without paths lifts them all.
 */
const cutOff = (...paths: readonly string[]) =>
  ostrel.backend.setFaults(paths.map((path) => ({ path, drop: "request" })));
const savedText = async (documentId: DocumentId, block?: string) =>
  textIn((await mara.snapshot(documentId)).data, block);
/**
 * Another window of the same person counts as somebody else here, so with two windows of mara's
 * the first one lists her own name.
 */
const othersIn = async (app: AppWindow, documentId: DocumentId) =>
  Object.values(await app.sub("presence/connected-users", documentId)).map(({ displayName }) => displayName);

test("two people on one presentation see each other and each other's changes, also after the backend has crashed", async () => {
  const { documentId } = await mara.createDeck();
  const at = deckRoute(documentId);
  const [one, other] = await Promise.all([ostrel.open({ as: "mara", at }), ostrel.open({ as: "tomas", at })]);
  await eventually(() => othersIn(one, documentId)).toEqual(["Tomas Okafor"]);
  await other.page.getByTestId("connected-user").first().waitFor();

  await type(one, "Departure at nine");
  await shownText(other, "Departure at nine").waitFor();
  await type(other, "Departure at ten");
  await shownText(one, "Departure at ten").waitFor();
  expect([...one.errors, ...other.errors]).toEqual([]);

  // The next two waits make sure that the window has noticed the outage and kept the text before
  // the backend returns. Without them the change might simply be sent late, and keeping it would
  // go untested.
  await ostrel.backend.kill();
  await type(one, "Typed while it was down");
  await one.page.getByText("Your changes are kept on this device").waitFor();
  await one.page.locator(".sync-status-icon").waitFor();
  await ostrel.backend.restart();
  await shownText(other, "Typed while it was down").waitFor();
  // The selector covers both signs and is looked up anew on each try, so the wait ends only when
  // neither an icon nor an alert is left.
  await one.page.locator(".sync-status-icon, .alerts .alert").first().waitFor({ state: "detached" });
  await eventually(() => othersIn(one, documentId)).toEqual(["Tomas Okafor"]);

  await other.navigate(dashboard);
  await eventually(() => othersIn(one, documentId)).toEqual([]);
});

test("several windows of one person all keep what they can't send, and it goes out after they were killed", async () => {
  const [shared, apart] = [await mara.createDeck(), await mara.createDeck()];
  const first = await ostrel.open({ as: "mara", at: deckRoute(shared.documentId) });
  const second = await first.openSecond(deckRoute(shared.documentId));
  const third = await first.openSecond(deckRoute(apart.documentId));
  await eventually(() => othersIn(first, shared.documentId)).toEqual(["Mara Lindqvist"]);
  await second.dispatch(["objects/set", workspace, ["dirent", shared.direntId, { ...shared.dirent, name: "Renamed" }]]);
  await eventually(() => first.sub("document/title")).toBe("Renamed");

  await cutOff("/push-transaction");
  await type(first, "From the first");
  await type(second, "From the second", secondText);
  await type(third, "From the third");
  // The counts are read in the first window but include the edits of all three, because they share
  // their stores: one transaction from each makes 3. Crashing before that could lose an edit that
  // was only in memory.
  await eventually(() => Promise.all([storedCount(first, "transactions"), storedCount(first, "unsent")])).toEqual([
    3, 3,
  ]);
  for (const app of [first, second, third]) await crash(app);

  // No presentation is opened again.
  await cutOff();
  // It opens from the first window, although that one was killed, to get at the same stores. On
  // the dashboard, sending has to start without a document being open.
  const later = await first.openSecond(dashboard);
  const texts = () =>
    Promise.all([savedText(shared.documentId), savedText(shared.documentId, secondText), savedText(apart.documentId)]);
  await eventually(texts).toEqual(["From the first", "From the second", "From the third"]);
  expect((await mara.details(shared.documentId)).documentDetails).toHaveLength(3);
  await eventually(() => storedCount(later, "unsent")).toBe(0);
});

test.each(["reloaded", "closed"])("what had not reached the disk when the window was %s is sent later", async (end) => {
  const { documentId, direntId, dirent } = await mara.createDeck();
  const app = await ostrel.open({ as: "mara", at: deckRoute(documentId) });
  // The document itself must be stored before the databases are stalled, or the next page would
  // have no copy to start from.
  await eventually(() => storedCount(app, "doc")).toBeGreaterThan(1);
  await cutOff("/push-transaction", "/push-objects");
  await stallDatabases(app);
  await type(app, "Typed a moment before");
  await app.dispatch(["objects/set", workspace, ["dirent", direntId, { ...dirent, name: "Renamed in time" }]]);
  // As a view does with a delayed save.
  await app.page.evaluate(
    (last) => addEventListener("pagehide", () => window.ostrel.dev?.transact(last)),
    transactionOf([typing("Saved on leaving", secondText)], { documentId }),
  );
  // Both ways must fire `pagehide`. A plain `close` skips the page's unload handlers; with
  // `runBeforeUnload` they run, but Playwright then doesn't wait for the end, so the event is
  // awaited as well, from before the call.
  if (end === "reloaded") await app.goto(dashboard);
  else await Promise.all([app.page.waitForEvent("close"), app.page.close({ runBeforeUnload: true })]);
  const later = end === "reloaded" ? app : await app.openSecond(dashboard);

  // Lifted only when the next page is open, so the old one can't have sent anything on its way
  // out.
  await cutOff();
  const texts = () => Promise.all([savedText(documentId), savedText(documentId, secondText)]);
  await eventually(texts).toEqual(["Typed a moment before", "Saved on leaving"]);
  await eventually(async () => (await mara.live(workspace, "dirent"))[direntId]?.name).toBe("Renamed in time");
  await eventually(() => later.page.evaluate(() => Object.keys(localStorage).join())).not.toContain("idb-journal");
});

test("a presentation made without a network opens after a crash, and later arrives in its place", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  // Pulling is cut off next, so the workspace's objects have to be stored by then.
  await eventually(() => storedCount(app, "objects")).toBeGreaterThan(5);
  await cutOff(
    "/push-objects",
    "/pull-objects",
    "/push-transaction",
    "/fetch-document-details",
    "/fetch-document-snapshot",
  );
  const documentId = crypto.randomUUID();
  const document = {
    documentId,
    entities: deck(2, 1, documentId),
    editorId: demoEditorId("mara"),
    keyspace: workspace,
    name: "On the train",
  };
  await app.page.evaluate(async (made) => void (await window.ostrel.dev?.createDocument(made)), document);
  await app.navigate(deckRoute(documentId));
  await type(app, "Written in a tunnel");
  await eventually(() => Promise.all([storedCount(app, "transactions"), storedCount(app, "pending")])).toEqual([2, 1]);
  await crash(app);

  // The presentation itself could go first now, and would then land in the private space.
  await cutOff("/push-objects");
  const later = await app.openSecond(deckRoute(documentId));
  await shownText(later, "Written in a tunnel").waitFor();
  await eventually(() => later.state(({ syncErrors }) => syncErrors.map(({ key }) => key[0]))).toContain(
    "document-manager",
  );
  await cutOff();
  // The backend doesn't know the document at first and the read fails; turning that into
  // `undefined` lets the check be repeated until the text is there.
  await eventually(() => savedText(documentId).catch(() => undefined)).toBe("Written in a tunnel");
  expect(Object.values(await mara.live(workspace, "dirent"))).toContainEqual(
    expect.objectContaining({ documentId, name: "On the train" }),
  );
  await later.page.locator(".alerts .alert").waitFor({ state: "detached" });
  const colleague = await ostrel.open({ as: "tomas", at: deckRoute(documentId) });
  await eventually(() => othersIn(colleague, documentId)).toEqual(["Mara Lindqvist"]);
});
