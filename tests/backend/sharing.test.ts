/*
 * Follows sharing through its consequences: who may open, rename, pass on or join, who is told of
 * it, and what remains once a right or an object is gone. People act through a `Writer`, which
 * makes backend calls and writes objects in a keyspace, and the tests then read what has appeared
 * in each person's own keyspace or mailbox. The signed-in cast and its backend are shared by all
 * tests. Each test therefore makes fresh decks and looks through `about` at what concerns its own
 * document, and invited outsiders have addresses that no other test uses.
 */
import { randomUUID } from "node:crypto";
import type { ObjectKind, ObjectKinds } from "api/objects";
import type { DemoPerson } from "backend/seed/cast";
import { mention } from "backend/seed/store-deck";
import { id } from "model/entities/fixtures";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { describe, expect, it } from "vitest";

let backend: TestBackend;
const cast = ["mara", "tomas", "mira", "jonas", "leyla", "petra"] satisfies DemoPerson[];
/**
 * Empty until the setup has signed everyone in, so tests read it in their bodies and never while
 * the suites are being declared.
 */
const people = {} as Record<(typeof cast)[number], Writer>;
const slideId = id(1000);

shareInTests(
  async () => {
    backend = await startBackend();
    for (const person of cast) people[person] = await Writer.signIn(backend, person);
  },
  () => backend.stop(),
);

/**
 * Reads one kind of object from the person's own keyspace and keeps those whose JSON mentions the
 * document. That works for all kinds alike, whichever field holds the id, and gives key and data
 * so that a test can write the object back.
 */
async function about<Kind extends ObjectKind>(
  documentId: string,
  writer: Writer,
  kind: Kind,
): Promise<[string, ObjectKinds[Kind]][]> {
  return Object.entries(await writer.live(writer.vspace, kind)).filter(([, data]) =>
    JSON.stringify(data).includes(documentId),
  );
}

/**
 * An account outside the workspace, acting as its own personal editor. Shares made for the address
 * before this call are waiting for it.
 */
async function newcomer(email: string): Promise<Writer> {
  const client = await backend.signUp(email);
  return new Writer(client, client.personalEditorId);
}

/**
 * The token is found nowhere but in the mail, as the last part of its link, so this also proves
 * that the mail was sent.
 */
async function shareTokenFor(email: string) {
  const mail = (await backend.mails(email)).find(({ kind }) => kind === "document-share");
  return { shareToken: mail?.link.split("/app/share/join/")[1] ?? "" };
}

describe("share links", () => {
  it("wait for their address, then list the presentation for the guest, follow its name, and go with the right", async () => {
    const { mara } = people;
    // The deck lies in a folder so that its entry has a parent. The guest's copy must come without
    // one, since the folder isn't shared.
    const { documentId } = await mara.createDeck(workspace, { parent: await mara.createFolder(workspace) });
    // Shared before the account exists, and with a capital letter that the sign-up below doesn't
    // use. The two must still be matched.
    const link = await mara.share(documentId, "Guest@outside.example", "edit");
    const guest = await newcomer("guest@outside.example");
    expect(await about(documentId, guest, "share-info")).toMatchObject([
      [expect.any(String), { sharedBy: "Mara Lindqvist", privilege: "edit" }],
    ]);
    const guests = async () =>
      Object.values(await mara.live(workspace, "guest-record")).filter(({ documentIds }) =>
        documentIds.includes(documentId),
      );
    expect(await guests()).toMatchObject([{ email: "guest@outside.example" }]);

    // The defaults turn an empty list into two undefined values, which the next line reports as a
    // missing copy.
    const [[direntId, copy] = []] = await about(documentId, guest, "dirent");
    if (!direntId || !copy) throw new Error("No copy");
    expect(copy.parent).toBeUndefined();
    // Of the two changes only the name may reach the owner's entry. The comparison below is exact,
    // so a `trashedAt` that got through would fail it, and the folder must still be there.
    await guest.set(guest.vspace, "dirent", direntId, { ...copy, name: "Renamed", trashedAt: 5 });
    expect((await mara.live(workspace, "dirent"))[direntId]).toEqual({
      ...copy,
      name: "Renamed",
      parent: expect.any(String),
    });

    await mara.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
    // The write itself may go through without an error. What counts is that the name stays at
    // `Renamed` afterwards, now that the guest may only view.
    await guest.set(guest.vspace, "dirent", direntId, { ...copy, name: "Again" });
    expect(await about(documentId, guest, "dirent")).toEqual([[direntId, { ...copy, name: "Renamed" }]]);

    await guest.client.call("/leave-presentation", { ...link, editorId: guest.editorId });
    // Leaving takes away all that sharing had put into the guest's keyspace, and the document from
    // the workspace's guest records.
    for (const kind of ["share-info", "dirent", "document-record"] as const)
      expect(await about(documentId, guest, kind)).toEqual([]);
    expect(await guests()).toEqual([]);
  });

  it("let guests share on, but neither make members, nor change others' links, nor see them as viewers", async () => {
    const { mara, petra } = people;
    const { documentId } = await mara.createDeck();
    const own = await mara.share(documentId, demoPeople.petra.email, "edit");
    const asPetra = { editorId: petra.editorId, documentId };
    // One address that can be invited, one that is malformed and petra's own. The first makes a
    // link, and the other two come back as failed, in the order given, without spoiling the first.
    const invitees = [{ email: "friend@outside.example" }, { email: "no address" }, { email: demoPeople.petra.email }];
    expect(await statusOf(petra.client.call("/create-share-link", { ...asPetra, invitees, privilege: "member" }))).toBe(
      403,
    );
    const { created, failed } = await petra.client.call("/create-share-link", {
      ...asPetra,
      invitees,
      privilege: "view",
    });
    expect([created.length, failed]).toEqual([1, invitees.slice(1)]);
    // `asPetra` is spread last so that its editor id wins: petra acts, on the link that mara made.
    expect(await statusOf(petra.client.call("/revoke-share-link", { ...own, ...asPetra }))).toBe(403);

    // Petra's right sinks to viewing after she has shared. Her own link must not let her give a
    // friend more than she still has.
    await mara.client.call("/set-share-link-privilege", { ...own, privilege: "view" });
    const raise = { ...asPetra, shareLinkId: created[0]?.shareLinkId ?? "", privilege: "edit" } as const;
    expect(await statusOf(petra.client.call("/set-share-link-privilege", raise))).toBe(403);
    // The array has to match in length as well, so the one entry petra gets is her own, and the
    // friend's link and the owner stay unseen.
    expect((await petra.client.call("/fetch-share-links", asPetra)).shareLinks).toMatchObject([
      { you: true, access: "view" },
    ]);
    // Names the person instead of a link, and ends petra's access to this document too.
    await mara.client.call("/remove-guest-access", { editorId: mara.editorId, granteeEditorId: petra.editorId });
    expect(await statusOf(petra.details(documentId))).toBe(403);
  });

  it("make a member of the right person only, once, and for 14 days", async () => {
    const { mara, petra } = people;
    const { documentId } = await mara.createDeck();
    await mara.share(documentId, "colleague@outside.example", "member");
    const token = await shareTokenFor("colleague@outside.example");
    const { client } = await newcomer("colleague@outside.example");
    // The wrong person is turned away, and that must not use up the token, since the right one
    // joins with it next.
    expect(await statusOf(petra.client.call("/join-by-share-token", token))).toBe(422);
    const { workspace: joined } = await client.call("/join-by-share-token", token);
    expect(joined).toMatchObject({ role: "member" });
    await client.call("/leave-workspace", { editorId: client.personalEditorId, workspaceId: workspace[1] });
    // Whether this second use throws is left open. The test is that it brings no workspace back,
    // so the error is swallowed and the list checked instead.
    await client.call("/join-by-share-token", token).catch(() => undefined);
    expect(await client.call("/fetch-workspaces", { userId: client.userId })).toEqual([]);

    await mara.share(documentId, demoPeople.petra.email, "view");
    // Moves the sending time back by 15 days of 86,400,000 ms, one more than the link lasts, so
    // the test needn't wait.
    backend.sql("UPDATE shareLinks SET sentAt = sentAt - 15 * 86400000 WHERE documentId = ?", documentId);
    expect(await statusOf(petra.client.call("/join-by-share-token", await shareTokenFor(demoPeople.petra.email)))).toBe(
      404,
    );
  });

  it("send no mail to a guest whose share mails are off", async () => {
    const email = "still@outside.example";
    const guest = await newcomer(email);
    const mailsAfterShare = async () => {
      // A new deck each time, so the second share is a first invitation to that deck and would be
      // mailed if the preference didn't hold it back.
      await people.mara.share((await people.mara.createDeck()).documentId, email, "view");
      return (await backend.mails(email)).filter(({ kind }) => kind === "document-share").length;
    };
    expect(await mailsAfterShare()).toBe(1);
    await guest.set(guest.vspace, "preference", "allowsShareEmails", { value: false });
    expect(await mailsAfterShare()).toBe(1);
  });

  it("reach a future member by mail even when their share mails are off, since only that link lets in", async () => {
    const email = "quiet@outside.example";
    const quiet = await newcomer(email);
    await quiet.set(quiet.vspace, "preference", "allowsShareEmails", { value: false });
    // A person who isn't a member yet can't join without the token, and the next line can read it
    // only from a mail that was sent in spite of the preference.
    await people.mara.share((await people.mara.createDeck()).documentId, email, "member");
    const { workspace: joined } = await quiet.client.call("/join-by-share-token", await shareTokenFor(email));
    expect(joined).toMatchObject({ role: "member" });
  });
});

describe("notifications", () => {
  /** Gives what each person has been told of the document since the last call. */
  function inboxes(documentId: string) {
    // Lives as long as the returned function, so each call reports what is new since the one
    // before. A test must therefore ask after each step, or the news of two steps run together.
    const known = new Set<string>();
    return async () => {
      const news: Record<string, string> = {};
      for (const person of cast) {
        const fresh = (await about(documentId, people[person], "notification")).filter(([key]) => !known.has(key));
        for (const [key] of fresh) known.add(key);
        // Several new notifications would be joined with commas. A single kind in an expectation
        // thus also says that there was exactly one, and a person who is missing from it was told
        // nothing.
        if (fresh.length > 0) news[person] = fresh.map(([, { customAttributes }]) => customAttributes.type).join();
      }
      return news;
    };
  }

  it("go to each person concerned once, of the first kind that fits, and never to who acted", async () => {
    const { mara, tomas, mira, jonas, leyla } = people;
    const { documentId, direntId } = await mara.createDeck();
    const news = inboxes(documentId);
    const keyspace = ["document", documentId] as const;
    const comment = ({ editorId }: Writer, message: string, parentId?: string) => ({
      documentId,
      editorId,
      slideId,
      message,
      parentId,
      createdAt: 1,
      updatedAt: 1,
    });
    const rootId = randomUUID();
    const following = {
      documentId,
      workspaceId: workspace[1],
      name: "",
      justification: "manual-subscription",
    } as const;
    // Leyla has no part in this document except that she follows it, so what she receives comes
    // from the subscription alone.
    await leyla.set(leyla.vspace, "subscription", randomUUID(), following);

    // Two assignments to mira in one push make a single notification, and mara, who made them,
    // gets none.
    await mara.push(documentId, [
      setOp(slideId, "assignee", mira.editorId),
      setOp(id(2000), "assignee", mira.editorId),
    ]);
    expect(await news()).toEqual({ mira: "slide-assignment" });
    // Petra has no access yet. Being mentioned must not tell her of the document, though her name
    // stays in the text.
    const stranger = `<span data-editor-id="${people.petra.editorId}">@Petra</span>`;
    const root = comment(jonas, `<p>${mention("mara")} ${mention("jonas")} ${stranger} a &lt; b</p>`);
    await jonas.set(keyspace, "comment", rootId, root);
    // The closest reason wins: mara is mentioned, mira is assigned to the slide, leyla merely
    // follows. Jonas mentioned himself and gets nothing, because he wrote the comment.
    expect(await news()).toEqual({ mara: "comment-mention", mira: "comment-root", leyla: "subscription-comments" });
    // The link leads to the very comment. In the mail's text the mention's markup is gone, while
    // the escaped `<` stays escaped and can't become a tag.
    expect((await backend.mails(demoPeople.mira.email))[0]).toMatchObject({
      kind: "comment",
      link: `${backend.url}/app/presentation/${workspace[1]}/${documentId}/${slideId}/${rootId}`,
      html: expect.stringContaining("@Petra a &lt; b"),
    });
    // Jonas wrote the comment that is answered, so the reply reaches him as such. Mara and mira
    // had closer reasons for the root comment but fit none here, and hear of it as followers, like
    // leyla.
    await tomas.set(keyspace, "comment", randomUUID(), comment(tomas, "<p>Yes</p>", rootId));
    const followed = "subscription-comments";
    expect(await news()).toEqual({ jonas: "comment-reply", mara: followed, mira: followed, leyla: followed });
    // Somebody other than its author resolves the comment, and of all who follow only that author
    // is told.
    await mira.set(keyspace, "comment", rootId, { ...root, resolved: true });
    expect(await news()).toEqual({ jonas: "comment-resolved" });
    await mira.push(documentId, [setOp(slideId, "status", "done")]);
    expect(await news()).toEqual({ mara: "marked-as-done" });
    await mira.set(keyspace, "reactions", "reactions", {
      [slideId]: { tada: [{ editorId: mira.editorId, name: "", createdAt: 1 }] },
    });
    expect(await news()).toEqual({ mara: "slide-reactions" });
    await mara.share(documentId, demoPeople.petra.email, "view");
    // Sharing again with the same person must not announce the document twice.
    await mara.share(documentId, demoPeople.petra.email, "view");
    expect(await news()).toEqual({ petra: "document-share" });
    await mara.remove(workspace, "dirent", direntId);
    const deleted = "document-deleted";
    // Tomas is told because his reply has made him a part of the conversation. Petra, who had
    // nothing but a link to view, is not, and neither is mara, who deleted it.
    expect(await news()).toEqual({ tomas: deleted, mira: deleted, jonas: deleted, leyla: deleted });
  });

  it("respect what a person has switched off or unfollowed, and let them change nothing but their marks", async () => {
    const { mara, tomas, jonas } = people;
    const { documentId } = await mara.createDeck();
    // A random value makes each push a real change, even when the same person edits twice.
    const edit = (writer: Writer) => writer.push(documentId, [setOp(id(1001), "opacity", Math.random())]);
    // The first preference stops subscriptions that arise by themselves, the second the mails
    // about assignments. The notification itself still appears and is used further down.
    for (const name of ["autoSubscriptions", "allowsAssignmentEmails"])
      await tomas.set(tomas.vspace, "preference", name, { value: false });
    // Counted beforehand, since tomas may have mails from other tests on this shared backend.
    const mails = (await backend.mails(demoPeople.tomas.email)).length;
    await mara.push(documentId, [setOp(slideId, "assignee", tomas.editorId)]);
    expect([
      await about(documentId, tomas, "subscription"),
      (await backend.mails(demoPeople.tomas.email)).length,
    ]).toEqual([[], mails]);
    const [[key, notification] = []] = await about(documentId, tomas, "notification");
    if (!key || !notification) throw new Error("No notification");
    // Writes back the whole notification with two changes. The mark `readAt` is kept, while the
    // forged title is dropped and the backend's own stays.
    await tomas.set(tomas.vspace, "notification", key, { ...notification, readAt: 5, title: "Forged" });
    expect(await about(documentId, tomas, "notification")).toEqual([[key, { ...notification, readAt: 5 }]]);

    await edit(jonas);
    const [[subscriptionId = "", subscription] = []] = await about(documentId, jonas, "subscription");
    expect(subscription).toMatchObject({ name: "Plans", justification: "document-edit" });
    await jonas.remove(jonas.vspace, "subscription", subscriptionId);
    // The first edit made jonas a follower. Once he has removed that subscription himself, a
    // further edit must not bring it back.
    await edit(jonas);
    expect(await about(documentId, jonas, "subscription")).toEqual([]);
  });
});

describe("what has ended", () => {
  it("leaves no content in a tombstone", async () => {
    const { mara } = people;
    const { documentId, direntId } = await mara.createDeck();
    const commentId = randomUUID();
    const comment = {
      documentId,
      slideId,
      editorId: mara.editorId,
      message: "<p>Secret</p>",
      createdAt: 1,
      updatedAt: 1,
    };
    await mara.set(["document", documentId], "comment", commentId, comment);
    await mara.remove(["document", documentId], "comment", commentId);
    // The removed comment can still be pulled, but just with the ids that tell where it was. The
    // exact comparison would catch a leftover message or author.
    expect((await mara.pull(["document", documentId])).objects[commentId]?.data).toEqual({ documentId, slideId });
    // The excerpt is written some time after the deck is made. Without this wait the deletion
    // could come first, and the check below would have no excerpt to look at.
    await eventually(async () => JSON.stringify(await mara.live(workspace, "excerpt"))).toContain(documentId);
    await mara.remove(workspace, "dirent", direntId);
    // `pull` rather than `live`, because the objects of interest are the ones already removed.
    // They are read as jonas, another member of the workspace.
    const left = Object.values((await people.jonas.pull(workspace)).objects).filter(({ data }) =>
      JSON.stringify(data).includes(documentId),
    );
    // Makes sure that there are tombstones to look at, as the next check would also pass on an
    // empty list.
    expect(left.length).toBeGreaterThan(1);
    expect(JSON.stringify(left)).not.toMatch(/firstSlide|Plans/);
  });

  it("isn't brought back by a guest who may only view by now", async () => {
    const { mara, petra } = people;
    const { documentId } = await mara.createDeck();
    const own = await mara.share(documentId, demoPeople.petra.email, "edit");
    const given = await petra.share(documentId, "friend@outside.example", "view");
    // The order matters: petra shares while she may edit, then loses that right, and then her link
    // is revoked. Undoing the revocation would hand out access that she could no longer give.
    await mara.client.call("/set-share-link-privilege", { ...own, privilege: "view" });
    // The editor id is replaced so that mara, not petra, revokes the link that petra made.
    await mara.client.call("/revoke-share-link", { ...given, editorId: mara.editorId });
    expect(await statusOf(petra.client.call("/unrevoke-share-link", given))).toBe(403);
  });

  it("makes no members in the name of somebody who was removed", async () => {
    const { mara } = people;
    // Bram is signed in here and isn't part of the cast, because this test removes him for good
    // and the others share the same backend.
    const bram = await Writer.signIn(backend, "bram");
    const { documentId } = await bram.createDeck();
    // Two ways to become a member, a share link and an invitation, both opened by bram before he
    // is removed.
    await bram.share(documentId, "by-link@outside.example", "member");
    await bram.client.call("/create-invitations", { editorId: bram.editorId, emails: ["invited@outside.example"] });
    await mara.client.call("/delete-editor", {
      editorId: mara.editorId,
      targetEditorId: bram.editorId,
      revokeShares: true,
    });
    // They sign up after the removal, so it is at the moment of joining that the lost authority
    // has to count.
    const [linked, invited] = [await newcomer("by-link@outside.example"), await newcomer("invited@outside.example")];
    // The link is answered without an error but yields no workspace, whereas the invitation below
    // is refused outright.
    expect(
      (await linked.client.call("/join-by-share-token", await shareTokenFor("by-link@outside.example"))).workspace,
    ).toBeUndefined();
    expect(await statusOf(invited.client.call("/join-workspace", { workspaceId: workspace[1] }))).toBe(403);
  });
});
