// Earlier versions of slides, and deleted ones.
import "modules/areas/editor";
import "app/collaboration/users/subs";
import "app/collaboration/version-history/fx";
import { VersionHistoryModal } from "components/collaboration/version-history/views";
import { registerView } from "components/frame/registered-views/views";

registerView("version-history", VersionHistoryModal);
