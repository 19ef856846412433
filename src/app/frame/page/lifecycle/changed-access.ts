// A page opens its presentation anew when the person's right to it has changed: what it holds hangs on that.
import { channelName } from "api/realtime";
import { currentUserId, ownObjects } from "app/account/auth";
import { documentShares } from "app/dashboard/workspace";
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

regEventFx("document-access/changed", ({ db }) => ({
  "router/navigate-replace-force": db.route?.name === "app-error" ? db.errorPage?.from : db.route,
}));

/** Who can't see it any more gets it back by itself once they may. */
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
    dispatch(["document-access/changed"]);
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

let stopFollowing = () => {};

regEventFx("document-access/follow-share", (_, share) => ({ "document-access/follow-share": share }));

regFx("document-access/follow-share", ({ documentId, privilege }) => {
  stopFollowing();
  stopFollowing = watchSub("objects/keyspace", [["user-vspace", currentUserId(getState()) ?? ""]], check);
  check();

  function check(): void {
    const isShown = routeParam(readSub("router/current-route"), "documentId") === documentId;
    const share = documentShares(ownObjects(getState())).find((one) => one.documentId === documentId);
    // Who comments and who edits gets the same.
    const isOther = share !== undefined && (share.privilege === "view") !== (privilege === "view");
    if (isOther || !isShown) stopFollowing();
    if (isOther && isShown) dispatch(["document-access/changed"]);
  }
});
