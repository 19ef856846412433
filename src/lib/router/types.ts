import type { paths } from "lib/router/paths";

/** Route name: its path, from which its parameters follow. */
export type Routes = typeof paths;

export type RouteName = keyof Routes;

type Camel<Text extends string> = Text extends `${infer Head}-${infer Rest}`
  ? `${Head}${Capitalize<Camel<Rest>>}`
  : Text;

type PathKey<Path extends string> = Path extends `${infer Head}/${infer Rest}`
  ? PathKey<Head> | PathKey<Rest>
  : Path extends `:${infer Key}` | `*${infer Key}`
    ? Key
    : never;

type QueryKey<Query extends string> = Query extends `${infer Head}&${infer Rest}`
  ? QueryKey<Head> | QueryKey<Rest>
  : Query extends `:${infer Key}`
    ? Key
    : Query;

type Params<Path> = Path extends `${infer Head}?${infer Query}`
  ? { readonly [Key in PathKey<Head> as Camel<Key>]: string } & {
      readonly [Key in QueryKey<Query> as Camel<Key>]?: string;
    }
  : Path extends string
    ? { readonly [Key in PathKey<Path> as Camel<Key>]: string }
    : never;

/** ":workspace-id" is `workspaceId`; names after "?" may be missing. */
export type RouteParams<Name extends RouteName> = Params<Routes[Name]>;

/** Where to go. */
export type Route = {
  [Name in RouteName]: { readonly name: Name; readonly opts?: NavigationNotes } & Given<RouteParams<Name>>;
}[RouteName];

type Given<Wanted> = {} extends Wanted ? { readonly params?: Wanted } : { readonly params: Wanted };

/** Those that need to know the workspace, and nothing else. */
export type WorkspaceRouteName = {
  [Name in RouteName]: { readonly workspaceId: string } extends RouteParams<Name> ? Name : never;
}[RouteName];

/** The address of a route; a path unless absolute. */
export type Href = (route: Route, options?: { readonly absolute?: boolean }) => string;

/** For tracking. */
export interface NavigationNotes {
  readonly source?: string;
  readonly folderLevel?: number;
}

/** Where one is. */
export type RouteState = {
  [Name in RouteName]: { readonly name: Name; readonly params: RouteParams<Name> } & Arrival;
}[RouteName];

interface Arrival {
  /** In place of another history entry. */
  readonly replaced?: boolean;
  /** For the page to scroll to. */
  readonly scrollTo?: string;
  readonly opts?: NavigationNotes;
}

export interface RouteTransition {
  readonly to: RouteState;
  /** Absent the first time. */
  readonly from?: RouteState;
  /** Both belong to one module, so its view stays. */
  readonly sameModule: boolean;
}
