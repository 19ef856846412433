/*
 * Checks the backend's side of working together: who may be in a document's room, what reaches
 * them there, and the history kept of slides. Two Writers signed in by the setup push operations
 * and share decks, and dialIn opens a connection to a room without a browser, keeping what it
 * receives in heard. In these decks id(1000) and id(2000) are slides, and id(1001) and id(2001)
 * blocks on them.
 */
import { id } from "model/entities/fixtures";
import type { Op } from "model/types";
import { dialIn } from "tests/collaboration/support";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { expect, it } from "vitest";

let backend: TestBackend;
let mara: Writer;
let petra: Writer;

shareInTests(
  async () => {
    backend = await startBackend();
    [mara, petra] = await Promise.all([Writer.signIn(backend, "mara"), Writer.signIn(backend, "petra")]);
  },
  () => backend.stop(),
);

it("a room lets in nobody without the right, with a forged token or under another's id", async () => {
  const { documentId } = await mara.createDeck();
  expect(await statusOf(dialIn(petra, documentId))).toBe(403);
  // A missing right makes dialIn itself fail with a status. A bad token or a borrowed client id
  // gets as far as a connection, on which this is then the only message.
  const refused = [{ type: "error", reason: "token" }];
  expect((await dialIn(mara, documentId, { token: "e30.forged" })).heard).toEqual(refused);

  const link = await mara.share(documentId, demoPeople.petra.email, "view");
  const { clientId } = await dialIn(mara, documentId);
  // She has the right to view by now, so it is the id of mara's client alone that gets her
  // refused.
  expect((await dialIn(petra, documentId, { clientId })).heard).toEqual(refused);

  const guest = await dialIn(petra, documentId);
  await mara.client.call("/revoke-share-link", link);
  await eventually(() => guest.heard.at(-1)).toEqual({ type: "error", reason: "access" });
});

it("whoever is in a call is put out when the presentation is deleted", async () => {
  const { documentId, direntId } = await mara.createDeck();
  const colleague = await dialIn(await Writer.signIn(backend, "jonas"), documentId);
  // Only the entry in the workspace is removed, and that has to reach a connection already open on
  // the document.
  await mara.remove(workspace, "dirent", direntId);
  await eventually(() => colleague.heard.at(-1)).toEqual({ type: "error", reason: "access" });
});

it("signals stay in their room, and carry their true sender", async () => {
  const [here, there] = await Promise.all([mara.createDeck(), mara.createDeck()]);
  const [ann, bob, stranger] = await Promise.all([
    dialIn(mara, here.documentId),
    dialIn(mara, here.documentId),
    dialIn(mara, there.documentId),
  ]);
  const signal = { candidate: { candidate: "" } };
  const signalsOf = ({ heard }: typeof ann) => heard.filter(({ type }) => type === "signal");
  // The signal to the other room goes first, on the same connection. Once bob has his, the stray
  // one has had its turn, so the empty list below isn't just a check made too early.
  ann.send({ type: "signal", to: stranger.clientId, signal });
  ann.send({ type: "signal", to: bob.clientId, signal });
  await eventually(() => signalsOf(bob)).toEqual([{ type: "signal", from: ann.clientId, signal }]);
  expect(signalsOf(stranger)).toEqual([]);
});

it("a slide's versions are all changes to it, its notes too, and only editors get them", async () => {
  const { documentId } = await mara.createDeck();
  const [slideId, block, blockElsewhere] = [id(1000), id(1001), id(2001)];
  const changes = [
    setOp(block, "body", "<p>Second</p>"),
    setOp(blockElsewhere, "body", "<p>Other</p>"),
    setOp(slideId, "notes", "<p>Slowly</p>"),
    setOp(block, "body", "<p>Third</p>"),
  ];
  // One push per operation gives each its own seqId. The new deck is 1 and the changes are 2 to 5;
  // 3 touches a block of the other slide, which leaves 1, 2, 4 and 5.
  for (const op of changes) await mara.push(documentId, [op]);
  const { versions } = await mara.client.call("/fetch-slide-versions", { documentId, slideId });
  expect(versions.flatMap(([, seqIds]) => seqIds)).toEqual([1, 2, 4, 5]);
  const { entities } = await mara.client.call("/fetch-slide-version", { documentId, slideId, seqId: 2 });
  // Version 2 holds the body as it was then, not the later "Third", and nothing of the other
  // slide.
  expect(entities).toEqual({
    [slideId]: expect.anything(),
    [block]: expect.objectContaining({ body: "<p>Second</p>" }),
  });

  await mara.share(documentId, demoPeople.petra.email, "comment");
  const asked = [
    petra.client.call("/fetch-slide-versions", { documentId, slideId }),
    petra.client.call("/fetch-slide-version", { documentId, slideId, seqId: 2 }),
    petra.client.call("/fetch-slide-deletions", { documentId }),
  ];
  expect(await Promise.all(asked.map(statusOf))).toEqual([403, 403, 403]);
});

it("groups that hold each other don't hold the backend up", async () => {
  const { documentId } = await mara.createDeck();
  const groups = Array.from({ length: 300 }, (_, index) => id(5000 + index));
  // Each of the 300 groups has all 300 as children, itself included, which makes 90,000 links. A
  // walk down the children that didn't mark where it had been would never end.
  const knot = groups.flatMap((group) => [setOp(group, "kind", "group"), setOp(group, "children", groups)]);
  await mara.push(documentId, [...knot, setOp(id(1000), "children", groups)]);
  const seqId = await mara.push(documentId, [setOp(id(2001), "body", "<p>Elsewhere</p>")]);
  const { versions } = await mara.client.call("/fetch-slide-versions", { documentId, slideId: id(2000) });
  // A later edit on the other slide still arrives in that slide's history, under the seqId that
  // its push returned.
  expect(versions[0]?.[1].at(-1)).toBe(seqId);
});

it("a data folder from before there was a history gets the versions and deletions of its logs", async () => {
  const { documentId } = await mara.createDeck();
  const jonas = await Writer.signIn(backend, "jonas");
  const deletion: Op = {
    op: "delete-after",
    entity: documentId,
    attribute: "slides",
    value: id(2000),
    anchors: [id(1000)],
  };
  // More than are read at once.
  for (let count = 0; count < 205; count++) await mara.push(documentId, [setOp(id(1001), "body", `<p>${count}</p>`)]);
  // Pushed by jonas, so that a rebuilt row has to name the right editor and not just the one who
  // wrote all the rest.
  await jonas.push(documentId, [deletion]);
  // A function, so that it can be asked again after the restart. The sorting matters, as rebuilt
  // rows may come in another order.
  const noted = () => [
    backend.sql("SELECT documentId, slideId, seqId, editorId FROM slideVersions ORDER BY 1, 2, 3"),
    backend.sql("SELECT documentId, slideId, seqId, editorId, place, preceding FROM slideDeletions ORDER BY 1, 2"),
  ];
  const complete = noted();
  expect(complete[1]).toContainEqual(expect.objectContaining({ documentId, editorId: jonas.editorId }));

  await backend.kill("SIGTERM");
  for (const table of ["slideVersions", "slideDeletions"]) backend.sql(`DROP TABLE ${table}`);
  // With its entry gone the migration counts as not yet run, and the next start does it again.
  // This and the dropping of the tables happen while the backend is down.
  backend.sql("DELETE FROM migrations WHERE name LIKE '%slide-history'");
  await backend.restart();
  await eventually(noted).toEqual(complete);
});
