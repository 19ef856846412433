/*
 * Checks sharing at the backend's endpoints, without a browser: what a link or a privilege opens,
 * when that ends, and how visits are counted. The tests share one backend with Mara, who owns the
 * presentations, and Petra, who comes as a stranger or a guest. Opening a managed link yields a
 * visit token, and the token is then given along when reading or looking at slides. Tests that
 * change something make a presentation of their own, so they don't disturb each other.
 */
import { randomUUID } from "node:crypto";
import type { ManagedLink } from "api/endpoints";
import { TIMEFRAMES } from "api/rules/sharing";
import { sum } from "lib/number";
import { DAY } from "lib/time";
import type { DocumentId } from "model/types";
import { makeTalk, seasonTwo, slideId } from "tests/presenting/support";
import { look, makeLink, openLink, tokensIn } from "tests/sharing/support";
import { startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { callBackend } from "tests/support/client";
import { setOp, Writer } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { describe, expect, test } from "vitest";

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

/**
 * Without a writer the request carries no access token, so the visit alone has to open the
 * presentation.
 */
const read = (documentId: DocumentId, visit?: string, as?: Writer) =>
  callBackend(backend.url, as?.client.tokens.access_token, {
    path: "/fetch-document-snapshot",
    params: { documentId, visit },
  });
/**
 * The first token in the page that the link opens. It is undefined where the page holds none, for
 * instance when the code was refused.
 */
const tokenOf = async (link: ManagedLink, code?: string) => (await tokensIn(await openLink(backend, link, code)))[0];
const about = ({ linkId }: ManagedLink) => ({ linkId, editorId: mara.editorId });
const asking = (documentId: DocumentId) => ({ documentId, userId: mara.client.userId });
const visitsOf = (documentId: DocumentId, more = {}) =>
  mara.client.call("/presentation-analytics/fetch-external-visits", { ...asking(documentId), ...more });

describe("a managed link", () => {
  test("gives what an audience sees of its own presentation, also to a stranger who is signed in, and nothing else", async () => {
    const [documentId, other] = [await makeTalk(mara), await makeTalk(mara)];
    const token = (await tokenOf(await makeLink(mara, documentId))) ?? "";
    // Signed out and signed in as somebody without access: a session must neither widen nor narrow
    // what the visit gives.
    for (const reader of [undefined, petra]) {
      const seen = JSON.stringify(await read(documentId, token, reader));
      expect(seen).toContain("Stop 2");
      expect(seen).not.toMatch(/Breathe|Stop 3|workspaceId/);
    }
    const [slug, expires, consent, signature] = token.split(".");
    // A token has four parts joined by dots: slug, expiry, consent and signature. Moving the
    // expiry by a day or changing the consent while keeping the signature must make it worthless,
    // otherwise visitors could prolong a visit or alter what they agreed to.
    const forged = [
      `${slug}.${Number(expires) + DAY}.${consent}.${signature}`,
      `${slug}.${expires}.given.${signature}`,
      "",
    ];
    for (const visit of forged) expect(await statusOf(read(documentId, visit))).toBe(403);
    // The token is genuine here, but it belongs to another presentation of the same owner.
    expect(await statusOf(read(other, token))).toBe(403);
    // With no visit at all the answer is 404, as for something that doesn't exist, and not the 403
    // of a visit that is refused.
    expect(await statusOf(read(documentId))).toBe(404);
  });

  // Each row has a change to the link and the status that a token from before the change gets
  // afterwards: 200 means that the visit goes on, 403 that it has ended.
  test.each<[string, (link: ManagedLink) => Promise<unknown>, number]>([
    ["is renamed", (link) => mara.client.call("/update-managed-link", { ...about(link), name: "Other" }), 200],
    ["gets another code", (link) => mara.client.call("/update-managed-link", { ...about(link), accessCode: "b" }), 403],
    ["is deleted", (link) => mara.client.call("/delete-managed-link", about(link)), 403],
    [
      "is switched off and on again",
      async (link) => {
        await mara.client.call("/disable-managed-link", about(link));
        // While the link is off, even the right code finds nothing.
        expect((await openLink(backend, link, "a")).status).toBe(404);
        await mara.client.call("/enable-managed-link", about(link));
      },
      403,
    ],
  ])("that %s keeps or ends its running visits", async (_, change, status) => {
    const documentId = await makeTalk(mara);
    const link = await makeLink(mara, documentId, { accessCodeEnabled: true, accessCode: "a" });
    // Taken before the change on purpose. A token fetched afterwards would only show that the link
    // still opens, not what becomes of visitors who are already in.
    const token = await tokenOf(link, "a");
    await change(link);
    expect(await statusOf(read(documentId, token))).toBe(status);
  });

  test("keeps its code to itself, and is closed after ten wrong ones, but not after right ones", async () => {
    const link = await makeLink(mara, await makeTalk(mara), { accessCodeEnabled: true, accessCode: "sleeper-car" });
    // Without a code the page must neither give the code away nor contain a visit that gets round
    // it.
    expect(await (await openLink(backend, link)).text()).not.toMatch(/sleeper-car|visit=/);
    expect(JSON.stringify(backend.sql("SELECT * FROM managedLinks"))).not.toContain("sleeper-car");
    // Sends all codes at the same time, so the limit has to hold for requests that overlap. Which
    // of them run into it is not fixed, therefore the statuses are sorted before they are
    // compared.
    const statuses = async (codes: readonly string[]) =>
      (await Promise.all(codes.map((code) => openLink(backend, link, code)))).map(({ status }) => status).sort();
    // Eleven is one more than the ten tries allowed, so this would fail if right codes were
    // counted too. It has to come before the wrong ones, which close the link to everybody.
    expect(await statuses(Array(11).fill("sleeper-car"))).toEqual(Array(11).fill(302));
    // Twelve wrong codes give ten times 403, and the last two are turned away with 429 without
    // regard to the code.
    expect(await statuses(Array(12).fill("guess"))).toEqual([...Array(10).fill(403), 429, 429]);
    // Once closed, the link refuses the right code as well. Otherwise somebody could go on
    // guessing and still notice the hit.
    expect(await statuses(["sleeper-car"])).toEqual([429]);
  });

  test("and the visits are closed to a guest, even one who can edit", async () => {
    const documentId = await makeTalk(mara);
    const { linkId } = await makeLink(mara, documentId);
    await mara.share(documentId, "petra@harbour.example", "edit");
    const params = { documentId, linkId, editorId: petra.editorId, userId: petra.client.userId };
    // The fields of all the paths below in one object, so the same call serves for each of them.
    const all = {
      ...params,
      name: "x",
      accessCode: "",
      accessCodeEnabled: false,
      pageNumber: 1,
      public: false,
      seqId: 1,
    };
    for (const path of [
      "/fetch-managed-links",
      "/create-managed-link",
      "/update-managed-link",
      "/disable-managed-link",
      "/delete-managed-link",
      "/presentation-analytics/fetch-external-visits",
      "/presentation-analytics/fetch-internal-views",
      "/presentation-analytics/fetch-managed-links",
      "/presentation-analytics/fetch-views",
      "/presentation-analytics/fetch-managed-link-views",
      "/presentation-analytics/fetch-document-snapshot-with-seq-id",
    ] as const) {
      // The path is compared along with the status, so that a failure says which endpoint let the
      // guest in.
      expect([path, await statusOf(petra.client.call(path, all))]).toEqual([path, 403]);
    }
  });
});

describe("visits", () => {
  const slides = (...numbers: readonly number[]) => numbers.map(slideId);

  test("have slides only with tracking and, where it is asked for, consent", async () => {
    const documentId = await makeTalk(mara);
    const asks = await makeLink(mara, documentId, { consentCollection: true });
    const basic = await makeLink(mara, documentId, { consentCollection: true, advancedTracking: false });
    const asksLater = await makeLink(mara, documentId);
    // A link that asks for consent offers two tokens, first the one for agreeing and then the one
    // for declining.
    const [yes, no] = await tokensIn(await openLink(backend, asks));
    const tokens = [yes, no, await tokenOf(basic), await tokenOf(asksLater)];
    // The visit to this link began before it asked for consent, so its token can't contain any.
    // From here on it must be treated like one that was declined.
    await mara.client.call("/update-managed-link", { ...about(asksLater), consentCollection: true });
    // One at a time, as the order of the visits is checked below.
    for (const visit of tokens) await look(backend, { documentId, visit, slideIds: slides(1, 2) });
    const seen = async ({ linkId }: ManagedLink) =>
      (await visitsOf(documentId, { linkId })).visits.entries.map((one) => [
        one.tracking,
        Object.keys(one.slides).length,
      ]);
    // The newest comes first: the visitor who declined looked last and has no slides, the one who
    // agreed has both.
    expect(await seen(asks)).toEqual([
      ["basic", 0],
      ["advanced", 2],
    ]);
    for (const link of [basic, asksLater]) expect(await seen(link)).toEqual([["basic", 0]]);
  });

  test("count for whom they are, and not for a presentation that the sender can't open", async () => {
    const [documentId, other] = [await makeTalk(mara), await makeTalk(mara)];
    const visit = await tokenOf(await makeLink(mara, other));
    const everybody = async () => {
      // An anonymous visitor, Petra, Mara, and somebody with a visit to the other presentation,
      // always in this order.
      for (const who of [{}, { as: petra }, { as: mara }, { visit }])
        await look(backend, { documentId, slideIds: slides(1, 2), ...who });
      const params = { documentId, editorId: mara.editorId, pageNumber: 1, public: false };
      const { views } = await mara.client.call("/presentation-analytics/fetch-views", params);
      // A view without an address counts as public if it came by the public link. The list has the
      // newest first, so it is turned round to match the order of looking.
      return views.map((view) => view.email ?? (view.viaPublicLink && "public")).reverse();
    };
    // Before publishing, only Mara can open the presentation, so the other three leave no trace.
    expect(await everybody()).toEqual(["mara@vesper.example"]);
    await mara.client.call("/publish-document", { documentId, editorId: mara.editorId });
    // The first entry is Mara's view from the round before. The visit to the other presentation
    // isn't counted even now, when everybody may look.
    expect((await everybody()).slice(1)).toEqual(["public", "petra@harbour.example", "mara@vesper.example"]);
    // Only those who are signed in are listed by name, so the anonymous view is not among the
    // entries.
    const others = await mara.client.call("/presentation-analytics/fetch-public-views", asking(documentId));
    expect(others.entries).toMatchObject([{ name: "Petra Novak", device: "mobile", deviceDetail: "Safari" }]);
  });

  test("lie on the presentation as it was, and the chart follows its slides to where they are now", async () => {
    const documentId = await makeTalk(mara);
    const link = await makeLink(mara, documentId);
    // The third is skipped, so no visitor can have opened it.
    await look(backend, { documentId, visit: await tokenOf(link), slideIds: slides(1, 4, 3, 4) });
    await mara.push(documentId, [setOp(slideId(1), "visibility", "hidden")]);
    const { visits, slideViews } = await visitsOf(documentId, { linkId: link.linkId });
    const [visit] = visits.entries;
    // The visitor had slides 1, 2, 4 and 5, so slide 4 stands at index 2 and was opened twice. The
    // look at slide 3 is dropped, and the single open of slide 1 has the time of the visit itself.
    expect(visit).toMatchObject({
      slideCount: 4,
      slides: { 0: [visit?.time], 2: [expect.anything(), expect.anything()] },
    });
    // With slide 1 hidden, slides 2, 4 and 5 remain. The two opens of slide 4 have moved to the
    // middle bar, and those of slide 1 have no bar any more.
    expect(slideViews?.views.map(({ views }) => views)).toEqual([0, 2, 0]);
    const path = "/presentation-analytics/fetch-document-snapshot-with-seq-id";
    // The visit's seqId leads back to the deck from before the push, with slide 1 still in it.
    const { data } = await mara.client.call(path, { documentId, seqId: visit?.seqId ?? 0 });
    expect(data.entities[documentId]).toMatchObject({ slides: slides(1, 2, 4, 5) });
  });

  test("of the first start agree in lists, charts and details, page by page", async () => {
    const { links } = await mara.client.call("/presentation-analytics/fetch-managed-links", asking(seasonTwo));
    expect(links.total).toBe(3);
    // No linkId stands for the public link, which has 140 visits in this presentation.
    for (const { linkId, views } of [...links.entries, { linkId: undefined, views: 140 }]) {
      const first = await visitsOf(seasonTwo, { linkId });
      const all = [...first.visits.entries];
      // Follows the cursor until a page comes without one.
      for (let { cursor } = first.visits; cursor; ) {
        const { visits } = await visitsOf(seasonTwo, { linkId, cursor });
        all.push(...visits.entries);
        cursor = visits.cursor;
      }
      // Equal numbers of distinct ids, entries and announced visits mean that no page repeats a
      // visit or leaves one out.
      expect([new Set(all.map(({ id }) => id)).size, all.length, first.visits.total]).toEqual([views, views, views]);
      const opens = sum(all.map((visit) => Object.values(visit.slides).flat().length));
      expect(sum(first.visitsChart.data.map((point) => point.secondCount))).toBe(opens);
      if (first.slideViews) expect(sum(first.slideViews.views.map((bar) => bar.views))).toBe(opens);
      for (const timeframe of TIMEFRAMES) {
        const { data } = (await visitsOf(seasonTwo, { linkId, timeframe })).visitsChart;
        // A shorter chart has to count just those visits that began at or after its first point.
        const within = timeframe === "all-time" ? all : all.filter(({ time }) => time >= (data[0]?.date ?? 0));
        expect(sum(data.map(({ count }) => count))).toBe(within.length);
      }
    }
  });
});

test("somebody invited as a member and then lowered can't join by the invitation that came with it", async () => {
  const documentId = await makeTalk(mara);
  const email = "lena@brack.example";
  const lena = await backend.signUp(email);
  await mara.client.call("/create-invitations", { editorId: mara.editorId, emails: [email], documentId });
  const link = await mara.share(documentId, email, "member");
  await mara.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
  const invitation = (await backend.mails(email)).find(({ kind }) => kind === "workspace-invitation");
  // The token is the last but one part of the link's path.
  const invitationToken = invitation?.link.split("/").at(-2) ?? "";
  // Lowering the share has to void the invitation too, or the mail would still make her a member.
  expect(await statusOf(lena.call("/join-workspace-by-invitation", { userId: lena.userId, invitationToken }))).toBe(
    404,
  );
});

test("a guest who is lowered to viewing gets no comment any more, by pull, by id or by notification", async () => {
  const documentId = await makeTalk(mara);
  const keyspace = ["document", documentId] as const;
  const link = await mara.share(documentId, "petra@harbour.example", "comment");
  async function mention(word: string) {
    // The mention is what brings a comment into Petra's notifications, the third way by which she
    // could read it.
    const message = `<p>${word} <span class="mention" data-editor-id="${petra.editorId}">@Petra</span></p>`;
    const comment = { documentId, editorId: mara.editorId, slideId: slideId(1), message, createdAt: 1, updatedAt: 1 };
    const id = randomUUID();
    await mara.set(keyspace, "comment", id, comment);
    return id;
  }
  const objectId = await mention("Earlier");
  const before = await petra.pull(keyspace);
  // Shows that she did get the comment before, without which its absence later would prove
  // nothing.
  expect(before.objects).toHaveProperty(objectId);

  await mara.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
  await mention("Later");
  // Goes on from her earlier pull, as a window does that stayed open while she was lowered.
  const after = await petra.pull(keyspace, before);
  // Another checkpoint makes her window drop what it has stored.
  expect(after.checkpoint).not.toBe(before.checkpoint);
  expect(JSON.stringify(after)).not.toMatch(/Earlier|Later/);
  expect(await statusOf(petra.client.call("/fetch-object", { editorId: petra.editorId, keyspace, objectId }))).toBe(
    404,
  );
  const inbox = JSON.stringify(await petra.live(["user-vspace", petra.client.userId], "notification"));
  // What she was notified of while she could read comments stays in her inbox; the later mention
  // never gets there.
  expect([inbox.includes("Earlier"), inbox.includes("Later")]).toEqual([true, false]);
});
