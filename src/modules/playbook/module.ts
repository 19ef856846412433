import type { ModuleDefinition } from "runtime/app";

declare module "runtime/app" {
  interface ModuleApis {
    playbook: undefined;
  }
}

/** The component catalogue. Its routes need no log-in, so it stands in the module table on development stages only. */
export const playbookModule: ModuleDefinition<"playbook", undefined, "router" | "main"> = {
  deps: ["router", "main"],
  state: undefined,
  routes: ["playbook", "playbook-story", "object-explorer", "playground"],
  view: async () => (await import("playground/playbook/views")).Playbook,
};
