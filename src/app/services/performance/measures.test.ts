// @vitest-environment happy-dom
import { initialState } from "app/db";
import { endMeasures, installMeasureReporter, startMeasure } from "app/services/performance";
import { setConfig } from "lib/config";
import { dispatchSync, regEventFx } from "store/events";
import { initState } from "store/state";
import { expect, it, vi } from "vitest";

it("ends each measure once, by its own event or marker, and marks only a fresh sign-in's first load", async () => {
  // Has to come first: without it `startMeasure` and `installMeasureReporter` both return without
  // doing anything.
  setConfig({ analytics_tracking: true });
  const db = initialState();
  initState({ ...db, session: { ...db.session, freshSignIn: true } });
  const reported: unknown[] = [];
  // Stands in for the real tracking and keeps the event's last argument, the measure itself.
  regEventFx("analytics/track-event", (_, _name, measure) => void reported.push(measure));
  regEventFx("tabs/go-to-dashboard", () => undefined);
  installMeasureReporter();

  startMeasure("measure/dashboard-initial-load", "dashboard-shown");
  startMeasure("measure/tab", "tabs/go-to-dashboard", { contextFn: () => ({ tabs: 2 }) });
  // No "slide-shown" follows, so this one stays pending and must not be reported.
  startMeasure("measure/never", "slide-shown");
  dispatchSync(["tabs/go-to-dashboard"]);
  endMeasures("dashboard-shown");
  // The first call took the measure out of the pending ones, so this one finds nothing to end.
  endMeasures("dashboard-shown");

  // Measures are reported through `dispatch`, which needn't have run its handler by now.
  await vi.waitFor(() => expect(reported).toHaveLength(2));
  expect(reported).toMatchObject([
    { name: "measure/tab", data: { tabs: 2 } },
    { name: "measure/dashboard-initial-load", version: 2, data: { freshEditorId: true } },
  ]);
  // The sign-in is fresh for both measures, but only names in `INITIAL_LOADS` get the mark.
  expect(reported[0]).not.toHaveProperty("data.freshEditorId");
});
