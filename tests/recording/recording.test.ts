/*
 * These tests record takes in the studio with the browser's fake camera and microphone, and follow
 * them until they lie as clips on their slides or are given up. A take is recorded, stopped, kept
 * and uploaded, and the tests break in at each of these stages: with failing uploads, lost rights,
 * a deleted slide, a closed window or a device that goes away. What was saved is often checked
 * through a colleague's editor or a snapshot, not through the page that recorded. Uploads fail by
 * faults set on the shared backend, which must be set before the take stops.
 */
import type { Keyspace } from "api/objects";
import { clipSegment } from "app/media/clip/core";
import type { ClipEntity } from "model/types";
import { text } from "playground/stories/slides/samples";
import type { Page } from "playwright-core";
import { atHostedPage, changeTokens } from "tests/app/fixtures";
import { createDeck, openEditor } from "tests/editor/support";
import { button, playerAt } from "tests/presenting/support";
import {
  clipsOf,
  enterStudio,
  liveTracks,
  onStage,
  openDeck,
  setUpStudio,
  speak,
  startRecording,
  studioOf,
} from "tests/recording/support";
import { demoPeople } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { workspace } from "tests/support/documents";
import { afterEach, expect, test } from "vitest";

const ostrel = setUpStudio();
// The backend is shared by the tests here, so a fault left by one that failed halfway would break
// the next.
afterEach(() => ostrel.backend.setFaults([]));

/**
 * Lists databases, not the takes in them. An empty list therefore means that the whole database is
 * gone, not just emptied.
 */
const storedTakes = (page: Page) =>
  page.evaluate(async () => (await indexedDB.databases()).filter(({ name }) => name?.includes("take")));

/**
 * Ends with the take stopped but not yet kept, so that the caller decides what happens to it.
 * Uploading may have begun by then.
 */
async function recordOneSlide(page: Page): Promise<void> {
  await enterStudio(page);
  await startRecording(page);
  await speak(page, 2);
  await button(page, "Stop").click();
  await button(page, "Keep recording").waitFor();
}

test("a take over three slides, with a pause in it, plays for a colleague in step with the slides", async () => {
  const mira = await openDeck(ostrel, 4);
  const { page, deck } = mira;
  const jonas = await openEditor(ostrel, deck, "jonas");
  await enterStudio(page);
  await startRecording(page);
  await speak(page, 2);
  await page.keyboard.press("ArrowRight");
  await onStage(page, "Stop 2");
  // Were the second click taken as "go on", the studio wouldn't stay on "Paused".
  await button(page, "Pause").dblclick();
  await studioOf(page).getByText("Paused").waitFor();
  // Neither way leads off the slide now, and the time that passes isn't in the take.
  for (const key of ["ArrowRight", "ArrowLeft"]) await page.keyboard.press(key, { delay: 1500 });
  await page.keyboard.press("Space");
  await speak(page, 2);
  await page.keyboard.press("ArrowLeft");
  await button(page, "Next slide").click();
  await speak(page, 2);
  await page.keyboard.press("Enter");

  await button(page, "Keep recording").waitFor();
  // The take is now looked through from its start. Playing it has to lead the stage from slide 1
  // to slide 3 without a key, and then come to rest.
  await onStage(page, "Stop 1");
  await page.keyboard.press("Space");
  await onStage(page, "Stop 3");
  await page.locator(".time__paused").waitFor();
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Enter");
  await page.getByText("Your recording is on its slides.").waitFor();
  await onStage(page, "Stop 3");
  await page.keyboard.press("Escape");
  await eventually(() => liveTracks(page)).toBe(0);

  await eventually(async () => (await clipsOf(jonas)).length).toBe(1);
  const [clip] = (await clipsOf(jonas)) as [ClipEntity];
  // Places in the deck, counted from 0. The pause didn't split slide 2 into two segments, and
  // ArrowLeft during the recording left no second visit to slide 1. The fourth slide was never
  // reached and has none.
  expect(clip.segments.map(({ slideId }) => deck.slideIds.indexOf(slideId))).toEqual([0, 1, 2, 2]);
  await jonas.app.navigate(playerAt(deck.documentId, deck.slideIds[1]));
  const played = () =>
    jonas.page.locator("video[data-test-id=clip-video]").evaluate((video: HTMLVideoElement) => ({
      time: video.currentTime * 1000,
      length: video.duration * 1000,
    }));
  // In milliseconds, like played, which turns the video's seconds into them. Opened at slide 2,
  // the video has to start there and not at 0; the 1 ms less allows for rounding.
  const second = clipSegment(clip, deck.slideIds[1] ?? "")?.start ?? 0;
  await eventually(async () => (await played()).time).toBeGreaterThanOrEqual(second - 1);
  // A video takes the place to start from before it knows its length.
  await eventually(async () => Math.abs((await played()).length - clip.camera.duration)).toBeLessThan(1500);
  // The page itself looks out for the slide, which shows for two seconds only.
  const onThird = jonas.page.waitForFunction(() => {
    const video = document.querySelector<HTMLVideoElement>("video[data-test-id=clip-video]");
    const slide = document.querySelector("[data-test-id=current-slide]");
    // With undefined the browser asks again, so the result is taken at a moment when slide 3 is
    // showing.
    if (!video || slide?.textContent !== "Stop 3") return undefined;
    // The count of decoded audio bytes is Chromium's own property and unknown to TypeScript, hence
    // Reflect.get. Above 0, it shows that the video really carries sound.
    return { width: video.videoWidth, sound: Reflect.get(video, "webkitAudioDecodedByteCount") > 0 };
  });
  // The wait for slide 3 is already running when this click starts the video, so the short showing
  // can't be missed.
  await jonas.page.locator(".clip-video-overlay.paused").click();
  expect(await (await onThird).jsonValue()).toEqual({ width: 1280, sound: true });

  // Pressed once in the recording editor: putting the take on its three slides has to be a single
  // step to undo.
  await page.keyboard.press("Control+z");
  await eventually(() => clipsOf(jonas)).toEqual([]);
  expect([...mira.app.errors, ...jonas.app.errors]).toEqual([]);
});

test("on a first visit Enter starts the recording once the keys have chosen a microphone", async () => {
  const { page } = await openDeck(ostrel, 1);
  // By keys alone, so enterStudio, which clicks, is of no use here.
  await page.getByTestId("title-bar-record-btn").press("Enter");
  await page.locator(".popover-item[aria-current]").waitFor();
  for (const key of ["ArrowDown", "Enter"]) await page.keyboard.press(key);
  // Until the list has closed, Enter would still go to it and not to the button that starts the
  // recording.
  await eventually(() => page.locator(".popover").count()).toBe(0);
  await page.keyboard.press("Enter");
  await button(page, "Stop").waitFor();
});

test("a recording ends when a colleague deletes its slide, and doesn't go on over the next one", async () => {
  const mira = await openDeck(ostrel, 3);
  const { page, deck } = mira;
  const jonas = await openEditor(ostrel, deck, "jonas");
  await enterStudio(page);
  await startRecording(page);
  await speak(page, 2);
  // The slide goes while it is being recorded. The take up to then can be kept, but has no slide
  // to lie on until the deletion is undone.
  await jonas.app.dispatch(["slides/delete-confirmed", deck.slideIds.slice(0, 1)]);
  await page.getByText("This slide was deleted").waitFor();
  await button(page, "Keep recording").click();
  await page.getByText("Your recording is kept, and comes back with it.").waitFor();
  await onStage(page, "Stop 2");
  await jonas.page.keyboard.press("Control+z");
  await jonas.page.locator("#read-layer .editable-clip").waitFor();
  const { entities } = (await deck.writer.snapshot(deck.documentId)).data;
  // The snapshot comes from the server. Only slide 1 may hold clips: had the recording run on,
  // slide 2 would have some as well.
  expect(deck.slideIds.filter((id) => Reflect.has(entities[id] ?? {}, "clips"))).toEqual([deck.slideIds[0]]);
  expect([...mira.app.errors, ...jonas.app.errors]).toEqual([]);
});

test("a kept take outlives the studio, the network and the window, and finds its closed presentation", async () => {
  const mira = await openDeck(ostrel, 1);
  const { page, app, deck } = mira;
  // Set before recording, as the upload doesn't wait for "Keep recording". The 503 holds the take
  // back until the page has been left.
  await ostrel.backend.setFaults([{ path: "/mux/upload-url", status: 503 }]);
  await recordOneSlide(page);
  await button(page, "Keep recording").click();
  await page.getByTestId("clip-select").getByText("Uploading").waitFor();
  await button(page, "Close the studio").click();
  await page.getByText("still uploading").waitFor();

  await app.goto("/app");
  await app.ready();
  // Lifted only when the app has started anew, away from the presentation. What is uploaded now
  // must come from the browser's storage, as the earlier page's memory is gone.
  await ostrel.backend.setFaults([]);
  await page.getByText("Your recording is on its slides.").waitFor();
  const jonas = await openEditor(ostrel, deck, "jonas");
  await jonas.page.locator("#read-layer .editable-clip").waitFor();
  // Once the take is on its slide, nothing of it may stay behind on the device.
  await eventually(() => storedTakes(page)).toEqual([]);
});

test("a kept take outlives its session, and the next person is asked before it is deleted", async () => {
  const mira = await openDeck(ostrel, 1);
  const { page, app } = mira;
  await ostrel.backend.setFaults([{ path: "/mux/upload-url", status: 503 }]);
  await recordOneSlide(page);
  await button(page, "Keep recording").click();
  // The take has to be in storage before the session ends, since the reload below drops whatever
  // was only in memory.
  await eventually(() => storedTakes(page)).toHaveLength(1);
  // A session that has run out and can't be renewed, so the reload ends at the sign-in page.
  await changeTokens(app, { refreshToken: "revoked", expiresAt: 1 });
  await page.reload();
  await atHostedPage(app);
  await ostrel.backend.setFaults([]);

  // Petra signs in where Mira's take still lies. She is offered the way back to the other account,
  // and once Mira is in, the take is uploaded.
  await page.locator(`[data-email="${demoPeople.petra.email}"]`).click();
  await button(page, "Use the other account").click();
  await app.signIn("mira");
  await page.getByText("Your recording is on its slides.").waitFor();
});

test("a double click doesn't reach the next step's button, and quick presses on play come to rest", async () => {
  const { page } = await openDeck(ostrel, 1);
  await enterStudio(page);
  await button(page, "Start recording").dblclick();
  // The second click falls where the next step may already have put its own button. That the
  // recording runs on shows that it wasn't pressed.
  await page.locator(".recording-started").waitFor();
  await speak(page, 2);
  await button(page, "Stop").click();
  await button(page, "Keep recording").waitFor();

  const plays = await page.locator(".playback-bar .button").evaluate(async (toggle: HTMLElement) => {
    let count = 0;
    document.querySelector("#narrative-video")?.addEventListener("play", () => count++);
    // Both before the video has told of the first.
    for (const _ of ["play", "pause"]) await Promise.resolve(toggle.click());
    // Ten frames give a late "play" event time to arrive. Two quick clicks must leave one such
    // event, not a player that keeps switching between playing and pausing.
    for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame);
    return count;
  });
  expect(plays).toBe(1);
});

test("a take goes on when the right to edit is taken away, and is saved once it is back", async () => {
  const deck = await createDeck(ostrel, [text("headline-big", [200, 200, 1400, 200], "Stop 1")]);
  const share = await deck.writer.share(deck.documentId, demoPeople.petra.email, "edit");
  // Changes what the same share link allows, while Petra's editor stays open.
  const allow = (privilege: "comment" | "edit") =>
    deck.writer.client.call("/set-share-link-privilege", { ...share, privilege });
  const { page, app } = await openEditor(ostrel, deck, "petra");
  await enterStudio(page);
  await startRecording(page);
  await allow("comment");
  // Only once her editor knows that it may not write does the take go on, so the stop surely meets
  // a presentation that is read-only.
  await eventually(() => app.sub("document/read-only")).toBe(true);
  await speak(page, 2);
  await button(page, "Stop").click();
  await page.getByText("A recording couldn’t be saved.").waitFor();
  await button(page, "Keep recording").click();
  await allow("edit");
  // Trying again makes sense only when the editor can write again, which the edit layer shows.
  await page.locator("#edit-layer").waitFor();
  await button(page, "Try again").click();
  await page.getByText("Your recording is on its slides.").waitFor();
});

test("who stays with a take gets a presentation back that was taken away, or else the page that says so", async () => {
  const { deck } = await openDeck(ostrel, 1);
  const { writer, documentId } = deck;
  const { page, app } = await openEditor(ostrel, deck, "jonas");
  // Moving the presentation to the writer's private space takes it from Jonas; moving it to the
  // shared workspace gives it back.
  const moveTo = (targetKeyspace: Keyspace) =>
    writer.client.call("/move-document", { editorId: writer.editorId, documentId, targetKeyspace });
  await enterStudio(page);
  await startRecording(page);
  // First the presentation comes back and can be edited again; the second time it stays away, and
  // the take is finished without it.
  for (const isBack of [true, false]) {
    await moveTo(writer.privateSpace);
    await button(page, "Stay").click();
    // Without this wait, the check for the return could pass before the loss had been noticed at
    // all.
    await eventually(() => app.sub("document/read-only")).toBe(true);
    if (isBack) await moveTo(workspace);
    await eventually(() => app.sub("document/read-only")).toBe(!isBack);
  }
  await speak(page, 2);
  await button(page, "Stop").click();
  await button(page, "Keep recording").click();
  await page.getByText("You can’t open this presentation any more").waitFor();
  await moveTo(workspace);
  await page.locator("#edit-layer").waitFor();
  await button(page, "Try again").click();
  await page.getByText("Your recording is on its slides.").waitFor();
  expect(Object.values((await writer.snapshot(documentId)).data.entities).map(({ kind }) => kind)).toContain("clip");
});

test("a refused upload is said and not sent again, until the person asks; a clip can be taken off and deleted", async () => {
  const mira = await openDeck(ostrel, 2);
  const { page } = mira;
  // Only one request is refused. A second one sent unasked would get through, so "Not uploaded"
  // shows that the studio waits for the person.
  await ostrel.backend.setFaults([{ path: "/mux/upload-url", status: 413, times: 1 }]);
  await recordOneSlide(page);
  await page.getByText("A recording couldn’t be saved.").waitFor();
  await button(page, "Keep recording").click();
  await page.getByTestId("clip-select").getByText("Not uploaded").waitFor();
  await button(page, "Try again").click();
  await eventually(async () => (await clipsOf(mira)).length).toBe(1);

  // What lies on the slide, in order. A child that isn't a block gives false.
  const types = async () => (await mira.children()).map((child) => child.kind === "block" && child.type);
  await page.getByTestId("clip-select").click();
  await button(page, "Remove from this slide").click();
  await button(page, "Remove").click();
  await eventually(types).toEqual(["text"]);
  // Removing took the clip off the slide but didn't delete it: the list still offers it, and
  // choosing it puts it back behind the text.
  await page.getByTestId("clip-select").click();
  await page.locator(".clip-select-option .popover-item").click();
  await eventually(types).toEqual(["text", "clip"]);
  // The current slide has its clip at this point, and the event takes it off, again without
  // deleting it.
  await mira.app.dispatch(["clip/select-clip", (await mira.app.sub("editor/current-slide-id")) ?? ""]);
  await eventually(types).toEqual(["text"]);
  await page.getByTestId("clip-select").click();
  await page.getByRole("button", { name: "Delete the recording" }).click();
  await button(page, "Delete").click();
  await eventually(() => clipsOf(mira)).toEqual([]);
  await eventually(types).toEqual(["text"]);
  await button(page, "Start recording").waitFor();
});

test("closing asks while a take would be lost, and the editor hears no key meanwhile", async () => {
  const mira = await openDeck(ostrel, 2);
  const { page } = mira;
  await enterStudio(page);
  await button(page, "Start recording").click();
  // Stopped at once, there is no take to keep: the studio offers "Start recording" again, which
  // the next line needs.
  await button(page, "Stop").click();
  await startRecording(page);
  // Keys that could delete, insert or copy something in the editor. The zero undo steps at the end
  // show that it took none of them.
  for (const key of ["Delete", "t", "Control+d", "ArrowRight", "r"]) await page.keyboard.press(key);
  await onStage(page, "Stop 1");
  await page.locator(".recording-started").waitFor();

  await page.keyboard.press("Escape");
  await page.locator(".recording-paused").waitFor();
  await button(page, "Cancel").click();
  await page.locator(".recording-started").waitFor();
  // dispatchEvent returns false when a listener has cancelled the event, which is how a page makes
  // the browser ask before it closes. Nothing is really closed here.
  const browserAsks = () => page.evaluate(() => !dispatchEvent(new Event("beforeunload", { cancelable: true })));
  expect(await browserAsks()).toBe(true);
  await mira.app.dispatch(["router/navigate-to-path", `/app/dashboard/${workspace[1]}`]);
  await page.getByRole("dialog", { name: "Leave without this take?" }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog", { name: "Leave without this take?" }).waitFor({ state: "detached" });
  // The stopwatch must go on after the dialog: asking has not cost the take.
  await speak(page, 1);
  // The focus is back on the studio itself, which has no main button.
  await page.keyboard.press("Enter");
  await button(page, "Keep recording").waitFor();
  await button(page, "Close the studio").click();
  await button(page, "Discard and close").click();
  await studioOf(page).waitFor({ state: "detached" });
  // With the take discarded there is nothing left to lose, so the window may close unasked.
  expect(await browserAsks()).toBe(false);
  expect([await liveTracks(page), await mira.undoSteps(), mira.app.errors]).toEqual([0, 0, []]);
});

test("a device that is pulled out ends the take, which can be kept; a refused one is named", async () => {
  const mira = await openDeck(ostrel, 2);
  const { page } = mira;
  await enterStudio(page);
  await startRecording(page);
  await speak(page, 2);
  await page.evaluate(() => {
    // Replaced before the track ends, so that an attempt to open the devices again is refused from
    // the start.
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException("", "NotAllowedError"));
    window.tracks.at(-1)?.stop();
    // stop() ends a track without firing "ended", so the event that a pulled device would cause is
    // sent by hand.
    window.tracks.at(-1)?.dispatchEvent(new Event("ended"));
  });
  await page.getByText("A device was disconnected").waitFor();
  await button(page, "Keep recording").click();
  await eventually(async () => (await clipsOf(mira)).length).toBe(1);

  await page.keyboard.press("n");
  await page.getByText("Camera and microphone are blocked").waitFor();
  expect(await button(page, "Record a new take").isDisabled()).toBe(true);
  // The devices that weren't pulled out have to be let go as well.
  expect(await liveTracks(page)).toBe(0);
});
