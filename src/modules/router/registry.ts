import type { Href, Route, RouteState, WorkspaceRouteName } from "lib/router";

declare module "store/registry" {
  interface Effects {
    "router/navigate": Route;
    /** In place of the current history entry. */
    "router/navigate-replace": Route;
    /** The same, also to where one is. */
    "router/navigate-replace-force": Route;
    "router/navigate-to-path": string;
  }

  interface Events {
    "router/navigate": [route: Route];
    "router/navigate-replace": [route: Route];
    /** A page of the current workspace. */
    "router/navigate-to-route": [name: WorkspaceRouteName];
  }

  interface Subs {
    "router/current-route": [[], RouteState | undefined];
    "router/url-for": [[], Href];
  }
}
