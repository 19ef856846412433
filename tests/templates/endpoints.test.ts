/*
 * Calls the template endpoints directly, without a browser, to check who may publish or fetch a
 * template and which version others receive. One backend and the signed-in `mira` serve all the
 * tests, so each test creates documents of its own. Refusals are compared by status code: 404
 * where there is no template to be had, 403 where the person may not, 409 where the document is of
 * the wrong type.
 */
import { randomUUID } from "node:crypto";
import { startBackend, type TestBackend } from "tests/support/backend";
import { statusOf } from "tests/support/client";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { expect, test } from "vitest";

let backend: TestBackend;
let mira: Writer;

shareInTests(
  async () => {
    backend = await startBackend();
    mira = await Writer.signIn(backend, "mira");
  },
  () => backend.stop(),
);

/**
 * The promise is handed back unawaited, so a test can take the answer from it or pass it to
 * `statusOf` when a refusal is expected.
 */
const publish = ({ client, editorId }: Writer, documentId: string) =>
  client.call("/publish-template", { editorId, documentId });
const fetchAs = ({ client }: Writer, templateId: string) => client.call("/fetch-template", { templateId });

test("others get the version that was published, and nothing of a draft or of one in the trash", async () => {
  const jonas = await Writer.signIn(backend, "jonas");
  const { documentId, direntId, dirent } = await mira.createDeck(workspace, { documentType: "template" });
  expect(await statusOf(fetchAs(jonas, documentId))).toBe(404);

  await publish(mira, documentId);
  const slideId = (await fetchAs(jonas, documentId)).slides[0]?.id ?? "";
  // Both fields go into one push, but only `showSlideNumber` comes out after the next publishing;
  // `status` is held back from others even then.
  await mira.push(documentId, [setOp(slideId, "showSlideNumber", true), setOp(slideId, "status", "done")]);
  expect((await fetchAs(jonas, documentId)).slides[0]).not.toHaveProperty("showSlideNumber");

  expect(await publish(mira, documentId)).toEqual({ seqId: 2 });
  const [first] = (await fetchAs(jonas, documentId)).slides;
  expect(first?.showSlideNumber).toBe(true);
  expect(first).not.toHaveProperty("status");

  await mira.set(workspace, "dirent", direntId, { ...dirent, trashedAt: Date.now(), trashedBy: mira.editorId });
  expect(await statusOf(fetchAs(jonas, documentId))).toBe(404);
});

// Jonas can fetch a published template of this workspace in the test above, yet he may not publish
// one: reading doesn't imply publishing.
test.each([
  ["tomas", 200],
  ["jonas", 403],
  ["petra", 403],
] as const)("a member's template, published by %s: %i", async (person, status) => {
  const { documentId } = await mira.createDeck(workspace, { documentType: "template" });
  expect(await statusOf(publish(await Writer.signIn(backend, person), documentId))).toBe(status);
});

test("a presentation is no template, and a link to a template doesn't open its earlier versions", async () => {
  const presentation = await mira.createDeck();
  expect(await statusOf(publish(mira, presentation.documentId))).toBe(409);
  expect(await statusOf(fetchAs(mira, randomUUID()))).toBe(404);

  const { documentId } = await mira.createDeck(workspace, { documentType: "template" });
  await publish(mira, documentId);
  // Being allowed to view the document isn't enough for the endpoint, although the template has
  // been published.
  await mira.share(documentId, "petra@harbour.example", "view");
  expect(await statusOf(fetchAs(await Writer.signIn(backend, "petra"), documentId))).toBe(403);
});
