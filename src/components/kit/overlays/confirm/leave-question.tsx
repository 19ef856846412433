/*
 * Asks in a modal whether to leave and hands the answer to the callbacks in that modal's props.
 * Both buttons and the modal's own onClose go through answer, while the effect's cleanup cancels a
 * question that goes away unanswered. The two share a ref to the props object answered last, which
 * keeps them from both calling back.
 */
import { t } from "app/services/l10n";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

interface Props {
  readonly id: "unsynced-changes" | "leave-confirmation";
  readonly title: string;
  readonly text: string;
  readonly confirmLabel: string;
  /** Leaving loses something; true */
  readonly grave?: boolean;
}

/** Leave or stay? A navigation waits for the answer, so exactly one is given, however the question goes away. */
export const LeaveQuestion: View<Props> = ({ id, title, text, confirmLabel, grave = true }) => {
  const question = useModalProps(id);
  const answered = useRef<typeof question>(undefined);

  useEffect(
    () => () => {
      // Runs when the props are replaced or the component unmounts. A question still in the store
      // is left alone, since it can yet be answered.
      if (question !== answered.current && question !== readSub("modal/props", id)) question?.onCancel();
      answered.current = undefined;
    },
    [question, id],
  );

  function answer(callback: "onConfirm" | "onCancel"): void {
    if (answered.current === question) return;
    // Marked before the dispatch, so that neither a second click nor the cleanup set off by
    // closing answers again.
    answered.current = question;
    dispatch(["modal/close", id]);
    question?.[callback]();
  }

  const footer = (
    <>
      <Button className="medium" onClick={() => answer("onCancel")}>
        {t("kit/stay")}
      </Button>
      <Button className={["medium action", grave && "error"]} onClick={() => answer("onConfirm")}>
        {confirmLabel}
      </Button>
    </>
  );
  return (
    <Modal id={id} top dim="light" width={400} title={title} onClose={() => answer("onCancel")} footer={footer}>
      <p className="secondary">{text}</p>
    </Modal>
  );
};
