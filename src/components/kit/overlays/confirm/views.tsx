import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

const ID = "unsynced-changes";

/** Asks before changes are left behind that the server doesn't have yet. */
export const ConfirmModal: View = () => {
  const question = useModalProps(ID);
  const answered = useRef<typeof question>(undefined);

  // A navigation waits for the answer, so a question that something else closes or replaces counts as cancelled.
  useEffect(
    () => () => {
      if (question !== answered.current && question !== readSub("modal/props", ID)) question?.onCancel();
      answered.current = undefined;
    },
    [question],
  );

  function answer(callback: "onConfirm" | "onCancel"): void {
    if (answered.current === question) return;
    answered.current = question;
    dispatch(["modal/close", ID]);
    question?.[callback]();
  }

  return (
    <Modal
      id={ID}
      top
      dim="light"
      width={400}
      title={t("kit/unsynced-title")}
      titleStyle={{ fontWeight: "normal" }}
      onClose={() => answer("onCancel")}
      footer={
        <Button className="medium action error" onClick={() => answer("onConfirm")}>
          {t("kit/unsynced-confirm")}
        </Button>
      }
    >
      <p className="secondary">{t(question?.workspaceChange ? "kit/unsynced-workspace" : "kit/unsynced-document")}</p>
    </Modal>
  );
};
