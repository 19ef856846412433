/*
 * Lets a person take a document to another workspace, by moving it or by duplicating it. The
 * dialog is mounted only while its modal has props, settles on one destination from the store's
 * list, and sends both the footer button and the list's accept through one submit. A move leaves
 * the dialog open, because the move status kept in the store shows there whether it is busy or has
 * failed. A copy closes the dialog at once and reports its end through a callback.
 */
import type { Place } from "app/dashboard/core";
import { spaceName } from "app/dashboard/places";
import { ALERT_TIMEOUT } from "app/dashboard/writes";
import { CreateWorkspaceButton, close, NotificationStatus } from "components/dashboard/modals/pieces";
import { t } from "components/dashboard/modals/texts";
import { Button } from "components/kit/controls/button/views";
import { SelectableList, WorkspaceLabel } from "components/kit/controls/selectable-list/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { Tcomp } from "components/services/l10n/views";
import type { DocumentId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import type { Modals } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

const ID = "dashboard/change-workspace-modal";
const details = { source: "change-workspace-modal" };

const Dialog: View<Modals[typeof ID]> = ({ documentId, copy, onDone }) => {
  const currentId = useSub("workspace/current-id");
  // Guest workspaces drop out, which can leave the list empty or without the current workspace.
  const destinations = useSub("workspaces/list").filter(({ guest }) => !guest);
  const status = useSub("dashboard/move-status");
  // The original is gone a moment before the dialog closes.
  const [entry] = useState(useSub("dashboard/document-entry", documentId));
  // Until a choice is made the state is undefined and the current workspace stands in for it.
  const [chosenId = currentId, choose] = useState<string>();
  // Someone who is a guest in the current workspace doesn't find it among the destinations, so the
  // first one is preselected. With no destinations this is undefined, and the footer offers to
  // create a workspace.
  const chosen = destinations.find(({ workspaceId }) => workspaceId === chosenId) ?? destinations[0];
  // The status outlives the dialog in the store, so it is cleared on both ends: an old failure
  // would otherwise greet the next document.
  useEffect(() => {
    dispatch(["dashboard/reset-move-status"]);
    return () => dispatch(["dashboard/reset-move-status"]);
  }, []);

  const title = entry?.name || t("frame/untitled");
  // A copy always lands in the private space. A move keeps the kind of space, and an unknown entry
  // counts as private.
  const staysPrivate = copy || entry?.space !== "workspace";
  const canSubmit = chosen && (copy || chosen.workspaceId !== currentId);

  function submit(): void {
    // The list's accept gets here without passing the button's disabled state, and a busy button
    // is only marked as such, so both conditions are checked again.
    if (!canSubmit || status === "loading") return;
    const { workspaceId, editorId, name: workspaceName } = chosen;
    const to: Place = { keyspace: staysPrivate ? ["private-space", editorId] : ["workspace", workspaceId] };
    if (!copy) {
      dispatch(["dashboard/move-document", documentId, to, details]);
      return;
    }
    const alert = { documentTitle: title, workspaceName, workspaceId, timeout: ALERT_TIMEOUT };
    // A caller that gave onDone takes over what follows the copy; only without it does the alert
    // appear.
    const copied = (copyId: DocumentId) =>
      onDone
        ? onDone(copyId, workspaceId)
        : dispatch(["alerts/show", { type: "dashboard/duplicated-to-workspace-alert", ...alert }]);
    dispatch(["document/duplicate", { documentId, to, onDone: copied }, details]);
    close(ID);
  }

  const footer = chosen ? (
    <Button
      className="full action big ellipsis"
      testId="modal-submit-button"
      disabled={!canSubmit}
      aria-busy={status === "loading"}
      onClick={submit}
    >
      <span className="truncate">{t(copy ? "change/copy" : "change/move", { workspace_title: chosen.name })}</span>
    </Button>
  ) : (
    <CreateWorkspaceButton id={ID} />
  );
  const components = { title: <b>{title}</b>, place: <b>{spaceName("private")}</b> };
  const whereTo = staysPrivate ? "change/private-text" : "change/plain-text";
  return (
    <Modal
      id={ID}
      width={350}
      dim="light"
      title={t(copy ? "change/copy-title" : "change/move-title", { presentation_title: title })}
      footer={footer}
    >
      <p className="modal-text change-workspace-presentation-text">
        <Tcomp text={t(copy ? "change/shared-text" : whereTo)} components={components} />
      </p>
      <p className="modal-text">{t(copy ? "change/copy-note" : "change/move-note")}</p>
      <div className="change-workspace-list">
        <SelectableList
          aria-label={t("change/list")}
          items={destinations}
          id={({ workspaceId }) => workspaceId}
          label={(workspace) => <WorkspaceLabel {...workspace} currentWorkspaceId={currentId} />}
          selectedId={chosen?.workspaceId}
          onSelect={choose}
          onAccept={submit}
        />
      </div>
      {!chosen && <NotificationStatus kind="info">{t("change/none")}</NotificationStatus>}
      {status === "error" && (
        <NotificationStatus kind="warning" className="presentation-card-error">
          {t("workspace/move-failed")}
        </NotificationStatus>
      )}
    </Modal>
  );
};

/** Moves to another workspace, or copies what is only shared with the person. */
export const ChangeWorkspaceModal: View = () => {
  const props = useModalProps(ID);
  return props && <Dialog {...props} />;
};
