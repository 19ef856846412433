import type { RouteName } from "lib/router";
import type { ModuleDefinition } from "runtime/app";
import { dispatch } from "store/events";

declare module "runtime/app" {
  interface ModuleApis {
    "marketing-trackers": undefined;
  }
}

/** The pages at which a campaign counts somebody as arrived. */
const TRACKED_ROUTES: ReadonlySet<RouteName> = new Set([
  "join-required-workspace",
  "dashboard",
  "onboarding",
  "invite-members",
  "sidebar",
] as const);

function onArrival(route: RouteName): void {
  // Which services may run depends on the page and on who is signed in.
  dispatch(["analytics/start-integrations"]);
  // The data layer exists only where the tag manager is configured.
  const { dataLayer } = window as { dataLayer?: unknown[] };
  if (TRACKED_ROUTES.has(route)) dataLayer?.push({ event: "page-view", route });
}

export const marketingTrackersModule: ModuleDefinition<"marketing-trackers", { readonly stopListening?: () => void }> =
  {
    state: {},
    start: (_, { log }) => ({ stopListening: log.listen("router/transition", ({ data }) => onArrival(data.to.name)) }),
    stop({ stopListening }) {
      stopListening?.();
      return {};
    },
  };
