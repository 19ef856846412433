/*
 * Contains the settings steps for picture, name, address and password. The first three keep an
 * unsaved change in `useDraft`, submit it through StepForm as an event and drop it once the store
 * reports "ok" for that step; after that the view shows the `user` it was given again. The
 * password step has nothing to edit and only requests a reset.
 */
import type { UserInfo } from "api/objects";
import { t } from "app/account/settings/texts";
import { StepForm } from "components/account/settings/form";
import { Button } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Select } from "components/kit/controls/list/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { acceptedMimeTypes } from "lib/media";
import { type KeyboardEvent, useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export type StepView = View<{ user: UserInfo }>;

/**
 * Defined outside the views so that it stays the same function. React calls a ref callback again
 * whenever its identity changes, so an inline one would take the focus on each render.
 */
const focus = (field: HTMLInputElement | null) => field?.focus();

/** What is being changed, until it has been saved. */
function useDraft<Value>(step: "avatar" | "name" | "email") {
  // Undefined means that nothing is being changed, which differs from an empty string: a name
  // deleted down to "" is still a draft.
  const [draft, setDraft] = useState<Value>();
  const isSaved = useSub("account-settings/status", step) === "ok";
  // Reacts to the status becoming "ok", not to each render with it, so a change begun after a save
  // isn't wiped. For a second save to clear its draft, the status has to leave "ok" in between.
  useEffect(() => {
    if (isSaved) setDraft(undefined);
  }, [isSaved]);
  return [draft, setDraft] as const;
}

/**
 * Makes a URL under which the browser can show a local file, and undefined when there is no file.
 */
function useObjectUrl(file: File | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    const made = file && URL.createObjectURL(file);
    setUrl(made);
    // Runs when the file changes or the view goes. An object URL keeps its file in memory until it
    // is revoked, and `made` is the one from this very run, whatever the state holds by then.
    return () => (made ? URL.revokeObjectURL(made) : undefined);
  }, [file]);
  return url;
}

export const AvatarStep: StepView = ({ user }) => {
  const [file, setFile] = useDraft<File>("avatar");
  const preview = useObjectUrl(file);
  const saving = useSub("account-settings/status", "avatar") === "progress";

  // Uses the first file only. An empty list gives undefined, which takes away the previous choice
  // and its preview.
  function choose([chosen]: readonly File[]): void {
    setFile(chosen);
    dispatch(["account-settings/set-status", "avatar"]);
  }

  // The button is disabled without a file, and `file &&` repeats the check for the submit handler,
  // where the type still allows undefined.
  return (
    <StepForm
      step="avatar"
      disabled={!file}
      failure={t("account/picture-failed")}
      onSubmit={() => file && dispatch(["account-settings/save-avatar", file])}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the Escape that ends the choice of a file mustn't close the dialog */}
      <div
        className="account-avatar-setting-row"
        data-test-id="account-avatar-setting-row"
        onKeyDown={(event) => event.key === "Escape" && event.stopPropagation()}
      >
        <Avatar
          className="large own"
          name={user.name}
          picture={user.picture}
          aria-label={t("account/current-picture")}
          onLoad={() => dispatch(["account-settings/current-avatar-loaded"])}
          onError={() => dispatch(["account-settings/current-avatar-failed"])}
        />
        {preview && (
          <>
            <SvgIcon name="arrow-right" className="grey" />
            <span className="img-circle large own">
              <img
                src={preview}
                alt={t("account/new-picture")}
                data-test-id="account-image-preview"
                onLoad={() => dispatch(["account-settings/avatar-preview-loaded"])}
                onError={() => {
                  // A picture the browser can't show isn't kept as a draft: clearing it removes
                  // the preview and disables the button, so the file can't be saved.
                  setFile(undefined);
                  dispatch(["account-settings/avatar-preview-failed"]);
                }}
              />
            </span>
          </>
        )}
        <FileInputButton
          className="medium"
          testId="upload-avatar-button"
          inputTestId="upload-avatar"
          accept={acceptedMimeTypes.image.join()}
          disabled={saving}
          onFiles={choose}
        >
          {t("account/choose-picture")}
        </FileInputButton>
      </div>
    </StepForm>
  );
};

/**
 * The draft also decides the layout: undefined shows the name with an edit button, and a string
 * shows the input. Editing starts by copying the current name into the draft, which leaves the
 * save button disabled until the text differs.
 */
export const NameStep: StepView = ({ user }) => {
  const [name, setName] = useDraft<string>("name");
  const saving = useSub("account-settings/status", "name") === "progress";

  function leaveByEscape(event: KeyboardEvent): void {
    // While an input method is composing text, Escape belongs to it and must not end the editing.
    if (event.key !== "Escape" || event.nativeEvent.isComposing) return;
    // The dialog stays open.
    event.preventDefault();
    // Discards what was typed and brings back the current name with its edit button.
    setName(undefined);
    // A running save still reports through this status, so it is left alone until that save has
    // ended.
    if (!saving) dispatch(["account-settings/set-status", "name"]);
  }

  // During a save the button isn't disabled but shown as busy. If Escape has cleared the draft by
  // then, `name &&` keeps another submit from dispatching anything. Otherwise a blank or unchanged
  // name disables the button.
  return (
    <StepForm
      step="name"
      disabled={!saving && (!name?.trim() || name === user.name)}
      onSubmit={() => name && dispatch(["account-settings/save-name", name])}
    >
      <label className="section-title" htmlFor="account-name-setting-input">
        {t("account/name-label")}
      </label>
      {name === undefined ? (
        <div className="current-name">
          <span className="current-value truncate" data-test-id="current-name">
            {user.name}
          </span>
          <Button className="edit-name transparent has-icon" onClick={() => setName(user.name)}>
            <SvgIcon name="edit" />
            {t("account/edit")}
          </Button>
        </div>
      ) : (
        <input
          ref={focus}
          id="account-name-setting-input"
          className="input custom-name"
          data-test-id="change-name-input"
          name="account-name-setting-custom-input"
          autoComplete="off"
          maxLength={255}
          value={name}
          onChange={(event) => setName(event.target.value)}
          onKeyDown={leaveByEscape}
        />
      )}
    </StepForm>
  );
};

export const EmailStep: StepView = ({ user }) => {
  // The default applies while there is no draft, so the select starts on the current address and
  // returns to `user.email` after a save. Picking the current address again leaves a draft equal
  // to it, which disables the button just as having no draft does.
  const [email = user.email, setEmail] = useDraft<string>("email");
  return (
    <StepForm
      step="email"
      disabled={email === user.email}
      onSubmit={() => dispatch(["account-settings/save-email", email])}
    >
      <p className="section-title">{t("account/email-label")}</p>
      <Select
        name="workspace/account-email"
        triggerTestId="account-email-select"
        options={Object.keys(user.emails)}
        selected={email}
        onChange={setEmail}
      />
    </StepForm>
  );
};

/**
 * Before the first request the status is undefined, and the step explains what will happen. Once
 * there is a status, whether progress, success or error, the hint changes to the one about sending
 * again. `disabled` isn't passed, so the form stays usable for that.
 */
export const PasswordStep: StepView = ({ user }) => {
  const status = useSub("account-settings/status", "password");
  // Used for the button and inside the hint, so that the hint names the button by its exact text.
  const label = t("account/password-send");
  return (
    <div data-test-id="account-password-editor">
      <StepForm
        step="password"
        label={label}
        failure={t("account/password-failed")}
        onSubmit={() => dispatch(["account-settings/request-password-reset"])}
      >
        {!status && <p>{t("account/password-text", user)}</p>}
        {status === "ok" && <p role="status">{t("account/password-sent", user)}</p>}
        <p className="secondary">
          <Tcomp
            text={t(status ? "account/password-again" : "account/password-press")}
            components={{ button: <b>{label}</b> }}
          />
        </p>
      </StepForm>
    </div>
  );
};
