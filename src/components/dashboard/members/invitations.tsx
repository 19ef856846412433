/*
 * Shows pending invitations and takes new ones. A row follows the resend and revoke requests of
 * its own invitation in the store, and swaps its status control for a spinner while one is
 * running. The form checks the address locally, hands it to the store in a synchronous event, and
 * reads the invite status straight back to decide how the field reacts. That status is shared with
 * other places that can invite, so its source is compared before the form shows itself as busy.
 */
import type { WorkspaceInvitation } from "api/endpoints";
import { FailureSign } from "components/dashboard/members/pieces";
import { t } from "components/dashboard/members/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { useShake } from "components/kit/hooks/shake";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Popover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { isValidEmail } from "lib/text/email";
import { type FormEvent, useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

interface RowProps {
  readonly invitation: WorkspaceInvitation;
  readonly manages: boolean;
}

/**
 * Whoever can't manage gets the label with an explaining hint. For a manager the same label
 * becomes the button of a menu for resending and revoking.
 */
const Status: View<RowProps> = ({ invitation, manages }) => {
  const { invitationId, status } = invitation;
  const label = (
    <span className={classes("workspace-editors-label", status === "expired" && "workspace-editors-label-red")}>
      {t(`members/${status}`)}
    </span>
  );
  if (!manages) {
    return (
      <>
        {label}
        <Popover maxWidth={152} delay={50} content={t("members/invitation-hint")}>
          <IconButton name="info" className="small" aria-label={t("members/invitation-hint")} />
        </Popover>
      </>
    );
  }
  const trigger = (
    <Tooltip label={t("members/invitation-actions")}>
      <Button className="select small invitation-options" testId="select-invitation-status">
        {label}
        <SvgIcon name="arrow-down-small" />
      </Button>
    </Tooltip>
  );
  // Resending passes the whole invitation, revoking only its id.
  const content = (
    <>
      <Item
        icon={<SvgIcon name="resend" />}
        title={t("members/resend")}
        onClick={() => dispatch(["members/resend-invitation", invitation])}
      />
      <Item
        className="action-delete"
        testId="workspace-revoke-invite"
        icon={<SvgIcon name="revoke" />}
        title={t("members/revoke")}
        onClick={() => dispatch(["members/revoke-invitation", invitationId])}
      />
    </>
  );
  return (
    <NamedPopover name={`workspace/invitation/${invitationId}`} align="right" closeOnClick {...{ trigger, content }} />
  );
};

/**
 * A failed request puts a warning beside the status control instead of replacing it, so the menu
 * stays there for another attempt.
 */
export const InvitationRow: View<RowProps> = (props) => {
  // The circle shows up to two letters from before the @ sign: "anna" becomes "AN", and a
  // one-letter name gives just that letter.
  const { invitationId, email } = props.invitation;
  // The two requests have separate keys, so a failure of one is told apart from a failure of the
  // other. Loading of either hides the menu, which keeps a second action from being chosen
  // meanwhile.
  const resending = useSub("workspace/request", `resend/${invitationId}`);
  const revoking = useSub("workspace/request", `revoke/${invitationId}`);
  return (
    <>
      <span className="img-circle own" aria-hidden>
        <span>{email.replace(/@.*/, "").slice(0, 2).toUpperCase()}</span>
      </span>
      <div className="member-details">
        <div className="secondary">{email}</div>
      </div>
      <div className="member-controls">
        {resending === "error" && <FailureSign text={t("workspace/invitation-resend-failed")} />}
        {revoking === "error" && <FailureSign text={t("workspace/invitation-revoke-failed")} />}
        {resending === "loading" || revoking === "loading" ? <Spinner /> : <Status {...props} />}
      </div>
    </>
  );
};

export const InviteForm: View = () => {
  const { status, source } = useSub("workspace/invite-status") ?? {};
  const [email, setEmail] = useState("");
  // Set only on submit, so nobody is told of a mistake while still typing the address.
  const [isMistyped, setMistyped] = useState(false);
  const [field, shake] = useShake();
  // Puts the cursor in the field when the form appears.
  useEffect(() => field.current?.focus(), [field]);

  function submit(event: FormEvent): void {
    event.preventDefault();
    // The source isn't looked at here: an invitation still loading from elsewhere blocks this form
    // too.
    if (status === "loading") return;
    // A blank field doesn't count as mistyped. It is not sent and the field shakes, but no error
    // text appears.
    const mistyped = email.trim() !== "" && !isValidEmail(email.trim());
    setMistyped(mistyped);
    // The next address may be in the field by the time this one is invited.
    const clear = () => setEmail((typed) => (typed === email ? "" : typed));
    const isSent = email.trim() !== "" && !mistyped;
    // It has to be synchronous because the next line reads the status this event may have set.
    // With a deferred dispatch, that line would still see the status from before.
    if (isSent) dispatchSync(["workspace/invite-editor", email, "form", clear]);
    // The field shakes for a blank, mistyped or already invited address; otherwise its text is
    // selected, so typing replaces it.
    if (!isSent || readSub("workspace/invite-status")?.status === "duplicate-email") shake();
    // It stays until it is invited, and gives way to the next one.
    else field.current?.select();
  }

  // Ends as a text key or false. The hint below prefers the mistyped message, so a refusal shows
  // only when the address passed the local check.
  const refusal = status === "error" ? "invitation-failed" : status === "duplicate-email" && "invited-already";
  return (
    <div className="invite-form">
      <form noValidate onSubmit={submit}>
        <input
          ref={field}
          className="input big wide"
          type="email"
          name="email-input"
          aria-label={t("members/address")}
          aria-invalid={isMistyped}
          placeholder={t("members/address")}
          value={email}
          onChange={(event) => {
            setEmail(event.target.value);
            // The complaint was about the earlier text. The new text is judged at the next submit.
            setMistyped(false);
            dispatch(["members/invite-input-changed"]);
          }}
        />
        <Button
          type="submit"
          className={["big", status === "success" ? "success" : "action"]}
          testId="workspace-invite-member-btn"
          aria-label={t(status === "success" ? "members/invited" : "members/invite")}
          aria-busy={status === "loading" && source === "form"}
        >
          {status === "success" ? <SvgIcon name="checkmark" /> : t("members/invite")}
        </Button>
      </form>
      <p className="field-hint error" role="alert">
        {isMistyped ? t("members/mistyped") : refusal && t(`workspace/${refusal}`)}
      </p>
    </div>
  );
};
