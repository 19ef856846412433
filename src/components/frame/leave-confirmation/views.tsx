import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { dispatch } from "store/events";
import type { View } from "views";

/** Asked before a page is left on which a call runs; the navigation waits for the answer. */
export const LeaveConfirmationModal: View = () => {
  const question = useModalProps("leave-confirmation");
  const presenting = question?.target === "player-slide";
  function answer(how: "onConfirm" | "onCancel") {
    dispatch(["modal/close", "leave-confirmation"]);
    question?.[how]();
  }
  return (
    <Modal
      id="leave-confirmation"
      top
      dim="light"
      width={250}
      title={t(presenting ? "leave/title-presenting" : "leave/title")}
      onClose={() => answer("onCancel")}
      footer={
        <Button className="action error medium full" onClick={() => answer("onConfirm")}>
          {t(presenting ? "leave/confirm-presenting" : "leave/confirm")}
        </Button>
      }
    >
      <p className="secondary">{t("leave/text")}</p>
    </Modal>
  );
};
