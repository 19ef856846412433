import { isPageOutdated } from "app/frame/areas/dom";
import { isAnythingWaitedFor, isWaitedFor, onAreaArrived, onAreaFailed, retryAreas, waitForArea } from "store/areas";
import { regFx } from "store/effects";
import { afterEvent, dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

declare module "store/registry" {
  interface Events {
    /** Fetches again what didn't load; what waits for it goes on then. */
    "areas/retry": [];
    "areas/outdated": [];
  }
  interface Effects {
    "areas/retry": true;
  }
  interface Alerts {
    "areas/failed": {};
  }
}

function shownName(event: AppEvent): string | undefined {
  if (event[0] === "alerts/show") return event[1].type;
  return event[0] === "modal/open" || event[0] === "popover/open" || event[0] === "popover/toggle"
    ? event[1]
    : undefined;
}

const isFailureShown = () => getState().alerts.queue.some(({ type }) => type === "areas/failed");

function fetchAgain(): void {
  // Scripts are fetched anew by their import, but a style sheet is asked for only once.
  for (const link of document.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]")) {
    if (!link.sheet) link.replaceWith(link.cloneNode());
  }
  retryAreas();
}

/** Whoever opens something else no longer waits for a modal that hasn't come. */
function forgetModals(): void {
  for (const { id } of getState().modals) if (isWaitedFor(id)) dispatch(["modal/close", id]);
}

// A modal, popover or alert is in the state at once, and shows when its area has brought the view.
afterEvent((event) => {
  const name = shownName(event);
  if (event[0] === "popover/open" || event[0] === "popover/toggle") forgetModals();
  if (name) waitForArea(name);
  // Whoever has closed the notice no longer waits for it.
  if (event[0] === "page/back-online" && isFailureShown()) fetchAgain();
});

onAreaFailed(() => {
  dispatch(["alerts/show", { type: "areas/failed" }]);
  const stop = onAreaArrived(() => {
    if (isAnythingWaitedFor()) return;
    stop();
    dispatch(["alerts/close", "areas/failed"]);
  });
});

regEventFx("areas/retry", () => ({ dispatch: ["alerts/close", "areas/failed"], "areas/retry": true }));

regEventFx("areas/outdated", () => ({ "window/reload": {} }));

regFx("areas/retry", async () => {
  if (await isPageOutdated()) return dispatch(["areas/outdated"]);
  fetchAgain();
});
