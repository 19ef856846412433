/*
 * Registers, as a side effect of being imported, what is drawn for the dashboard's routes. The
 * elements are built once at load and wrapped in DashboardFrame, some with an ImportDropZone
 * inside it.
 */
import { InboxPage } from "components/collaboration/bar-views";
import { LocationContent } from "components/dashboard/location/views";
import { DashboardFrame } from "components/dashboard/page/views";
import { lazyView } from "components/frame/page/pieces";
import { registerRouteViews } from "components/frame/page/route-view";
import { ImportDropZone } from "components/import-export/importer/drop-zone";
import type { Children } from "views";

const WelcomeScreen = lazyView(async () => (await import("components/account/welcome/views")).WelcomeScreen);

/**
 * The frame is always the outer layer, so the drop zone of inDropZone surrounds the page's content
 * but not the side bar or the title bar.
 */
export const inFrame = (content: Children) => <DashboardFrame>{content}</DashboardFrame>;
const inDropZone = (content: Children) => inFrame(<ImportDropZone>{content}</ImportDropZone>);
/**
 * Many routes share this one element and it takes no props, so LocationContent has to find out by
 * itself which place is shown.
 */
const location = inDropZone(<LocationContent />);

// The library, the trash, the members and the settings are areas of their own, and bring their views.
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
  welcome: inDropZone(<WelcomeScreen />),
  // Their modals cover the page.
  "template-picker": inFrame(null),
  "template-details": inFrame(null),
});
