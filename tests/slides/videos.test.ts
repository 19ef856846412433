// Videos and clips of the real backend, in the real page.
import type { PlaybackId } from "api/ids";
import { editorRoute } from "api/rules/routes";
import { demoClip, demoVideos } from "backend/seed/videos";
import { loadMediaLibrary } from "backend/videos/decoder";
import { HOUR } from "lib/time";
import { entityMap, id } from "model/entities/fixtures";
import type { Block, ClipEntity, VideoBlock } from "model/types";
import { block, type Place } from "playground/stories/slides/samples";
import type { Locator } from "playwright-core";
import { playerAt } from "tests/presenting/support";
import { demoEditorId, demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { colorOf, film, record, recordOf, uploadVideo } from "tests/support/videos";
import { expect, test } from "vitest";

/**
 * The tests share this backend and browser, but each window has storage of its own and closes with
 * its test.
 */
const ostrel = setUpOstrel();
const wide: Place = [160, 90, 1600, 900];

/**
 * Own fields are spread last and can replace the sources, in which case the playback id no longer
 * matters. Muted is the default because browsers let silent videos start without a click.
 */
const video = (playbackId: PlaybackId, own: Partial<VideoBlock> = {}, place = wide) =>
  block("video", place, { sources: [{ type: "mux", playbackId }], muted: true, ...own });
const stageOf = ({ page }: AppWindow) => page.getByTestId("current-slide");
/**
 * Playwright refuses to evaluate when a locator matches several elements, so the given part of the
 * page must hold exactly one video.
 */
const timeOf = (within: Locator) =>
  within.locator("video").evaluate(({ currentTime }: HTMLVideoElement) => currentTime);
/**
 * The natural width is 0 until a picture has loaded, and stays 0 if it fails. This looks once
 * without waiting, so callers poll it.
 */
const loadedPictures = (images: Locator) =>
  images.evaluateAll((all: HTMLImageElement[]) =>
    all.filter(({ naturalWidth }) => naturalWidth > 0).map(({ src }) => src),
  );

/** A deck of Mara's with a slide for each list of blocks; in the player, or with a clip in the editor. */
async function show(app: AppWindow, lists: readonly (readonly Block[])[], clip?: ClipEntity): Promise<void> {
  // Blocks stand in the page in the order of their ids.
  const slides = lists.map((blocks, slide) =>
    blocks.map((child, index) => ({ ...child, id: id(1000 * (slide + 1) + index) })),
  );
  const mara = await Writer.signIn(ostrel.backend, "mara");
  // Slides are numbered from 100, and their blocks from 1000, 2000 and so on: the second block of
  // the second slide is 2001. Tests rely on this when they name a slide by its id, as the segments
  // of a clip do.
  const slideEntities = slides.map((blocks, index) => ({
    id: id(index + 100),
    kind: "slide" as const,
    children: blocks.map((child) => child.id),
    ...(clip && { clips: [clip.id] }),
  }));
  // The document entity needs the deck's id, which is known only once the deck is being made,
  // hence the function.
  const { documentId } = await mara.createDeck(workspace, {
    entities: (deckId) =>
      entityMap(
        { id: deckId, kind: "document", slides: slideEntities.map((slide) => slide.id) },
        ...slideEntities,
        ...slides.flat(),
        ...(clip ? [clip] : []),
      ),
  });
  // Resolves when the page shows, which says nothing about its videos and posters; tests poll for
  // those.
  await app.navigate(clip ? editorRoute(demoWorkspaces.vesper.workspaceId, documentId) : playerAt(documentId));
}

test("a video shows its poster and plays by its controls; a clip shows on each slide where its part begins", async () => {
  const app = await ostrel.open({ as: "tomas" });
  // The first two times go to slides 100 and 101, and every later one to 102, as the deck has just
  // three slides.
  const segments = demoClip.times.map((time, index) => ({ slideId: id(100 + Math.min(index, 2)), time }));
  const clip = {
    id: id(7),
    kind: "clip",
    segments,
    camera: demoClip.camera,
    createdAt: 1,
    editorId: demoEditorId("mara"),
  } as const;
  const speaker = () => block("clip", [1500, 60, 360, 360], { borderRadius: 1 });
  // The looping video lasts 8 seconds. Without the loop it could end before the test reaches its
  // Pause button.
  await show(app, [[video(demoVideos.viaduct.playbackId, { loop: true }), speaker()], [speaker()], [speaker()]], clip);
  const stage = stageOf(app).locator(".block.video");

  const posterTimes = async () =>
    (await loadedPictures(app.page.locator(".clip-poster"))).map((url) => new URL(url).searchParams.get("time")).sort();
  // The times are sorted as text, which puts 10 before 5. The three speaker blocks give four
  // pictures, with the start of the clip expected twice.
  await eventually(posterTimes).toEqual(["0", "0", "10", "5"]);
  await eventually(() => loadedPictures(app.page.locator(".preview-video"))).toHaveLength(1);
  await stage.getByTestId("video-play-button").waitFor();
  await stage.getByTestId("video-play-button").click();
  await eventually(() => timeOf(stage)).toBeGreaterThan(0.5);
  expect(await stage.getByTestId("video-total-time").textContent()).toBe("0:08");
  await stage.locator(".video-surface").hover();
  await stage.getByRole("button", { name: "Pause" }).click();
  // Asks the video element itself, so a button that merely changes its look is not enough.
  await eventually(() => stage.locator("video").evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
  // Console warnings count here too, unlike in the other tests of this file.
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test("what cameras and browsers write plays after its upload, upright and with its sound", async () => {
  const app = await ostrel.open({ as: "tomas" });
  // The library runs in a second page of the same context, which closes along with the window at
  // the end of the test.
  const studio = await loadMediaLibrary(await app.context.newPage());
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck();
  const files = [
    await film(studio, { container: "mov", picture: "avc", rotation: 90 }),
    // The sound outlasts the picture, as in most recordings.
    await film(studio, { container: "webm", picture: "vp8", sound: 6.4 }),
    await record(studio),
  ];
  // The library's page was opened later, and browsers may hold back drawing and playing in a tab
  // that lies behind another.
  await app.page.bringToFront();
  // The uploads run side by side, yet Promise.all keeps the order of the files. The expected sizes
  // and results below depend on that order.
  const records = await Promise.all(files.map(async (file) => recordOf(await uploadVideo(mara, documentId, file))));
  // The film with a rotation of 90 must come out as 90 by 160, its sides swapped against the other
  // two.
  expect(records.map(({ width, height }) => [width, height])).toEqual([
    [90, 160],
    [160, 90],
    [160, 90],
  ]);

  // The boxes start at 0, 640 and 1280 and are 600 wide, so 40 stays free between them and a
  // screenshot of one shows no part of its neighbour.
  await show(app, [
    records.map(({ playbackId }, index) => video(playbackId, { autoplay: true }, [index * 640, 0, 600, 600])),
  ]);
  // The count of decoded sound is Chromium's own and absent from the standard element type, hence
  // Reflect.get. It grows for muted videos as well, so it shows that there is sound without
  // playing it aloud.
  const played = () =>
    stageOf(app)
      .locator("video")
      .evaluateAll((all: HTMLVideoElement[]) =>
        all.map((element) => [
          element.ended,
          element.videoWidth,
          Reflect.get(element, "webkitAudioDecodedByteCount") > 0,
        ]),
      );
  // None of these videos loops, so ended stays true once reached. Only the first file was made
  // without sound.
  await eventually(played).toEqual([
    [true, 90, false],
    [true, 160, true],
    [true, 160, true],
  ]);
  // Taken after the end, so this is the picture that remains once the longer sound has run out.
  expect(await colorOf(await stageOf(app).locator("video").nth(1).screenshot())).toBe("blue");
  expect(app.errors).toEqual([]);
});

test("a video goes on when its token has run out while it waited", async () => {
  const app = await ostrel.open({ as: "tomas" });
  const { playbackId } = demoVideos.mara;
  // The parts after the first are held back, as those of a long video that aren't needed yet.
  let [parts, deadToken] = [0, ""];
  // The route must stand before the deck is shown, or the first requests would slip past
  // uncounted. The closing star lets the pattern match the query with the token.
  await app.page.route(`**/${playbackId}/video.mp4*`, async (route) => {
    const token = new URL(route.request().url()).searchParams.get("token") ?? "";
    parts += 1;
    // The second request marks its own token as dead and moves the page's clock half an hour
    // ahead. The token is stored before the await, so a third request arriving meanwhile already
    // finds it.
    if (parts === 2) {
      deadToken = token;
      await app.page.clock.setSystemTime(Date.now() + HOUR / 2);
    }
    // Requests 1 and 2 pass whatever their token. From the third on, the dead token gets a 403 and
    // a different one goes through.
    await (parts > 2 && token === deadToken ? route.fulfill({ status: 403 }) : route.continue());
  });
  await show(app, [[video(playbackId, { autoplay: true })]]);

  await eventually(() => timeOf(stageOf(app))).toBeGreaterThan(4.5);
  // Chromium usually logs a 403 as a console error, which the window collects, so a request sent
  // with the dead token would tend to show here.
  expect(app.errors).toEqual([]);
});

test("a stream that is refused leaves its poster, an unknown one a placeholder, and one that was cut off comes back", async () => {
  const app = await ostrel.open({ as: "tomas" });
  const { viaduct, breakfast } = demoVideos;
  // Faults are set before the deck opens, since its first requests must already meet them. The 503
  // is given for two times, so the stream can recover by trying again.
  await ostrel.backend.setFaults([
    { path: `/videos/${viaduct.playbackId}/video.mp4`, status: 403 },
    { path: `/videos/${breakfast.playbackId}.m3u8`, status: 503, times: 2 },
  ]);
  // Playwright drops this handler after one request, so only the first load is cut off.
  await app.page.route("**/jwplayer/**", (route) => route.abort(), { times: 1 });
  // These sources take the place of the mux one that the helper puts in, which is why the playback
  // id can be empty.
  const hosted = { sources: [{ type: "jwplayer", mediaId: "viaduct" }], autoplay: true, loop: true } as const;
  await show(app, [
    [
      video(viaduct.playbackId, {}, [40, 40, 900, 480]),
      video("unknown", {}, [980, 40, 900, 480]),
      video(breakfast.playbackId, { autoplay: true }, [40, 560, 900, 480]),
      video("", hosted, [980, 560, 900, 480]),
    ],
  ]);
  // The index follows the list above, because the ids rise in that order and blocks stand in the
  // page by their ids.
  const nth = (index: number) => stageOf(app).locator(".block.video").nth(index);

  // Comes first for a reason: once this video plays, the slide is surely drawn, and the missing
  // controls checked next don't just mean an empty page.
  await eventually(() => timeOf(nth(2))).toBeGreaterThan(0);
  await eventually(() => nth(0).locator(".video-controls").count()).toBe(0);
  await eventually(() => loadedPictures(nth(0).locator("img"))).toHaveLength(1);
  await eventually(() => nth(1).locator(".media-placeholder").count()).toBe(1);
  // Sends the store's event directly, without the browser ever having been offline. The abort was
  // good for one request, so a new load is not stopped by it.
  await app.dispatch(["page/back-online"]);
  await eventually(() => timeOf(nth(3))).toBeGreaterThan(0);
});

test("the catalogue plays a video and a recording without a log-in", async () => {
  // Nobody is given, so the window starts without stored tokens or cookies and opens this address
  // directly. Nothing waits for the route to show; the clicks below wait for their buttons.
  const app = await ostrel.open({ at: "/app/playbook/slide-blocks" });
  // Blocks stand in the page by their random ids, and one of the story's videos has no source.
  const playable = app.page.locator(".block.video:has(video)").first();
  // The second locator finds a recording by its test id. Both go through the same steps in turn,
  // and time that moves on proves that the media really plays.
  for (const shown of [playable, app.page.getByTestId("clip-video").first()]) {
    await shown.getByRole("button", { name: "Play" }).click();
    await eventually(() => timeOf(shown)).toBeGreaterThan(0.3);
  }
  expect(app.errors).toEqual([]);
});
