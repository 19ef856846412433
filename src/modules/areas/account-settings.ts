// The dialog of the person's own account and notifications.
import "modules/areas/filing";
import "app/account/settings/fx";
import "app/account/settings/slack";
import { AccountSettingsModal } from "components/account/settings/views";
import { registerView } from "components/frame/registered-views/views";

registerView("account-settings", AccountSettingsModal);
