import { startFlags, stopFlags, updateContext } from "app/services/feature-flags/fx";
import { routeParam } from "lib/router";
import type { ModuleDefinition } from "runtime/app";

declare module "runtime/app" {
  interface ModuleApis {
    "feature-flags": undefined;
  }
}

/** The state is the way to stop following the routes. */
export const featureFlagsModule: ModuleDefinition<"feature-flags", (() => void) | undefined> = {
  state: undefined,
  start(_state, { log }) {
    startFlags();
    // A flag may have another value in each workspace.
    return log.listen("router/transition", ({ data: { to, from } }) => {
      const workspaceId = routeParam(to, "workspaceId");
      if (!from || (workspaceId && workspaceId !== routeParam(from, "workspaceId"))) updateContext(workspaceId);
    });
  },
  async stop(stopFollowing) {
    stopFollowing?.();
    await stopFlags();
    return undefined;
  },
  api: () => undefined,
};
