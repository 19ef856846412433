/*
 * Chooses the wording of the leave question from the modal's props, with the same modal id in each
 * case.
 */
import { t } from "app/services/l10n";
import { LeaveQuestion } from "components/kit/overlays/confirm/leave-question";
import { useModalProps } from "components/kit/overlays/modal/views";
import type { View } from "views";

/** Asked before a page is left on which a call runs or a take isn't kept yet. */
export const LeaveConfirmationModal: View = () => {
  // Without props both values are undefined, which leads to the plain question.
  const { losesTake, target } = useModalProps("leave-confirmation") ?? {};
  // Comes before the target is looked at: a take that would be lost matters more than a running
  // presentation.
  if (losesTake)
    return (
      <LeaveQuestion
        id="leave-confirmation"
        title={t("leave/title-take")}
        text={t("leave/text-take")}
        confirmLabel={t("leave/confirm-take")}
      />
    );
  const presenting = target === "player-slide";
  return (
    <LeaveQuestion
      id="leave-confirmation"
      title={t(presenting ? "leave/title-presenting" : "leave/title")}
      text={t("leave/text")}
      confirmLabel={t(presenting ? "leave/confirm-presenting" : "leave/confirm")}
    />
  );
};
