/*
 * These tests open published talks in a browser, mostly as a visitor, and page through them by
 * touch, keys and clicks in the reader and the player. One talk is made and published in prepare,
 * and several tests share it without changing it; the last test withdraws its talk and so
 * publishes one of its own. A test opens a route, acts, and waits for the slide's text before it
 * goes on, as the next step starts from that slide. The third slide is hidden, so the stops run 1,
 * 2, 4, 5.
 */
import type { Route } from "lib/router";
import type { DocumentId } from "model/types";
import {
  button,
  counts,
  makeTalk,
  phone,
  shows,
  slideId,
  swipe,
  welcomeAboard,
  workspaceId,
} from "tests/presenting/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

/**
 * prepare fills the two variables declared below, so it must not run before the module has reached
 * them. Signing in comes first, because publishedTalk writes and publishes as mara.
 */
const ostrel = setUpOstrel({
  async prepare(backend) {
    mara = await Writer.signIn(backend, "mara");
    documentId = await publishedTalk();
  },
});
let mara: Writer;
let documentId: DocumentId;

async function publishedTalk(): Promise<DocumentId> {
  const id = await makeTalk(mara);
  await mara.client.call("/publish-document", { editorId: mara.editorId, documentId: id });
  return id;
}

// The stop in each row is where the act leaves the reader, counted from the row before. "Next
// slide" on 2 gives 4, since 3 is hidden; a swipe of 40 px is too short to page; another swipe to
// the left on 5, the last slide, stays there.
test("on a phone a visitor pages by swipes, taps and buttons, and the page holds no notes or skipped slides", async () => {
  const app = await ostrel.open({ ...phone, at: { name: "public-document", params: { documentId } } });
  const { page } = app;
  await shows(page, "Stop 1");
  for (const [act, stop] of [
    [() => page.touchscreen.tap(350, 330), 2],
    [() => button(page, "Next slide").tap(), 4],
    [() => page.touchscreen.tap(30, 330), 2],
    // Taps first: the browser takes one that follows a swipe closely for the end of that.
    [() => swipe(page, -200), 4],
    [() => swipe(page, -40), 4],
    [() => swipe(page, -200), 5],
    [() => swipe(page, -200), 5],
    [() => swipe(page, 200), 4],
    [() => swipe(page, 200), 2],
  ] as const) {
    await act();
    await shows(page, `Stop ${stop}`);
  }
  await eventually(() => app.address).toBe(`/app/public/presentation/${documentId}/${slideId(2)}`);
  // This looks into the data that the page has loaded, not at what it draws: the notes of slide 1
  // and the text of slide 3 must not have been sent at all.
  expect(await app.state((db) => JSON.stringify(Object.values(db.document?.entities ?? {})))).not.toMatch(
    /Breathe|Stop 3/,
  );
  // As wide as the phone's window, so nothing hangs over its side.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test.for([
  ["phone held sideways", { width: 844, height: 390 }],
  ["tablet", { width: 1024, height: 768 }],
] as const)(
  "on a %s a visitor swipes from slide to slide, but on an enlarged page only over that",
  async ([, size]) => {
    const { page } = await ostrel.open({
      viewport: size,
      hasTouch: true,
      at: { name: "public-document", params: { documentId } },
    });
    await shows(page, "Stop 1");
    for (const [distance, stop] of [
      [200, 1],
      [-200, 2],
      [-200, 4],
      [200, 2],
    ] as const) {
      await swipe(page, distance);
      await shows(page, `Stop ${stop}`);
    }
    // Playwright has no call for zooming, so the browser's own protocol doubles the scale. A
    // finger should now move the enlarged page and leave the slide alone.
    const session = await page.context().newCDPSession(page);
    await session.send("Emulation.setPageScaleFactor", { pageScaleFactor: 2 });
    await page.locator("[style*='touch-action: manipulation']").waitFor();
    // The browser goes by what it has drawn.
    await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
    // How far the visible part lies from the left edge of the page. A swipe to the left makes it
    // grow.
    const left = () => page.evaluate(() => visualViewport?.offsetLeft ?? 0);
    const before = await left();
    await swipe(page, -300);
    await eventually(left).toBeGreaterThan(before + 50);
    await shows(page, "Stop 2");
  },
);

test("on a phone a member sees the slide stay where it appeared while the rest of the page comes", async () => {
  const at: Route = { name: "reader-document", params: { workspaceId, documentId } };
  const { page } = await ostrel.open({ ...phone, as: "mara", at });
  await page.locator(".phone-comments-bar").waitFor();
  // The buffered option also hands over shifts from before the observer was there, such as those
  // during loading. The promise takes the first answer: the number of shifts reported, or 0 if
  // none has come after 200 ms.
  const moved = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const observer = new PerformanceObserver((list) => resolve(list.getEntries().length));
        observer.observe({ type: "layout-shift", buffered: true });
        setTimeout(resolve, 200, 0);
      }),
  );
  expect(moved).toBe(0);
});

test("the public player on a phone has its touch controls in full screen, which a tap takes and brings", async () => {
  const { page } = await ostrel.open({ ...phone, at: { name: "public-player", params: { documentId } } });
  await button(page, "enter fullscreen").tap();
  // The buttons count shown slides only, so the third of 1, 2, 4, 5 is "Stop 4".
  await button(page, "Slide 3").tap();
  await shows(page, "Stop 4");
  await page.touchscreen.tap(195, 200);
  await button(page, "close").waitFor({ state: "detached" });
  await page.touchscreen.tap(195, 200);
  await button(page, "close").waitFor();
  await swipe(page, 200);
  await shows(page, "Stop 2");

  // Sideways they lie on the slide, which may be as white as they are.
  await page.setViewportSize({ width: 667, height: 375 });
  const onSlide = [
    button(page, "close"),
    page.getByTestId("player-slide-count"),
    page.locator(".player-v2--mobile-chrome--slide-row"),
  ];
  // A computed background of rgba(0, 0, 0, 0) is fully transparent, which would leave a white
  // control on a white slide.
  for (const control of onSlide)
    expect(await control.evaluate((element) => getComputedStyle(element).backgroundColor)).not.toBe("rgba(0, 0, 0, 0)");

  // Upright again, not all small pictures have room.
  await button(page, "Slide 4").click();
  await page.setViewportSize({ width: 375, height: 667 });
  // The left edge plus 120 px has to fit into 375. While the button has no box, 999 stands in and
  // gives 1119, so the wait goes on.
  const rightEdge = async () => ((await button(page, "Slide 4").boundingBox())?.x ?? 999) + 120;
  await eventually(rightEdge).toBeLessThanOrEqual(375);
  await button(page, "close").click();
  await button(page, "enter fullscreen").waitFor();
});

test("a tap plays a recording for a visitor on a phone, and it leads on to the next slide", async () => {
  await mara.client.call("/publish-document", { editorId: mara.editorId, documentId: welcomeAboard });
  const at = { name: "public-document", params: { documentId: welcomeAboard } } as const;
  const { page } = await ostrel.open({ ...phone, at });
  await button(page, "Next slide").tap();
  // The recording starts on the second slide. After this tap nothing else touches the page, so
  // only the playing video can bring the third.
  await page.getByTestId("current-slide").locator(".clip-video-overlay").tap();
  await eventually(() => page.getByTestId("slide-announcement").textContent()).toContain("Slide 3 of 6");
});

test("the reader pages by keys, clicks and its list, and plays in place", async () => {
  const app = await ostrel.open({ at: { name: "public-document", params: { documentId } } });
  const { page } = app;
  await shows(page, "Stop 1");
  await page.keyboard.press("ArrowRight");
  await page.getByTestId("current-slide").click();
  await shows(page, "Stop 4");
  // The right button goes back, and over the hidden slide too: from 4 to 2.
  await page.getByTestId("current-slide").click({ button: "right" });
  await shows(page, "Stop 2");
  await button(page, "Slide 1").click();
  await button(page, "Play").click();
  await counts(page, "1 / 4");
  await page.keyboard.press("End");
  // The player was left on its last slide, and the reader has to take that place over: 4 of the
  // four shown ones.
  await page.keyboard.press("Escape");
  await eventually(() => page.getByTestId("reader-slide-current").textContent()).toBe("4 / 4");
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test("a link to a skipped slide quietly opens a shown one, and a link that is switched off says so", async () => {
  const id = await publishedTalk();
  const app = await ostrel.open({
    at: { name: "public-player-slide", params: { documentId: id, slideId: slideId(3) } },
  });
  await shows(app.page, "Stop 1");
  // Read once the slide shows, so that the queue is that of a page which has already dealt with
  // the link.
  expect(await app.state((db) => db.alerts.queue)).toEqual([]);

  await mara.client.call("/unpublish-document", { editorId: mara.editorId, documentId: id });
  await app.page.reload();
  // Reading the state can fail while the page reloads. The catch turns that into undefined, which
  // doesn't match, and the wait tries again.
  await eventually(() => app.state((db) => db.errorPage?.page.code).catch(() => undefined)).toBe(
    "public-document-unavailable",
  );
  expect(await app.page.getByTestId("current-slide").count()).toBe(0);
});
