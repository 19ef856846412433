// The page of what was deleted, and the ways out of there.
import "modules/areas/dashboard";
import "app/dashboard/trash/fx";
import { inFrame } from "components/dashboard/page/routes";
import { TrashPage } from "components/dashboard/trash/views";
import { registerRouteViews } from "components/frame/page/route-view";

registerRouteViews({ trash: inFrame(<TrashPage />) });
