// The page of a workspace's members, invitations and guests.
import "modules/areas/dashboard";
import "modules/areas/workspace";
import "app/dashboard/members/fx";
import "app/dashboard/members/subs";
import { MembersPage } from "components/dashboard/members/views";
import { inFrame } from "components/dashboard/page/routes";
import { registerRouteViews } from "components/frame/page/route-view";

registerRouteViews({ "workspace-editors": inFrame(<MembersPage />) });
