/*
 * Builds the settings page of a workspace out of independent sections. SettingsPage checks the
 * right to manage the workspace and either renders Settings or leads away with a notice. The
 * sections dispatch events and read the progress back from the store by request key, so they keep
 * little state of their own. Consent is the exception, as its switch has to show a choice before
 * it is stored.
 */
import type { Workspace } from "api/objects";
import { hasRight } from "api/rules/workspace";
import { notice } from "app/dashboard/writes";
import { DomainSection } from "components/dashboard/settings/domain";
import { NameSection } from "components/dashboard/settings/name";
import { Failure, Section, useBusy } from "components/dashboard/settings/section";
import { t } from "components/dashboard/settings/texts";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Tcomp } from "components/services/l10n/views";
import { entry } from "lib/config";
import { acceptedMimeTypes } from "lib/media";
import { useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Only the first chosen file is uploaded, and an empty selection does nothing. The accepted types
 * are joined with commas, the form that a file input's accept attribute expects.
 */
const LogoSection: View<{ workspace: Workspace }> = ({ workspace: { name, picture, color } }) => (
  <Section
    title={t("settings/logo")}
    text={t("settings/logo-text")}
    below={<Failure request="picture" text={t("settings/logo-failed")} />}
  >
    <Avatar className="big squared" name={name} picture={picture} color={color} />
    <FileInputButton
      accept={acceptedMimeTypes.image.join()}
      inputTestId="upload-image"
      aria-busy={useBusy("picture")}
      onFiles={([file]) => file && dispatch(["workspace-settings/upload-logo", file])}
    >
      {t("settings/upload-logo")}
    </FileInputButton>
  </Section>
);

const ConsentSection: View<{ stored: boolean }> = ({ stored }) => {
  const status = useSub("workspace/request", "analytics-consent");
  // Undefined means that no change is pending and the stored value shows. With stored false,
  // switching on sets the wish to true and the switch shows on; it is dropped when stored becomes
  // true, or on an error, which puts the switch back to off.
  const [wish, setWish] = useState<boolean>();
  // The switch shows the wish until it is stored or has failed.
  if (wish !== undefined && (wish === stored || status === "error")) setWish(undefined);

  function change(enabled: boolean): void {
    // Dispatched synchronously and ahead of setWish, because a status still at "error" from an
    // earlier try would make the next rendering drop the new wish.
    dispatchSync(["workspace-settings/set-analytics-consent", enabled]);
    setWish(enabled);
  }

  const text = (
    <>
      {t("settings/consent-text")}{" "}
      <Link href={entry("analytics-help-uri")} target="_blank">
        {t("settings/consent-help")}
      </Link>
    </>
  );
  return (
    <Section title={t("settings/consent")} text={text}>
      <Checkbox
        switch
        aria-label={t("settings/consent")}
        checked={wish ?? stored}
        readOnly={status === "loading"}
        onChange={change}
      />
    </Section>
  );
};

const SsoSection: View = () => {
  const href = useSub("workspace-settings/sso-link");
  const link = (
    <Link className="sso-setup-link" href={href} target="_blank">
      <b>{t("settings/sso-link")}</b>
    </Link>
  );
  // As soon as there is a link it takes the place of the failure text, so the two never show
  // together. The status role lets screen readers announce it without interrupting.
  const below = href ? (
    <p role="status">
      <Tcomp text={t("settings/sso-ready")} components={{ link }} />
    </p>
  ) : (
    <Failure request="sso" text={t("settings/sso-failed")} />
  );
  return (
    <Section title={t("settings/sso")} text={t("settings/sso-text")} below={below}>
      <Button aria-busy={useBusy("sso")} onClick={() => dispatch(["workspace-settings/start-sso-setup"])}>
        {t("settings/sso-start")}
      </Button>
    </Section>
  );
};

const DeleteSection: View = () => (
  <Section title={t("settings/delete")} text={t("settings/delete-text")}>
    <Button
      className="error"
      testId="delete-workspace-button"
      aria-busy={useBusy("delete")}
      onClick={() => dispatch(["workspace-settings/delete"])}
    >
      {t("settings/delete-button")}
    </Button>
  </Section>
);

/**
 * Deleting needs a right of its own, so someone who may manage the workspace doesn't necessarily
 * see that section.
 */
const Settings: View<{ workspace: Workspace }> = ({ workspace }) => {
  const asksConsent = useSub("feature-flags/enabled", "advanced-analytics-mvp");
  // Runs once per mount. Since SettingsPage keys this component by workspace, changing to another
  // workspace sends "left" for the old page and counts a new view.
  useEffect(() => {
    dispatch(["analytics/track-event", "workspace/settings-viewed"]);
    return () => dispatch(["workspace-settings/left"]);
  }, []);
  return (
    <div className="workspace-settings">
      <h1 className="dashboard-title truncate">{t("settings/title", workspace)}</h1>
      <div className="workspace-settings-sections">
        <LogoSection workspace={workspace} />
        <NameSection name={workspace.name} />
        <DomainSection workspace={workspace} />
        {asksConsent && <ConsentSection stored={workspace.analyticsConsentCollection} />}
        <SsoSection />
        {hasRight(workspace.role, "delete-workspace") && <DeleteSection />}
      </div>
    </div>
  );
};

/** Whoever lacks the right, or loses it while it shows, is led to the presentations and told why. */
export const SettingsPage: View = () => {
  const workspace = useSub("workspace/settings");
  const allowed = hasRight(workspace?.role, "manage-workspace");
  // Set only when a workspace is there and the right is missing. While the workspace is still
  // undefined, allowed may be false but lostIn is undefined too, so nobody is led away too early.
  const lostIn = allowed ? undefined : workspace?.workspaceId;
  // Depending on the id alone gives one navigation and one notice per loss, not one per rendering.
  useEffect(() => {
    if (!lostIn) return;
    dispatch(["router/navigate-replace", { name: "dashboard", params: { workspaceId: lostIn } }]);
    dispatch(notice({ icon: "settings", message: t("settings/not-allowed") }));
  }, [lostIn]);
  // The key remounts the whole page for another workspace, so a half-typed name or a pending
  // consent wish is not carried over to it.
  return workspace && allowed && <Settings key={workspace.workspaceId} workspace={workspace} />;
};
