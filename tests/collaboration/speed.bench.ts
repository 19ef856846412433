/*
 * Measures two costs in a real page and fails when either passes its limit. For the pointers, ten
 * realtime connections in the test process send cursor positions while the page, where nobody
 * edits, counts its own DOM changes and then its busy time. For the history, the same opening is
 * timed on a short and a long deck, and the two times are compared as a ratio, which depends less
 * on the speed of the machine than a fixed limit would.
 */
import { channelName } from "api/realtime";
import { shape, text } from "playground/stories/slides/samples";
import Pusher from "pusher-js";
import { deckOf, openTogether } from "tests/collaboration/support";
import { createDeck, type EditedDeck } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp } from "tests/support/documents";
import { expect, it, onTestFinished } from "vitest";

const ostrel = setUpOstrel();
const POINTING_MS = 5000;
const FRAME_MS = 1000 / 60;

/** A window that only points, as often as a real one tells of it. */
function pointAround({ writer, documentId, slideIds: [slideId = ""] }: EditedDeck, number: number): void {
  // Returns before the connection stands, so the caller has to wait for the cursors to appear.
  // Each call has its own client id and connection.
  const clientId = crypto.randomUUID();
  const pusher = new Pusher("local", {
    cluster: "local",
    wsHost: "localhost",
    wsPort: Number(new URL(ostrel.backend.url).port),
    wsPath: "/realtime",
    forceTLS: false,
    enabledTransports: ["ws"],
    channelAuthorization: {
      customHandler: ({ socketId, channelName }, done) =>
        void writer.client
          .call("/authorize-channel", { channelName: channelName as never, clientId, socketId })
          .then((auth) => done(null, auth)),
    },
  });
  pusher.subscribe(channelName(["presence-manager", "document", documentId]));
  const channel = pusher.subscribe(channelName(["presence-manager", "slide", [documentId, slideId]]));
  let eventId = 0;
  const timer = setInterval(() => {
    // The number shifts the start on the ellipse, so the pointers don't lie on each other. Number
    // 3 begins at 3 + 1/7, about 3.14, which gives roughly [0.1, 0.28]. A full round takes about
    // 44 events, or 4.4 seconds.
    const angle = number + ++eventId / 7;
    const cursor = [0.5 + 0.4 * Math.cos(angle), 0.28 + 0.2 * Math.sin(angle)];
    // Client events can't be sent before the subscription is confirmed, so earlier ticks are
    // dropped.
    if (channel.subscribed) channel.trigger("client-change", { eventId, data: { cursor } });
  }, 100);
  // Without this the timer would go on sending into the next test.
  onTestFinished(() => {
    clearInterval(timer);
    pusher.disconnect();
  });
}

it("ten people's pointers draw no block anew, and cost at most 2 ms a frame", async () => {
  const blocks = Array.from({ length: 50 }, (_, index) => {
    // Spreads the blocks without randomness, so runs are comparable: index 5 is a text at 285, 55.
    const place = [(index * 397) % 1700, (index * 211) % 1000, 180, 50] as const;
    return index % 2 ? text("small-text", place, `Stop ${index}`) : shape("ellipse", place);
  });
  const deck = await createDeck(ostrel, blocks);
  const { page, app } = await openTogether(ostrel, deck, "jonas");
  for (let number = 0; number < 10; number++) pointAround(deck, number);
  await eventually(() => page.getByTestId("live-cursor").count()).toBe(10);

  const session = await app.context.newCDPSession(page);
  // With thread ticks, durations count the time the thread really ran, not the time it waited.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  // A running total in seconds, turned into milliseconds, so only differences between two calls
  // mean something. If the metric is missing, NaN makes the last check fail.
  const busy = async () =>
    1000 *
    ((await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ??
      Number.NaN);
  const watch = () =>
    page.evaluate(async (ms) => {
      const seen = { inSlides: 0, inCursors: 0 };
      const observer = new MutationObserver((records) => {
        for (const { target } of records) {
          // A changed text node has no closest(), so its parent is looked at.
          const element = target instanceof Element ? target : target.parentElement;
          if (element?.closest(".slide")) seen.inSlides++;
          if (element?.closest(".live-collab-cursor")) seen.inCursors++;
        }
      });
      observer.observe(document.body, { subtree: true, attributes: true, childList: true, characterData: true });
      await new Promise((resolve) => setTimeout(resolve, ms));
      observer.disconnect();
      return seen;
    }, POINTING_MS);
  // Once for the compiler, and for what loads when the page is idle.
  await watch();
  const { inSlides, inCursors } = await watch();
  // Busy time is taken in a window of its own, as the observer's work would count too. The 5000 ms
  // hold 300 frames, so 2 ms a frame allows 600 ms.
  const before = await busy();
  await new Promise((resolve) => setTimeout(resolve, POINTING_MS));
  const perFrame = ((await busy()) - before) / (POINTING_MS / FRAME_MS);
  console.log(
    `Ten pointers: ${perFrame.toFixed(2)} ms a frame, ${inCursors} moves drawn, ${inSlides} changes in slides`,
  );
  // Ten pointers send about 500 positions in the window. Without this check, a page that drew
  // nothing would pass the next one.
  expect(inCursors).toBeGreaterThan(300);
  expect(inSlides).toBe(0);
  expect(perFrame).toBeLessThanOrEqual(2);
});

/** Ms from the click until the slider shows; the best of five. Every other transaction is a version of the slide. */
async function openingTime(transactions: number): Promise<number> {
  const deck = await deckOf(ostrel, "One", "Two");
  const { entities } = (await deck.writer.snapshot(deck.documentId)).data;
  const blocks = Object.values(entities).filter(({ kind }) => kind === "block");
  // Counts from 1, so 100 means 99 pushes after the deck's creation. Opacity runs from 0.99 down
  // to 0.51 and starts over at 1, so no push repeats its block's last value.
  for (let count = 1; count < transactions; count++)
    await deck.writer.push(deck.documentId, [setOp(blocks[count % 2]?.id ?? "", "opacity", 1 - (count % 50) / 100)]);
  const { page } = await openTogether(ostrel, deck, "jonas");
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    // Runs inside the page, so the way between test and browser isn't timed.
    const timeToSlider = async (toggle: HTMLElement) => {
      const start = performance.now();
      toggle.click();
      while (!document.querySelector(".custom-slider")) await new Promise(requestAnimationFrame);
      await new Promise((resolve) => setTimeout(resolve));
      return performance.now() - start;
    };
    times.push(await page.getByTestId("version-history-toggle").getByRole("button").evaluate(timeToSlider));
    await page.keyboard.press("Escape");
    // A slider left from the last round would end the next one at once.
    await page.locator(".slide-history").waitFor({ state: "detached" });
  }
  // The smallest time is the one least disturbed by other work.
  return Math.min(...times);
}

it("a slide's history opens after 10,000 transactions in at most three times the time after 100", async () => {
  const [few, many] = [await openingTime(100), await openingTime(10_000)];
  console.log(
    `A slide's history opens in ${few.toFixed(0)} ms after 100 transactions, in ${many.toFixed(0)} ms after 10,000`,
  );
  expect(many / few).toBeLessThanOrEqual(3);
}, 600_000);
