export { buildPath, matchPath, routeParam } from "lib/router/match";
export type * from "lib/router/types";
