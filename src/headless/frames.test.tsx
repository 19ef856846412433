// @vitest-environment happy-dom
import { useCalm } from "headless/frames";
import { settle, show } from "tests/support/frame";
import type { View } from "views";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }));
afterEach(() => void vi.useRealTimers());

const Reading: View<{ value: number }> = ({ value }) => useCalm(value, 100);

test("a calm value catches up with one that changes while it does", async () => {
  const { element, render } = await show(<Reading value={1} />);
  await render(<Reading value={2} />);
  // The timer shows 2 just as 3 arrives, so the value is behind before and after. Only the change
  // of `shown` restarts the effect in useCalm; without that dependency no second timer would start
  // and 3 would never appear.
  await settle(() => {
    vi.advanceTimersByTime(100);
    return render(<Reading value={3} />);
  });
  expect(element.textContent).toBe("2");
  await settle(() => vi.advanceTimersByTime(100));
  expect(element.textContent).toBe("3");
});
