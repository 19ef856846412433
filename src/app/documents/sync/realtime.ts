import { request } from "app/services/api-client";
import { getState } from "store/state";
import { type RealtimeClient, realtimeClient } from "sync/realtime";

export function windowRealtime(): RealtimeClient {
  return realtimeClient(request, getState().sources.clientId);
}
