/*
 * Gives a manager the function for its requests, which refuses by itself once the window's
 * realtime client has the resource's channel as closed.
 */
import type { RequestFn } from "api/endpoints";
import { channelName } from "api/realtime";
import { request } from "app/services/api-client";
import { AppError } from "lib/error";
import type { ResourceId } from "lib/resource-proxy";
import { getState } from "store/state";
import { type RealtimeClient, realtimeClient } from "sync/realtime";

/** What the backend has closed isn't asked for: browsers report every refusal. */
export function requestFor(resource: ResourceId<"document-manager" | "object-manager">): RequestFn {
  const name = channelName(resource);
  return async (call) => {
    // Checked at each call, since the channel may close long after the function was made. The
    // status 403 lets callers that read it handle this like a refusal from the backend.
    if (windowRealtime().isClosed(name)) throw new AppError("This is no longer open to the person", { status: 403 });
    return request(call);
  };
}

export function windowRealtime(): RealtimeClient {
  return realtimeClient(request, getState().sources.clientId);
}
