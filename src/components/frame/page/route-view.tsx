import { routeViews } from "components/frame/page/route-views";
import { ExternalLinkGuard } from "components/frame/root/link-guard";
import { LoadingView } from "components/kit/display/spinner/views";
import type { RouteName, RouteState } from "lib/router";
import { useSub } from "store/views";
import type { Children, View } from "views";

const views: Partial<Record<RouteName, Children>> = routeViews;

/** `route`: the one whose page has been activated. */
export const RouteView: View<{ route?: RouteState }> = ({ route }) => {
  // The guard asks once, when it mounts, whether somebody is signed in.
  const userId = useSub("user/current")?.userId;
  return <ExternalLinkGuard key={userId}>{(route && views[route.name]) ?? <LoadingView />}</ExternalLinkGuard>;
};
