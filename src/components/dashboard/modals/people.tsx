/*
 * Holds the dialogs about who belongs to a workspace: leaving it, being told what guests can't do,
 * and taking a guest's access away. Each finds its data through its modal id and the store, and
 * hands the actual work to an event. They differ in when they close: removing a guest closes
 * first, while leaving keeps the dialog up with a busy button.
 */
import { CancelButton, CreateWorkspaceButton, close } from "components/dashboard/modals/pieces";
import { t } from "components/dashboard/modals/texts";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export const LeaveWorkspaceModal: View = () => {
  const id = "workspace/leave";
  const workspaceId = useModalProps(id)?.workspaceId;
  // The workspace can be missing from the list while the dialog is still open; the text then stays
  // empty, but the id is enough to leave.
  const workspace = useSub("workspaces/list").find((listed) => listed.workspaceId === workspaceId);
  const leaving = useSub("workspace/leaving");
  if (!workspaceId) return null;
  const footer = (
    <>
      <CancelButton id={id} />
      <Button
        className="big action error"
        aria-busy={leaving}
        onClick={() => dispatch(["workspace/leave", workspaceId])}
      >
        {t("leave/workspace-title")}
      </Button>
    </>
  );
  return (
    <Modal id={id} width={420} dim="light" title={t("leave/workspace-title")} footer={footer}>
      <p className="modal-text">
        {workspace && t(workspace.guest ? "leave/guest-text" : "leave/member-text", workspace)}
      </p>
    </Modal>
  );
};

export const GuestNoticeModal: View = () => {
  const id = "dashboard/guest-create-workspace-modal";
  // Also true for an empty list, so someone without any workspace is offered to create one as
  // well.
  const hasNoWorkspace = useSub("workspaces/list").every(({ guest }) => guest);
  const footer = (
    <>
      <CancelButton id={id} className="full" label={t("common/close")} />
      {hasNoWorkspace && <CreateWorkspaceButton id={id} />}
    </>
  );
  return (
    <Modal id={id} width={396} dim="light" title={t("guest/title")} footer={footer}>
      <div data-test-id="create-workspace-unsupported-for-guests-dialog">
        <p className="modal-text">{t("guest/text")}</p>
        <p className="modal-text">
          <Link href={entry("guest-workspaces-help-uri")} target="_blank">
            {t("guest/help")}
          </Link>
        </p>
      </div>
    </Modal>
  );
};

export const RemoveGuestAccessModal: View = () => {
  const id = "members/remove-guest-access";
  const guest = useModalProps(id);
  // Without props there is nobody to remove, and the handler below can rely on guest being set.
  if (!guest) return null;
  const remove = () => {
    close(id);
    dispatch(["workspace/remove-guest", guest]);
  };
  const footer = (
    <>
      <CancelButton id={id} />
      <Button className="big action error" onClick={remove}>
        {t("guest/remove-title")}
      </Button>
    </>
  );
  // The modal's props double as the values of the text, which takes guestName from them.
  return (
    <Modal id={id} width={420} dim="light" title={t("guest/remove-title")} footer={footer}>
      <p className="modal-text">{t("guest/remove-text", guest)}</p>
    </Modal>
  );
};
