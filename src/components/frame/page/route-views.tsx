/*
 * Maps route names to the elements that stand for them. The elements are created once, when the
 * module loads, but a page's component runs only when its element is rendered. Names that lead on
 * share a single spinner element, and some workspace names share a component, so a change to one
 * such component shows under several routes. The type excludes by prefix: "onboarding/" with
 * anything after it is out, while plain "onboarding" stays in. The map is Partial, so a lookup can
 * give undefined and its reader has to allow for that.
 */
import {
  InviteEditorsPage,
  JoinWorkspacePage,
  MarketingSubscribeCard,
  NewWorkspacePage,
  SelfSegmentationCard,
} from "components/account/onboarding/lazy";
import { lazyView } from "components/frame/page/pieces";
import { AppErrorPage, InvalidSessionPage } from "components/frame/page/views";
import { LoadingView } from "components/kit/display/spinner/views";
import type { RouteName } from "lib/router";
import type { Children } from "views";

/** Without the routes of modules that have a view of their own. */
export type PageRouteName = Exclude<
  RouteName,
  `${"onboarding/" | "playbook" | "playground"}${string}` | "object-explorer" | "teleport"
>;

/**
 * The import sits inside the function, so the consent module isn't loaded together with this map.
 */
const ConsentPage = lazyView(async () => (await import("components/account/consent/views")).ConsentPage);

/** Its page only finds the way to another. */
const leadsOn = <LoadingView />;

/** What the routes that belong to no area show once their page is active. */
export const routeViews: Partial<Record<PageRouteName, Children>> = {
  "invite-members": <InviteEditorsPage />,
  "new-workspace": <NewWorkspacePage />,
  "join-workspace": <JoinWorkspacePage />,
  "join-discoverable-workspace": <JoinWorkspacePage />,
  "create-required-workspace": <NewWorkspacePage />,
  "join-required-workspace": <JoinWorkspacePage />,
  onboarding: <SelfSegmentationCard />,
  subscribe: <MarketingSubscribeCard />,
  "re-consent": <ConsentPage />,

  "invalid-session": <InvalidSessionPage />,
  "app-error": <AppErrorPage />,

  login: leadsOn,
  app: leadsOn,
  root: leadsOn,
  new: leadsOn,
  "new-presentation-from-template": leadsOn,
  notifications: leadsOn,
  "email-preferences": leadsOn,
  "notifications-preferences": leadsOn,
  "slack-install": leadsOn,
  "last-workspace": leadsOn,
  "first-workspace-redirect": leadsOn,
  "share-join": leadsOn,
  "workspace-join": leadsOn,
  "workspace-join-document": leadsOn,
  "document-by-id": leadsOn,
  "document-link": leadsOn,
  "slide-link": leadsOn,
  "comment-link": leadsOn,
  "google-import-auth-code": leadsOn,
  "google-import-spreadsheet": leadsOn,
  "google-import-callback": leadsOn,
};
