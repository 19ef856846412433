/*
 * Tests how the backend keeps and shares objects in keyspaces, through four writers who push to it
 * and pull from it. A write that is refused mostly raises no error, so the tests read the stored
 * state back, often through another writer, to see what was taken. The versions that pulls and
 * writes give serve as the base of later writes and as the starting point of later pulls, so the
 * order of the steps matters. All the tests share one backend, which is why they make their own
 * folders and decks and compare only those.
 */
import { randomUUID } from "node:crypto";
import { type Comment, type Keyspace, type KeyspaceObject, workspaceQuery } from "api/objects";
import { deck, entityMap, id, textBlock } from "model/entities/fixtures";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { PATIENCE_MS } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { describe, expect, it, vi } from "vitest";

let backend: TestBackend;
let mara: Writer;
let jonas: Writer;
let leyla: Writer;
let petra: Writer;
const folder = (name: string, parent?: string) => ({ entryType: "folder", name, parent }) as const;
/**
 * The cast lets tests push dirents that break the rules of the type.
 */
const direntOf = (data: object) => ({ data, meta: { type: "dirent" } }) as KeyspaceObject;

shareInTests(
  async () => {
    backend = await startBackend();
    [mara, jonas, leyla, petra] = await Promise.all([
      Writer.signIn(backend, "mara"),
      Writer.signIn(backend, "jonas"),
      Writer.signIn(backend, "leyla"),
      Writer.signIn(backend, "petra"),
    ]);
  },
  () => backend.stop(),
);

describe("pushes", () => {
  it("lose against another writer's newer write, never against their own", async () => {
    const folderId = await mara.createFolder(workspace);
    const { version: base } = await mara.pull(workspace);
    // Writes from the old base unless told otherwise, as if the writer had seen nothing since, and
    // reads the name back through one and the same member.
    const nameAfter = async (writer: Writer, name: string, version = base) => {
      await writer.set(workspace, "dirent", folderId, folder(name), version);
      return (await mara.live(workspace, "dirent"))[folderId]?.name;
    };
    expect(await nameAfter(mara, "first")).toBe("first");
    // The base is older than the write before it, yet this passes because that write was the
    // writer's own.
    expect(await nameAfter(mara, "again")).toBe("again");
    expect(await nameAfter(jonas, "late")).toBe("again");
    // A version that the keyspace has not reached is no way to appear newer than everybody.
    expect(await nameAfter(jonas, "from the future", 1e9)).toBe("again");
    // Carries the session id of the first writer but signs in as another person, so a session id
    // alone does not make a write one's own.
    expect(
      await nameAfter(
        Object.assign(new Writer(jonas.client, jonas.editorId), { sessionId: mara.sessionId }),
        "disguised",
      ),
    ).toBe("again");
  });

  it("leave the version alone when they change nothing, and keep unknown keys", async () => {
    const objects = {
      [randomUUID()]: { data: { ...folder("a"), mood: "calm" }, meta: { type: "dirent", series: "x", extra: 1 } },
    } as const;
    const version = await mara.write(mara.privateSpace, objects);
    expect(await mara.write(mara.privateSpace, objects)).toBe(version);
    // Pulling from one version earlier gives just this write, and equality is exact: the unknown
    // keys must be there in the data and in the meta.
    expect((await mara.pull(mara.privateSpace, { version: version - 1 })).objects).toEqual(objects);
  });

  it("bring the stored value back at the next pull for each entry that is refused, and take the others", async () => {
    const outer = await mara.createFolder(workspace);
    const inner = await mara.createFolder(workspace, outer);
    const deck = await mara.createDeck();
    const before = await mara.pull(workspace);
    // Finds some member's record, which the refused entries below try to turn into an owner's.
    const [memberId = "", member] =
      Object.entries(before.objects).find(([, { meta }]) => meta.type === "editor-record") ?? [];
    // Each entry breaks one rule: the first would close a circle, since inner already lies in
    // outer. Entries with a fresh id have no stored value; the others do, and the check below
    // tells them apart by that.
    const refused = {
      [outer]: direntOf(folder("below itself", inner)),
      [memberId]: { ...member, data: { ...member?.data, role: "owner", name: "Me" } } as KeyspaceObject,
      [deck.direntId]: direntOf({ ...deck.dirent, documentId: randomUUID() }),
      [randomUUID()]: direntOf(folder("in a document", deck.direntId)),
      [randomUUID()]: direntOf(folder("in another keyspace", await jonas.createFolder(jonas.privateSpace))),
      [randomUUID()]: direntOf(folder("x".repeat(501))),
      [randomUUID()]: direntOf({ ...folder("heavy"), ballast: "x".repeat(1_100_000) }),
      [randomUUID()]: { data: { value: true }, meta: { type: "preference" } } as KeyspaceObject,
      [randomUUID()]: "nonsense" as unknown as KeyspaceObject,
    };
    // The child comes before its parent in the push, so the entries can't be judged strictly one
    // by one.
    const [child, parent] = [randomUUID(), randomUUID()];
    const taken = { [child]: direntOf(folder("child", parent)), [parent]: direntOf(folder("parent")) };
    await jonas.write(workspace, { ...refused, ...taken });
    const { objects } = await jonas.pull(workspace, before);
    for (const key of Object.keys(refused)) {
      // The pull must name each refused key, although its stored value never changed, or the
      // writer's window would go on showing the refused one. A key that was never stored comes
      // back as deleted.
      expect(objects[key]).toEqual(
        before.objects[key] ?? { data: {}, meta: { type: "dirent", deletedAt: expect.any(Number) } },
      );
    }
    expect([objects[child], objects[parent]]).toEqual(Object.values(taken));
  });

  it("save what is moved out of a folder that the same push deletes", async () => {
    const parent = await mara.createFolder(workspace);
    const { documentId, direntId, dirent } = await mara.createDeck(workspace, { parent });
    // The deletion is listed before the move. If it took the folder's contents with it at once,
    // the deck would be gone before it was moved out.
    await mara.write(workspace, {
      [parent]: { data: {}, meta: { type: "dirent", deletedAt: 1 } },
      [direntId]: direntOf({ ...dirent, parent: undefined }),
    });
    expect(await statusOf(mara.details(documentId))).toBe(200);
  });

  it("change of a person's information only name, picture and role, wherever they show", async () => {
    const keyspace: Keyspace = ["editor", leyla.client.personalEditorId];
    const { documentId } = await leyla.createDeck();
    const [infoId = "", info] = Object.entries(await leyla.live(keyspace, "user-info"))[0] ?? [];
    await leyla.set(keyspace, "user-info", infoId, {
      ...info,
      name: "Leyla D.",
      email: "boss@vesper.example",
    } as never);
    // The entry is taken in part: the name changes while the email stays as it was.
    expect((await leyla.live(keyspace, "user-info"))[infoId]).toMatchObject({
      name: "Leyla D.",
      email: demoPeople.leyla.email,
    });
    // The document was made before the change, so its participant must follow the person's
    // information.
    expect(Object.values(await mara.live(["document", documentId], "participant"))).toMatchObject([
      { name: "Leyla D." },
    ]);
  });
});

it("opens keyspaces to their own people only", async () => {
  const { documentId } = await mara.createDeck();
  const closed: Keyspace[] = [
    mara.vspace,
    ["editor", mara.client.personalEditorId],
    workspace,
    mara.privateSpace,
    ["document", documentId],
  ];
  for (const keyspace of closed) {
    // Even an empty write is refused, so the answer depends on who asks and not on what is
    // written.
    expect([await statusOf(petra.pull(keyspace)), await statusOf(petra.write(keyspace, {}, 0))]).toEqual([403, 403]);
  }
});

it("lists excerpts without their slide, which is fetched by itself, with its fonts, by those who may see it", async () => {
  const font = { id: id(7), kind: "font", type: "custom", fontFamily: "House", variants: [] } as const;
  // The block names its font by the font's id, which is how the slide fetched below comes to need
  // that font.
  const written = textBlock(id(1001), { fontFamily: `font-${font.id}` });
  const { documentId } = await mara.createDeck(mara.privateSpace, {
    entities: (deckId) => ({ ...deck(2, 1, deckId), ...entityMap(font, written) }),
  });
  // Asks again until the excerpt is there, since it need not be written by the time the deck is
  // made.
  const objectId = await vi.waitFor(async () => {
    const { editorId, privateSpace: keyspace } = mara;
    const { objects } = await mara.client.call("/pull-objects", {
      editorId,
      keyspace,
      sinceVersion: -1,
      query: workspaceQuery,
    });
    const found = Object.entries(objects).find(
      ([, { data, meta }]) => meta.type === "excerpt" && "seqId" in data && data.documentId === documentId,
    );
    // Equality is exact, so a slide left in the listing would fail here.
    expect(found?.[1].data).toEqual({ documentId, seqId: 1 });
    return found?.[0] ?? "";
  }, PATIENCE_MS);
  const fetchAs = ({ client, editorId }: Writer) =>
    client.call("/fetch-object", { editorId, keyspace: workspace, objectId });
  expect((await fetchAs(mara)).data).toMatchObject({
    firstSlide: { id: id(1000), children: [{ type: "text" }], theme: { fonts: [font] } },
  });
  // The deck lies in a private space, so a colleague who knows the excerpt's id still gets 404,
  // the answer for something that does not exist.
  expect(await statusOf(fetchAs(jonas))).toBe(404);
});

describe("shared folders", () => {
  it("show their subtree and nothing else, also as things come and go", async () => {
    const space = leyla.privateSpace;
    const shared = await leyla.createFolder(space);
    const inner = await leyla.createFolder(space, shared);
    // One deck lies two levels down in the shared folder and the other beside it, so both the
    // depth and the border are tested.
    const [inside, outside] = [await leyla.createDeck(space, { parent: inner }), await leyla.createDeck(space)];
    const shareId = await leyla.shareFolder(shared, jonas, "edit");
    expect(await jonas.live(workspace, "share-info")).toHaveProperty(shareId);
    expect(await mara.live(workspace, "share-info")).not.toHaveProperty(shareId);
    const seen = await jonas.pull(space);
    expect(Object.keys(await jonas.live(space, "dirent")).sort()).toEqual([shared, inner, inside.direntId].sort());
    // Searches the whole answer as text, so the outer deck's id must not turn up in any kind of
    // object.
    expect(JSON.stringify(seen)).not.toContain(outside.documentId);

    // The two decks change places: the one that was visible leaves the folder and the hidden one
    // enters it.
    await leyla.set(space, "dirent", inside.direntId, { ...inside.dirent, parent: undefined });
    await leyla.set(space, "dirent", outside.direntId, { ...outside.dirent, parent: shared });
    const later = await jonas.pull(space, seen);
    // What a member may see has changed, and the checkpoint has to tell them so.
    expect(later.checkpoint).not.toBe(seen.checkpoint);
    expect(JSON.stringify(later)).not.toContain(inside.documentId);
    expect(await jonas.live(space, "document-record")).toSatisfy((records) =>
      JSON.stringify(records).includes(outside.documentId),
    );
    // Access to the documents themselves follows the move as well, not just the listing.
    expect([
      await statusOf(jonas.details(inside.documentId)),
      await statusOf(jonas.details(outside.documentId)),
    ]).toEqual([403, 200]);

    await jonas.client.call("/leave-shared-folder", { editorId: jonas.editorId, folderId: shared });
    expect(await statusOf(jonas.pull(space))).toBe(403);
    expect(await jonas.live(workspace, "share-info")).not.toHaveProperty(shareId);
  });

  it("take a member's writes only inside a folder that they may edit", async () => {
    const space = mara.privateSpace;
    const [editable, viewable, secret] = [
      await mara.createFolder(space),
      await mara.createFolder(space),
      await mara.createFolder(space),
    ];
    await mara.shareFolder(editable, leyla, "edit");
    await mara.shareFolder(viewable, leyla, "view");
    const viewed = await mara.createDeck(space, { parent: viewable });
    const before = await mara.live(space, "dirent");
    // None of the three places may be edited: one is only viewed, one is not shared and the last
    // is the top of the space.
    for (const parent of [viewable, secret, undefined]) await leyla.createFolder(space, parent);
    // The target may be edited, but the deck lies where the member only views, so moving it out is
    // refused too.
    await leyla.set(space, "dirent", viewed.direntId, { ...viewed.dirent, parent: editable });
    await leyla.remove(space, "dirent", editable);
    const forged = await leyla.shareFolder(secret, leyla, "edit", space);
    // The new folder lies inside one that is shared already, and this second share of it must not
    // be stored.
    const nested = await mara.shareFolder(await leyla.createFolder(space, editable), jonas, "view");
    const toGuest = await mara.shareFolder(secret, petra, "view");
    // Compares with the state before, so that only what was added or altered is left.
    const added = Object.entries(await mara.live(space, "dirent")).filter(
      ([key, dirent]) => JSON.stringify(dirent) !== JSON.stringify(before[key]),
    );
    // Exactly one entry: the folder that was made inside the editable one. The attempts before it
    // must have left no trace in this list.
    expect(added).toMatchObject([[expect.any(String), { parent: editable }]]);
    const shares = await mara.live(space, "share-info");
    expect([forged, nested, toGuest].filter((key) => key in shares)).toEqual([]);
  });
});

describe("comments and reactions", () => {
  async function discussion() {
    const { documentId } = await mara.createDeck();
    const comment = ({ editorId }: Writer, message: string): Comment => ({
      documentId,
      editorId,
      slideId: id(1000),
      message,
      createdAt: 1,
      updatedAt: 1,
    });
    return { documentId, keyspace: ["document", documentId] as const, comment };
  }

  it("leave the text to its author and the resolving to everybody, also when both happen at once", async () => {
    const { keyspace, comment } = await discussion();
    const [own, forged] = [randomUUID(), randomUUID()];
    // Keeps the version from before the thread is resolved, for the late edit at the end. The text
    // also carries a handler and an image, which have to be stripped.
    const base = await jonas.set(keyspace, "comment", own, comment(jonas, '<p onclick="x()">Hi<img src=x></p>'));
    await mara.set(keyspace, "comment", forged, comment(jonas, "<p>I resign</p>"));
    // Mixes a change that is not allowed with one that is: the text is dropped and the resolving
    // is kept.
    await mara.set(keyspace, "comment", own, { ...comment(mara, "<p>Changed</p>"), resolved: true });
    await mara.remove(keyspace, "comment", own);
    // Exactly one comment is left, so the one written in another's name was refused and the
    // removal by somebody else had no effect.
    expect(await mara.live(keyspace, "comment")).toEqual({ [own]: { ...comment(jonas, "<p>Hi</p>"), resolved: true } });
    // The base is older than the resolving. The author's new text still wins, but the stale copy
    // must not undo what happened since.
    await jonas.set(keyspace, "comment", own, comment(jonas, "<p>Hello</p>"), base);
    expect(await mara.live(keyspace, "comment")).toMatchObject({ [own]: { message: "<p>Hello</p>", resolved: true } });
  });

  it("reopen a resolved thread for a reply that was written before, and for no other", async () => {
    const { keyspace, comment } = await discussion();
    const thread = randomUUID();
    const base = await mara.set(keyspace, "comment", thread, comment(mara, "<p>Red?</p>"));
    // Resolves the thread anew for each reply, so the second case does not inherit the reopened
    // state of the first.
    const isResolvedAfterReply = async (base?: number) => {
      await mara.set(keyspace, "comment", thread, { ...comment(mara, "<p>Red?</p>"), resolved: true });
      const reply = { ...comment(jonas, "<p>Blue</p>"), parentId: thread };
      await jonas.set(keyspace, "comment", randomUUID(), reply, base);
      return (await mara.live(keyspace, "comment"))[thread]?.resolved;
    };
    // With the base from before the resolving, the reply was written to an open thread and reopens
    // it. The second reply gives no old base and leaves the thread resolved.
    expect([await isResolvedAfterReply(base), await isResolvedAfterReply()]).toEqual([false, true]);
  });

  it("take each person's own reactions only, whatever their base, and nothing from those who only view", async () => {
    const { documentId, keyspace, comment } = await discussion();
    await mara.share(documentId, demoPeople.petra.email, "view");
    // The name is false on purpose: the names read back must come from the backend and not from
    // the writer.
    const hearts = (...writers: Writer[]) => ({
      [id(1000)]: { heart: writers.map(({ editorId }) => ({ editorId, name: "?", createdAt: 1 })) },
    });
    const names = async () =>
      (await mara.live(keyspace, "reactions")).reactions?.[id(1000)]?.heart?.map(({ name }) => name);
    // Sends its own heart twice and one for somebody else. One heart may remain, and the base of
    // -1 is older than anything stored.
    await mara.set(keyspace, "reactions", "reactions", hearts(mara, mara, leyla), -1);
    // This list lacks the heart stored before, which must not count as taking it away.
    await jonas.set(keyspace, "reactions", "reactions", hearts(jonas), -1);
    await petra.set(keyspace, "reactions", "reactions", hearts(petra));
    await petra.set(keyspace, "comment", randomUUID(), comment(petra, "<p>Hi</p>"));
    expect([await names(), await mara.live(keyspace, "comment")]).toEqual([["Mara Lindqvist", "Jonas Berg"], {}]);
    // An empty set takes back the writer's own heart and nobody else's.
    await mara.set(keyspace, "reactions", "reactions", {}, -1);
    expect(await names()).toEqual(["Jonas Berg"]);
  });
});
