// Tells the backend what a viewer does.
import type { CollectEvent } from "api/collector";
import { publicRequest, request } from "app/services/api-client";
import { sessionAfter } from "app/sharing/presentation-analytics/sessions";
import { logger } from "lib/logging";
import { MINUTE } from "lib/time";
import type { DocumentId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, dispatchSync, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";

const log = logger("app/sharing/presentation-analytics/tracking");

function pageContext(): CollectEvent["context"] {
  const { pathname: path, search, href: url } = location;
  const page = { path, referrer: document.referrer, search, pageTitle: document.title, url };
  return { locale: navigator.language, userAgent: navigator.userAgent, page };
}

/** A visitor has no channel that could tell them. Loading anew drops their copy, and the page then says why. */
function endVisit(documentId: DocumentId): void {
  const { page, document } = getState();
  if (page.publicMode && document?.id === documentId) location.reload();
}

let nextLook: ReturnType<typeof setTimeout> | undefined;

/** Whoever stays on one slide has to learn of it too. The event has no session, so it counts as nothing. */
function lookAgain(documentId: DocumentId): void {
  clearTimeout(nextLook);
  nextLook = setTimeout(
    () => dispatch(["presentation-analytics/track", "presentation/watched", { documentId }]),
    MINUTE,
  );
}

regEventDb("presentation-analytics/store-session", (db, documentId, session) => ({
  ...db,
  viewerSessions: { ...db.viewerSessions, [documentId]: session },
}));

regEventFx("presentation-analytics/track", (_, ...event) => ({ "presentation-analytics/track": event }));

regFx("presentation-analytics/track", ([name, given]) => {
  const db = getState();
  const { user, visitorId } = db.session;
  const documentId = (given?.documentId as DocumentId | undefined) ?? db.document?.id;
  if (!documentId) return;
  const moment = { now: Date.now(), newId: db.sources.newId, route: db.route?.name };
  const session = sessionAfter(name, db.viewerSessions?.[documentId], moment);
  // At once: the next event, which may be waiting already, would else begin a second visit.
  if (session) dispatchSync(["presentation-analytics/store-session", documentId, session]);
  const workspace = db.workspaces.byId[db.workspaces.currentId ?? ""];
  const params: CollectEvent = {
    name,
    event: name,
    userId: user?.userId ?? "",
    timestamp: moment.now,
    canary: db.config.release_stage === "canary",
    context: pageContext(),
    properties: {
      ...given,
      appPlatform: db.config.platform,
      documentId,
      workspaceId: workspace?.workspaceId,
      workspaceName: workspace?.name,
      workspacePlan: workspace?.plan,
      visitorId,
      routeName: moment.route,
      ...(session && { sessionId: session.id }),
    },
  };
  if (db.logging.logAnalytics) log.debug(name, given);
  if (name === "presentation/closed") clearTimeout(nextLook);
  else if (db.page.publicMode) lookAgain(documentId);
  if (!db.online) return;
  (user ? request : publicRequest)({ path: "/collect", params }).then(
    // Never on opening, which could go round and round.
    ({ shutOut }) => shutOut && name !== "presentation/opened" && endVisit(documentId),
    // An event that doesn't arrive is lost, and nobody is bothered with that.
    () => {},
  );
});
