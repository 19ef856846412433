import { t } from "app/services/l10n";
import { LeaveQuestion } from "components/kit/overlays/confirm/leave-question";
import { useModalProps } from "components/kit/overlays/modal/views";
import type { View } from "views";

/** Asked before a page is left on which a call runs. */
export const LeaveConfirmationModal: View = () => {
  const presenting = useModalProps("leave-confirmation")?.target === "player-slide";
  return (
    <LeaveQuestion
      id="leave-confirmation"
      title={t(presenting ? "leave/title-presenting" : "leave/title")}
      text={t("leave/text")}
      confirmLabel={t(presenting ? "leave/confirm-presenting" : "leave/confirm")}
    />
  );
};
