import { id } from "model/entities/fixtures";
import { dialIn } from "tests/collaboration/support";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { setOp, Writer } from "tests/support/documents";
import { afterAll, beforeAll, expect, it } from "vitest";

let backend: TestBackend;
let mara: Writer;
let petra: Writer;

beforeAll(async () => {
  backend = await startBackend();
  [mara, petra] = await Promise.all([Writer.signIn(backend, "mara"), Writer.signIn(backend, "petra")]);
});
afterAll(() => backend.stop());

it("a room lets in nobody without the right, with a forged token or under another's id", async () => {
  const { documentId } = await mara.createDeck();
  expect(await statusOf(dialIn(petra, documentId))).toBe(403);
  const refused = [{ type: "error", reason: "token" }];
  expect((await dialIn(mara, documentId, { token: "e30.forged" })).heard).toEqual(refused);

  const link = await mara.share(documentId, demoPeople.petra.email, "view");
  const { clientId } = await dialIn(mara, documentId);
  expect((await dialIn(petra, documentId, { clientId })).heard).toEqual(refused);

  const guest = await dialIn(petra, documentId);
  await mara.client.call("/revoke-share-link", link);
  await eventually(() => guest.heard.at(-1)).toEqual({ type: "error", reason: "access" });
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
  ann.send({ type: "signal", to: stranger.clientId, signal });
  ann.send({ type: "signal", to: bob.clientId, signal });
  await eventually(() => signalsOf(bob)).toEqual([{ type: "signal", from: ann.clientId, signal }]);
  expect(signalsOf(stranger)).toEqual([]);
});

it("a slide's versions are the changes to what is seen on it, and only editors get them", async () => {
  const { documentId } = await mara.createDeck();
  const [slideId, block, blockElsewhere] = [id(1000), id(1001), id(2001)];
  const changes = [
    setOp(block, "body", "<p>Second</p>"),
    setOp(blockElsewhere, "body", "<p>Other</p>"),
    setOp(slideId, "status", "done"),
    setOp(block, "body", "<p>Third</p>"),
  ];
  for (const op of changes) await mara.push(documentId, [op]);
  const { versions } = await mara.client.call("/fetch-slide-versions", { documentId, slideId });
  expect(versions.map(({ seqId }) => seqId)).toEqual([1, 2, 5]);
  const { entities } = await mara.client.call("/fetch-slide-version", { documentId, slideId, seqId: 2 });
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
