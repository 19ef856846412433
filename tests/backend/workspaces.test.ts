/*
 * Runs the calls for workspaces, invitations and editors' roles against a real backend and checks
 * mostly statuses. A test takes a new workspace from found, with mara as its owner. It brings
 * others in through invite, which reads the token out of the mail, and accept, which trades that
 * token for an editor; bringIn does both and then sets a role. The people are signed in once by
 * the setup, so people is empty until that has run, and a Seat adds to such a client the editor it
 * has in one workspace.
 */
import { type EditorRole, isLive, type Keyspace, type Workspace } from "api/objects";
import type { DemoPerson } from "backend/seed/cast";
import { read } from "lib/codec/transit";
import { errorData } from "lib/error";
import {
  type Client,
  demoPeople,
  demoWorkspaces,
  startBackend,
  statusOf,
  type TestBackend,
} from "tests/support/backend";
import { shareInTests } from "tests/support/tries";
import { describe, expect, test } from "vitest";

let backend: TestBackend;
const people = {} as Record<DemoPerson, Client>;

shareInTests(
  async () => {
    backend = await startBackend();
    for (const name of Object.keys(demoPeople) as DemoPerson[]) people[name] = await backend.signIn(name);
  },
  () => backend.stop(),
);

type Seat = Client & Pick<Workspace, "editorId" | "workspaceId">;

async function found(): Promise<Seat> {
  const { mara } = people;
  const { editorId, workspaceId } = await mara.call("/create-workspace", { name: "Test", userId: mara.userId });
  return { ...mara, editorId, workspaceId };
}

/**
 * The response gives only the id, and the token has to come from the mail. If nothing was created,
 * the id is an empty string, and that shows only in the call that uses it.
 */
async function invite({ call, editorId }: Seat, person: DemoPerson) {
  const { email } = demoPeople[person];
  const { created } = await call("/create-invitations", { editorId, emails: [email] });
  return { email, invitationId: created[0]?.invitationId ?? "", token: await mailedToken(email) };
}

/**
 * Takes the first mail that backend.mails gives, which has to be the latest: the test for sending
 * again expects the new token here. Cutting the address of the join page off the link leaves the
 * token. Without a mail the result is an empty string.
 */
async function mailedToken(email: string): Promise<string> {
  const [mail] = await backend.mails(email);
  return mail?.link.replace(`${backend.url}/app/workspace/join/`, "") ?? "";
}

const accept = ({ call, userId }: Client, invitationToken: string) =>
  call("/join-workspace-by-invitation", { userId, invitationToken });

/**
 * Whoever accepts comes in as a member, so a higher role needs a second call by the owner. With
 * "owner" that call hands the workspace over, and the seat passed in is an admin's afterwards.
 */
async function bringIn(owner: Seat, person: DemoPerson, memberRole: EditorRole = "member"): Promise<Seat> {
  const { editorId, workspaceId } = await accept(people[person], (await invite(owner, person)).token);
  await owner.call("/set-editor-role", { editorId: owner.editorId, targetEditorId: editorId, memberRole });
  return { ...people[person], editorId, workspaceId };
}

const roles = async ({ call, editorId }: Seat) =>
  (await call("/fetch-editors", { editorId })).editors.map(({ role }) => role);
const remove = ({ call, editorId }: Seat, target: Seat) =>
  call("/delete-editor", { editorId, targetEditorId: target.editorId, revokeShares: true });

/** The tokens in the person's inbox. */
async function offered({ call, userId, personalEditorId: editorId }: Client) {
  // Somebody who is only invited has no editor in the workspace yet, so the notifications are read
  // from their own keyspace as their personal editor. Deleted objects come along in a pull, hence
  // the isLive filter: a withdrawn notification must not count as an offer.
  const keyspace: Keyspace = ["user-vspace", userId];
  const { objects } = await call("/pull-objects", { editorId, keyspace, sinceVersion: -1 });
  return Object.values(objects).flatMap((object) =>
    isLive(object, "notification") ? [object.data.customAttributes.invitationToken] : [],
  );
}

describe("invitations", () => {
  test("the right person joins by the link in the mail, once however often they click", async () => {
    const owner = await found();
    const { token } = await invite(owner, "petra");
    // Both calls are under way at once. The second has to succeed with the same answer, and
    // members stays at 2, the owner and petra.
    const [first, second] = await Promise.all([accept(people.petra, token), accept(people.petra, token)]);
    expect(first).toMatchObject({ workspaceId: owner.workspaceId, role: "member", members: 2 });
    expect(second).toEqual(first);
    expect(await owner.call("/fetch-invitations", { editorId: owner.editorId })).toEqual([]);
  });

  test("a wrong person is told whose it is, and the link stays good", async () => {
    const { token, email } = await invite(await found(), "petra");
    // The catch turns the rejection into a value, because the body is needed as well as the
    // status.
    const { status, body } = errorData(await accept(people.noor, token).catch((error) => error));
    expect([status, read(String(body))]).toMatchObject([422, { email }]);
    expect(await statusOf(accept(people.petra, token))).toBe(200);
  });

  // The key completes the title of the test. In the third entry petra accepts first, and the
  // editorId from that answer is spread over her client to make the seat that is then removed.
  const endings: Record<string, (owner: Seat, invitation: Awaited<ReturnType<typeof invite>>) => unknown> = {
    revoked: ({ call, editorId }, { invitationId }) => call("/revoke-invitation", { editorId, invitationId }),
    // Ageing the row replaces waiting: 14 * 86400000 is 1,209,600,000 ms, or two weeks.
    expired: (_, { invitationId }) =>
      backend.sql("UPDATE invitations SET sentAt = sentAt - 14 * 86400000 WHERE invitationId = ?", invitationId),
    "used by somebody who was removed since": async (owner, { token }) =>
      remove(owner, { ...people.petra, ...(await accept(people.petra, token)) }),
    "of a deleted workspace": ({ call, editorId }) => call("/delete-workspace", { editorId }),
  };
  test.each(Object.entries(endings))("one that is %s opens no way in", async (ending, end) => {
    const owner = await found();
    const { petra } = people;
    const invitation = await invite(owner, "petra");
    // Looked up before the ending too, since its absence afterwards would prove nothing otherwise.
    expect(await offered(petra)).toContain(invitation.token);
    await end(owner, invitation);
    // The expired case changes a row by SQL, so no call has run that could withdraw the
    // notification.
    if (ending !== "expired") expect(await offered(petra)).not.toContain(invitation.token);
    const { workspaceId } = owner;
    expect(await statusOf(accept(petra, invitation.token))).toBe(404);
    // Both statuses will do, as one ending deletes the workspace itself while the others leave it
    // standing.
    expect([403, 404]).toContain(
      await statusOf(petra.call("/join-workspace", { workspaceId, invitation: invitation.invitationId })),
    );
    expect(await petra.call("/fetch-joinable-workspaces", {})).not.toContainEqual(
      expect.objectContaining({ workspaceId }),
    );
  });

  test("sending an expired one again gives a new link and ends the old one", async () => {
    const owner = await found();
    const { editorId } = owner;
    const invitation = await invite(owner, "petra");
    await endings.expired?.(owner, invitation);
    expect(await owner.call("/fetch-invitations", { editorId })).toMatchObject([{ status: "expired" }]);
    await owner.call("/resend-invitation", { editorId, email: invitation.email });
    expect(await statusOf(accept(people.petra, invitation.token))).toBe(404);
    expect(await statusOf(accept(people.petra, await mailedToken(invitation.email)))).toBe(200);
  });

  test("nobody joins by guessing, or by the id of somebody else's invitation", async () => {
    const owner = await found();
    const { invitationId, token } = await invite(owner, "petra");
    const { noor } = people;
    expect(
      await statusOf(noor.call("/join-workspace", { workspaceId: owner.workspaceId, invitation: invitationId })),
    ).toBe(403);
    // An id is refused as unknown and the loose words as malformed, hence 404 and 400. Knowing the
    // id must not replace having the mailed token.
    expect(await statusOf(accept(noor, invitationId))).toBe(404);
    expect(await statusOf(accept(noor, "not a token"))).toBe(400);
    expect(JSON.stringify(backend.sql("SELECT * FROM invitations"))).not.toContain(token);
  });

  test("each address is invited once; malformed ones come back; nobody left to invite is 409", async () => {
    const { call, editorId } = await found();
    // The first two are one address once the name is cut off and the letters are lowered, the
    // third has no domain, and the last is the owner's own. So one is created, one fails, and
    // mara's turns up in neither list.
    const emails = ["Ann <Ann@kiln.example>", "ann@kiln.example", "ann@", demoPeople.mara.email];
    expect(await call("/create-invitations", { editorId, emails })).toMatchObject({
      created: [{ email: "ann@kiln.example", status: "pending" }],
      failedEmails: ["ann@"],
    });
    expect(await statusOf(call("/create-invitations", { editorId, emails: ["ANN@kiln.example"] }))).toBe(409);
    expect(await backend.mails("ann@kiln.example")).toHaveLength(1);
  });

  test("a call takes 100 addresses and a day 500; a call beyond that sends nothing", async () => {
    const { call, editorId } = await found();
    // The batch is part of the domain, so no address repeats between batches and none is left out
    // as invited before.
    const send = (batch: number, length: number) =>
      statusOf(
        call("/create-invitations", { editorId, emails: Array.from({ length }, (_, n) => `p${n}@b${batch}.example`) }),
      );
    expect(await send(0, 101)).toBe(400);
    // Five times 99 makes 495. Six more would be 501, and are refused as a whole: even p0 gets no
    // mail. Five more make exactly 500 and pass, which also shows that the refused calls didn't
    // count.
    for (const batch of [1, 2, 3, 4, 5]) expect(await send(batch, 99)).toBe(200);
    expect(await send(6, 6)).toBe(429);
    expect(await backend.mails("p0@b6.example")).toEqual([]);
    expect(await send(6, 5)).toBe(200);
  });
});

test("somebody new finds one workspace by invitation and one by domain; a mail provider's domain opens none", async () => {
  const { noor } = people;
  const joinable = await noor.call("/fetch-joinable-workspaces", {});
  expect(joinable).toMatchObject([
    { ...demoWorkspaces.studio, invited: true },
    { ...demoWorkspaces.vesper, invited: false, membersCount: 6, ownerName: "Mara Lindqvist" },
  ]);
  await noor.call("/join-workspace", demoWorkspaces.vesper);
  expect(await noor.call("/fetch-joinable-workspaces", {})).toHaveLength(1);

  const { call, userId } = await backend.signUp("someone@gmail.com");
  const { editorId } = await call("/create-workspace", { name: "Mine", userId });
  expect(await statusOf(call("/set-workspace-discoverable-domain", { editorId, discoverableDomain: true }))).toBe(400);
});

test("who left comes back by their domain, who was removed only by invitation", async () => {
  const owner = await found();
  const { editorId, workspaceId } = owner;
  await owner.call("/set-workspace-discoverable-domain", { editorId, discoverableDomain: true });
  const { jonas } = people;
  const join = () => statusOf(jonas.call("/join-workspace", { workspaceId }));
  await join();
  await jonas.call("/leave-workspace", { editorId: jonas.personalEditorId, workspaceId });
  expect(await join()).toBe(200);
  const { editors } = await owner.call("/fetch-editors", { editorId });
  const targetEditorId = editors.find(({ email }) => email === demoPeople.jonas.email)?.editorId ?? "";
  await owner.call("/delete-editor", { editorId, targetEditorId, revokeShares: true });
  // The domain is still open, and the call is the one that worked before the removal. It works
  // again once he is invited, though it names neither the invitation nor a token.
  expect(await join()).toBe(403);
  await invite(owner, "jonas");
  expect(await join()).toBe(200);
});

describe("who may do what", () => {
  type Team = Record<"owner" | "admin" | "member" | "other", Seat>;
  // Builds an action for the table: give("admin", "other") has the actor turn the plain member
  // into an admin.
  const give = (memberRole: EditorRole, target: keyof Team) => (actor: Seat, team: Team) =>
    actor.call("/set-editor-role", { editorId: actor.editorId, targetEditorId: team[target].editorId, memberRole });
  const revokeOf = (inviter: (actor: Seat, team: Team) => Seat) => async (actor: Seat, team: Team) => {
    const { invitationId } = await invite(inviter(actor, team), "petra");
    return actor.call("/revoke-invitation", { editorId: actor.editorId, invitationId });
  };
  // The numbers are the statuses for owner, admin and member, in that order, which the loop below
  // has to keep.
  const cases: [string, number[], (actor: Seat, team: Team) => Promise<unknown>][] = [
    ["rename", [200, 200, 403], ({ call, editorId }) => call("/set-workspace-name", { editorId, name: "New" })],
    [
      "open it to a domain",
      [200, 200, 403],
      ({ call, editorId }) => call("/set-workspace-discoverable-domain", { editorId, discoverableDomain: false }),
    ],
    [
      "ask visitors for consent",
      [200, 200, 403],
      ({ call, editorId }) =>
        call("/set-workspace-presentation-analytics-consent-collection", { editorId, enabled: true }),
    ],
    ["set up single sign-on", [200, 200, 403], ({ call, editorId }) => call("/create-sso-setup-link", { editorId })],
    ["make an admin", [200, 200, 403], give("admin", "other")],
    ["make an owner", [200, 403, 403], give("owner", "other")],
    ["demote the owner", [403, 403, 403], give("member", "owner")],
    ["remove a member", [200, 200, 403], (actor, { other }) => remove(actor, other)],
    ["remove the owner", [403, 403, 403], (actor, { owner }) => remove(actor, owner)],
    ["leave", [403, 200, 200], (actor) => remove(actor, actor)],
    ["revoke an own invitation", [200, 200, 200], revokeOf((actor) => actor)],
    ["revoke another's invitation", [200, 200, 403], revokeOf((_, { other }) => other)],
    ["delete the workspace", [200, 403, 403], ({ call, editorId }) => call("/delete-workspace", { editorId })],
  ];
  test.each(cases)("%s: owner, admin, member get %j", async (_, expected, act) => {
    const statuses = [];
    for (const actor of ["owner", "admin", "member"] as const) {
      // A new team for each actor, as an action may delete the workspace or remove somebody, and
      // the next actor would then be judged by what is left.
      const owner = await found();
      const [admin, member, other] = [
        await bringIn(owner, "tomas", "admin"),
        await bringIn(owner, "mira"),
        await bringIn(owner, "jonas"),
      ];
      const team = { owner, admin, member, other };
      statuses.push(await statusOf(act(team[actor], team)));
    }
    expect(statuses).toEqual(expected);
  });

  test("an owner has no say in another workspace", async () => {
    const [here, there] = [await found(), await found()];
    const stranger = await bringIn(there, "mira");
    const { invitationId } = await invite(there, "petra");
    const { call, editorId } = here;
    // A 404, where a 403 would admit that the id exists in some other workspace.
    expect(await statusOf(remove(here, stranger))).toBe(404);
    expect(
      await statusOf(call("/set-editor-role", { editorId, targetEditorId: stranger.editorId, memberRole: "admin" })),
    ).toBe(404);
    expect(await statusOf(call("/revoke-invitation", { editorId, invitationId }))).toBe(404);
    expect(await statusOf(call("/convert-guest", { editorId, targetEditorId: stranger.editorId }))).toBe(404);
  });
});

test("handing a workspace over leaves exactly one owner", async () => {
  const owner = await found();
  await bringIn(owner, "tomas", "owner");
  expect(await roles(owner)).toEqual(["admin", "owner"]);
});

test("who leaves loses the workspace, stays as retired, and returns as the same editor without their old role", async () => {
  const owner = await found();
  const admin = await bringIn(owner, "tomas", "admin");
  const { workspaceId } = owner;
  // Unlike offered, this keeps deleted objects, since they are what the test looks for: their data
  // is still there, with a time in meta.deletedAt.
  const objects = async ({ call }: Client, editorId: string, keyspace: Keyspace) =>
    Object.values((await call("/pull-objects", { editorId, keyspace, sinceVersion: -1 })).objects);
  const gone = (data: object) => ({
    data: expect.objectContaining(data),
    meta: expect.objectContaining({ deletedAt: expect.any(Number) }),
  });

  const leave = () => admin.call("/leave-workspace", { editorId: admin.personalEditorId, workspaceId });
  // Three departures overlap, through his personal editor and through the one in the workspace.
  // Promise.all rejects as soon as one of them does, so leaving when already gone has to succeed.
  await Promise.all([leave(), remove(admin, admin), leave()]);
  expect(await statusOf(roles(admin))).toBe(403);
  expect(await objects(admin, admin.personalEditorId, ["user-vspace", admin.userId])).toContainEqual(
    gone({ workspaceId }),
  );
  expect(await objects(owner, owner.editorId, ["workspace", workspaceId])).toContainEqual(
    gone({ name: "Tomas Okafor" }),
  );

  const returned = await accept(admin, (await invite(owner, "tomas")).token);
  // The old editor is taken up again under its id, but the role starts over at member.
  expect(returned).toMatchObject({ editorId: admin.editorId, role: "member" });
});
