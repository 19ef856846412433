/*
 * Tests exports and the files behind them against a running backend, without an editor window.
 * Mara owns the decks and Petra is given rights and loses them again, so that each address can be
 * tried before and after a change of rights. Most tests start a job, poll it until it is no longer
 * pending, then fetch the file and read it. The backend and both writers are shared by the tests,
 * and the last test kills and restarts that backend.
 */
import { randomUUID } from "node:crypto";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { deck, html, id, textBlock } from "model/entities/fixtures";
import { wholeSlide } from "model/slide-size";
import type { DocumentId, EntityMap } from "model/types";
import sharp from "sharp";
import { bytesAt, exportedUrl, exportStatus, readPdf, startExport } from "tests/import-export/export-support";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { builtPage } from "tests/support/browser";
import { setOp, Writer, workspace } from "tests/support/documents";
import { shareInTests } from "tests/support/tries";
import { expect, it, onTestFinished } from "vitest";

/**
 * Filled by the set-up below, so these three can be used only inside tests.
 */
let backend: TestBackend;
let mara: Writer;
let petra: Writer;

shareInTests(
  async () => {
    backend = await startBackend({ webDir: builtPage() });
    [mara, petra] = await Promise.all([Writer.signIn(backend, "mara"), Writer.signIn(backend, "petra")]);
  },
  () => backend.stop(),
);

const statusAt = async (url: string) => (await fetch(url)).status;

/** Three slides with a block each, the second one skipped. */
async function threeSlides(blocks: EntityMap = {}): Promise<DocumentId> {
  // The given blocks are spread last, so one with the ID of a block in the sample deck replaces
  // it.
  const { documentId } = await mara.createDeck(workspace, { entities: (own) => ({ ...deck(3, 1, own), ...blocks }) });
  // Hidden by a push after the deck is made, so an export without skipped slides has two pages of
  // three.
  await mara.push(documentId, [setOp(id(2000), "visibility", "hidden")]);
  return documentId;
}

const imageAt = (blockId: string, url: string) =>
  ({ [blockId]: { id: blockId, kind: "block", type: "image", frame: wholeSlide, url } }) as const;

it("prints a page for each shown slide, with its font and real text, and asks no other server", async () => {
  // Each request raises the count, so a single fetch of the picture would make the final check
  // fail.
  let asked = 0;
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  const elsewhere = createServer((_, response) => response.end(String(asked++))).listen(0, "127.0.0.1");
  onTestFinished(() => void elsewhere.close());
  await new Promise((resolve) => elsewhere.on("listening", resolve));
  // `$&` would be replaced in a careless string replacement, and a closing script tag would end an
  // inline script, so this text shows whether the page is put together properly.
  const documentId = await threeSlides({
    [id(1001)]: textBlock(id(1001), { body: html("<p>$& &lt;/script&gt; Café</p>"), fontFamily: "Lobster" }),
    ...imageAt(id(3001), `http://127.0.0.1:${(elsewhere.address() as AddressInfo).port}/a.png`),
  });

  const pdf = readPdf(await bytesAt(await exportedUrl(mara, await startExport(mara, documentId))));
  expect(pdf).toMatchObject({ pageSizes: ["1440 810", "1440 810"], fonts: ["Lobster-Regular"], hasText: true });
  expect(asked).toBe(0);
});

it("gives a file only to whoever asked for it, and only while they may see what is in it", async () => {
  const documentId = await threeSlides();
  const ids = { editorId: mara.editorId, documentId };
  // Nothing is shared with Petra yet, so even the start is refused.
  expect(await statusOf(startExport(petra, documentId))).toBe(403);

  const link = await mara.share(documentId, demoPeople.petra.email, "view");
  const whole = await startExport(petra, documentId, { includeSkippedSlides: true });
  const wholeUrl = await exportedUrl(petra, whole);
  expect(readPdf(await bytesAt(wholeUrl)).pageSizes).toHaveLength(3);
  // Owning the document isn't enough: the job is Petra's, and to Mara it doesn't exist.
  expect(await statusOf(exportStatus(mara, whole))).toBe(404);
  // The replacement changes something only while the token begins with 1; an unchanged address
  // would be answered with the file.
  expect(await statusAt(wholeUrl.replace("token=1", "token=2"))).toBe(403);

  // By the public link alone, the skipped slide is no longer hers to see.
  await mara.client.call("/publish-document", ids);
  // Published first and revoked second, so Petra can see the document throughout, but from here on
  // only as the public does.
  await mara.client.call("/revoke-share-link", link);
  // The older file holds the skipped slide, so both the file and its job are now closed to her.
  expect([await statusAt(wholeUrl), await statusOf(exportStatus(petra, whole))]).toEqual([403, 403]);
  // The start is accepted; the refusal comes from the job, as the error that `exportedUrl` throws.
  const skipped = await startExport(petra, documentId, { format: "png", slide: id(2000), includeSkippedSlides: true });
  await expect(exportedUrl(petra, skipped)).rejects.toThrow("There is no such slide.");
  const publicUrl = await exportedUrl(petra, await startExport(petra, documentId, { includeSkippedSlides: true }));
  // Skipped slides were asked for, yet only the two shown ones are printed.
  expect(readPdf(await bytesAt(publicUrl)).pageSizes).toHaveLength(2);

  await mara.client.call("/unpublish-document", ids);
  expect(await statusAt(publicUrl)).toBe(403);
});

it("shows the slide of a notification as it is now, until the right is taken away", async () => {
  const documentId = await threeSlides();
  const link = await mara.share(documentId, demoPeople.petra.email, "comment");
  const [editorId, mentioned] = [mara.editorId, petra.editorId];
  const message = html(`<p><span class="mention" data-editor-id="${mentioned}">Petra</span></p>`);
  const times = { createdAt: Date.now(), updatedAt: Date.now() };
  const comment = { documentId, editorId, slideId: id(3000), message, mentions: [mentioned], ...times };
  await mara.set(["document", documentId], "comment", randomUUID(), comment);
  const notifications = Object.values(await petra.live(petra.vspace, "notification")).map(
    (each) => each.customAttributes,
  );
  // An empty address, when no notification fits, makes the first `fetch` throw.
  const url =
    notifications.find(({ document }) => document?.documentId === documentId && document.slideId)?.slidePreview ?? "";
  // Fetches the same address anew each time, so the answer follows the slide's present background.
  // Comparing red with blue is enough and leaves room for inexact colours.
  const strongestChannel = async () => {
    const { r, b } = (await sharp(await bytesAt(url)).stats()).dominant;
    return r > b ? "red" : "blue";
  };

  await mara.push(documentId, [setOp(id(3000), "backgroundColor", { r: 255, g: 0, b: 0, a: 1 })]);
  expect(await strongestChannel()).toBe("red");
  await mara.push(documentId, [setOp(id(3000), "backgroundColor", { r: 0, g: 0, b: 255, a: 1 })]);
  expect(await strongestChannel()).toBe("blue");
  // The address holds for one slide and one user; changing either gives 404, while the loss of the
  // right gives 204 below.
  expect(await statusAt(url.replace(id(3000), id(1000)))).toBe(404);
  expect(await statusAt(url.replace(petra.client.userId, mara.client.userId))).toBe(404);
  await mara.client.call("/revoke-share-link", link);
  expect(await statusAt(url)).toBe(204);
});

it("serves bundled fonts for embedding, and nothing else by that way", async () => {
  const folder = `${backend.addresses.files}/app-assets/pptx-exporter/fntdata`;
  const font = await bytesAt(`${folder}/OpenSans-boldItalic.fntdata`);
  // The second number of the header is the length of the font within, which lies at the end of the
  // file. The header is read as little-endian, the font itself as big-endian.
  const inner = font.subarray(font.length - font.readUInt32LE(4));
  const header = {
    size: font.readUInt32LE(0),
    italic: font[27],
    weight: font.readUInt32LE(28),
    inner: inner.readUInt32BE(0),
  };
  expect(header).toEqual({ size: font.length, italic: 1, weight: 700, inner: 0x00010000 });
  // The slash is encoded because `fetch` would resolve a plain `../` itself, and the server would
  // never see it.
  for (const name of ["Lobster-bold", "Unknown-regular", "..%2FOpenSans-regular"])
    expect(await statusAt(`${folder}/${name}.fntdata`)).toBe(404);
});

it("ends an export as an error when the backend is stopped in the middle", async () => {
  const jobId = await startExport(mara, await threeSlides());
  // Killed right after the start, while the job is still unfinished. After the restart it must not
  // stay pending, or whoever polls it would wait until their timeout.
  await backend.kill("SIGTERM");
  await backend.restart();
  expect(await exportStatus(mara, jobId)).toMatchObject({ status: "error" });
});
