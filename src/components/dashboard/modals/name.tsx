/*
 * Asks for a name and an emoji, for a new folder or for one being renamed. Both are held as local
 * state that starts from the modal's props, and reach the caller through onSubmit only when the
 * form is sent. The emoji comes from a popover inside the form, which hands the focus back to the
 * name afterwards.
 */
import { EmojiPicker } from "components/dashboard/modals/emoji-picker";
import { close } from "components/dashboard/modals/pieces";
import { t } from "components/dashboard/modals/texts";
import { Emoji } from "components/dashboard/place-icon";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import { type SyntheticEvent, useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import type { Modals } from "store/registry";
import type { View } from "views";

const ID = "dashboard/name-modal";
/**
 * Enforced by the input's maxLength, which counts UTF-16 units, so an emoji typed into the name
 * takes two or more.
 */
const MAX_LENGTH = 255;

const NameDialog: View<Modals[typeof ID]> = ({ create, onSubmit, ...initial }) => {
  // The props are read only on mount and later serve as the baseline for spotting a change.
  const [name, setName] = useState(initial.name);
  const [emoji, setEmoji] = useState(initial.emoji);
  const input = useRef<HTMLInputElement>(null);
  // A ref, because it changes at once: a second Enter before the dialog has gone would still see
  // the old value of a state, and a folder could be created twice.
  const isSent = useRef(false);
  useEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, []);

  function submit(event: SyntheticEvent): void {
    // Keeps the browser from sending the form itself and reloading the page.
    event.preventDefault();
    if (isSent.current) return;
    isSent.current = true;
    close(ID);
    // Saved as it was, it would take back what somebody else has named the folder meanwhile.
    if (create || name !== initial.name || emoji !== initial.emoji) onSubmit(name, emoji);
  }

  // Undefined is a valid choice and clears the emoji, after which the button shows the folder
  // icon.
  function chooseEmoji(chosen?: string): void {
    setEmoji(chosen);
    dispatch(["popover/close"]);
    input.current?.focus();
  }

  // A name of only spaces disables the submit button, and with it the browser's sending on Enter,
  // so submit needs no check for an empty name. What it passes on is the name as typed, not
  // trimmed.
  return (
    <Modal id={ID} width={310} dim="light" title={t(create ? "name/new-title" : "name/rename-title")}>
      <form className="rename-form" onSubmit={submit}>
        <div className="rename-form-container">
          <NamedPopover
            name="dashboard/emoji-picker"
            className="emoji-picker-popover"
            onTop
            padding={false}
            overrideShortcuts="*"
            content={<EmojiPicker onSelect={chooseEmoji} />}
            trigger={
              <Button className="select big" testId="rename-modal-emoji-selector" aria-label={t("name/emoji")}>
                {emoji ? <Emoji emoji={emoji} /> : <SvgIcon name="folder" />}
                <SvgIcon name="arrow-down-small" />
              </Button>
            }
          />
          <input
            ref={input}
            className="input big custom-name"
            data-test-id="rename-modal-name-input"
            aria-label={t("name/placeholder")}
            placeholder={t("name/placeholder")}
            autoComplete="off"
            maxLength={MAX_LENGTH}
            value={name}
            onChange={(event) => setName(event.target.value)}
          />
        </div>
        <Button type="submit" className="action big full" testId="rename-modal-button" disabled={!name.trim()}>
          {t(create ? "name/create" : "name/save")}
        </Button>
      </form>
    </Modal>
  );
};

/** Asks for a folder's name and emoji. */
export const NameModal: View = () => {
  // Mounting the dialog only while there are props makes each opening start from that folder's
  // values.
  const props = useModalProps(ID);
  return props && <NameDialog {...props} />;
};
