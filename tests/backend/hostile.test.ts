// What one person sends must never take a document or a workspace away from the others.

import { randomUUID } from "node:crypto";
import type { Path } from "api/endpoints";
import type { Keyspace, ObjectKind, ObjectMap } from "api/objects";
import { derivedId, uuidOf } from "backend/objects/ids";
import { write } from "lib/codec/transit";
import { entityToOps, resolveDocument } from "model/entities/core";
import { id, textBlock, transactionOf } from "model/entities/fixtures";
import type { Op } from "model/types";
import { demoEditorId, demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { expect, it } from "vitest";

let backend: TestBackend;
let mara: Writer;
let jonas: Writer;
let guest: Writer;

shareInTests(
  async () => {
    backend = await startBackend();
    mara = await Writer.signIn(backend, "mara");
    jonas = await Writer.signIn(backend, "jonas");
    guest = await Writer.signIn(backend, "petra");
  },
  () => backend.stop(),
);

/**
 * Stands in the params for a value that has to reach the backend as raw Transit text. It must be a
 * string that the writer puts out unchanged between quotes, or send would not find it.
 */
const HOLE = "what our own writer would not write";
const block = id(1001);
/**
 * The cast lets a test name attributes that the Op type does not know.
 */
const forgedOp = (attribute: string, value: unknown, entity = block) =>
  setOp(entity, attribute as Op["attribute"], value);

/** The params with this Transit text in the place of `HOLE`. Gives the status. */
async function send({ client }: Writer, path: Path, params: object, transit = ""): Promise<number> {
  // The quotes belong to the pattern, so the raw text takes the place of the whole string and
  // becomes a value of its own. The replacement is a function because a plain string would have
  // its dollar signs interpreted. Without the marker in the params the body stays as written.
  const body = write(params).replace(`"${HOLE}"`, () => transit);
  const headers = { authorization: `Bearer ${client.tokens.access_token}` };
  return (await fetch(backend.url + path, { method: "POST", headers, body })).status;
}

/**
 * Each call opens a new session, so the sequence can be 1 every time, even for several pushes to
 * one document.
 */
function guestPushes(documentId: string, ops: readonly Op[], transit?: string): Promise<number> {
  const transaction = transactionOf(ops, { documentId, meta: { undo: true } });
  const params = { editorId: guest.editorId, sessionId: randomUUID(), sequence: 1, transaction };
  return send(guest, "/push-transaction", params, transit);
}

async function deckSharedWithGuest() {
  const deck = await mara.createDeck();
  await mara.share(deck.documentId, demoPeople.petra.email, "edit");
  return deck;
}

/** A move writes the excerpt at once. */
const relist = (documentId: string) =>
  mara.client.call("/move-document", { editorId: mara.editorId, documentId, targetKeyspace: workspace });

/**
 * For example, nested(3) gives three opening brackets and then three closing ones: a list in a
 * list in a list.
 */
const nested = (depth: number) => "[".repeat(depth) + "]".repeat(depth);
/**
 * In Transit a doubled tilde escapes the first character, so this reads as a map with the plain
 * string key "~#" beside the keyword rep. That is the look of a tagged UUID, whose content is then
 * no UUID.
 */
const forgedTag = '["^ ","~~#","u","~:rep","no UUID"]';

// Both answers are allowed, as each row says. What has to hold in either case is that others can
// still read the document and comment on it.
it.each<[string, number, readonly Op[], string?]>([
  ["a map that looks like the codec's own value", 200, [forgedOp("extra", HOLE)], forgedTag],
  ["attributes that make an entity look like one", 200, [forgedOp("~#", "u"), forgedOp("rep", "no UUID")]],
  ["attributes that make it look like an op", 200, [forgedOp("entity", 1), forgedOp("attribute", `~${nested(199)}`)]],
  ["the name of the prototype", 200, [forgedOp("__proto__", HOLE)], '["^ ","__proto__",["^ ","~:kind",1]]'],
  ["a value that an answer would nest too deeply", 400, [forgedOp("extra", HOLE)], nested(196)],
  ["a list in the place of an assignee", 400, [forgedOp("assignee", [demoEditorId("mara")], id(1000))]],
  [
    "a style whose size is no number",
    200,
    [
      forgedOp("kind", "style", id(9)),
      forgedOp("baseSize", { toString: 1 }, id(9)),
      forgedOp("theme", id(9), id(1000)),
    ],
  ],
  ["a theme that is no name", 400, [forgedOp("theme", { toString: 1 }, id(1000))]],
])("everybody reads and comments on after a guest has pushed %s", async (_, status, ops, transit) => {
  const { documentId } = await deckSharedWithGuest();
  const answered = await guestPushes(documentId, ops, transit);
  // Makes the backend write the excerpt from the document as it is after the push, so that the
  // workspace pull below has to carry it.
  await relist(documentId);
  const { editorId } = jonas;
  const comment = { documentId, editorId, slideId: id(1000), message: "<p>Odd</p>", createdAt: 1, updatedAt: 1 };
  await jonas.set(["document", documentId], "comment", randomUUID(), comment);
  await Promise.all([jonas.details(documentId), jonas.pull(workspace)]);
  // The two slides of a new deck must still resolve from what the backend answers.
  expect(resolveDocument((await jonas.snapshot(documentId)).data.entities, documentId)?.slides).toHaveLength(2);
  // Compared last, so that the reads above run even when the status is an unexpected one.
  expect(answered).toBe(status);
});

it("a member's object can't stop the workspace's pulls", async () => {
  const data = { fontFamily: "Odd", type: "user", variants: [], extra: HOLE };
  const objects = { [randomUUID()]: { data, meta: { type: "font" } } };
  const params = { editorId: jonas.editorId, keyspace: workspace, objects, version: 0, writerId: "window" };
  // Here the push is taken, unlike a refusal that would make the next lines trivial: the odd value
  // is really stored when the other member pulls.
  expect(await send(jonas, "/push-objects", params, forgedTag)).toBe(200);
  expect(Object.values(await mara.live(workspace, "font"))).toContainEqual(
    expect.objectContaining({ fontFamily: "Odd" }),
  );
});

it("a small request can't grow by referring to its own long names", async () => {
  // Transit numbers the longer keywords as it reads them: message is ^0, data is ^1 and the long
  // name is ^2. A body of about 35,000 characters would thus unfold to 5000 times 10,000, which is
  // 50 million.
  const references = ',"^2"'.repeat(5000);
  const body = `["^ ","~:message","m","~:data",["^ ","a",["~:${"x".repeat(10_000)}"${references}]],"~:version","1"]`;
  // Sent without a token, so the limit has to hold for callers who are not signed in.
  expect((await fetch(`${backend.url}/report-error`, { method: "POST", body })).status).toBe(400);
});

it("a first slide that shows one block many times makes no excerpt of that size", async () => {
  const { documentId } = await deckSharedWithGuest();
  // Drawn in full, 200 groups that each show the same block of 100,000 characters would come to 20
  // million.
  const groups = Array.from({ length: 200 }, (_, index) => id(5000 + index));
  // The groups borrow the frame of an ordinary text block, so nothing but their number and their
  // shared child is odd.
  const { frame } = textBlock(block);
  await guestPushes(documentId, [
    forgedOp("body", "x".repeat(100_000)),
    ...groups.flatMap((groupId) => entityToOps({ id: groupId, kind: "group", frame, children: [block] })),
    forgedOp("children", groups, id(1000)),
  ]);
  // Relists first, because the excerpt that is stored may be older than the last push. Its id is
  // derived from the document's, so it can be looked up directly.
  const firstSlide = async () => {
    await relist(documentId);
    return (await mara.live(workspace, "excerpt"))[derivedId("excerpt", documentId)]?.firstSlide;
  };
  // An array must match in length too, so exactly one of the 200 groups is left, with the block in
  // it.
  expect((await firstSlide())?.children).toMatchObject([{ children: [{ id: block }] }]);

  // Nor one that every colleague's page would draw for half a minute.
  await guestPushes(documentId, [forgedOp("body", "<li>a</li>".repeat(20_000))]);
  // The body is 200,000 characters, only twice the size of the one before, but of 20,000 list
  // items; now the excerpt has no slide at all.
  expect(await firstSlide()).toBeUndefined();
});

it("large transactions come in pages that a reader can take, and none is passed over", async () => {
  const { documentId } = await mara.createDeck();
  // Awaited one by one, so the order is fixed: creating the deck is transaction 1 and the letters
  // are 2, 3 and 4.
  for (const letter of "abc") await mara.push(documentId, [setOp(id(2001), "body", letter.repeat(7_000_000))]);
  const first = await jonas.details(documentId);
  expect(first).toMatchObject({ limit: 3, more: true });
  const second = await jonas.details(documentId, { offset: first.limit });
  // Reading goes on from the limit of the first answer. The joined lists must be 1 to 4, which
  // rules out a gap as well as a repeat at the border.
  expect([...first.documentDetails, ...second.documentDetails].map(({ seqId }) => seqId)).toEqual([1, 2, 3, 4]);
  expect(second.more).toBe(false);
});

it("nobody takes an id that the backend will need", async () => {
  const documentId = randomUUID();
  // The id can be computed from the document's id by whoever knows the rule, even before a
  // document exists.
  const direntId = derivedId("document-record", documentId);
  await jonas.set(workspace, "dirent", direntId, { entryType: "document", documentId, name: "Hidden" });
  expect(await mara.live(workspace, "dirent")).not.toHaveProperty(direntId);

  // Computes the asset id for the logo in advance, so the guest can ask for it before the search
  // below first needs it.
  const assetId = uuidOf("brand", "kiln.example", "symbol", "svg");
  const { url } = await guest.client.call("/asset/upload-url", { assetId, type: "text/plain", size: 4, filename: "a" });
  await fetch(url, { method: "PUT", headers: { "content-type": "text/plain" }, body: "Mine" });
  const brand = await (await fetch(`${backend.url}/media/brandfetch/search?domain=kiln.example`)).json();
  // Whatever became of the guest's upload, the logo has to be a drawing and not the text "Mine".
  expect(await (await fetch(brand.logos[0].formats[0].src)).text()).toContain("<svg");
});

it("who has only the public link leaves nothing among a document's comments", async () => {
  const { documentId } = await mara.createDeck();
  await mara.client.call("/publish-document", { editorId: mara.editorId, documentId });
  const keyspace = ["document", documentId] as const;
  // Taken before the write, so that the pull below lists just what has changed since.
  const before = await mara.pull(keyspace);
  // The version rises all the same: else their window would show the write for ever.
  expect(await guest.remove(keyspace, "comment", "Buy followers at evil.example")).toBeGreaterThan(before.version);
  expect((await mara.pull(keyspace, before)).objects).toEqual({});
});

it("a link to edit somebody's template is no way to delete it", async () => {
  const { documentId, direntId, dirent } = await mara.createDeck(workspace, { documentType: "template" });
  await mara.share(documentId, demoPeople.jonas.email, "edit");
  // Takes the template mark off first, so that the removal in the next line would meet what looks
  // like an ordinary document.
  await jonas.set(workspace, "dirent", direntId, { ...dirent, documentType: undefined } as typeof dirent);
  await jonas.remove(workspace, "dirent", direntId);
  expect(await statusOf(mara.snapshot(documentId))).toBe(200);
});

it("takes no value that a schema has passed by", async () => {
  const { documentId, direntId, dirent } = await mara.createDeck();
  const { editorId, privateSpace } = jonas;
  // Takes any object as data, so that values of the wrong type get past the compiler and reach the
  // backend.
  const set = (keyspace: Keyspace, type: ObjectKind, objectId: string, data: object) =>
    jonas.write(keyspace, { [objectId]: { data, meta: { type } } } as ObjectMap);

  const editor = ["editor", jonas.client.personalEditorId] as const;
  const [infoId = ""] = Object.keys(await jonas.live(editor, "user-info"));
  // A change of name by itself is allowed, but the picture is a number. The old name must remain,
  // so the entry is refused as a whole and not taken in part.
  await set(editor, "user-info", infoId, { legalConsentVersion: 1, inboxKey: "key", name: "Odd", picture: 7 });
  expect((await jonas.live(editor, "user-info"))[infoId]).toMatchObject({ name: demoPeople.jonas.name });

  // JSON.parse makes an own key of this name, while an object literal would try to set the
  // prototype and leave no key to send.
  await set(["document", documentId], "reactions", "reactions", { [id(1000)]: JSON.parse('{"__proto__": 1}') });

  // A share's twin in the workspace would replace a dirent that looks like one.
  await set(workspace, "dirent", direntId, { ...dirent, ownerId: editorId, memberId: mara.editorId });
  // The share is stored under the dirent's own id, so a twin with that id would land on the deck's
  // entry.
  await set(privateSpace, "share-info", direntId, {
    ...{ itemKind: "folder", itemId: await jonas.createFolder(privateSpace), spaceKind: "private-space" },
    ...{ workspaceId: workspace[1], ownerId: editorId, sharedBy: editorId, memberId: mara.editorId, privilege: "view" },
  });
  expect(await mara.live(workspace, "dirent")).toHaveProperty(direntId);
});

/**
 * A rejection passes through, so work that fails can't count as fast.
 */
async function secondsFor(work: Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work;
  return (performance.now() - start) / 1000;
}

it("neither a chain of folders nor a comment of nothing but tags holds the backend up", async () => {
  const { documentId } = await mara.createDeck();
  const { editorId, privateSpace } = jonas;
  const folders = (parentOf: (index: number) => string | undefined, first: number) =>
    Object.fromEntries(
      Array.from({ length: 2000 }, (_, index) => {
        const data = { entryType: "folder", name: "Deep", parent: parentOf(first + index) } as const;
        return [id(first + index), { data, meta: { type: "dirent" } } as const];
      }),
    );
  // The same number of folders without parents is the measure for this machine, against which the
  // chain is judged.
  const flat = await secondsFor(
    jonas.write(
      privateSpace,
      folders(() => undefined, 10_000),
    ),
  );
  // Folder 20,000 has no parent, 20,001 lies in 20,000 and so on up to 21,999: one chain, 2000
  // deep.
  const chain = folders((number) => (number > 20_000 ? id(number - 1) : undefined), 20_000);
  const message = "<b>".repeat(300_000);
  const comment = { documentId, editorId, slideId: id(1000), message, createdAt: 1, updatedAt: 1 };
  const times = [
    await secondsFor(jonas.write(privateSpace, chain)),
    await secondsFor(jonas.set(["document", documentId], "comment", randomUUID(), comment)),
  ];
  // If the flat write takes 0.4 seconds, the slower of the two may take 4. The fixed 2 seconds
  // keep a very quick flat write from making the bound too tight.
  expect(Math.max(...times)).toBeLessThan(2 + 5 * flat);
});

it("keeps a presentation's root, and its public snapshot whatever number an attribute holds", async () => {
  const { documentId } = await deckSharedWithGuest();
  // Setting the kind to undefined on the entity that bears the document's id would take away the
  // root from which the deck resolves.
  expect(await guestPushes(documentId, [forgedOp("kind", undefined, documentId)])).toBe(400);
  await mara.client.call("/publish-document", { editorId: mara.editorId, documentId });
  // The number is 2 to the power of 53 plus 1, the first whole number that a JavaScript number
  // can't hold exactly.
  expect(await guestPushes(documentId, [forgedOp("opacity", HOLE)], '"~i9007199254740993"')).toBe(200);
  // Goes without a token, as a visitor with the public link would.
  const answer = await fetch(`${backend.url}/fetch-document-snapshot`, { method: "POST", body: write({ documentId }) });
  expect(answer.status).toBe(200);
});
