/*
 * Holds calls between real browser windows and checks picture, sound, screen sharing and the
 * messages about what goes wrong. What matters is read at both ends: othersMedia tells what a
 * window receives from the others, and running which devices its own page still holds open, so
 * that a light left on is noticed. The tests swap the browser's media functions for failing ones
 * where a device has to be busy, slow, refused or absent.
 */
import type { Page } from "playwright-core";
import { button, CALL_FLAGS, deckOf, dialIn, openTogether, watchMedia } from "tests/collaboration/support";
import type { Editor } from "tests/editor/support";
import { demoPeople } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel({ browserFlags: CALL_FLAGS });

const callButton = (page: Page) => page.getByTestId("live-session-button");
const said = (page: Page, text: string | RegExp) => page.locator(".toast-alert", { hasText: text }).waitFor();
/** The kinds of which a device is running. */
const running = (page: Page) =>
  page.evaluate(() => window.givenTracks.flatMap(({ kind, readyState }) => (readyState === "live" ? kind : [])).sort());
/**
 * Counts frames that were played, which goes up only if a picture really arrives; an element that
 * is merely there stays at 0.
 */
const framesOf = (page: Page, selector: string) =>
  page
    .locator(`${selector} video`)
    .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames);
/**
 * One string for each other participant, with the kinds they send joined by commas. So [] means
 * that nobody else is in the call, [""] that one person is there with everything off, and
 * ["video"] that their camera is on. speaking is taken out because it is no track.
 */
const othersMedia = ({ app }: Editor) =>
  app.state(({ call, sources }) =>
    Object.entries(call?.participants ?? {}).flatMap(([id, { speaking: _, ...tracks }]) =>
      id === sources.clientId
        ? []
        : Object.entries(tracks)
            .flatMap(([kind, track]) => (track ? kind : []))
            .join(),
    ),
  );

async function join({ page }: Editor): Promise<void> {
  await callButton(page).click();
  await page.getByTestId("start-call").click();
  await page.locator(".live-session-button.joined").waitFor();
}

it("two people follow each other, talk with sound, picture and screen, and leave with their lights out", async () => {
  const deck = await deckOf(ostrel, "One", "Two", "Three");
  const [mira, jonas] = [await openTogether(ostrel, deck, "mira"), await openTogether(ostrel, deck, "jonas")];
  // Counts from 0, so 2 is the third slide, and gives -1 while no slide of the deck is open.
  const slideOf = async ({ app }: Editor) => deck.slideIds.indexOf((await app.sub("editor/current-slide-id")) ?? "");
  const goTo = (place: number) => mira.app.dispatch(["editor/go-to-slide", deck.slideIds[place] ?? ""]);

  await button(jonas.page.locator(".connected-users"), "Mira Sato").click();
  await goTo(2);
  await eventually(() => slideOf(jonas)).toBe(2);
  // Each try moves the pointer to a new place, so there is a fresh movement to pass on whenever
  // his window is ready to show it.
  await eventually(async () => {
    await mira.moveTo([900 + Math.random() * 50, 600]);
    return jonas.page.getByTestId("live-cursor").allTextContents();
  }).toEqual(["Mira Sato"]);
  // His own hand ends it.
  await jonas.click([1000, 900]);
  await goTo(1);
  // Waits until his window knows that she has moved on. Without this, finding him still on slide 2
  // could just mean that the news hadn't come yet.
  await eventually(
    async () => Object.values(await jonas.app.sub("presence/connected-users", deck.documentId))[0]?.slideId,
  ).toBe(deck.slideIds[1]);
  expect(await slideOf(jonas)).toBe(2);
  await goTo(2);

  await join(mira);
  await button(jonas.page.locator(".live-session-hint"), "Join the call").click();
  await jonas.page.getByTestId("start-call").click();
  await said(mira.page, "Jonas Berg joined the call.");
  // Means the picture of the other person, whichever window it is used in: on Mira's page it finds
  // Jonas.
  const hers = ".live-collab-cursor.video:not(.local)";
  await eventually(() => framesOf(jonas.page, hers)).toBeGreaterThan(5);
  await eventually(() => framesOf(mira.page, hers)).toBeGreaterThan(5);
  // The made-up microphone beeps, and that is measured in what arrives.
  await jonas.page.locator(`${hers}.speaking video`).waitFor();
  expect(await jonas.page.getByTestId("participant-audio").evaluate((audio: HTMLAudioElement) => audio.paused)).toBe(
    false,
  );

  // The call's controls stand where the avatars were.
  await callButton(jonas.page).click();
  await button(jonas.page, "Follow Mira Sato").click();
  await goTo(1);
  await eventually(() => slideOf(jonas)).toBe(1);

  await mira.page.keyboard.press("m");
  await button(mira.page, "Turn camera off").click();
  // She is still a participant, only without a track. When she leaves further down, the list
  // itself becomes empty.
  await eventually(() => othersMedia(jonas)).toEqual([""]);
  // Turning off has to stop the device and not just hold back what it sends.
  expect(await running(mira.page)).toEqual([]);
  await button(mira.page, "Turn camera on").click();
  // The muted class is part of the selector because only the camera came back; the microphone is
  // off since the key press.
  await eventually(() => framesOf(jonas.page, `${hers}.muted`)).toBeGreaterThan(5);

  await callButton(mira.page).click();
  await button(mira.page, "Show screen").click();
  await jonas.page.getByText("Mira Sato is sharing screen").waitFor();
  await eventually(() => framesOf(jonas.page, ".screen-share-overlay")).toBeGreaterThan(0);
  await button(mira.page, "Leave").click();
  await eventually(() => othersMedia(jonas)).toEqual([]);
  expect(await running(mira.page)).toEqual([]);

  // Leaving the editor asks first.
  const leave = () => jonas.app.dispatch(["router/navigate-to-path", `/app/dashboard/${workspace[1]}`]);
  await leave();
  await jonas.page.getByRole("dialog").or(jonas.page.getByRole("alertdialog")).getByText(/call/).first().waitFor();
  await jonas.page.keyboard.press("Escape");
  await eventually(() => jonas.app.address).toContain(deck.documentId);
  // Staying means that nothing was let go while the question was open.
  expect(await running(jonas.page)).toEqual(["audio", "video"]);
  await leave();
  await button(jonas.page, /^Leave/).click();
  await eventually(() => running(jonas.page)).toEqual([]);
  expect([mira.app.errors, jonas.app.errors]).toEqual([[], []]);
});

it("a link joins with camera and microphone off; a lost connection is said and mended; who loses the right is out", async () => {
  const deck = await deckOf(ostrel, "One");
  const link = await deck.writer.share(deck.documentId, demoPeople.petra.email, "edit");
  const mira = await openTogether(ostrel, deck, "mira");
  await join(mira);
  const petra = await ostrel.open({ as: "petra" });
  // Has to be in place before the page loads, since running reads the list of tracks that this
  // script keeps.
  await petra.page.addInitScript(watchMedia);
  await petra.goto(`/app/presentation/${workspace[1]}/${deck.documentId}?live=true`);
  // She is in the call without having pressed anything, and neither device was opened for it.
  await eventually(() => othersMedia(mira)).toEqual([""]);
  expect(await running(petra.page)).toEqual([]);
  await button(petra.page, "Turn camera on").click();
  await eventually(() => othersMedia(mira)).toEqual(["video"]);

  await ostrel.backend.kill();
  await said(mira.page, "The connection to the call is lost");
  await ostrel.backend.restart();
  await said(mira.page, "The connection to the call is back");
  await eventually(() => framesOf(mira.page, ".live-collab-cursor.video:not(.local)")).toBeGreaterThan(5);

  await deck.writer.client.call("/revoke-share-link", link);
  await eventually(() => othersMedia(mira)).toEqual([]);
  await eventually(() => running(petra.page)).toEqual([]);
});

it("tells who may only view from now on that they are out of the call", async () => {
  const deck = await deckOf(ostrel, "One");
  const link = await deck.writer.share(deck.documentId, demoPeople.petra.email, "edit");
  const petra = await openTogether(ostrel, deck, "petra");
  await join(petra);
  // She keeps access to the presentation but not the right that the call needs, so it ends for her
  // with a message of its own.
  await deck.writer.client.call("/set-share-link-privilege", { ...link, privilege: "view" });
  await eventually(() => running(petra.page)).toEqual([]);
  await petra.page.getByText("so you are out of its call").waitFor();
});

it("says what is wrong with a device, and lets go of a preview that nobody started", async () => {
  const mira = await openTogether(ostrel, await deckOf(ostrel, "One"), "mira");
  const { page } = mira;
  // Another program has the camera.
  const ask = await page.evaluateHandle(() => navigator.mediaDevices.getUserMedia);
  // Requests that include video fail as for a camera in use, and others go to the original. That
  // one is handed in as a handle, because a function of the page can't be copied out and back.
  await page.evaluate((original) => {
    navigator.mediaDevices.getUserMedia = async (wanted) => {
      if (wanted?.video) throw new DOMException("Could not start video source", "NotReadableError");
      return original(wanted);
    };
  }, ask);
  await callButton(page).click();
  await page.getByText("Your camera couldn’t be opened.").waitFor();
  // A camera that fails must not take the microphone with it.
  await eventually(() => running(page)).toEqual(["audio"]);
  await page.keyboard.press("Escape");
  await page.evaluate((original) => {
    navigator.mediaDevices.getUserMedia = original;
  }, ask);

  await callButton(page).click();
  await page.locator(".device-preview video").waitFor();
  await page.getByRole("group", { name: "Camera" }).getByRole("button").click();
  await page.getByText("No Video").click();
  // Choosing no video lets the camera go at once, while the preview is still open. The microphone
  // follows when the preview is closed.
  await eventually(() => running(page)).toEqual(["audio"]);
  await page.keyboard.press("Escape");
  await eventually(() => running(page)).toEqual([]);

  await join(mira);
  // Sent by hand, because a track that the page stops itself doesn't fire ended; the browser does
  // that when the source goes away.
  await page.evaluate(() =>
    window.givenTracks.findLast(({ kind }) => kind === "video")?.dispatchEvent(new Event("ended")),
  );
  await said(page, "Your camera was disconnected.");

  // While a microphone is slow to open, it shows as on: a second press would take it back unseen.
  await page.keyboard.press("m");
  await button(page, "Unmute").waitFor();
  // A promise that never settles stands for a device that takes its time. The button must read
  // Mute right away, and the next press must withdraw the request.
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => new Promise(() => {});
  });
  await page.keyboard.press("m");
  await button(page, "Mute").waitFor();
  await page.keyboard.press("m");
  await button(page, "Unmute").waitFor();

  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () =>
      Promise.reject(new DOMException("Permission denied", "NotAllowedError"));
  });
  await button(page, "Turn camera on").click();
  await said(page, "Camera or mic access error, See help article");
  // The refusal from above is still in place, yet the message changes: with no camera in the list,
  // that is the better reason to give.
  await page.evaluate(() => {
    navigator.mediaDevices.enumerateDevices = async () => [];
  });
  await button(page, "Turn camera on").click();
  await said(page, "No camera was found.");
  // None of the failures above may end the call.
  expect(await mira.app.sub("live-collab/call-state")).toBe("joined");
});

it("a full room is said, puts the light out, and can be tried again", async () => {
  const deck = await deckOf(ostrel, "One");
  const mira = await openTogether(ostrel, deck, "mira");
  const others = await Promise.all(Array.from({ length: 8 }, () => dialIn(deck.writer, deck.documentId)));
  await callButton(mira.page).click();
  await mira.page.getByTestId("start-call").click();
  await said(mira.page, "The call is full");
  expect(await running(mira.page)).toEqual([]);

  others[0]?.socket.close();
  // Waits until the backend has noticed the closed connection: eight less one is 7. Only then is
  // there room for Mira, who makes the count 8 again.
  await eventually(() => others[1]?.heard.at(-1)).toMatchObject({ participants: { length: 7 } });
  await join(mira);
  // None of them shows in the document, and all of them hear her.
  await eventually(() => callButton(mira.page).textContent()).toBe("Live 8");
});
