/*
 * Drives the realtime strategy and the authorizer on fake timers, so that long stretches of
 * polling and retrying pass at once. The strategy tests send events through a fake client and
 * count the syncs that come out in a given time. The authorizer tests count the requests made
 * through a mocked function instead.
 */
import { AppError } from "lib/error";
import { realtimeStrategy } from "sync/realtime";
import { createAuthorizer } from "sync/realtime/authorization";
import { rationSyncs } from "sync/strategies/ration";
import { fakeRealtime, networkError } from "tests/support/sync";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const channel = "private-document-d";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function started(realtime = fakeRealtime(), wrap?: (sync: () => void) => void) {
  const strategy = realtimeStrategy(realtime.client, {
    resourceId: ["document-manager", "d"],
    pollingInterval: 1000,
    wrap,
  });
  let syncs = 0;
  strategy.onSync(() => syncs++);
  strategy.start();
  // The second start must change nothing: with doubled bindings one "update" would count as two
  // syncs.
  strategy.start();
  /** Since the last look. */
  async function syncsAfter(ms: number): Promise<number> {
    await vi.advanceTimersByTimeAsync(ms);
    const count = syncs;
    syncs = 0;
    return count;
  }
  return { ...realtime, strategy, syncsAfter };
}

test("it polls from a lost connection or a refused subscription until it is subscribed again", async () => {
  const { emit, disconnect, syncsAfter } = started();
  emit(channel, "update");
  expect(await syncsAfter(5000)).toBe(1);
  for (const lose of [disconnect, () => emit(channel, "pusher:subscription_error")]) {
    lose();
    // Polling syncs at once, hence 1 after 0 ms, and then every 1000 ms, hence 3 in the next 3000
    // ms.
    expect([await syncsAfter(0), await syncsAfter(3000)]).toEqual([1, 3]);
    emit(channel, "pusher:subscription_succeeded");
    expect(await syncsAfter(5000)).toBe(1);
  }
});

test("started without a connection it polls at once; stopped it leaves nothing behind", async () => {
  const realtime = fakeRealtime();
  realtime.disconnect();
  const { strategy, emit, disconnect, subscribed, syncsAfter } = started(realtime);
  expect(await syncsAfter(0)).toBe(1);
  emit("global", "prefix-update", { prefix: "" });
  strategy.stop();
  disconnect();
  // A prefix update can wait nearly 30 seconds for its sync, so 60 seconds would bring out a timer
  // that still had an effect after the stop.
  expect([await syncsAfter(60_000), subscribed()]).toEqual([0, ["global"]]);
});

test.each([
  ["", 1],
  ["private-document", 1],
  ["private-objects", 0],
  [7, 0],
])("the prefix %j makes %i syncs", async (prefix, count) => {
  const { emit, syncsAfter } = started();
  emit("global", "prefix-update", { prefix });
  expect(await syncsAfter(30_000)).toBe(count);
});

test("rationed syncs never lose the last one", async () => {
  const { emit, syncsAfter } = started(undefined, rationSyncs({ syncs: 2, per: 1000 }));
  for (let i = 0; i < 5; i++) emit(channel, "update");
  // Of five updates two pass, and the fifth replaces the third and fourth as the one deferred. It
  // runs when the period ends at 1000 ms, and the period that it opens has nothing left over.
  expect([await syncsAfter(999), await syncsAfter(1), await syncsAfter(5000)]).toEqual([2, 1, 0]);
});

test.each([
  ["the network fails", networkError(), 5],
  ["it is refused", new AppError("No", { status: 403 }), 1],
])("an authorisation when %s", async (_, error, tries) => {
  const request = vi.fn().mockRejectedValue(error);
  // The failure is caught before the timers run, so the rejection has a handler by the time it
  // comes.
  const outcome = createAuthorizer(request, "me")
    .authorize(channel, "1.1")
    .catch((failure) => failure);
  await vi.runAllTimersAsync();
  expect([await outcome, request.mock.calls.length]).toEqual([error, tries]);
});

test("a signature is used again for a while, on the same socket only; a cancelled one is not handed on", async () => {
  const request = vi.fn().mockResolvedValue({ auth: "signed" });
  const { authorize, cancel } = createAuthorizer(request, "me");
  for (const socket of ["1.1", "1.1", "2.2"]) await authorize(channel, socket);
  expect(request).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(10_000);
  // Asked for again after ten seconds, the same pair costs a third request; cancelled while under
  // way, it gives undefined and not the signature.
  const cancelled = authorize(channel, "1.1");
  cancel(channel);
  expect([await cancelled, request.mock.calls.length]).toEqual([undefined, 3]);
});
