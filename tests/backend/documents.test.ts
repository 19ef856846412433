/*
 * Tests the document API from the outside, through signed-in writers who call one running backend
 * and check the statuses, versions and records it answers with. The tests share that backend, so
 * they create fresh documents instead of relying on each other's. The groups cover the log of
 * numbered transactions, the rights to read and change, and the places a document can lie in; a
 * last test follows what ends when people, accounts or workspaces go. Work that the backend does
 * after answering is polled for until its result shows.
 */
import { randomUUID } from "node:crypto";
import { entityToOps } from "model/entities/core";
import { deck, html, id, transactionOf } from "model/entities/fixtures";
import { demoEditorId, demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { PATIENCE_MS } from "tests/support/browser";
import { callBackend } from "tests/support/client";
import { runJobsNow, setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { describe, expect, it, vi } from "vitest";

let backend: TestBackend;
let mara: Writer;
let jonas: Writer;
let petra: Writer;
const [slide, secondSlide, block] = [id(1000), id(2000), id(1001)];
const fade = (opacity: number) => [setOp(block, "opacity", opacity)];
const initial = { meta: { initial: true } } as const;
/**
 * Repeats the check at intervals of 100 ms until it stops throwing, for results of jobs that run
 * after a request was answered; PATIENCE_MS bounds the wait.
 */
const eventually = (check: () => Promise<unknown>) => vi.waitFor(check, { timeout: PATIENCE_MS, interval: 100 });

// The setup fills the variables above, so nothing may read them before a test runs.
shareInTests(
  async () => {
    backend = await startBackend();
    [mara, jonas, petra] = await Promise.all([
      Writer.signIn(backend, "mara"),
      Writer.signIn(backend, "jonas"),
      Writer.signIn(backend, "petra"),
    ]);
  },
  () => backend.stop(),
);

describe("the log", () => {
  it("numbers everybody's transactions without gaps, takes a repeated one once, and gives them out in pages", async () => {
    const { documentId } = await mara.createDeck();
    // The new deck is version 1, so the first push gets 2. The third push repeats the session's
    // sequence 7 and gets 2 back instead of a new number. The extra futureKey is stored and given
    // out again.
    expect(await jonas.push(documentId, fade(0.1), { futureKey: 1 } as object, 7)).toBe(2);
    expect(await mara.push(documentId, fade(0.2))).toBe(3);
    expect(await jonas.push(documentId, fade(0.1), {}, 7)).toBe(2);
    expect(await mara.details(documentId, { offset: 1, limit: 1 })).toMatchObject({
      documentDetails: [{ seqId: 2, editorId: jonas.editorId, sessionId: jonas.sessionId, sequence: 7, futureKey: 1 }],
      more: true,
      limit: 1,
      meta: { title: "Plans", createdBy: { name: "Mara Lindqvist" } },
    });
    expect(await mara.details(documentId, { offset: 2, limit: 0 })).toMatchObject({
      documentDetails: [{ seqId: 3 }],
      more: false,
      limit: 3000,
    });
  });

  it("takes transactions that belong together all at once, or none of them", async () => {
    const { documentId } = await mara.createDeck();
    const { client, editorId, sessionId } = mara;
    const change = (sequence: number, ops = fade(sequence / 1000)) => ({
      sessionId,
      sequence,
      transaction: transactionOf(ops, { documentId }),
    });
    const push = (...following: readonly ReturnType<typeof change>[]) =>
      client.call("/push-transaction", { ...change(100), editorId, following });
    // The last change is broken, so the two good ones before it must not be stored either: the
    // version stays 1, and their sequences 100 and 200 can be sent again.
    expect(await statusOf(push(change(200), change(300, [setOp(slide, "children", 5)])))).toBe(400);
    expect((await mara.snapshot(documentId)).version).toBe(1);
    expect(await push(change(200))).toEqual({ version: 2, following: [3] });
    // Sending 100 and 200 again yields their old versions 2 and 3; 300 alone is new and becomes 4.
    expect(await push(change(200), change(300))).toEqual({ version: 2, following: [3, 4] });
    expect((await mara.snapshot(documentId)).data.entities[block]).toMatchObject({ opacity: 0.3 });
  });

  it("refuses what is wrong with its own status, and stores none of it", async () => {
    const { documentId } = await mara.createDeck();
    const listed = randomUUID();
    // This dirent names a document that has no transactions yet, as two of the cases below need:
    // jonas may not start it in mara's place, and mara can't push to it without the initial mark.
    await mara.set(workspace, "dirent", randomUUID(), { entryType: "document", documentId: listed, name: "Not yet" });
    const impostor = Object.assign(new Writer(jonas.client, jonas.editorId), { sessionId: mara.sessionId });
    // The pushes are wrapped in functions, so that they run one after another in the loop rather
    // than together here. The name is compared along with the status, to tell in a failure which
    // case broke.
    const refusals = {
      "newer schema": [400, () => mara.push(documentId, fade(1), { schemaVersion: 3 })],
      "broken list": [400, () => mara.push(documentId, [setOp(slide, "children", 5)])],
      "assignee from outside": [400, () => mara.push(documentId, [setOp(slide, "assignee", petra.editorId)])],
      "another's editor id": [403, () => new Writer(jonas.client, mara.editorId).push(documentId, fade(1))],
      "another's session": [403, () => impostor.push(documentId, fade(1), {}, 9999)],
      stranger: [403, () => petra.push(documentId, fade(1))],
      "first push into another's dirent": [403, () => jonas.push(listed, fade(1), initial)],
      "second push first": [404, () => mara.push(listed, fade(1))],
      unknown: [404, () => mara.push(randomUUID(), fade(1))],
      "made again": [409, () => mara.push(documentId, fade(1), initial)],
      "too large": [413, () => mara.push(documentId, [setOp(block, "body", "x".repeat(68_000_000))])],
    } as const;
    for (const [name, [status, push]] of Object.entries(refusals))
      expect([name, await statusOf(push())]).toEqual([name, status]);
    expect((await mara.snapshot(documentId)).version).toBe(1);
  });

  it("takes a copied slide without its assignee from outside", async () => {
    const { documentId } = await mara.createDeck();
    // As part of a whole new entity the outside assignee is dropped, whereas setting that
    // attribute alone is refused with 400 above.
    await mara.push(documentId, entityToOps({ id: id(5), kind: "slide", children: [], assignee: petra.editorId }));
    expect((await mara.snapshot(documentId)).data.entities[id(5)]).toEqual({ id: id(5), kind: "slide", children: [] });
  });

  it("puts a document that comes without a dirent into its maker's private space", async () => {
    const documentId = randomUUID();
    await jonas.push(documentId, Object.values(deck(1, 0, documentId)).flatMap(entityToOps), initial);
    expect(await statusOf(mara.snapshot(documentId))).toBe(403);
    const listings = async () =>
      Object.values(await jonas.live(jonas.privateSpace, "dirent")).filter(
        (dirent) => "documentId" in dirent && dirent.documentId === documentId,
      );
    expect(await listings()).toHaveLength(1);
    // A second dirent for the document, under another id, takes the place of the one made for it:
    // there is still a single listing, now with the new name.
    await jonas.set(jonas.privateSpace, "dirent", randomUUID(), { entryType: "document", documentId, name: "Late" });
    expect(await listings()).toMatchObject([{ name: "Late" }]);
  });

  it("has everything that it answered after being killed among the pushes, and every version of it", async () => {
    const { documentId } = await mara.createDeck();
    // Maps a version to the opacity written with it, for answered pushes only. A push that was
    // stored but lost its answer in the crash is missing here.
    const answered = new Map<number, number>();
    async function pushUntilKilled(writer: Writer) {
      for (;;) {
        const opacity = Math.random();
        answered.set(await writer.push(documentId, fade(opacity)), opacity);
        // The kill isn't awaited, so the other loops can have pushes under way when it strikes.
        // Versions are distinct, so the size reaches 130 just once.
        if (answered.size === 130) void backend.kill();
      }
    }
    // The loops end by a rejected push once the backend is gone; allSettled accepts that where
    // Promise.all would throw.
    await Promise.allSettled([mara, jonas, mara, jonas].map(pushUntilKilled));
    await backend.restart();
    const { documentDetails } = await mara.details(documentId);
    // Version n sits at index n - 1, which the next line relies on. The log may hold more than was
    // answered, but no gaps.
    expect(documentDetails.map(({ seqId }) => seqId)).toEqual(documentDetails.map((_, index) => index + 1));
    for (const [version, opacity] of answered) expect(documentDetails[version - 1]?.ops).toEqual(fade(opacity));
    await eventually(async () =>
      expect(backend.sql("SELECT seqId FROM snapshots WHERE documentId = ?", documentId)).toEqual([{ seqId: 100 }]),
    );
    for (const version of [99, 100, 120]) {
      expect((await mara.snapshot(documentId, version)).data.entities[block]).toMatchObject({
        opacity: answered.get(version),
      });
    }
    // The delayed work has outlived the crash too.
    await eventually(async () => {
      // The last version in the log counts here, even if its push never got an answer.
      const listed = { documentId, seqId: documentDetails.length };
      expect(Object.values(await mara.live(workspace, "excerpt"))).toContainEqual(expect.objectContaining(listed));
      expect(Object.values(await mara.live(workspace, "document-record"))).toContainEqual(
        expect.objectContaining(listed),
      );
    });
  });
});

describe("rights", () => {
  const permissionsOf = async (writer: Writer, documentId: string) => [
    ...((await writer.details(documentId)).meta?.permissions ?? []),
  ];

  it("follow the share link: transactions for editors, snapshots without the deleted for the rest, then nothing", async () => {
    const { documentId } = await mara.createDeck(mara.privateSpace);
    await mara.push(documentId, [{ op: "delete-after", entity: documentId, attribute: "slides", value: secondSlide }]);
    const link = await mara.share(documentId, "PETRA@harbour.example", "edit");
    expect(await permissionsOf(petra, documentId)).not.toContain("document:delete");
    expect(await petra.push(documentId, fade(0.5))).toBe(3);

    await mara.client.call("/set-share-link-privilege", { ...link, privilege: "comment" });
    expect(await statusOf(petra.push(documentId, fade(0.6)))).toBe(409);
    expect((await petra.details(documentId)).documentDetails).toEqual([]);
    expect(await permissionsOf(petra, documentId)).toEqual(["document:read", "document:comment"]);
    // Version 1 still had the second slide. A commenter who asks for it gets the current version 3
    // instead, with the deleted slide left out, so the past stays closed to her.
    const snapshot = await petra.snapshot(documentId, 1);
    expect([snapshot.version, Object.keys(snapshot.data.entities)]).toEqual([3, [documentId, slide, block]]);

    await mara.client.call("/revoke-share-link", link);
    expect(await statusOf(petra.details(documentId))).toBe(403);
    // Revoking keeps the link's privilege: once it works again, petra has the comment right set
    // above, not the edit right she began with.
    await mara.client.call("/unrevoke-share-link", link);
    expect((await petra.details(documentId)).meta?.privilege).toBe("comment");
  });

  it("name the owner of a private document to colleagues only", async () => {
    const { documentId } = await mara.createDeck(mara.privateSpace);
    const bodyFor = (writer: Writer) => writer.snapshot(documentId).catch((error) => error.data.body);
    expect(await bodyFor(jonas)).toContain(demoPeople.mara.email);
    expect(await bodyFor(petra)).not.toMatch(/mara/i);
  });

  it("let members use other people's templates, but not change or delete them, not even with their folder", async () => {
    const parent = await jonas.createFolder(workspace);
    const template = await mara.createDeck(workspace, { parent, documentType: "template" });
    expect(await statusOf(jonas.push(template.documentId, fade(1)))).toBe(409);
    // These calls need not throw to be without effect, so the proof is the final read: the title
    // is still "Plans" and not "Mine". The folder is his own, so removing it is the way round that
    // the template has to withstand.
    await jonas.set(workspace, "dirent", template.direntId, { ...template.dirent, name: "Mine" });
    await jonas.remove(workspace, "dirent", template.direntId);
    await jonas.remove(workspace, "dirent", parent);
    expect((await jonas.snapshot(template.documentId)).meta.title).toBe("Plans");
  });

  it("show the public the slides and nothing behind them, as long as it is published", async () => {
    const { documentId } = await mara.createDeck();
    const params = { editorId: mara.editorId, documentId };
    const anonymously = () => callBackend(backend.url, undefined, { path: "/fetch-document-snapshot", params });
    await mara.push(documentId, [
      setOp(slide, "notes", html("<p>secret</p>")),
      setOp(slide, "assignee", jonas.editorId),
      setOp(slide, "status", "todo"),
      setOp(secondSlide, "visibility", "hidden"),
    ]);
    expect(await statusOf(anonymously())).toBe(404);
    await mara.client.call("/publish-document", params);
    await backend.command("mark-unsafe", documentId);
    for (const { data, meta } of [await anonymously(), await petra.snapshot(documentId)]) {
      // The deck was made with two slides. Equality with a one-slide deck shows that the hidden
      // slide is gone and that notes, assignee and status were stripped from the first. The exact
      // match on meta also rules out further fields such as createdBy.
      expect(data.entities).toEqual(deck(1, 1, documentId));
      expect(meta).toEqual({
        permissions: new Set(["document:read"]),
        title: "Plans",
        public: true,
        unsafe: true,
        showLogo: false,
      });
    }
    // Reading a published document doesn't open its keyspace: petra's pull comes back without
    // objects.
    expect((await petra.pull(["document", documentId])).objects).toEqual({});
    expect(await statusOf(petra.client.call("/unpublish-document", { documentId, editorId: petra.editorId }))).toBe(
      403,
    );
    await mara.client.call("/unpublish-document", params);
    expect(await statusOf(anonymously())).toBe(404);
  });

  it("let somebody join by a document of the workspace, but not by a private one", async () => {
    const noor = await backend.signUp("new@vesper.example");
    const join = async (space = workspace) => noor.call("/join-workspace-by-document", await mara.createDeck(space));
    expect(await statusOf(join(mara.privateSpace))).toBe(403);
    expect(await noor.call("/fetch-workspaces", { userId: noor.userId })).toEqual([]);
    expect((await join()).workspace?.workspaceId).toBe(workspace[1]);
  });
});

describe("places", () => {
  const move = (writer: Writer, documentId: string, targetKeyspace = workspace, folderId?: string) =>
    statusOf(writer.client.call("/move-document", { editorId: writer.editorId, documentId, targetKeyspace, folderId }));

  it("move dirent, excerpt, record and rights at once, and only by a move", async () => {
    const { documentId, direntId, dirent } = await mara.createDeck();
    // A dirent in his own private space names mara's document, but that must not pull the document
    // over: she can still read it.
    await jonas.set(jonas.privateSpace, "dirent", randomUUID(), dirent);
    expect(await statusOf(mara.snapshot(documentId))).toBe(200);
    expect(await move(jonas, documentId, mara.privateSpace)).toBe(403);
    expect(await move(mara, documentId, ["private-space", demoEditorId("mara", "studio")])).toBe(403);
    expect(await move(mara, documentId, mara.privateSpace)).toBe(200);
    // Deleted records are still pulled, with deletedAt set, so they have to be filtered out before
    // counting what a keyspace holds.
    const kindsIn = async (keyspace = workspace) =>
      Object.values((await mara.pull(keyspace)).objects)
        .filter(({ data, meta }) => "documentId" in data && data.documentId === documentId && !meta.deletedAt)
        .map(({ meta }) => meta.type)
        .sort();
    expect([await kindsIn(), await kindsIn(mara.privateSpace)]).toEqual([[], ["dirent", "document-record", "excerpt"]]);
    // Writing the old dirent back into the workspace must not bring the document back with it, or
    // jonas could undo the move for himself.
    await jonas.set(workspace, "dirent", direntId, dirent);
    expect(await statusOf(jonas.snapshot(documentId))).toBe(403);
  });

  it("keep view-only folders from taking in and giving out", async () => {
    const folder = await mara.createFolder(mara.privateSpace);
    await mara.shareFolder(folder, jonas, "view");
    const inside = await mara.createDeck(mara.privateSpace, { parent: folder });
    const outside = await jonas.createDeck();
    // Moving out fails although the workspace is open to jonas, and moving in fails although the
    // deck is his own: the view right on the folder decides both.
    expect(await move(jonas, inside.documentId)).toBe(403);
    expect(await move(jonas, outside.documentId, mara.privateSpace, folder)).toBe(403);
  });

  it("take nothing into a folder that somebody else has put into the trash meanwhile", async () => {
    const outer = await mara.createFolder(workspace);
    const parent = await mara.createFolder(workspace, outer);
    const [common, own] = [await mara.createDeck(), await mara.createDeck(mara.privateSpace)];
    // This marks the outer folder alone. The inner one carries no mark itself, so the backend has
    // to look up the chain of folders to find that it is in the trash.
    await jonas.set(workspace, "dirent", outer, { entryType: "folder", name: "Old", trashedAt: 1 });
    await mara.set(workspace, "dirent", common.direntId, { ...common.dirent, parent });
    // The dirent is written but loses its parent, so the deck doesn't vanish into the trash with
    // the folder. A move to the same folder is refused outright.
    expect((await mara.live(workspace, "dirent"))[common.direntId]?.parent).toBeUndefined();
    expect(await move(mara, own.documentId, workspace, parent)).toBe(404);
    // His own move may reach the backend after his own deletion.
    await jonas.set(workspace, "dirent", common.direntId, { ...common.dirent, parent });
    expect((await mara.live(workspace, "dirent"))[common.direntId]?.parent).toBe(parent);
  });

  it("delete a folder with its documents, which can be restored until their time is up", async () => {
    const outer = await mara.createFolder(workspace);
    const parent = await mara.createFolder(workspace, outer);
    const [restored, purged] = [
      await mara.createDeck(workspace, { parent }),
      await mara.createDeck(workspace, { parent }),
    ];
    const trashed = await mara.createDeck();
    await jonas.set(workspace, "dirent", trashed.direntId, {
      ...trashed.dirent,
      trashedAt: 1,
      trashedBy: mara.editorId,
    });
    // The backend enters the one who wrote as trashedBy and ignores the id sent along, here
    // mara's.
    expect((await mara.live(workspace, "dirent"))[trashed.direntId]?.trashedBy).toBe(jonas.editorId);
    await jonas.remove(workspace, "dirent", outer);
    expect(await statusOf(mara.details(restored.documentId))).toBe(403);
    // The deck lay two folders deep and those folders are gone, so its dirent comes back under the
    // same id but without a parent.
    expect(await backend.command("restore", restored.documentId)).toBe('"Plans" is back.');
    expect((await mara.live(workspace, "dirent"))[restored.direntId]).toEqual({
      ...restored.dirent,
      parent: undefined,
    });

    expect(await statusOf(mara.details(trashed.documentId))).toBe(200);
    // The trashedAt of 1 lies far in the past, so making the job due is enough for the trashed
    // deck to go.
    backend.sql("UPDATE jobs SET dueAt = 0 WHERE kind = 'empty-trash'");
    await runJobsNow(backend, "purge-document");
    await eventually(async () => expect(await statusOf(mara.details(trashed.documentId))).toBe(403));
    await expect(backend.command("restore", purged.documentId)).rejects.toThrow("kept for 30 days");
    // Both decks went with the same folder, so this shows that restoring one takes it out of the
    // purge.
    expect((await mara.snapshot(restored.documentId)).data.entities).toEqual(deck(2, 1, restored.documentId));
  });
});

it("ends what somebody reached when they leave, and what lay in a workspace or account that is deleted", async () => {
  // No other test here uses leyla, so deleting her account can't disturb them.
  const leyla = await Writer.signIn(backend, "leyla");
  const folder = await leyla.createFolder(leyla.privateSpace);
  await leyla.shareFolder(folder, jonas, "edit");
  const hers = await leyla.createDeck(leyla.privateSpace, { parent: folder });
  const common = await leyla.createDeck();
  // Gives the statuses as a pair: the deck in her shared folder first, the common one second.
  const statuses = (writer: Writer) =>
    Promise.all([hers, common].map(({ documentId }) => statusOf(writer.details(documentId))));
  await mara.client.call("/delete-editor", {
    editorId: mara.editorId,
    targetEditorId: leyla.editorId,
    revokeShares: true,
  });
  // With revokeShares, her removal also cuts jonas off from the shared folder, while the deck in
  // the workspace stays readable to him.
  expect([await statuses(leyla), await statuses(jonas)]).toEqual([
    [403, 403],
    [403, 200],
  ]);
  await mara.client.call("/create-invitations", { editorId: mara.editorId, emails: [demoPeople.leyla.email] });
  await leyla.client.call("/join-workspace", { workspaceId: workspace[1] });
  // Joining again gives her back her private deck, and jonas his share of its folder, without
  // sharing it anew.
  expect([await statuses(leyla), await statuses(jonas)]).toEqual([
    [200, 200],
    [200, 200],
  ]);

  await leyla.share(hers.documentId, demoPeople.petra.email, "view");
  await leyla.client.call("/delete-user", {});
  expect([await statuses(petra), await statuses(jonas)]).toEqual([
    [403, 403],
    [403, 200],
  ]);
  // The deck in the workspace outlives its maker, whose name is replaced among the participants.
  expect(Object.values(await jonas.live(["document", common.documentId], "participant"))).toMatchObject([
    { name: "Deleted account" },
  ]);

  const { editorId, workspaceId } = await jonas.client.call("/create-workspace", {
    name: "Short-lived",
    userId: jonas.client.userId,
  });
  // The new workspace gives jonas another editor id, so a second writer is built on the same
  // client.
  const founder = new Writer(jonas.client, editorId);
  const { documentId } = await founder.createDeck(["workspace", workspaceId]);
  await founder.share(documentId, demoPeople.petra.email, "edit");
  await jonas.client.call("/delete-workspace", { editorId });
  expect(await statusOf(petra.details(documentId))).toBe(403);
  // Losing access isn't enough: the record of the share must leave petra's own space as well.
  // Searching the serialized objects finds the id in whatever field it stands.
  expect(JSON.stringify(await petra.live(petra.vspace, "share-info"))).not.toContain(documentId);
});
