/*
 * Lets a workspace be made discoverable for the email domain of the current user, or takes that
 * back. DomainSection shows one button whose text and action depend on whether a domain is already
 * open. Turning it off dispatches at once, while turning it on opens a modal in which
 * ConfirmationForm asks for the domain to be typed. The outcome of the request shows in the
 * section, through the "domain" request key.
 */
import type { Workspace } from "api/objects";
import { isPublicEmailDomain } from "api/rules/workspace";
import { Failure, Section, useBusy } from "components/dashboard/settings/section";
import { t } from "components/dashboard/settings/texts";
import { Button } from "components/kit/controls/button/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Tcomp } from "components/services/l10n/views";
import { domain as domainOf } from "lib/text/email";
import { type FormEvent, useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const MODAL = "workspace/domain-confirmation";
const close = () => dispatch(["modal/close", MODAL]);

const ConfirmationForm: View<{ domain: string }> = ({ domain }) => {
  const [typed, setTyped] = useState("");
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);

  function submit(event: FormEvent): void {
    event.preventDefault();
    // The same comparison disables the submit button, and here it guards the event itself. It is
    // exact: for "example.com", neither "Example.com" nor the name with a space after it passes.
    if (typed !== domain) return;
    // The modal closes without waiting for the result. A failure is shown by the section
    // underneath, which stays on the page.
    dispatch(["workspace-settings/set-discoverable", true]);
    close();
  }

  return (
    <form className="domain-confirmation" data-test-id="domain-confirmation-modal-content" onSubmit={submit}>
      <p className="secondary">
        <Tcomp text={t("settings/domain-question-text")} components={{ domain: <strong>{domain}</strong> }} />
      </p>
      <input
        ref={field}
        className="input big"
        data-test-id="domain-confirmation-text-field"
        name="domain-confirmation-text-field-search"
        autoComplete="off"
        aria-label={t("settings/domain-field")}
        placeholder={domain}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
      <Button className="big full" testId="domain-confirmation-modal-cancel-btn" onClick={close}>
        {t("common/cancel")}
      </Button>
      <Button
        type="submit"
        className="big action full"
        testId="domain-confirmation-modal-confirm-btn"
        disabled={typed !== domain}
      >
        {t("settings/domain-on")}
      </Button>
    </form>
  );
};

export const DomainSection: View<{ workspace: Workspace }> = ({ workspace }) => {
  const own = domainOf(useSub("user/current")?.email ?? "");
  const busy = useBusy("domain");
  // Only the first domain of the list is looked at. With an empty list open is undefined, and the
  // section offers to turn the setting on for the user's own domain.
  const [open] = workspace.discoverableDomains;
  // A public mail domain can't be opened to a workspace here, so the section is left out. If a
  // domain is open already it stays, since otherwise there would be no button to turn it off.
  if (!open && isPublicEmailDomain(own)) return null;
  return (
    <Section
      title={t("settings/domain")}
      text={t("settings/domain-text", { domain: open ?? own })}
      below={<Failure request="domain" text={t("workspace/domain-failed")} />}
    >
      <Button
        className={open && "error"}
        testId="workspaces-discoverable-domain-btn"
        aria-busy={busy}
        onClick={() => dispatch(open ? ["workspace-settings/set-discoverable", false] : ["modal/open", MODAL])}
      >
        {t(open ? "settings/domain-off" : "settings/domain-on")}
      </Button>
      <Modal id={MODAL} width={420} dim="light" title={t("settings/domain-question")}>
        <ConfirmationForm domain={own} />
      </Modal>
    </Section>
  );
};
