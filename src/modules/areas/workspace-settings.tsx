// The settings of a workspace, and the page of rows that a phone has in their place.
import "modules/areas/dashboard";
import "modules/areas/workspace";
import "app/dashboard/settings/fx";
import { inFrame } from "components/dashboard/page/routes";
import { PhoneSettingsPage } from "components/dashboard/settings/phone";
import { SettingsPage } from "components/dashboard/settings/views";
import { registerRouteViews } from "components/frame/page/route-view";

registerRouteViews({ "workspace-settings": inFrame(<SettingsPage />), settings: inFrame(<PhoneSettingsPage />) });
