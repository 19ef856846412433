/*
 * Starts one backend and follows films through it: how an upload is taken or refused, what its job
 * makes of it, and who may then play the result. A browser, used only in the setup, makes three
 * films that the tests send as they are or as altered copies. An upload runs from a signed address
 * through a put to a job, whose outcome names the playback id that token requests and file
 * addresses take. The upload group runs concurrently on the shared backend, so its tests use ids
 * of their own and never stop it; the tests after it run one by one, and some kill or restart it.
 */
import { randomUUID } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { PlaybackId } from "api/ids";
import type { Backend } from "backend/context";
import { loadKeys } from "backend/keys";
import { demoVideos } from "backend/seed/videos";
import { loadMediaLibrary } from "backend/videos/decoder";
import { tokenFor } from "backend/videos/playback";
import { sampleFolder, samples } from "backend/videos/samples";
import { entityToOps } from "model/entities/core";
import { id } from "model/entities/fixtures";
import type { DocumentId } from "model/types";
import type { Browser } from "playwright-core";
import sharp from "sharp";
import { makeLink, openLink, tokensIn } from "tests/sharing/support";
import { demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { eventually, launchBrowser } from "tests/support/browser";
import { callBackend } from "tests/support/client";
import { setOp, Writer, workspace } from "tests/support/documents";
import { askForUpload, colorOf, film, outcomeOf, put, recordOf, uploadVideo, videoType } from "tests/support/videos";
import { afterAll, beforeAll, describe, expect, test } from "vitest";

type TokenType = "stream" | "animated" | "thumbnail";

let backend: TestBackend;
let browser: Browser;
let mara: Writer;
let tomas: Writer;
let petra: Writer;
let documentId: DocumentId;
/**
 * Filled once in the setup and then shared by concurrent tests, so a test that needs other bytes
 * must change a copy.
 */
let mp4: Buffer<ArrayBuffer>;
let trimmed: Buffer<ArrayBuffer>;
let soundAlone: Buffer<ArrayBuffer>;

beforeAll(async () => {
  [backend, browser] = await Promise.all([startBackend(), launchBrowser()]);
  mara = await Writer.signIn(backend, "mara");
  tomas = await Writer.signIn(backend, "tomas");
  petra = await Writer.signIn(backend, "petra");
  ({ documentId } = await mara.createDeck());
  const studio = await loadMediaLibrary(await browser.newPage());
  mp4 = await film(studio, { container: "mp4", picture: "avc", sound: true });
  trimmed = await film(studio, { container: "mp4", picture: "avc", trimmed: 2.5 });
  soundAlone = await film(studio, { container: "mp4", sound: true });
  await browser.close();
});
// The question marks matter when the setup fails halfway: whatever did start is still closed, and
// the first error isn't hidden by a second one.
afterAll(() => Promise.all([browser?.close(), backend?.stop()]).then(() => undefined));

/**
 * Without a writer the request carries no access token, which is how the tests ask as somebody who
 * isn't signed in.
 */
const askToken = (who: Writer | undefined, playbackId: PlaybackId, type: TokenType = "stream") =>
  callBackend(backend.url, who?.client.tokens.access_token, {
    path: "/mux/playback-token",
    params: { playbackId, type },
  });
/**
 * The token comes last, so it is joined with an ampersand when the path already has a query such
 * as "?time=2", and with a question mark otherwise.
 */
const address = (path: string, token: string) =>
  `${backend.addresses.files}/videos/${path}${path.includes("?") ? "&" : "?"}token=${token}`;
const leftovers = () =>
  ["incoming", "video-uploads"].flatMap((name) => readdirSync(join(backend.dataDir, "files", name)));

/**
 * Asks for a token of the same type as the picture, because a token for one form is refused for
 * another. A refusal is thrown with the text of the answer, so that a test can look for the reason
 * in it.
 */
async function picture(playbackId: PlaybackId, query = "", type: TokenType = "thumbnail"): Promise<ArrayBuffer> {
  const { token } = await askToken(mara, playbackId, type);
  const answer = await fetch(
    address(`${playbackId}/${type === "animated" ? "animated.gif" : "thumbnail.jpg"}${query}`, token),
  );
  if (!answer.ok) throw new Error(await answer.text());
  return answer.arrayBuffer();
}

describe.concurrent("an upload", () => {
  test("is pending for two seconds, and then has its record, stills at any time and an animation", async () => {
    const uploadId = randomUUID();
    const { url, jobId } = await askForUpload(mara, documentId, mp4.length, uploadId);
    const began = Date.now();
    // The elements of the array are awaited in order, so the second put meets an upload that is
    // already complete and gets 409.
    expect([await put(url, mp4), await put(url, mp4)]).toEqual([200, 409]);
    const outcome = await outcomeOf(mara, jobId);
    // The clock starts before the first put, so the wait is measured from the sending of the file
    // and not from the request for an address.
    expect(Date.now() - began).toBeGreaterThanOrEqual(2000);
    const { playbackId, assetId } = recordOf(outcome);
    expect(outcome).toEqual({
      status: "success",
      data: { videoId: assetId, uploadId },
      result: {
        assetId,
        playbackId,
        width: 160,
        height: 90,
        aspectRatio: 16 / 9,
        frameRate: 10,
        duration: expect.closeTo(6, 1),
      },
    });

    // The film is red up to second 2, lime up to 4 and blue up to its end at 6. The still at 1.99
    // is therefore red and the one at 2 already lime. Without a time the still comes from the lime
    // middle, and 600, far past the end, gives the last color instead of an error.
    const queries = ["", "?time=0", "?time=1.99", "?time=2", "?time=4.3", "?time=600"];
    const colors = await Promise.all(queries.map(async (query) => colorOf(await picture(playbackId, query))));
    expect(colors).toEqual(["lime", "red", "red", "lime", "blue", "blue"]);
    // Only the width is given; the height follows from the shape of the film, 80 × 90 / 160 = 45.
    expect(await sharp(await picture(playbackId, "?width=80")).metadata()).toMatchObject({
      format: "jpeg",
      width: 80,
      height: 45,
    });
    await expect(picture(playbackId, "?time=soon")).rejects.toThrow("time");

    const gif = await picture(playbackId, "?width=80", "animated");
    // The defaults stand in for a picture without frames: its delays would add up to 0 and fail
    // the comparison with 5000 milliseconds.
    const { format, width, pages = 1, delay = [] } = await sharp(gif).metadata();
    expect([format, width, delay.reduce((total, ms) => total + ms, 0)]).toEqual(["gif", 80, 5000]);
    // Pages count from zero, so the last one is pages - 1. The animation begins in the red part
    // and reaches the blue one, although it lasts five seconds and the film six.
    expect([
      await colorOf(gif),
      await colorOf(
        await sharp(gif, { page: pages - 1 })
          .png()
          .toBuffer(),
      ),
    ]).toEqual(["red", "blue"]);
  });

  test("of a trimmed file doesn't bring back what was cut off", async () => {
    const { playbackId, duration } = recordOf(await uploadVideo(mara, documentId, trimmed));
    // Cutting 2.5 seconds from six leaves 3.5. The new start lies in the lime part, between 2 and
    // 4, so red at time 0 would mean that the hidden beginning had come back.
    expect([duration, await colorOf(await picture(playbackId, "?time=0"))]).toEqual([3.5, "lime"]);
  });

  test("from the storage is taken once, and only from its owner", async () => {
    const assetId = randomUUID();
    const create = ({ client, editorId }: Writer) => client.call("/mux/create-job", { assetId, editorId });
    const wish = { assetId, type: videoType, size: mp4.length, filename: "film.mp4", mediaKind: "video" } as const;
    const { url } = await mara.client.call("/asset/upload-url", wish);
    // The upload address alone is not enough: until the file has been put there, a job for it
    // finds nothing.
    expect(await statusOf(create(mara))).toBe(404);
    await put(url, mp4);

    const { jobId } = await create(mara);
    // Asking again gives the same job instead of a second one. Somebody else is refused for the
    // asset with 403, and is told in the next line that the job doesn't exist.
    expect([await create(mara), await statusOf(create(tomas))]).toEqual([{ jobId }, 403]);
    expect(await statusOf(tomas.client.call("/mux/status", { editorId: tomas.editorId, jobId }))).toBe(404);
    expect(await outcomeOf(mara, jobId)).toMatchObject({ data: { uploadId: assetId } });
  });

  test("can begin again under its asset id, and is refused for good where it never could succeed", async () => {
    const assetId = randomUUID();
    const first = await askForUpload(mara, documentId, mp4.length, assetId);
    // Takes three characters out of the signature and leaves the rest of the address as it was.
    const forged = first.url.replace(/signature=.../, "signature=");
    expect([
      await put(forged, mp4),
      await put(first.url, mp4, "text/html"),
      await put(first.url, Buffer.concat([mp4, mp4])),
    ]).toEqual([403, 415, 413]);
    // None of the three refused attempts has used up the address. The next line asks again with
    // the same asset id after a complete upload, and that must work as well.
    expect(await put(first.url, mp4)).toBe(200);
    expect(await put((await askForUpload(mara, documentId, mp4.length, assetId)).url, mp4)).toBe(200);

    await mara.share(documentId, demoPeople.petra.email, "comment");
    // Tomas comes with an asset id that Mara has used, Petra may only comment on the document, and
    // the last size is one byte more than 2 GiB.
    const refused = [
      askForUpload(tomas, documentId, 1, assetId),
      askForUpload(petra, documentId, 1),
      askForUpload(mara, documentId, 2 ** 31 + 1),
    ];
    expect(await Promise.all(refused.map(statusOf))).toEqual([403, 403, 413]);
  });

  // Latin-1 maps each byte to one character and back, so nothing but the codec name changes. Both
  // names need the same length, or the sizes and offsets stored in the file would no longer fit.
  const renamed = (from: string, to: string) => Buffer.from(mp4.toString("latin1").replaceAll(from, to), "latin1");
  // Works on a copy and overwrites everything behind the four letters of the first "mdat", where
  // the media data begins. What comes before stays readable, so the file still counts as an MP4
  // and fails only when its pictures are decoded.
  const scrambled = () => Buffer.from(mp4).fill(0xa5, mp4.indexOf("mdat") + 4);
  // Each file is made by a function because this table is built while the tests are collected,
  // before the setup has filled the shared films.
  test.for([
    ["text", () => Buffer.from("Dear all, the film follows tomorrow."), /no MP4/],
    ["a playlist that names other files", () => readFileSync(join(sampleFolder("mara"), "stream.m3u8")), /no MP4/],
    ["sound alone", () => soundAlone, /no moving picture/],
    ["an unknown picture codec", () => renamed("avc1", "xyz1"), /can't be played/],
    ["an unknown sound codec", () => renamed("Opus", "xyz1"), /can't be played/],
    ["a scrambled picture", scrambled, /damaged/],
    ["half a file", () => Buffer.from(mp4.subarray(0, mp4.length - 1500)), /damaged/],
  ] as const)("of %s ends as an error", async ([, make, error], { expect }) => {
    expect(await uploadVideo(mara, documentId, make())).toEqual({
      status: "error",
      error: expect.stringMatching(error),
    });
  });
});

test("a job goes on after a crash in the middle of its work, and gives up on a file that crashes it again and again", async () => {
  const [job, fatal] = [
    await askForUpload(mara, documentId, mp4.length),
    await askForUpload(mara, documentId, mp4.length),
  ];
  await put(job.url, mp4);
  const attempts = () =>
    backend.sql<{ attempts: number }>("SELECT attempts FROM videoJobs WHERE jobId = ?", job.jobId)[0]?.attempts;
  // One attempt shows that work on the first job has begun. Killing the backend earlier would only
  // test a job that was still waiting.
  await eventually(attempts).toBe(1);
  await put(fatal.url, mp4);
  await backend.kill();
  // Stands for three earlier crashes. It is written while the backend is down, so that the count
  // is in place when the restart picks up the jobs.
  backend.sql("UPDATE videoJobs SET attempts = 3 WHERE jobId = ?", fatal.jobId);
  await backend.restart();

  expect(await colorOf(await picture(recordOf(await outcomeOf(mara, job.jobId)).playbackId))).toBe("lime");
  expect(await outcomeOf(mara, fatal.jobId)).toMatchObject({ status: "error" });
  // Looks at the folders of the whole backend, so files left by the earlier uploads would fail it
  // too. It is polled because an outcome may be visible before the last file is gone.
  await eventually(leftovers).toEqual([]);
});

test("a video plays for those who are shown it in a presentation or a library, and for nobody else", async () => {
  const { playbackId } = recordOf(await uploadVideo(mara, documentId, mp4));
  // The statuses stand in the order Mara, Tomas, Petra, nobody signed in. A refusal is 403 for
  // somebody signed in and 404 for a stranger. The steps below build on each other, so moving one
  // changes the expectations after it.
  const allowed = () => Promise.all([mara, tomas, petra, undefined].map((who) => statusOf(askToken(who, playbackId))));
  const deck = await mara.createDeck(mara.privateSpace);
  const change = (...ops: Parameters<Writer["push"]>[1]) => mara.push(deck.documentId, ops);
  const [slideId, blockId] = [id(2000), id(2001)];
  await change(setOp(blockId, "type", "video"), setOp(blockId, "sources", [{ type: "mux", playbackId }]));
  expect(await allowed()).toEqual([200, 403, 403, 404]);

  // Opens a link as a stranger and asks with the visit it was given. The second document is the
  // one the film was uploaded to; since it doesn't show the film, its link gives no right to it.
  const visitor = async (visited: DocumentId) => {
    const [visit] = await tokensIn(await openLink(backend, await makeLink(mara, visited)));
    const params = { playbackId, type: "stream", visit } as const;
    return statusOf(callBackend(backend.url, undefined, { path: "/mux/playback-token", params }));
  };
  expect([await visitor(deck.documentId), await visitor(documentId)]).toEqual([200, 404]);

  await mara.share(deck.documentId, demoPeople.petra.email, "view");
  expect(await allowed()).toEqual([200, 403, 200, 404]);
  await mara.client.call("/publish-document", { editorId: mara.editorId, documentId: deck.documentId });
  expect(await allowed()).toEqual([200, 200, 200, 200]);
  // Publishing no longer helps once the slide is hidden: Tomas and the stranger lose the video,
  // while Petra keeps it through her share.
  await change(setOp(slideId, "visibility", "hidden"));
  expect(await allowed()).toEqual([200, 403, 200, 404]);

  // Who may edit has the version history, in which the deleted block still shows.
  await mara.share(deck.documentId, demoPeople.tomas.email, "edit");
  await change(setOp(slideId, "children", []));
  expect(await allowed()).toEqual([200, 200, 403, 404]);
  // The slide is empty by now, so this clip is the only place in the current deck that names the
  // video. The deck is still published, which is why all four may play it.
  const camera = { mediaKind: "mux", playbackId, assetId: "", uploadId: "", duration: 6000 } as const;
  const clip = { id: id(7), kind: "clip", segments: [], camera, createdAt: 1, editorId: mara.editorId } as const;
  await change(...entityToOps(clip), setOp(id(1000), "clips", [clip.id]));
  expect(await allowed()).toEqual([200, 200, 200, 200]);
  // With the deck gone, its shares and its publication count for nothing, and only Mara, who
  // uploaded the film, still gets a token.
  await mara.remove(mara.privateSpace, "dirent", deck.direntId);
  expect(await allowed()).toEqual([200, 403, 403, 404]);

  const seeded = Object.values(await mara.live(workspace, "library-asset")).find(
    ({ mediaKind }) => mediaKind === "video",
  );
  if (seeded?.mediaKind !== "video") throw new Error("The library has no video.");
  const libraryId = randomUUID();
  // Copies a seeded entry and changes only the playback id, so the entry has every field a library
  // video needs. Tomas gains the video by it, Petra doesn't.
  await mara.set(workspace, "library-asset", libraryId, { ...seeded, playbackId });
  expect(await allowed()).toEqual([200, 200, 403, 404]);
  await mara.remove(workspace, "library-asset", libraryId);
  expect(await allowed()).toEqual([200, 403, 403, 404]);

  // A slide keeps the video that the library has lost.
  await mara.set(workspace, "library-asset", libraryId, { ...seeded, playbackId });
  await mara.push((await mara.createDeck(workspace)).documentId, [
    setOp(blockId, "type", "video"),
    setOp(blockId, "sources", [{ type: "mux", playbackId }]),
  ]);
  await mara.remove(workspace, "library-asset", libraryId);
  expect(await allowed()).toEqual([200, 200, 403, 404]);

  // Who has only noted its id gets nothing by putting it into a library and a presentation of their own.
  const { workspaceId, editorId } = await petra.client.call("/create-workspace", {
    name: "Own",
    userId: petra.client.userId,
  });
  // The same sign-in as before, but with the editor id from the new workspace, so that Petra
  // writes there as its owner.
  const [owner, space] = [new Writer(petra.client, editorId), ["workspace", workspaceId] as const];
  await owner.set(space, "library-asset", randomUUID(), { ...seeded, playbackId });
  await owner.push((await owner.createDeck(space)).documentId, [
    setOp(blockId, "type", "video"),
    setOp(blockId, "sources", [{ type: "mux", playbackId }]),
  ]);
  expect(await allowed()).toEqual([200, 200, 403, 404]);
});

test("a token ends with the link or the right by which it was given", async () => {
  const { playbackId } = recordOf(await uploadVideo(mara, documentId, mp4));
  const deck = { editorId: mara.editorId, documentId: (await mara.createDeck(mara.privateSpace)).documentId };
  const blockId = id(2001);
  await mara.push(deck.documentId, [
    setOp(blockId, "type", "video"),
    setOp(blockId, "sources", [{ type: "mux", playbackId }]),
  ]);
  const link = await makeLink(mara, deck.documentId);
  const [visit = ""] = await tokensIn(await openLink(backend, link));
  const share = await mara.share(deck.documentId, demoPeople.petra.email, "view");
  await mara.client.call("/publish-document", deck);
  // Three tokens for one video, each given for another reason: the publication, the visit through
  // a link, and Petra's share. They are fetched once and not renewed, so a later refusal can only
  // come from the check of the old token.
  const tokens = await Promise.all([
    askToken(undefined, playbackId),
    callBackend(backend.url, undefined, { path: "/mux/playback-token", params: { playbackId, type: "stream", visit } }),
    askToken(petra, playbackId),
  ]);
  // HEAD asks for the status without loading the film.
  const playing = () =>
    Promise.all(
      tokens.map(async ({ token }) => (await fetch(address(`${playbackId}/video.mp4`, token), { method: "HEAD" })).ok),
    );
  expect(await playing()).toEqual([true, true, true]);
  // The reasons are withdrawn one at a time, and each step may end only its own token. The
  // visitor's token outlives the publication although the deck was public when it was given.
  await mara.client.call("/unpublish-document", deck);
  expect(await playing()).toEqual([false, true, true]);
  await mara.client.call("/disable-managed-link", { editorId: mara.editorId, linkId: link.linkId });
  expect(await playing()).toEqual([false, false, true]);
  await mara.client.call("/revoke-share-link", share);
  expect(await playing()).toEqual([false, false, false]);
});

test("a token opens one video, in one form, for an hour", async () => {
  const { playbackId } = demoVideos.viaduct;
  const { token } = await askToken(mara, playbackId);
  // The token begins with its time of expiry in milliseconds, and parsing stops at the first
  // character that isn't a digit.
  const expires = Number.parseInt(token, 10);
  // Signed with the backend's own keys, so that only the time, one millisecond ago, can be the
  // reason for the refusal. The cast hides that nothing but the keys is filled in.
  const expired = tokenFor({ keys: loadKeys(backend.dataDir) } as Backend, playbackId, "stream", Date.now() - 1, {
    userId: mara.client.userId,
  });
  // One stream token opens both the playlist and the file. It fails for the still, the animation
  // and another video, and also when its time is raised by 1, because the signature no longer
  // fits.
  const cases: readonly (readonly [path: string, token: string, status: number])[] = [
    [`${playbackId}.m3u8`, token, 200],
    [`${playbackId}/video.mp4`, token, 200],
    [`${playbackId}/video.mp4`, "", 403],
    [`${playbackId}/video.mp4`, expired, 403],
    [`${playbackId}/video.mp4`, token.replace(`${expires}`, `${expires + 1}`), 403],
    [`${playbackId}/thumbnail.jpg`, token, 403],
    [`${playbackId}/animated.gif`, token, 403],
    [`${demoVideos.breakfast.playbackId}.m3u8`, token, 403],
  ];
  const statuses = await Promise.all(
    cases.map(async ([path, given]) => (await fetch(address(path, given), { method: "HEAD" })).status),
  );
  expect(statuses).toEqual(cases.map(([, , status]) => status));
  // A precision of -1 allows a difference below 10 / 2 = 5, so anything between 55 and 65 minutes
  // passes.
  expect((expires - Date.now()) / 60_000).toBeCloseTo(60, -1);
});

test("the samples' posters are there on a machine without a browser, where an upload ends as an error", async () => {
  // Nothing restarts the backend after this, so a test added below would find it without a
  // browser.
  await backend.restart({ env: { OSTREL_BROWSER: "/nowhere" } });
  for (const name of ["viaduct", "breakfast", "mara"] as const) {
    // Asks for the poster without a time and for each listed still, and expects the full size of
    // the video for all of them.
    for (const query of ["", ...samples[name].stills.map((time) => `?time=${time}`)]) {
      const { width, height, playbackId } = demoVideos[name];
      expect(await sharp(await picture(playbackId, query)).metadata()).toMatchObject({ width, height });
    }
  }
  expect(await uploadVideo(mara, documentId, mp4)).toMatchObject({ status: "error" });
});
