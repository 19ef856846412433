// The command palette.
import "modules/areas/filing";
import "app/frame/quick-menu/fx";
import { QuickMenu } from "components/frame/quick-menu/views";
import { registerView } from "components/frame/registered-views/views";

// Imports are evaluated first, so the handlers exist before this view can be found.
registerView("quick-menu", QuickMenu);
