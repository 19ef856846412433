/*
 * Follows fetchKeyLayouts through a failure, the pause after it and a success, with the fetch and
 * the error report replaced by mocks.
 */
import { fetchKeyLayouts } from "app/templates/key-layouts/fx";
import * as transit from "lib/codec/transit";
import { expect, test, vi } from "vitest";

/**
 * vi.mock is moved above the imports, so the mocks that it uses must be hoisted as well.
 */
const { fetchText, reportError } = vi.hoisted(() => ({ fetchText: vi.fn(), reportError: vi.fn() }));
vi.mock("lib/net/fetch", () => ({ fetchText }));
vi.mock("app/services/error-reporting", () => ({ reportError }));

test("all who ask share one request; after a failure the next one waits, and a success is kept", async () => {
  vi.useFakeTimers();
  fetchText.mockResolvedValueOnce("<html>").mockResolvedValue(transit.write([{ index: 0 }]));
  await Promise.allSettled([fetchKeyLayouts(), fetchKeyLayouts()]);
  expect(reportError).toHaveBeenCalledOnce();

  const again = fetchKeyLayouts();
  // Less than the pause, so the second request must not have gone out yet.
  await vi.advanceTimersByTimeAsync(500);
  expect(fetchText).toHaveBeenCalledOnce();
  await vi.runAllTimersAsync();
  expect(await again).toEqual([{ index: 0 }]);
  await fetchKeyLayouts();
  expect(fetchText).toHaveBeenCalledTimes(2);
});
