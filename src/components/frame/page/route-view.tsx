import { routeViews } from "components/frame/page/route-views";
import { ExternalLinkGuard } from "components/frame/root/link-guard";
import { LoadingView } from "components/kit/display/spinner/views";
import type { RouteName, RouteState } from "lib/router";
import { useSub } from "store/views";
import type { Children, View } from "views";

type RouteViews = Partial<Record<RouteName, Children>>;

const views: RouteViews = { ...routeViews };

/** An area brings the views of its routes. Elements, so that a frame that two routes share stays mounted. */
export function registerRouteViews(own: RouteViews): void {
  Object.assign(views, own);
}

/** `route`: the one whose page has been activated. */
export const RouteView: View<{ route?: RouteState }> = ({ route }) => {
  // The guard asks once, when it mounts, whether somebody is signed in.
  const userId = useSub("user/current")?.userId;
  return <ExternalLinkGuard key={userId}>{(route && views[route.name]) ?? <LoadingView />}</ExternalLinkGuard>;
};
