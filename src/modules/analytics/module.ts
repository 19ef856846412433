/*
 * Turns each `track` call into an "analytics/track-event" event on the store, with the name and
 * properties as its arguments; the module itself holds no state.
 */
import type { Properties } from "app/services/analytics/core";
import type { ModuleDefinition } from "runtime/app";
import { dispatch } from "store/events";

export interface AnalyticsModule {
  track(name: string, properties?: Properties): void;
}

declare module "runtime/app" {
  interface ModuleApis {
    analytics: AnalyticsModule;
  }
}

export const analyticsModule: ModuleDefinition<"analytics"> = {
  state: undefined,
  api: () => ({ track: (name, properties) => dispatch(["analytics/track-event", name, properties]) }),
};
