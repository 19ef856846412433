/*
 * Replays short sequences of events through `sessionAfter` with a made-up clock and counted ids,
 * and compares the resulting sessions as a string with one character per event.
 */
import { sessionAfter } from "app/sharing/presentation-analytics/sessions";
import { MINUTE } from "lib/time";
import { expect, test } from "vitest";

/** The session of each event, given with its minute; sessions are numbered as they begin. */
function sessionsOf(events: readonly (readonly [name: string, minute: number])[]) {
  let stored: ReturnType<typeof sessionAfter>;
  let count = 0;
  return events.map(([name, minute]) => {
    const session = sessionAfter(name, stored, { now: minute * MINUTE, newId: () => String(++count) });
    // An event without a session, shown as "-", leaves the stored one as it was.
    stored = session ?? stored;
    return session?.id ?? "-";
  });
}

const [opened, moved, closed] = ["presentation/opened", "slide/navigated", "presentation/closed"];

// In the first case the event at minute 58 extends the session to 88, so the one at 89 begins
// session 2: "1112".
test.each([
  [
    "goes on while pauses stay below half an hour",
    [
      [opened, 0],
      [moved, 29],
      [moved, 58],
      [moved, 89],
    ],
    "1112",
  ],
  [
    "begins anew with each opening",
    [
      [opened, 0],
      [opened, 1],
    ],
    "12",
  ],
  [
    "is over once closed, even in that moment",
    [
      [moved, 0],
      [closed, 1],
      [closed, 1],
      [moved, 1],
    ],
    "11-2",
  ],
  [
    "isn't kept alive by other events",
    [
      [opened, 0],
      ["other/event", 20],
      [moved, 40],
    ],
    "1-2",
  ],
] as const)("a sitting %s", (_, events, expected) => {
  expect(sessionsOf(events).join("")).toBe(expected);
});
