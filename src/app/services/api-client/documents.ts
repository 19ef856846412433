import type { DocumentSnapshot, SnapshotRequest, StoredTransaction } from "api/endpoints";
import type { SeqId, VisitorId } from "api/ids";
import { isAuthenticated } from "app/account/auth/manager";
import { accessErrorData } from "app/services/api-client/errors";
import { publicRequest, request } from "app/services/api-client/request";
import { isEnabled } from "app/services/feature-flags/fx";
import { AppError } from "lib/error";
import type { DocumentId, EditorId } from "model/types";
import { dispatchSync } from "store/events";
import { getState } from "store/state";

/** Everything after `offset`, however many pages. */
export async function fetchAllDocumentDetails(options: {
  readonly editorId: EditorId;
  readonly documentId: DocumentId;
  readonly offset?: SeqId;
  readonly limit?: number;
  readonly signal?: AbortSignal;
}): Promise<readonly StoredTransaction[]> {
  const { editorId, documentId, limit, signal } = options;
  const withMeta = isEnabled("document-manager-switchover") || undefined;
  const pages: (readonly StoredTransaction[])[] = [];
  for (let offset = options.offset ?? 0; ; ) {
    const page = await request({
      path: "/fetch-document-details",
      params: { editorId, documentId, offset: offset || undefined, limit, withMeta },
      signal,
      errorDataFn: accessErrorData,
    });
    pages.push(page.documentDetails);
    if (!page.more) return pages.flat();
    if (!(page.limit > 0)) throw new AppError("The backend has more changes, but names no page size", { documentId });
    offset += page.limit;
  }
}

/** Signed in or not. */
export async function fetchDocumentSnapshot(asked: SnapshotRequest): Promise<DocumentSnapshot> {
  // An embedded presentation is the same for everybody.
  const signedIn = !asked.fetchFlag && (await isAuthenticated());
  const { fetchFlag, visitorId, userId, ...base } = asked;
  const params = isEnabled("document-manager-switchover") ? ({ ...base, withPermissions: true } as const) : base;
  const call = { path: "/fetch-document-snapshot", params, errorDataFn: accessErrorData } as const;
  if (signedIn) return request(call);
  const viewer = { visitorId: visitorId ?? ownVisitorId(), userId: userId ?? getState().session.user?.userId };
  return publicRequest({ ...call, params: { fetchFlag, ...viewer, ...params } });
}

function ownVisitorId(): VisitorId {
  const { session, sources } = getState();
  if (session.visitorId) return session.visitorId;
  const visitorId = sources.newId();
  dispatchSync(["visitor/store-id", visitorId]);
  return visitorId;
}
