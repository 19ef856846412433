/*
 * Fetches a document's snapshot, either with the person's session or publicly on behalf of a
 * visitor. A visitor without an id gets one that is kept in the state and used again.
 */
import type { DocumentSnapshot, SnapshotRequest } from "api/endpoints";
import type { VisitorId } from "api/ids";
import { isAuthenticated } from "app/account/auth/manager";
import { accessErrorData } from "app/services/api-client/errors";
import { publicRequest, request } from "app/services/api-client/request";
import { isEnabled } from "app/services/feature-flags/fx";
import { dispatchSync } from "store/events";
import { getState } from "store/state";

/** Signed in or not. */
export async function fetchDocumentSnapshot(asked: SnapshotRequest): Promise<DocumentSnapshot> {
  // An embedded presentation is the same for everybody.
  const signedIn = !asked.fetchFlag && (await isAuthenticated());
  // Taken out so that a signed-in request carries no visitor or user id from the caller.
  const { fetchFlag, visitorId, userId, ...base } = asked;
  const params = isEnabled("document-manager-switchover") ? ({ ...base, withPermissions: true } as const) : base;
  const call = { path: "/fetch-document-snapshot", params, errorDataFn: accessErrorData } as const;
  if (signedIn) return request(call);
  // Ids given by the caller go before those of this page; the user's may remain undefined.
  const viewer = { visitorId: visitorId ?? ownVisitorId(), userId: userId ?? getState().session.user?.userId };
  return publicRequest({ ...call, params: { fetchFlag, ...viewer, ...params } });
}

function ownVisitorId(): VisitorId {
  const { session, sources } = getState();
  if (session.visitorId) return session.visitorId;
  const visitorId = sources.newId();
  // Dispatched synchronously, so the next call finds this id instead of making another.
  dispatchSync(["visitor/store-id", visitorId]);
  return visitorId;
}
