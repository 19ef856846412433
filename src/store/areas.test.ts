/*
 * Plays one area through a failed load and a retry, with real promises, to show what happens to
 * events dispatched meanwhile.
 */
import type { AppState } from "app/state";
import { declareAreas, onAreaFailed, retryAreas } from "store/areas";
import { dispatch, regEventDb } from "store/events";
import { initState } from "store/state";
import { expect, it, vi } from "vitest";

it("events wait for their area in order, also through a failed load, and others go on meanwhile", async () => {
  initState({} as AppState);
  const handled: unknown[] = [];
  const note = (db: AppState, what: unknown) => {
    handled.push(what);
    return db;
  };
  // The first call rejects; the second runs the function, which registers the missing handler.
  const load = vi.fn(async () => regEventDb("window/set-title", note)).mockRejectedValueOnce(new Error("Offline"));
  declareAreas({ titles: { load, names: ["window/"] } });
  regEventDb("app-bar/set-height", note);
  // Listens before anything is dispatched, so that the failure can't be missed.
  const failed = new Promise<void>(onAreaFailed);

  dispatch(["window/set-title", "first"]);
  dispatch(["app-bar/set-height", 1]);
  dispatch(["window/set-title", "second"]);
  await failed;
  expect(handled).toEqual([1]);

  retryAreas();
  await vi.waitFor(() => expect(handled).toEqual([1, "first", "second"]));
  // Two events waited, but each attempt loaded once.
  expect(load).toHaveBeenCalledTimes(2);
});
