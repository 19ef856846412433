/*
 * Runs the effects that call the backend about workspaces, members, invitations and moved
 * presentations, and checks what both sides hold afterwards. `run` starts effects inside the page,
 * past the buttons and menus, and `told` waits for the message that the person gets to see.
 * `Writer` and direct calls play the other people and read the backend's own records. Several
 * tests first let the backend refuse a call and then repeat it, to show that a failure leaves the
 * earlier state in place.
 */
import { randomUUID } from "node:crypto";
import type { Keyspace } from "api/objects";
import { t } from "app/services/l10n";
import { entityToOps } from "model/entities/core";
import { id } from "model/entities/fixtures";
import type { EffectMap } from "store/effects";
import { demoEditorId, demoPeople, demoWorkspaces, statusOf } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { deckRoute, type } from "tests/sync/pages";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpOstrel();
const { workspaceId } = demoWorkspaces.vesper;
const editorId = demoEditorId("mara");

afterEach(() => ostrel.backend.setFaults([]));

/**
 * `effects` is handed over as an argument because the callback runs in the browser and can't reach
 * this scope. It must therefore be plain data. Where `dev` is missing, the call does nothing and
 * reports nothing, and only the checks that follow would notice.
 */
const run = (app: AppWindow, effects: EffectMap) =>
  app.page.evaluate((sent) => window.ostrel.dev?.runEffects(sent as EffectMap), effects as unknown);
const names = async (app: AppWindow) => (await app.sub("workspaces/list")).map(({ name }) => name);
const told = (app: AppWindow, text: string) => app.page.getByText(text).waitFor();

test("a presentation moves to another workspace with its unsent changes, and stays when the copy is refused", async () => {
  const { backend } = ostrel;
  const here = await Writer.signIn(backend, "mara");
  // The same client with another editor id: a person has a separate editor in each workspace, and
  // the calls have to name the one that belongs to the keyspace.
  const there = new Writer(here.client, demoEditorId("mara", "studio"));
  const studio: Keyspace = ["workspace", demoWorkspaces.studio.workspaceId];
  const { documentId, direntId } = await here.createDeck();
  // Each entry tests a different part of the copying. The link names a slide whose id changes, the
  // assignee is an editor of the old workspace only, the status should be carried over, and the
  // font and style should come along even if no slide uses them.
  await here.push(documentId, [
    setOp(id(2001), "body", `<p><a href="#slide-${id(1000)}">Back</a></p>`),
    setOp(id(1000), "status", "in-progress"),
    setOp(id(1000), "assignee", editorId),
    ...entityToOps({ id: id(7), kind: "font", fontFamily: "Uploaded", type: "user", variants: [] }),
    ...entityToOps({ id: id(8), kind: "style", name: "Not in use" }),
  ]);
  const source = { editorId, keyspace: workspace };
  const target = { editorId: there.editorId, keyspace: studio };
  const move = { "workspace/move-document": { documentId, title: "Plans", template: false, source, target } };
  const copies = async () => Object.values(await there.live(studio, "dirent"));

  const app = await ostrel.open({ as: "mara", at: deckRoute(documentId) });
  await backend.setFaults([{ path: "/push-transaction", status: 413 }]);
  await run(app, move);
  await told(app, "The presentation wasn’t moved");
  await eventually(copies).toEqual([]);
  // The original may go only after the copy has been accepted, so a refused push must leave its
  // entry where it was.
  expect(await here.live(workspace, "dirent")).toHaveProperty(direntId);

  await app.navigate(deckRoute(documentId));
  // The delay keeps the text typed next on its way when the move starts. The copy has to contain
  // it all the same.
  await backend.setFaults([{ path: "/push-transaction", delay: 700 }]);
  await type(app, "Typed last");
  await run(app, move);
  // The entry leaves the old workspace last, so once it is gone the copy is complete and can be
  // read without polling.
  await eventually(() => here.live(workspace, "dirent")).not.toHaveProperty(direntId);
  const [copy] = await copies();
  const copyId = copy?.entryType === "document" ? copy.documentId : randomUUID();
  const { data } = await there.client.call("/fetch-document-snapshot", {
    documentId: copyId,
    editorId: there.editorId,
  });
  const deck = data.entities[copyId];
  const texts = JSON.stringify(data.entities);
  expect(texts).toContain("Typed last");
  // The link must name the first slide of the copy. If `deck` weren't a document, this would look
  // for "#slide-false" and fail, so the check can't pass by accident.
  expect(texts).toContain(`#slide-${deck?.kind === "document" && deck.slides[0]}`);
  // The old slide id may not appear anywhere, neither as a slide nor in a link.
  expect(texts).not.toContain(id(1000));
  expect(texts).toContain("in-progress");
  // The assignee is dropped, as this editor id means nothing in the other workspace.
  expect(texts).not.toContain(editorId);
  expect([data.entities[id(7)]?.kind, data.entities[id(8)]?.kind]).toEqual(["font", "style"]);
});

test("who follows a presentation hears that it was moved, and its old address leads those who may to the new one", async () => {
  const { backend } = ostrel;
  const mara = await Writer.signIn(backend, "mara");
  // Three followers for three outcomes: leyla joins the target workspace, mira gets the copy
  // shared with her later on, and tomas has no access to it.
  const [tomas, mira] = [await Writer.signIn(backend, "tomas"), await Writer.signIn(backend, "mira")];
  const { documentId } = await mara.createDeck();
  const studio = { editorId: demoEditorId("mara", "studio"), workspaceId: demoWorkspaces.studio.workspaceId };
  const leyla = await Writer.signIn(backend, "leyla");
  await mara.client.call("/create-invitations", { editorId: studio.editorId, emails: [demoPeople.leyla.email] });
  await leyla.client.call("/join-workspace", { workspaceId: studio.workspaceId });
  // Changing a slide is what makes each of them a follower here. It has to happen before the move,
  // which is when the notifications are made.
  for (const follower of [tomas, mira, leyla])
    await follower.push(documentId, [setOp(id(1000), "status", "in-progress")]);
  const app = await ostrel.open({ as: "mara" });
  const source = { editorId, keyspace: workspace };
  const target = { editorId: studio.editorId, keyspace: ["workspace", studio.workspaceId] } as const;
  await run(app, { "workspace/move-document": { documentId, title: "Plans", template: false, source, target } });
  const title = "<strong>Mara Lindqvist</strong> moved <strong>Plans</strong> to another workspace";
  const linksOf = async (follower: Writer) =>
    Object.values(await follower.live(follower.vspace, "notification"))
      .filter((notification) => notification.title === title)
      .map(({ actionUrl }) => actionUrl);
  // Tomas is told without a link, since he couldn't open the copy. Leyla's link leads into the
  // workspace she has joined.
  await eventually(() => linksOf(tomas)).toEqual([""]);
  await eventually(() => linksOf(leyla)).toEqual([expect.stringContaining(studio.workspaceId)]);

  await app.navigate(deckRoute(documentId));
  // Opening the old address changes the workspace as well as the document, so the new id is read
  // only after the change.
  await eventually(() => app.state((db) => db.workspaces.currentId)).toBe(studio.workspaceId);
  const copyId = (await app.state((db) => db.document?.id)) ?? "";
  await new Writer(mara.client, studio.editorId).share(copyId, demoPeople.mira.email, "view");
  // `String` turns the error into its text, in which the id of the copy is looked for. The new
  // address is told to mira, who may read the copy, but kept from tomas.
  const refusal = (reader: Writer) => reader.snapshot(documentId).catch(String);
  expect(await refusal(mira)).toContain(copyId);
  expect(await refusal(tomas)).not.toContain(copyId);
  const stranger = await ostrel.open({ as: "tomas", at: deckRoute(documentId) });
  await told(stranger, "It has been moved to another workspace, and isn’t shared with you there.");
});

test("a workspace that can't be left or deleted is still there, and the person is told", async () => {
  const { backend } = ostrel;
  const app = await ostrel.open({ as: "jonas" });
  const own = demoEditorId("jonas");
  // The editor who asks and the one to be removed are the same, which makes this a leaving.
  const leave = { "workspace/delete-member": { editorId: own, targetEditorId: own, workspaceId } };
  // No fault is set for this one: the backend itself refuses to let jonas delete the workspace.
  await run(app, { "workspace/delete": { editorId: own, workspaceId } });
  await told(app, "The workspace wasn’t deleted");

  await backend.setFaults(["/leave-workspace", "/delete-editor"].map((path) => ({ path, status: 503 })));
  await run(app, leave);
  await told(app, "You couldn’t leave Vesper Line");
  expect(await names(app)).toEqual(["Vesper Line"]);

  // Now only one of the two calls fails. Leaving still succeeds, so "/delete-editor" serves as the
  // other way out, and the person is told of a failure only when both are refused.
  await backend.setFaults([{ path: "/leave-workspace", status: 503 }]);
  await run(app, leave);
  await told(app, "You are no longer in Vesper Line");
  // The result is empty if the row is gone and also if `leftAt` is set, so either way of leaving
  // passes.
  await eventually(() => backend.sql("SELECT 1 FROM editors WHERE editorId = ? AND leftAt IS NULL", own)).toEqual([]);
  expect(await names(app)).toEqual([]);
});

test("members and invitations follow each change, and stay as they were last known without a network", async () => {
  const app = await ostrel.open({ as: "mara" });
  const invited = () => app.state((db) => Object.values(db.workspaces.invitations).flat());
  // `people` may be missing until the editors have been fetched, which counts as an empty list.
  const members = () => app.state((db) => Object.values(db.workspaces.people ?? {}).flatMap(({ editors }) => editors));
  const invite = (email: string) =>
    run(app, { "workspace/create-invitation": { editorId, workspaceId, email, source: "form" } });
  const fetchEditors = () => run(app, { "workspace/fetch-editors": { editorId, workspaceId } });
  const mira = demoEditorId("mira");

  await invite(demoPeople.tomas.email);
  await told(app, "is a member or has been invited already");
  await invite("new@harbour.example");
  await eventually(invited).toMatchObject([{ email: "new@harbour.example" }]);
  // The first invitation is the right one, as the check above accepts a list of exactly one.
  await run(app, {
    "workspace/revoke-invitation": { editorId, workspaceId, invitationId: (await invited())[0]?.invitationId ?? "" },
  });
  await eventually(invited).not.toContainEqual(expect.objectContaining({ email: "new@harbour.example" }));

  await fetchEditors();
  await eventually(members).toContainEqual(expect.objectContaining({ editorId: mira, role: "member" }));
  await run(app, { "workspace/set-role": { editorId, targetEditorId: mira, role: "admin" } });
  await eventually(members).toContainEqual(expect.objectContaining({ editorId: mira, role: "admin" }));

  // The request is dropped, so there is no answer at all, unlike a refusal with a status. The list
  // fetched before has to stay, marked as offline.
  await ostrel.backend.setFaults([{ path: "/fetch-editors", drop: "request" }]);
  await fetchEditors();
  await eventually(() => app.state((db) => db.workspaces.membersOffline)).toBe(true);
  expect(await members()).toContainEqual(expect.objectContaining({ editorId: mira }));
});

test("what is to follow an invitation follows only when no address was refused", async () => {
  const app = await ostrel.open({ as: "mara" });
  const eventsAfter = [["alerts/show", { type: "error", message: "What follows" }]] as const;
  await run(app, { "workspace/invite-members": { editorId, emails: ["ok@harbour.example", "no@"], eventsAfter } });
  await told(app, "No invitation went to no@");
  // `count` doesn't wait, so it is read only after the refusal is on the screen.
  expect(await app.page.getByText("What follows").count()).toBe(0);
  // Everybody is invited by now, which counts as done.
  await run(app, { "workspace/invite-members": { editorId, emails: ["ok@harbour.example"], eventsAfter } });
  await told(app, "What follows");
});

test("a workspace is made, set up and joined, and a change that fails is said", async () => {
  const { backend } = ostrel;
  const app = await ostrel.open({ as: "tomas" });
  const { userId } = await backend.signIn("tomas");
  // Without a current workspace this gives undefined, which matches nothing, so the polling goes
  // on until the new one is there.
  const current = () => app.state(({ workspaces }) => workspaces.byId[workspaces.currentId ?? ""]);
  await run(app, { "workspace/create": { userId, name: "Depot" } });
  await eventually(current).toMatchObject({ name: "Depot", role: "owner" });
  // These names hide the constants of the file: from here to the end of the test both belong to
  // "Depot" and not to the demo workspace.
  const { editorId = "", workspaceId = "" } = (await current()) ?? {};
  const settings = (name: string, on: boolean) => ({
    "workspace/set-name": { editorId, workspaceId, name },
    "workspace/set-domain": { editorId, discoverableDomain: on },
    "workspace/set-analytics-consent": { editorId, enabled: on },
  });
  const wanted = { name: "Night depot", discoverableDomains: ["vesper.example"], analyticsConsentCollection: true };
  await run(app, settings("Night depot", true));
  await eventually(current).toMatchObject(wanted);

  // The paths use longer names than the effects and messages do. The "domain" setting, for
  // example, goes to "/set-workspace-discoverable-domain".
  const refused = ["name", "discoverable-domain", "presentation-analytics-consent-collection"];
  await backend.setFaults(refused.map((name) => ({ path: `/set-workspace-${name}`, status: 403 })));
  await run(app, settings("Lost", false));
  for (const key of ["name", "domain", "analytics-consent"] as const) await told(app, t(`workspace/${key}-failed`));
  // All three values must be those from before the refused changes, whatever was shown in between.
  expect(await current()).toMatchObject(wanted);

  const colleague = await ostrel.open({ as: "mira" });
  // Nobody has invited mira. She joins by herself, after the workspace was opened to a domain
  // above.
  await run(colleague, { "workspace/join": { workspaceId, workspaceName: "Night depot", joinSource: "menu" } });
  await eventually(() => colleague.sub("workspace/current")).toMatchObject({ name: "Night depot", role: "member" });
});

test("guests are made members or lose their access, an invitation goes out again, and a presentation changes place", async () => {
  const { backend } = ostrel;
  const mara = await Writer.signIn(backend, "mara");
  const { documentId, direntId } = await mara.createDeck();
  async function newGuest(guestName: string) {
    const email = `${guestName.toLowerCase()}@outside.example`;
    // The presentation is shared with an address that has no account yet. The sign-up that follows
    // has to find this access waiting.
    await mara.share(documentId, email, "view");
    const client = await backend.signUp(email);
    const opens = () => statusOf(client.call("/fetch-document-snapshot", { documentId }));
    return { asked: { editorId, guestId: client.personalEditorId, guestName }, opens };
  }
  const [stays, goes] = [await newGuest("Ines"), await newGuest("Olaf")];
  const app = await ostrel.open({ as: "mara" });
  await run(app, { "workspace/convert-guest": stays.asked, "workspace/remove-guest": goes.asked });
  await Promise.all([told(app, "Ines is a member now"), told(app, "Olaf no longer has access to Vesper Line")]);
  expect([await stays.opens(), await goes.opens()]).toEqual([200, 403]);

  const email = "again@harbour.example";
  const { created } = await mara.client.call("/create-invitations", { editorId, emails: [email] });
  await run(app, { "workspace/resend-invitation": { editorId, email, invitationId: created[0]?.invitationId ?? "" } });
  // Two mails: one from creating the invitation, one from sending it again.
  await eventually(() => backend.mails(email)).toHaveLength(2);

  const source = { editorId, keyspace: workspace };
  const target = { editorId, keyspace: mara.privateSpace };
  const successEvent = ["alerts/show", { type: "error", message: "Moved" }] as const;
  const move = { documentId, title: "Plans", template: false, source, target, successEvent };
  await run(app, { "workspace/move-document": move });
  await told(app, "Moved");
  // The entry keeps its id on the way to the private space of the same editor, whereas the move
  // between workspaces above makes a copy.
  expect(await mara.live(mara.privateSpace, "dirent")).toHaveProperty(direntId);
});
