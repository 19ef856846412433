// What is asked before something is named, moved or left, and said when the backend has kept something else.
import "modules/areas/filing";
import "app/dashboard/overruled";
import "app/dashboard/workspace/outcomes";
import { ChangeWorkspaceModal } from "components/dashboard/modals/change-workspace";
import { MoveModals } from "components/dashboard/modals/moves";
import { NameModal } from "components/dashboard/modals/name";
import { GuestNoticeModal, LeaveWorkspaceModal, RemoveGuestAccessModal } from "components/dashboard/modals/people";
import { registerView } from "components/frame/registered-views/views";

registerView("move-modals", MoveModals);
registerView("change-workspace-modal", ChangeWorkspaceModal);
registerView("name-modal", NameModal);
registerView("guest-notice-modal", GuestNoticeModal);
registerView("leave-workspace-modal", LeaveWorkspaceModal);
registerView("remove-guest-access-modal", RemoveGuestAccessModal);
