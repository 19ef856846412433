import {
  InviteEditorsPage,
  JoinWorkspacePage,
  MarketingSubscribeCard,
  NewWorkspacePage,
  SelfSegmentationCard,
} from "components/account/onboarding/lazy";
import { WelcomeScreen } from "components/account/welcome/views";
import { WorkspaceFrame } from "components/dashboard/overview/frame";
import { WorkspaceOverview } from "components/dashboard/overview/views";
import { type Feature, NotBuilt } from "components/frame/not-built/views";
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

const ConsentPage = lazyView(async () => (await import("components/account/consent/views")).ConsentPage);

const inWorkspace = (content: Children) => <WorkspaceFrame>{content}</WorkspaceFrame>;
const notBuilt = (feature: Feature) => inWorkspace(<NotBuilt feature={feature} />);
const overview = inWorkspace(<WorkspaceOverview />);
/** Its page only finds the way to another. */
const leadsOn = <LoadingView />;

/** What the routes that belong to no area show once their page is active. */
export const routeViews: Partial<Record<PageRouteName, Children>> = {
  dashboard: overview,
  home: overview,
  sidebar: overview,
  "private-space": overview,
  "shared-space": overview,
  "guest-workspace": overview,
  "guest-workspace-sidebar": overview,
  folder: notBuilt("folder"),
  "private-folder": notBuilt("folder"),
  "shared-folder": notBuilt("folder"),
  library: notBuilt("library"),
  "library-details": notBuilt("library"),
  trash: notBuilt("trash"),
  "template-picker": notBuilt("templates"),
  "template-details": notBuilt("templates"),
  "new-presentation-from-template": notBuilt("templates"),
  generate: notBuilt("generator"),
  new: notBuilt("new"),
  "new-in-workspace": notBuilt("new"),
  "workspace-editors": notBuilt("members"),
  "workspace-settings": notBuilt("settings"),
  settings: notBuilt("settings"),
  "workspace-notifications": notBuilt("notifications"),
  notifications: notBuilt("settings"),
  "email-preferences": notBuilt("settings"),
  "notifications-preferences": notBuilt("settings"),
  "slack-install": notBuilt("page"),

  welcome: inWorkspace(<WelcomeScreen />),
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
