/*
 * Shows the workspace's name setting and swaps its button for a form while the name is edited.
 * NameSection holds whether the form is open, and RenameForm holds the typed text and how far it
 * has come. Saving goes through the store under the "name" request key, and the form ends itself
 * once that request is gone again. A failed request leaves the form open with the typed text and
 * the error below it.
 */
import { Failure, Section, useBusy } from "components/dashboard/settings/section";
import { t } from "components/dashboard/settings/texts";
import { Button } from "components/kit/controls/button/views";
import { useShake } from "components/kit/hooks/shake";
import { focusedElement } from "headless/focus/elements";
import { type FormEvent, useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** The form that had the focus is gone. */
function takeLostFocus(button: HTMLButtonElement | null): void {
  // React also calls a ref with null when the button goes away. Focus is taken only if nothing
  // else holds it, so an element the person has moved to keeps it.
  if (button && !focusedElement(button.ownerDocument)) button.focus();
}

const RenameForm: View<{ name: string; onEnd: () => void }> = ({ name, onEnd }) => {
  const [typed, setTyped] = useState(name);
  const [state, setState] = useState<"typing" | "blank" | "sent">("typing");
  const [field, shake] = useShake();
  // A missing request means success only after something was sent. Before that it is simply the
  // idle state, and the form must stay open.
  const isSaved = useSub("workspace/request", "name") === undefined && state === "sent";
  useEffect(() => {
    field.current?.focus();
    field.current?.select();
  }, [field]);
  useEffect(() => {
    if (isSaved) onEnd();
  }, [isSaved, onEnd]);

  function submit(event: FormEvent): void {
    event.preventDefault();
    // The rename is dispatched synchronously and before the state becomes "sent". If the request
    // were not in the store by then, isSaved would be true at once and close the form. A text of
    // spaces only shakes the field and is not sent, while "Team " is sent with its trailing space.
    if (typed.trim()) dispatchSync(["workspace-settings/rename", typed]);
    else shake();
    setState(typed.trim() ? "sent" : "blank");
  }

  return (
    <form className="workspace-settings-form" onSubmit={submit}>
      <input
        ref={field}
        className="input"
        data-test-id="settings-rename-workspace-input"
        name="org-name"
        aria-label={t("settings/name-field")}
        aria-invalid={state === "blank" && !typed.trim()}
        placeholder={t("settings/name-field")}
        maxLength={255}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
        onKeyDown={({ key }) => key === "Escape" && onEnd()}
      />
      <Button onClick={onEnd}>{t("common/cancel")}</Button>
      <Button type="submit" className="action" testId="settings-rename-workspace-save-btn" aria-busy={useBusy("name")}>
        {t("settings/save")}
      </Button>
    </form>
  );
};

export const NameSection: View<{ name: string }> = ({ name }) => {
  // Undefined means the form has not been opened yet, false that it was closed. Only after closing
  // does the button try to take the focus, so it doesn't grab it when the page first shows.
  const [editing, setEditing] = useState<boolean>();
  function edit(on: boolean): void {
    // Clearing on opening and on closing keeps the error of an earlier try from showing in a newly
    // opened form.
    dispatch(["workspace/clear-requests", "name"]);
    setEditing(on);
  }
  const form = editing && (
    <>
      <RenameForm name={name} onEnd={() => edit(false)} />
      <Failure request="name" text={t("workspace/name-failed")} />
    </>
  );
  return (
    <Section title={t("settings/name")} text={t("settings/name-text")} below={form}>
      {!editing && (
        <Button
          ref={editing === false ? takeLostFocus : undefined}
          testId="settings-rename-workspace-btn"
          onClick={() => edit(true)}
        >
          {t("settings/rename")}
        </Button>
      )}
    </Section>
  );
};
