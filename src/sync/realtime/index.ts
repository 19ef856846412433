export { realtimeClient } from "sync/realtime/client";
export type * from "sync/realtime/types";
export { realtimeStrategy } from "sync/strategies/realtime";
