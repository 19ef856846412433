import { WelcomeScreen } from "components/account/welcome/views";
import { InboxPage } from "components/collaboration/bar-views";
import { LocationContent } from "components/dashboard/location/views";
import { DashboardFrame } from "components/dashboard/page/views";
import { TrashPage } from "components/dashboard/trash/views";
import { AccountSection } from "components/dashboard/workspace/menu/views";
import { type Feature, NotBuilt } from "components/frame/not-built/views";
import { registerRouteViews } from "components/frame/page/route-view";
import type { Children } from "views";

const inFrame = (content: Children) => <DashboardFrame>{content}</DashboardFrame>;
const notBuilt = (feature: Feature) => inFrame(<NotBuilt feature={feature} />);
const location = inFrame(<LocationContent />);

// An area that brings one of these pages registers its own view for the route, inside `DashboardFrame`.
registerRouteViews({
  dashboard: location,
  home: location,
  folder: location,
  "private-space": location,
  "private-folder": location,
  "shared-space": location,
  "shared-folder": location,
  "guest-workspace": location,
  "guest-workspace-sidebar": location,
  sidebar: location,
  "new-in-workspace": location,
  "workspace-notifications": inFrame(<InboxPage />),
  trash: inFrame(<TrashPage />),
  welcome: inFrame(<WelcomeScreen />),
  // Their modals cover the page.
  "template-picker": inFrame(null),
  "template-details": inFrame(null),

  library: notBuilt("library"),
  "library-details": notBuilt("library"),
  "workspace-editors": notBuilt("members"),
  "workspace-settings": notBuilt("settings"),
  // A phone has no other way to sign out.
  settings: inFrame(
    <>
      <AccountSection />
      <NotBuilt feature="settings" />
    </>,
  ),
});
