/*
 * Takes written feedback on the layout ideas and sends it off as an event. The button and the
 * modal share no state of their own; the store's modal events connect them. Both the button and
 * the sending depend on a feedback folder being known, and the form also needs the current
 * template.
 */
import { t } from "app/editor/suggestions/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { escapeHtml } from "lib/text/format";
import { sanitizeRichHtml } from "model/rich-html";
import { type SyntheticEvent, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The id has to be the same as the one given to FeedbackModal, or nothing would open.
 */
const openForm = () => dispatch(["modal/open", "suggestions/feedback", {}]);
const closeForm = () => dispatch(["modal/close"]);

export const FeedbackButton: View<{ compact: boolean }> = ({ compact }) => {
  // Without a folder a message would have no destination, so no button is offered.
  if (!useSub("suggestions/feedback-folder-id")) return null;
  return compact ? (
    <IconButton name="feedback" aria-label={t("ideas/share-feedback")} onClick={openForm} />
  ) : (
    <Button className="mulitple-suggestions small transparent grey-text has-icon" onClick={openForm}>
      <SvgIcon name="feedback" size="small" />
      {t("ideas/share-feedback")}
    </Button>
  );
};

const FeedbackForm: View = () => {
  const folderId = useSub("suggestions/feedback-folder-id");
  const template = useSub("templates/current-template");
  const [message, setMessage] = useState("");

  function submit(event: SyntheticEvent): void {
    event.preventDefault();
    // Either may be gone by the time of sending. The form then stays open and keeps the message.
    if (!folderId || !template) return;
    // Space around the whole message goes first, so no empty paragraphs stand at its ends; an
    // empty line in the middle still becomes one.
    const paragraphs = message.trim().split("\n");
    // Each line is escaped before it is wrapped, so a typed angle bracket stays text while the
    // paragraph tags remain markup. The sanitizer then gets the joined result.
    const comment = sanitizeRichHtml(paragraphs.map((line) => `<p>${escapeHtml(line)}</p>`).join(""));
    dispatch(["suggestions/send-feedback", { folderId, template: { id: template.id, name: template.name }, comment }]);
    // Closes at once, without waiting for the outcome of the sending.
    closeForm();
  }

  // A message of nothing but space keeps the send button disabled, which is why submit doesn't
  // test for it.
  return (
    <form className="suggestions-feedback" onSubmit={submit}>
      <p>{t("ideas/feedback-advice")}</p>
      <p className="secondary">{t("ideas/feedback-shared")}</p>
      <textarea
        name="message"
        className="input"
        rows={4}
        aria-label={t("ideas/feedback-question")}
        value={message}
        onChange={(event) => setMessage(event.target.value)}
      />
      <footer>
        <Button onClick={closeForm}>{t("common/cancel")}</Button>
        <Button type="submit" className="action" disabled={!message.trim()}>
          {t("ideas/send")}
        </Button>
      </footer>
    </form>
  );
};

export const FeedbackModal: View = () => (
  <Modal id="suggestions/feedback" width={480} dim="light" title={t("ideas/feedback-question")}>
    <FeedbackForm />
  </Modal>
);
