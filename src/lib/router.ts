/** Route name: its path, from which its parameters follow. Each module with routes adds them. */
export interface Routes {
  "invalid-session": "/app/invalid-session";
  /**
   * Has no path parameters and seven query names, all optional, so a route to it needs no
   * `params`. Underscores stay: the key is `error_description`, since only hyphens are turned into
   * capitals.
   */
  login: "/app/login?code&state&error&error_description&email_verified&verification_id&verification_callback";
  "re-consent": "/app/re-consent";
  /**
   * Needs `workspaceId` and `documentId`; the rest may be missing, with "custom-link" read as
   * `customLink` and "utm_source" unchanged.
   */
  document: "/app/presentation/:workspace-id/:document-id?live&tab&custom-link&utm_source&utm_campaign";
  /**
   * Other patterns have the same number of segments: "/app/presentation/w/d/analytics" would fit
   * here with "analytics" as the slide id, and the path of "document-link" with "link" as the
   * workspace id. Whatever matches addresses must let the fixed word win.
   */
  slide: "/app/presentation/:workspace-id/:document-id/:slide-id?live&tab&custom-link&utm_source&utm_campaign";
  comment: "/app/presentation/:workspace-id/:document-id/:slide-id/:comment-id?utm_source&utm_campaign";
  "document-analytics": "/app/presentation/:workspace-id/:document-id/analytics?custom-link";
  "theme-builder": "/app/theme-builder/:workspace-id/:document-id/:slide-id";
  "theme-builder-theme": "/app/theme-builder/:workspace-id/:document-id/:slide-id/:theme-id";
  player: "/app/player/:workspace-id/:document-id";
  "player-slide": "/app/player/:workspace-id/:document-id/:slide-id";
  "speaker-view": "/app/speaker-view/:workspace-id/:document-id/:slide-id";
  "reader-document": "/app/reader/:workspace-id/:document-id";
  "reader-slide": "/app/reader/:workspace-id/:document-id/:slide-id";
  "reader-comment": "/app/reader/:workspace-id/:document-id/:slide-id/:comment-id";
  "public-player-beta": "/app/public/player_beta/:document-id";
  "public-document": "/app/public/presentation/:document-id";
  "public-player-beta-slide": "/app/public/player_beta/:document-id/:slide-id";
  "public-slide": "/app/public/presentation/:document-id/:slide-id";
  "public-player": "/app/public/player/:document-id?visit";
  "public-player-slide": "/app/public/player/:document-id/:slide-id?visit";
  home: "/app/dashboard/:workspace-id/home";
  "private-folder": "/app/dashboard/private/:workspace-id/folder/:folder-id";
  "workspace-settings": "/app/dashboard/:workspace-id/settings";
  "private-space": "/app/dashboard/private/:workspace-id";
  new: "/app/new";
  "new-in-workspace": "/app/new/:workspace-id";
  "template-details": "/app/dashboard/:workspace-id/new-presentation/:template-id";
  folder: "/app/dashboard/:workspace-id/folder/:folder-id";
  /**
   * Longer addresses such as those of `home` and `trash` begin with this one, so a match has to
   * cover the whole path and not just its start.
   */
  dashboard: "/app/dashboard/:workspace-id?tab";
  "shared-folder": "/app/dashboard/shared/:workspace-id/folder/:folder-id";
  "shared-space": "/app/dashboard/shared/:workspace-id";
  library: "/app/dashboard/:workspace-id/library/:library-folder-key";
  "library-details": "/app/dashboard/:workspace-id/library/:library-folder-key/:library-item-id";
  trash: "/app/dashboard/:workspace-id/trash";
  "invite-members": "/app/dashboard/:workspace-id/new/invite-members";
  "template-picker": "/app/dashboard/:workspace-id/new-presentation";
  generate: "/app/dashboard/:workspace-id/generate";
  welcome: "/app/dashboard/:workspace-id/welcome?tab";
  sidebar: "/app/dashboard/:workspace-id/sidebar";
  "workspace-editors": "/app/dashboard/:workspace-id/editors?tab";
  "new-workspace": "/app/dashboard/workspace/new";
  settings: "/app/settings/:workspace-id";
  "workspace-notifications": "/app/notifications/:workspace-id";
  "guest-workspace": "/app/dashboard/guest-workspace/:workspace-id?tab";
  "guest-workspace-sidebar": "/app/dashboard/guest-workspace/:workspace-id/sidebar";
  "new-presentation-from-template": "/app/dashboard/new-presentation/:template-id";
  "share-join": "/app/share/join/:share-token";
  "workspace-join": "/app/workspace/join/:invitation-token?utm_source&utm_campaign";
  "workspace-join-document": "/app/workspace/join/:invitation-token/:document-id?utm_source&utm_campaign";
  onboarding: "/app/onboarding";
  "create-required-workspace": "/app/create-required-workspace";
  "join-required-workspace": "/app/join-required-workspace";
  "join-workspace": "/app/dashboard/workspace/join-workspace";
  app: "/app";
  /**
   * The path has no segments, so only query names are left. Their leading colon is dropped, which
   * gives `api_override_url` and `payloadUrl`, both optional.
   */
  root: "/?:api_override_url&:payload-url";
  "slack-install": "/app/slack/install";
  /**
   * Fits the pattern of `settings` too, with "notifications" as the workspace id, so the fixed
   * word has to count for more than the parameter.
   */
  notifications: "/app/settings/notifications";
  "email-preferences": "/app/preferences/emails";
  "notifications-preferences": "/app/preferences/notifications?outcome";
  "last-workspace": "/app/last-workspace";
  "first-workspace-redirect": "/app/first-workspace";
  "app-error": "/app/error";
  "document-link": "/app/presentation/link/:workspace-id/:document-id";
  "slide-link": "/app/presentation/link/:workspace-id/:document-id/:slide-id";
  "comment-link": "/app/presentation/link/:workspace-id/:document-id/:slide-id/:comment-id";
  "join-discoverable-workspace": "/app/dashboard/workspace/join-discoverable";
  "google-import-auth-code": "/app/import/google/process-auth-code?code&state&error";
  "google-import-spreadsheet": "/app/import/google/spreadsheets/get-document";
  "google-import-callback": "/app/import/callback/google?code&state&error";

  "onboarding/start": "/app/onboarding/start";
  "onboarding/name": "/app/onboarding/name";
  "onboarding/join-workspace": "/app/onboarding/join-workspace";
  "onboarding/create-workspace": "/app/onboarding/create-workspace";
  "onboarding/invite-members": "/app/onboarding/invite-members";
  "onboarding/role": "/app/onboarding/role";
  "onboarding/company-size": "/app/onboarding/company-size";
  "onboarding/marketing-opt-in": "/app/onboarding/marketing-opt-in";
  subscribe: "/app/subscribe";

  playbook: "/app/playbook";
  "playbook-story": "/app/playbook/*story-id";
  "object-explorer": "/app/playbook/playground/object-explorer/:keyspace-scope/:keyspace-id?workspace-id";
  teleport: "/app/playground/teleport/:destination";
  /**
   * The star takes the rest of the path, slashes included, as the one parameter `path`. An address
   * of `teleport` fits here as well, and the more exact pattern must be preferred.
   */
  playground: "/app/playground/*path";
}

/**
 * Since `Routes` is an interface, keys that modules merge into it join this union, and `Route` and
 * `RouteState` grow with it.
 */
export type RouteName = keyof Routes;

/**
 * Splits at the first hyphen and recurses on the rest: "library-folder-key" gives "library" and
 * "folder-key", then `libraryFolderKey`. Text without a hyphen comes back as it is.
 */
type Camel<Text extends string> = Text extends `${infer Head}-${infer Rest}`
  ? `${Head}${Capitalize<Camel<Rest>>}`
  : Text;

/**
 * Splits at each slash and unites what the segments give. A fixed word gives `never`, which
 * vanishes from a union, so "/app/reader/:workspace-id/:document-id" leaves "workspace-id" |
 * "document-id".
 */
type PathKey<Path extends string> = Path extends `${infer Head}/${infer Rest}`
  ? PathKey<Head> | PathKey<Rest>
  : Path extends `:${infer Key}` | `*${infer Key}`
    ? Key
    : never;

/**
 * Splits at each "&". Unlike in a path, a bare word is a name here too, so the colon is optional
 * and only stripped.
 */
type QueryKey<Query extends string> = Query extends `${infer Head}&${infer Rest}`
  ? QueryKey<Head> | QueryKey<Rest>
  : Query extends `:${infer Key}`
    ? Key
    : Query;

/**
 * Cuts at the "?" and makes the names before it required and those after it optional. A pattern
 * without "?" takes the second branch, where all names are required. Keys are renamed only here,
 * so the two helpers above return them as written in the pattern.
 */
type Params<Path> = Path extends `${infer Head}?${infer Query}`
  ? { readonly [Key in PathKey<Head> as Camel<Key>]: string } & {
      /**
       * Values are text even where the name looks like a flag, as `live` does; whoever reads one
       * must convert it.
       */
      readonly [Key in QueryKey<Query> as Camel<Key>]?: string;
    }
  : Path extends string
    ? { readonly [Key in PathKey<Path> as Camel<Key>]: string }
    : never;

/** ":workspace-id" is `workspaceId`; names after "?" may be missing. */
export type RouteParams<Name extends RouteName> = Params<Routes[Name]>;

/** Where to go. */
export type Route = {
  /**
   * Looking the mapped type up by `RouteName` gives a union with one member for each route. So
   * `name` decides which `params` are accepted, and a check of `name` narrows them; a single
   * object type with both unions would let the name of one route go with the parameters of
   * another.
   */
  [Name in RouteName]: { readonly name: Name; readonly opts?: NavigationNotes } & Given<RouteParams<Name>>;
}[RouteName];

/**
 * `{}` is assignable to `Wanted` only when no key is required. So `params` may be left out for
 * `app` and `login`, but not for `home`, which needs `workspaceId`.
 */
type Given<Wanted> = {} extends Wanted ? { readonly params?: Wanted } : { readonly params: Wanted };

/** The address of a route; a path unless absolute. */
export type Href = (route: Route, options?: { readonly absolute?: boolean }) => string;

/** For tracking. */
export interface NavigationNotes {
  /**
   * Notes stand beside `params` and are not derived from the pattern, so no route has to declare
   * them.
   */
  readonly source?: string;
  readonly folderLevel?: number;
}

/** Where one is. */
export type RouteState = {
  /**
   * Built as a union like `Route`, but `params` is present even when the route has none, so
   * readers need not test for it.
   */
  [Name in RouteName]: { readonly name: Name; readonly params: RouteParams<Name> } & Arrival;
}[RouteName];

/**
 * Joined to each member of `RouteState`. `Route` has no `replaced`, as that is known of an arrival
 * and not asked for in a destination.
 */
interface Arrival {
  /** In place of another history entry. */
  readonly replaced?: boolean;
  readonly opts?: NavigationNotes;
}

/**
 * `sameModule` is required even when `from` is absent, so whoever makes the first transition has
 * to give it a value as well.
 */
export interface RouteTransition {
  readonly to: RouteState;
  /** Absent the first time. */
  readonly from?: RouteState;
  /** Both belong to one module, so its view stays. */
  readonly sameModule: boolean;
}
