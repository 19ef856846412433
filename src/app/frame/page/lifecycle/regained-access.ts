// A presentation that is taken away from somebody comes back by itself once they may see it again.
import { channelName } from "api/realtime";
import { holdOrLetGo, owners } from "app/documents/resources/owners";
import { windowRealtime } from "app/documents/sync/realtime";
import { losesTake } from "app/frame/page/lifecycle/leaving";
import { routeParam } from "lib/router";
import type { DocumentId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { getState } from "store/state";
import { readSub, watchSub } from "store/subs";

regEventFx("document-access/await", (_, documentId) => ({ "document-access/await": documentId }));

regEventFx("document-access/regained", ({ db }) => ({
  "router/navigate-replace-force": db.route?.name === "app-error" ? db.errorPage?.from : db.route,
}));

regFx("document-access/await", (documentId) => {
  const realtime = windowRealtime();
  const name = channelName(["document-manager", documentId]);
  // It lets in only those who may read the document, and the others ask again every few seconds.
  const stops = [realtime.subscribe(name).bind("pusher:subscription_succeeded", regain)];
  stops.push(watchSub("router/current-route", [], follow));
  if (losesTake()) {
    stops.push(watchSub("clip/unkept", [], follow));
    forbidChanges(documentId);
  }

  function end(): void {
    for (const stop of stops) stop();
    realtime.unsubscribe(name);
  }

  async function regain(): Promise<void> {
    end();
    // The page may have stayed, and its manager has stopped for good.
    await holdOrLetGo(owners.page, []);
    dispatch(["document-access/regained"]);
  }

  function follow(): void {
    const route = readSub("router/current-route");
    if (route?.name === "app-error") return;
    if (routeParam(route, "documentId") !== documentId) end();
    else if (!losesTake()) dispatch(["router/navigate-replace", { name: "app-error" }]);
  }
});

/** Whoever stays for the sake of a take reads on, as nothing that they changed would be stored. */
function forbidChanges(documentId: DocumentId): void {
  const meta = getState().document?.meta;
  if (meta) dispatch(["document/set-meta", documentId, { ...meta, permissions: new Set(["document:read"]) }]);
}
