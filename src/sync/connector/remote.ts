/*
 * Builds the connectors that reach the backend through a given `request` function, one for a
 * keyspace of objects and one for documents. Each call becomes one request with a path and
 * parameters, sent through `ask`, which ties it to an abort signal with a time limit. Neither
 * connector keeps versions or data between calls; the caller passes those in.
 */
import type { Answer, ApiRequest, Path, RequestFn } from "api/endpoints";
import type { Keyspace } from "api/objects";
import { withAbortSignalTimeout } from "lib/async/promise";
import { AppError } from "lib/error";
import type { EditorId } from "model/types";
import type { DocumentConnector, KeyspaceConnector } from "sync/protocols";

/** A whole presentation may have to cross a slow line. */
const WHOLE_DOCUMENT_TIME = 300_000;

/** An answer that never comes must not hold up everything that waits behind it. */
function ask<Called extends Path>(request: RequestFn, call: ApiRequest<Called>, ms?: number): Promise<Answer<Called>> {
  return withAbortSignalTimeout((signal) => request({ ...call, signal }), ms);
}

export function requireEditor(editorId: EditorId | undefined): EditorId {
  if (!editorId) throw new AppError("Nothing can be synchronised without an editor id", { reason: "no-editor" });
  return editorId;
}

export function keyspaceConnector(
  request: RequestFn,
  { keyspace, editorId }: { readonly keyspace: Keyspace; readonly editorId?: EditorId },
): KeyspaceConnector {
  const id = crypto.randomUUID();
  // Checked at each call, so a connector can be created without an editor id. As `pull` and `push`
  // are async, the error reaches the caller as a rejected promise.
  const place = () => ({ keyspace, editorId: requireEditor(editorId) });
  return {
    keyspace,
    pull: async (sinceVersion, options) =>
      ask(request, { path: "/pull-objects", params: { ...place(), sinceVersion, ...options } }),
    push: async ({ objects, version, writerId = id }) =>
      ask(request, { path: "/push-objects", params: { ...place(), objects, version, writerId } }),
  };
}

export function documentConnector(request: RequestFn): DocumentConnector {
  return {
    // A `since` of 0 is sent as no offset at all.
    pull: ({ since, ...document }) =>
      ask(request, {
        path: "/fetch-document-details",
        params: { ...document, offset: since || undefined, withMeta: true },
      }),
    pullSnapshot: (document) =>
      ask(
        request,
        { path: "/fetch-document-snapshot", params: { ...document, withPermissions: true } },
        WHOLE_DOCUMENT_TIME,
      ),
    // Only an initial transaction gets the long limit.
    push: (params) =>
      ask(request, { path: "/push-transaction", params }, params.transaction.meta.initial && WHOLE_DOCUMENT_TIME),
  };
}
