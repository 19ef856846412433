/*
 * Words the question about unsynced changes from its modal's props and leaves the answering to
 * LeaveQuestion. Without props it falls back to the document wording, with changes counted as not
 * kept and the confirm button marked as grave.
 */
import { t } from "app/services/l10n";
import { LeaveQuestion } from "components/kit/overlays/confirm/leave-question";
import { useModalProps } from "components/kit/overlays/modal/views";
import type { View } from "views";

/** Asks before changes are left behind that the server doesn't have yet. */
export const ConfirmModal: View = () => {
  const { workspaceChange, kept = false } = useModalProps("unsynced-changes") ?? {};
  const what = t(workspaceChange ? "kit/unsynced-workspace" : "kit/unsynced-document");
  return (
    <LeaveQuestion
      id="unsynced-changes"
      title={t("kit/unsynced-title")}
      text={`${what} ${t(kept ? "sync/kept" : "kit/unsynced-unkept")}`}
      confirmLabel={t("kit/unsynced-confirm")}
      grave={!kept}
    />
  );
};
