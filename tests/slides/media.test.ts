/*
 * Checks how pictures, videos and recordings load, fail, recover and play on a page without
 * network. A test registers its answers with `serve`, shows a slide and polls the page for the
 * expected sources, placeholders or playback state. An address without an answer is aborted, which
 * is how a missing file is acted out. Answers therefore come before `show`, except where a test is
 * about recovering later.
 */
import { readFileSync } from "node:fs";
import { write } from "lib/codec/transit";
import { block, image, slide } from "playground/stories/slides/samples";
import type { Route } from "playwright-core";
import sharp from "sharp";
import { type Stage, sharedStage } from "tests/slides/stage";
import { eventually } from "tests/support/browser";
import { expect, it } from "vitest";

const open = sharedStage();

const place = [100, 100, 1200, 600] as const;
const documentId = crypto.randomUUID();
/**
 * The sized versions are asked for under `/ostrel-asset-images/`, so a pattern with
 * `ostrel-assets` answers just the stored file, while `ostrel-asset` answers both.
 */
const stored = (name: string) => `http://localhost:8078/ostrel-assets/${name}`;
/**
 * `serve` adds this header by itself to a plain answer without headers. An answer given as a
 * function, or one with headers of its own, has to bring it along.
 */
const cors = { "access-control-allow-origin": "*" };
const png = await sharp({ create: { width: 8, height: 8, channels: 3, background: "red" } })
  .png()
  .toBuffer();
/**
 * Gives `[]` at once when no picture is visible instead of waiting for one, so it can be polled
 * and can also prove absence.
 */
const shownSources = (stage: Stage) =>
  stage.page.locator("img.image:visible").evaluateAll((images) => images.map((image) => image.getAttribute("src")));

/** Answers with the picture, but only after the answer's function was called. */
async function holdBack(stage: Stage, url: RegExp): Promise<() => void> {
  // The promise runs its callback at once, so the real function is in place before this one is
  // returned. Requests that come after the release are answered without delay.
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await stage.serve(url, (route) => released.then(() => route.fulfill({ body: png, headers: cors })));
  return release;
}

it("shows a small picture until the large one is there", async () => {
  const stage = await open();
  await stage.serve(/w=500/, { body: png });
  const release = await holdBack(stage, /w=2000/);
  await stage.show(slide([image(place, { url: stored("a"), imageRatio: 1 })]), { documentId });

  expect(await shownSources(stage)).toEqual([expect.stringContaining("/ostrel-asset-images/a?w=500")]);
  release();
  await eventually(() => shownSources(stage)).toEqual([expect.stringContaining("w=2000")]);
});

it("counts a slide's pictures as settled when each has loaded or failed for good", async () => {
  const stage = await open();
  // The pattern leaves the sized address of `second-try` unanswered, so the picture has to fail
  // once and fall back to the stored file, which is then held.
  const release = await holdBack(stage, /ostrel-assets\/second-try/);
  await stage.show(slide(["second-try", "gone"].map((name) => image(place, { url: stored(name) }))), { documentId });
  // Not awaited here, because the wait in the page can end only after `release` below.
  const sizes = stage.page.evaluate(async () => {
    await window.stage.mediaSettled();
    return [...document.images].map(({ naturalWidth }) => naturalWidth);
  });

  await eventually(() => shownSources(stage)).toEqual([stored("second-try")]);
  release();
  // One picture is left, 8 px wide like `png`. An answer given too early would show a width of 0
  // for a picture still loading.
  expect(await sizes).toEqual([8]);
});

it("lets the CDN crop while presenting, and crops the stored picture itself when that fails", async () => {
  const stage = await open();
  const size = () =>
    stage.page
      .locator("img.image")
      .evaluate((shown: HTMLImageElement) => shown.naturalWidth && [shown.offsetWidth, shown.offsetHeight]);
  // A square picture that fills a frame of 1200 by 600 would be 1200 high, so the middle half is
  // cut out: from 0.25 of its height, 0.5 of it, at full width. For `b` just the stored file is
  // answered, and the uncropped 1200 by 1200 picture has to stand in the frame.
  await stage.serve(/images\/c\?.*rect=0%2C0.25%2C1%2C0.5|assets\/b$/, { body: png });

  await stage.show(slide([image(place, { url: stored("c"), imageRatio: 1 })]), { documentId, presenting: true });
  await eventually(size).toEqual([1200, 600]);
  await stage.show(slide([image(place, { url: stored("b"), imageRatio: 1 })]), { documentId, presenting: true });
  await eventually(size).toEqual([1200, 1200]);
});

it("asks for no picture of a fresh upload until it is served", async () => {
  const stage = await open();
  let served = false;
  await stage.serve(/ostrel-asset/, (route) =>
    route.fulfill(served ? { body: png, headers: cors } : { status: 404, headers: cors }),
  );
  await stage.show(slide([image(place, { url: stored("fresh"), createdAt: Date.now() })]), { documentId });

  await eventually(() => stage.requests.length).toBeGreaterThan(0);
  // The set folds repeated attempts into one address, and that must be the stored one: a sized
  // version asked for too early would add a second.
  expect([await shownSources(stage), new Set(stage.requests)]).toEqual([[], new Set([stored("fresh")])]);
  served = true;
  await eventually(() => shownSources(stage)).toHaveLength(1);
  expect((await stage.seen()).errors).toEqual([]);
});

it("tries a picture that failed again when its upload is done, and when the network is back", async () => {
  const stage = await open();
  const placeholders = () => stage.page.locator(".media-placeholder").count();
  await stage.show(slide(["late", "offline"].map((name) => image(place, { url: stored(name) }))), { documentId });
  await eventually(placeholders).toBe(2);
  await stage.serve(/ostrel-asset/, { body: png });

  // The event names one picture, so the other has to keep its placeholder until the page is back
  // online, even though its file is already being served.
  await stage.page.evaluate(() => window.stage.dispatchSync(["image/reload", "late"]));
  await eventually(placeholders).toBe(1);
  await stage.page.evaluate(() => window.stage.dispatchSync(["page/back-online"]));
  await eventually(placeholders).toBe(0);
});

it("shows an animated GIF itself where its video doesn't play", async () => {
  const stage = await open();
  // The video version is asked for with `fm=mp4` and refused, while the same pattern lets the GIF
  // itself through.
  await stage.serve(/ostrel-asset/, (route) =>
    route.fulfill(route.request().url().includes("fm=mp4") ? { status: 415 } : { body: png }),
  );
  const url = stored("moving?ostrel-gifm=true");
  await stage.show(slide([image(place, { url })]), { documentId });

  await eventually(() => shownSources(stage)).toEqual([url]);
});

it("keeps the old picture of a replaced image on the canvas until the new one has loaded", async () => {
  const stage = await open();
  await stage.serve(/old\.png/, { body: png });
  const release = await holdBack(stage, /new\.png/);
  const old = image(place, { url: "https://pictures.example/old.png" });
  const shown = slide([old]);
  await stage.show(shown, { editable: true });

  await stage.page.evaluate((next) => window.stage.show(next, { width: 1920, editable: true }), {
    ...shown,
    children: [{ ...old, url: "https://pictures.example/new.png" }],
  });
  expect(await shownSources(stage)).toEqual([old.url]);
  release();
  await eventually(() => shownSources(stage)).toEqual(["https://pictures.example/new.png"]);
  // Counts hidden pictures too, unlike `shownSources`, so the old one has to be gone and not just
  // out of sight.
  expect(await stage.page.locator("img").count()).toBe(1);
});

/** Ten minutes of silence: a video element plays it like a film, and it takes no encoder. */
function silence(): Buffer {
  // One unsigned byte per sample, where 128 is the middle and so silence: 600 s at 3000 samples a
  // second make 1,800,000 bytes.
  const [rate, samples] = [3000, Buffer.alloc(600 * 3000, 128)];
  const numbers = (...values: number[]) => Buffer.from(new Uint32Array(values).buffer);
  // WAV fields are little-endian, so two 16-bit fields fit into one number: `0x10001` is PCM with
  // one channel, `0x80001` is one byte per sample frame with 8 bits per sample. The first 16 is
  // the length of what follows in this chunk.
  const format = numbers(16, 0x10001, rate, rate, 0x80001);
  return Buffer.concat([
    Buffer.from("RIFF"),
    numbers(36 + samples.length),
    Buffer.from("WAVEfmt "),
    format,
    Buffer.from("data"),
    numbers(samples.length),
    samples,
  ]);
}

function sendRange(route: Route, file: Buffer): Promise<void> {
  // Reads just the start of the range and sends everything from there: `bytes=1000-1999` gives
  // 1000 to the end, and no header gives the whole file. Seeking relies on this, as the browser
  // asks for the part it jumps to.
  const from = Number(/\d+/.exec(route.request().headers().range ?? "")?.[0] ?? 0);
  const headers = { "accept-ranges": "bytes", "content-range": `bytes ${from}-${file.length - 1}/${file.length}` };
  return route.fulfill({ status: 206, headers, contentType: "audio/wav", body: file.subarray(from) });
}

async function openWithVideo(): Promise<Stage> {
  const stage = await open();
  const file = silence();
  await stage.serve(/film\.wav/, (route) => sendRange(route, file));
  await stage.serve(/v2\/media\/film/, {
    json: { playlist: [{ sources: [{ file: "https://videos.example/film.wav" }] }] },
  });
  return stage;
}

/**
 * `own` is spread last and so can replace the sources. Muted, because browsers may refuse to start
 * a video with sound without a click.
 */
const film = (own = {}) =>
  block("video", place, { sources: [{ type: "jwplayer", mediaId: "film" }], muted: true, ...own });
const playback = (stage: Stage) =>
  stage.page.locator("video").evaluate(({ paused, currentTime }: HTMLVideoElement) => ({ paused, currentTime }));

it("plays, pauses and seeks a video by its controls, which keep their size on a small slide", async () => {
  const stage = await openWithVideo();
  const { page } = stage;
  const control = (testId: string) => page.locator(`[data-test-id="${testId}"]`);
  // `whileHeld` runs before the button is let go, so a check can see the state in the middle of a
  // drag. A `share` above 1 pulls past the end of the track.
  async function dragTo(share: number, whileHeld: () => Promise<unknown>): Promise<void> {
    const { x = 0, y = 0, width = 0 } = (await page.locator(".video-seek-track").boundingBox()) ?? {};
    await page.mouse.move(x + 4, y + 8);
    await page.mouse.down();
    await page.mouse.move(x + width * share, y + 8);
    await whileHeld();
    await page.mouse.up();
  }
  await stage.show(slide([film()]), { width: 960 });

  expect((await control("video-play-button").boundingBox())?.width).toBe(52);
  await control("video-play-button").click();
  await eventually(() => control("video-total-time").textContent()).toBe("10:00");
  await dragTo(0.5, () => eventually(async () => (await playback(stage)).paused).toBe(true));
  // A precision of -2 allows just under 50 s either way, as a few pixels are seconds here and the
  // film plays on after the drag.
  await eventually(() => playback(stage)).toEqual({ paused: false, currentTime: expect.closeTo(300, -2) });

  await control("video-play-button").click();
  // Dragged to 1.2 of the track, the film must stop at 599, a second before its end of 600.
  await dragTo(1.2, () => eventually(() => playback(stage)).toEqual({ paused: true, currentTime: 599 }));
  await eventually(() => control("video-current-time").textContent()).toMatch(/9:59|10:00/);
  await control("video-seek-rewind").click();
  // The precision of -0.5 allows about 1.6 s either way, which covers five seconds back from 599
  // as well as from 600.
  await eventually(() => playback(stage)).toEqual({ paused: true, currentTime: expect.closeTo(594.5, -0.5) });
});

it("starts a video by itself only while its slide is in front, and without controls when asked", async () => {
  const stage = await openWithVideo();
  const shown = slide([film({ autoplay: true, chromeless: true })]);
  await stage.show(shown, { hidden: true });
  // State 4 means that enough is loaded to play, so a pause now is a decision and not a wait for
  // data.
  await eventually(() => stage.page.locator("video").evaluate((video: HTMLVideoElement) => video.readyState)).toBe(4);
  expect((await playback(stage)).paused).toBe(true);

  await stage.show(shown);
  await eventually(async () => (await playback(stage)).paused).toBe(false);
  expect(await stage.page.locator(".video-controls").count()).toBe(0);
  await stage.show(shown, { hidden: true });
  await eventually(async () => (await playback(stage)).paused).toBe(true);
});

async function serveStream(stage: Stage, address: RegExp): Promise<void> {
  const recorded = readFileSync(new URL("stage/fragments.mp4", import.meta.url));
  // An MP4 box begins with four bytes of length before its name. What comes before the first
  // `moof` box describes the tracks and becomes `head.mp4`, the rest is the one fragment of the
  // playlist.
  const firstFragment = recorded.indexOf("moof") - 4;
  const playlist = [
    "#EXTM3U",
    "#EXT-X-VERSION:7",
    "#EXT-X-TARGETDURATION:2",
    '#EXT-X-MAP:URI="head.mp4"',
    "#EXTINF:1,",
    "part.mp4",
    "#EXT-X-ENDLIST",
  ];
  const headers = { ...cors, "access-control-allow-headers": "*" };
  await stage.serve(/playback-token/, {
    headers,
    contentType: "application/transit+json",
    body: write({ token: "signed" }),
  });
  await stage.serve(address, { body: playlist.join("\n") });
  await stage.serve(/head\.mp4/, { body: recorded.subarray(0, firstFragment) });
  await stage.serve(/part\.mp4/, { body: recorded.subarray(firstFragment) });
}

it("plays a stream of the video service with its token, and shows a placeholder for one that is refused", async () => {
  const stage = await open();
  await serveStream(stage, /videos\/good\.m3u8\?token=signed$/);
  await stage.serve(/videos\/refused\.m3u8/, { status: 403 });
  const streams = ["good", "refused"].map((playbackId) =>
    block("video", place, { sources: [{ type: "mux", playbackId }], autoplay: true, muted: true }),
  );
  await stage.show(slide(streams));

  // The single `true` says two things: the good stream has moved past 0, and the refused one has
  // left no video element behind.
  await eventually(() =>
    stage.page
      .locator("video")
      .evaluateAll((videos: HTMLVideoElement[]) => videos.map(({ currentTime }) => currentTime > 0)),
  ).toEqual([true]);
  await eventually(() => stage.page.locator(".media-placeholder").count()).toBe(1);
});

it("looks a hosted video up again after a failure", async () => {
  const stage = await openWithVideo();
  // Registered last, this route goes first, and after one use the lookup falls through to the
  // answer of `openWithVideo`, whose pattern matches `film-2` as well.
  await stage.page.route(/v2\/media/, (route) => route.fulfill({ status: 503, headers: cors }), { times: 1 });
  await stage.show(slide([film({ sources: [{ type: "jwplayer", mediaId: "film-2" }] })]));
  await eventually(() => stage.consoleErrors.join()).toContain("503");

  await stage.show(slide([film({ sources: [{ type: "jwplayer", mediaId: "film-2" }] })]));
  await stage.page.locator("video").waitFor();
});

it("shows a placeholder, and no button, for a recording that can't be played", async () => {
  const stage = await open();
  const playing = { clip: { id: "clip", segments: [] }, src: "https://videos.example/gone.webm" };
  await stage.show({ ...slide([]), children: [{ ...block("clip", place, {}), playback: playing }] });

  await stage.page.locator(".media-placeholder").waitFor();
  expect(await stage.page.getByRole("button").count()).toBe(0);
});

it("shows a presentation's clip with its poster at the start, and leaves a click to the player", async () => {
  const stage = await open();
  const playbackId = "speaker";
  await stage.serve(/speaker\/thumbnail/, { body: png });
  await serveStream(stage, /speaker\.m3u8/);
  const clip = { segments: [], camera: { playbackId } };
  const shown = { ...slide([]), children: [{ ...block("clip", place, {}), clip }] };
  // The promise resolves when the player calls `onTogglePause`, so it is awaited only after the
  // click. The player is put together in the page because a function can't be passed through
  // `evaluate`.
  const toggled = stage.page.evaluate(
    (given) =>
      new Promise((onTogglePause) => {
        const player = { videoRef: { current: null }, paused: true, atStart: true, chromeless: false, onTogglePause };
        const children = given.children.map((child) => ({ ...child, player }));
        window.stage.show({ ...given, children } as never, { width: 1920 });
      }),
    shown,
  );

  await stage.page.locator("img.clip-poster").waitFor();
  await stage.page.getByRole("button", { name: "Play" }).click();
  await toggled;
  // The click was handed on and `paused` in the given player is still true, so the video itself
  // mustn't have started.
  expect(await playback(stage)).toMatchObject({ paused: true });
});

it("opens a recording at its start time and plays it on a click", async () => {
  const stage = await openWithVideo();
  const playing = {
    clip: { id: "clip", segments: [] },
    src: "https://videos.example/film.wav",
    seekTo: 12_500,
    playbackRate: 2,
  };
  await stage.show({ ...slide([]), children: [{ ...block("clip", place, {}), playback: playing }] });
  // `seekTo` is in milliseconds and `currentTime` in seconds: 12,500 becomes 12.5.
  await eventually(() => playback(stage)).toEqual({ paused: true, currentTime: 12.5 });

  await stage.page.getByRole("button", { name: "Play" }).click();
  expect(
    await stage.page.locator("video").evaluate(({ paused, playbackRate }: HTMLVideoElement) => [paused, playbackRate]),
  ).toEqual([false, 2]);
});
