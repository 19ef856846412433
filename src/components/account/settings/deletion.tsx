/*
 * Asks for confirmation before an account is deleted: it warns about owned workspaces, lists the
 * consequences and wants the user's address typed in. Only a matching address dispatches the
 * deletion; anything else shakes the field. The outcome comes back through the "account-deletion"
 * status in the store, which drives the failure text and the busy button.
 */
import { t } from "app/account/settings/texts";
import { workspaceNamesSummary } from "app/dashboard/workspace/names-summary";
import { Failure } from "components/account/settings/form";
import type { StepView } from "components/account/settings/profile";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Callout } from "components/kit/display/callout/views";
import { useShake } from "components/kit/hooks/shake";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import type { FormEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Each pair is an icon name and the ending of a text key: "data" is shown through
 * `account/fact-data`. A new pair needs a text under the matching key.
 */
const FACTS = [
  ["cancel-search-query", "access"],
  ["trash", "data"],
  ["deleted-user-avatar", "traces"],
] as const;

const OwnedWorkspacesNotice: View = () => {
  // Workspaces where the user has another role don't count. The notice is a warning only, and
  // owning some doesn't stop the form from being submitted.
  const owned = useSub("workspaces/list").filter(({ role }) => role === "owner");
  if (owned.length === 0) return null;
  // The names and the help link are handed to the translated text as components, so each
  // translation can place them where its grammar needs them.
  const names = <b>{workspaceNamesSummary(owned.map(({ name }) => name))}</b>;
  const help = (
    <Link className="user-account-deletion-link" href={entry("account-deletion-help-uri")} target="_blank">
      {t("account/deletion-help")}
    </Link>
  );
  return (
    <Callout variant="warning" icon="warning">
      <Tcomp text={t("account/owned", { count: owned.length })} components={{ names, help }} />
    </Callout>
  );
};

export const DeletionStep: StepView = ({ user }) => {
  const status = useSub("account-settings/status", "account-deletion");
  // The field is uncontrolled: its text is read through this ref at submit and isn't kept in
  // state.
  const [field, shake] = useShake();

  function submit(event: FormEvent): void {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    // The comparison is exact, so a difference in upper and lower case is enough to shake the
    // field. An empty field fails in the same way.
    if (field.current?.value === user.email) dispatch(["account-settings/delete-account"]);
    else shake();
  }

  // `noValidate` matters because the input is of type "email": the browser would otherwise hold
  // back the submit event for text that isn't an address, and the shake would never run. The
  // confirm button stays busy on "ok" as well as on "progress", so it doesn't look ready again
  // once the deletion has succeeded.
  return (
    <form className="account-step user-account-deletion" noValidate onSubmit={submit}>
      <OwnedWorkspacesNotice />
      <p className="section-title">{t("account/deletion-consent")}</p>
      {FACTS.map(([icon, fact]) => (
        <span key={fact} className="account-deletion-fact">
          <SvgIcon name={icon} className="grey" />
          {t(`account/fact-${fact}`)}
        </span>
      ))}
      <input
        ref={field}
        type="email"
        className="input big"
        data-test-id="user-account-deletion-email-verification"
        name="confirm-email"
        autoComplete="off"
        aria-label={t("account/confirm-email")}
        placeholder={t("account/confirm-email")}
      />
      {status === "error" && <Failure>{t("account/deletion-failed")}</Failure>}
      <div className="modal-controls">
        <Button
          className="medium"
          testId="confirmation-dialog-button-cancel"
          onClick={() => dispatch(["account-settings/go-to"])}
        >
          {t("common/cancel")}
        </Button>
        <Button
          type="submit"
          className="medium action error"
          testId="confirmation-dialog-button-confirm"
          aria-busy={status === "progress" || status === "ok"}
        >
          {t("account/account-deletion")}
        </Button>
      </div>
    </form>
  );
};
