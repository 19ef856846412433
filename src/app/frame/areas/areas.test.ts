// @vitest-environment happy-dom
import "app/frame/alerts/fx";
import "app/frame/areas/fx";
import "app/frame/page/fx";
import { initialState } from "app/db";
import { isAsking } from "app/frame/modal/core";
import "app/frame/modal/fx";
import "app/frame/popover/fx";
import { declareAreas } from "store/areas";
import { dispatch, regEventDb } from "store/events";
import { getState, initState } from "store/state";
import { expect, it, vi } from "vitest";

it("fetches again what didn't load once the connection is back, and takes the notice away when it is there", async () => {
  initState(initialState());
  const titled = vi.fn((db) => db);
  // The first call rejects, as it would offline. The second registers the handler, which is how an
  // area makes its events work.
  const load = vi.fn(async () => regEventDb("window/set-title", titled)).mockRejectedValueOnce(new Error("Offline"));
  declareAreas({ titles: { load, names: ["window/set-title"] } });
  const notices = () => getState().alerts.queue.map(({ type }) => type);

  // Nothing handles this event yet, so it sets off the failing load. It isn't dispatched again
  // below: the retry itself has to deliver it to `titled`.
  dispatch(["window/set-title", "asked for offline"]);
  await vi.waitFor(() => expect(notices()).toEqual(["areas/failed"]));
  // The connection's return starts a new attempt only while the notice is in the queue, so the
  // wait above has to come first.
  dispatch(["page/back-online"]);
  await vi.waitFor(() => expect(titled).toHaveBeenCalled());
  // Checked without waiting: the notice has to be gone by the time the handler is seen to have
  // run.
  expect(notices()).toEqual([]);
});

it("no longer waits for a modal that didn't load once something else is opened", async () => {
  initState(initialState());
  // Every attempt fails, so the modal stays waited for, which is the condition for its being
  // closed below.
  declareAreas({ shown: { load: () => Promise.reject(new Error("Offline")), names: ["external-link"] } });
  dispatch(["modal/open", "external-link", { url: "https://ostrel.example" }]);
  await vi.waitFor(() => expect(getState().alerts.queue).toHaveLength(1));
  // The modal is in the state from the moment it is opened, yet it mustn't count as asking while
  // its view hasn't come.
  expect(isAsking(getState())).toBe(false);
  // Opening a popover closes the modals that are still waited for, each by an event of its own,
  // hence the wait for the result.
  dispatch(["popover/open", "help-menu"]);
  await vi.waitFor(() => expect(getState().modals).toEqual([]));
});
