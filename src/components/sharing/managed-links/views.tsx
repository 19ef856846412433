/*
 * Shows the modal in which a managed link is created or edited. The modal finds the stored link by
 * the id in its props and passes it to the form, which copies it into local fields, or fills in
 * defaults for a new link. Edits stay in those fields until submitting dispatches one save event,
 * whose progress comes back through the "managed-link/saving" subscription. The access code and
 * the tracking options sit in foldable sections, each with a switch that works on the same fields.
 */
import type { ManagedLink, ManagedLinkForm } from "api/endpoints";
import { displayUrl } from "api/rules/routes";
import { MAX_LINK_TEXT, suggestAccessCode } from "api/rules/sharing";
import { urlOfLink } from "app/sharing/managed-links/core";
import { t as messages } from "app/sharing/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { Link } from "components/kit/controls/link/views";
import { Callout } from "components/kit/display/callout/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { useClosingWithDocument } from "components/sharing/closing";
import { notForPasswordManagers } from "components/sharing/dialog/link-row";
import { t } from "components/sharing/texts";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { type FormEvent, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

interface SectionProps {
  /** Of the test ids. */
  readonly name: "access-code" | "advanced-tracking";
  readonly icon: IconName;
  readonly label: string;
  readonly detailsLabel: string;
  /**
   * Whether the feature is switched on, which is separate from whether its details are visible.
   */
  readonly on: boolean;
  readonly onSwitch: (on: boolean) => void;
  /** Switching it on shows the details. */
  readonly unfolds: boolean;
  readonly children: Children;
}

/**
 * Joins a switch, owned by the parent, with a fold that the section keeps for itself. The arrow
 * changes only the fold and never the setting.
 */
const Section: View<SectionProps> = ({ name, icon, label, detailsLabel, on, onSwitch, unfolds, children }) => {
  // The value of on counts for the first render only: a section that starts switched on starts
  // open. Later changes from the parent don't move the fold.
  const [expanded, setExpanded] = useState(on);
  const id = `managed-link-toggle-${name}`;
  return (
    <section>
      <div className="share-switch-row">
        <label htmlFor={id}>
          <SvgIcon name={icon} />
          {label}
        </label>
        <Checkbox
          id={id}
          testId={id}
          switch
          checked={on}
          onChange={(next) => {
            onSwitch(next);
            // Switching off leaves the details open, so they can be seen disabled rather than
            // vanish.
            if (next && unfolds) setExpanded(true);
          }}
        />
        <IconButton
          name={expanded ? "arrow-up-small" : "arrow-down-small"}
          className={classes("small", expanded && "expanded")}
          testId={`managed-link-${name}-section-toggle`}
          aria-label={detailsLabel}
          aria-expanded={expanded}
          onClick={() => setExpanded(!expanded)}
        />
      </div>
      {expanded && <div className="managed-link-details">{children}</div>}
    </section>
  );
};

/**
 * Every field has a value here, so inputs and checkboxes are controlled from the first render on.
 */
type Fields = Required<ManagedLinkForm>;

/**
 * When the workspace always asks for consent, the label and the text say so and the checkbox is
 * left out. Switching on then doesn't unfold the section, since there is nothing in it to choose.
 */
const Tracking: View<{ fields: Fields; change: (change: Partial<Fields>) => void; alwaysAsks: boolean }> = (props) => {
  const { fields, change, alwaysAsks } = props;
  return (
    <Section
      name="advanced-tracking"
      icon="analytics"
      label={t(alwaysAsks ? "form/tracking-with-consent" : "form/tracking")}
      detailsLabel={t("form/tracking-section")}
      on={fields.advancedTracking}
      onSwitch={(advancedTracking) => change({ advancedTracking })}
      unfolds={!alwaysAsks}
    >
      <p className="managed-link-subheader">
        {t("form/tracking-text")} {alwaysAsks && <br />}
        {alwaysAsks && t("form/workspace-consent")}{" "}
        <Link href={entry("analytics-help-uri")} target="_blank">
          {t("share/learn-more")}
        </Link>
      </p>
      {!alwaysAsks && (
        <label
          htmlFor="managed-link-consent"
          className={classes("managed-link-consent", !fields.advancedTracking && "consent-collection-disabled")}
        >
          <Checkbox
            id="managed-link-consent"
            testId="managed-link-toggle-advanced-tracking-consent"
            classic
            checked={fields.consentCollection}
            disabled={!fields.advancedTracking}
            onChange={(consentCollection) => change({ consentCollection })}
          />
          {t("form/consent")}
        </label>
      )}
    </Section>
  );
};

/**
 * The stored link decides between the two modes: with it the form edits, without it the form
 * creates and says that the address isn't complete yet.
 */
const Form: View<{ stored?: ManagedLink }> = ({ stored }) => {
  // The initializer runs once per mount, so a suggested access code isn't replaced while typing.
  // It also means that a later change of stored is ignored unless the form is mounted again.
  const [fields, setFields] = useState<Fields>(
    () =>
      stored ?? {
        name: "",
        accessCodeEnabled: true,
        accessCode: suggestAccessCode(),
        advancedTracking: true,
        consentCollection: false,
      },
  );
  // Merges into the fields of this render. Two calls within one handler would both start from the
  // same fields and the second would undo the first, so pass related changes in a single call.
  const change = (changed: Partial<Fields>) => setFields({ ...fields, ...changed });
  const saving = useSub("managed-link/saving");
  const offersTracking = useSub("feature-flags/enabled", "advanced-analytics-mvp");
  // Counts as false until the workspace has loaded.
  const alwaysAsks = useSub("share/workspace")?.analyticsConsentCollection ?? false;
  const { accessCodeEnabled, advancedTracking, consentCollection } = fields;
  // Trimmed copies are used for checking, for the preview and for saving; the inputs keep the raw
  // text, or a space could not be typed at the end of a word.
  const [name, accessCode] = [fields.name.trim(), fields.accessCode.trim()];
  // A name of blanks trims to nothing and blocks saving. An empty access code blocks it only while
  // the code is switched on, so the name "Plans" with the code off is complete.
  const isComplete = name !== "" && (!accessCodeEnabled || accessCode !== "");

  // Prevents the browser's own form submission, which would reload the page. Completeness is
  // checked here as well as on the button, so the rule holds for any way of submitting.
  function submit(event: FormEvent): void {
    event.preventDefault();
    // False when tracking isn't offered, and spreading false adds nothing, so the save event then
    // has no tracking fields at all. When the workspace always asks, advancedTracking is sent
    // without consentCollection, which leaves the link's own consent choice out of the request.
    const tracking = offersTracking && { advancedTracking, ...(!alwaysAsks && { consentCollection }) };
    // The code is sent even when it is switched off. The second argument is the link being edited,
    // or undefined for a new one.
    if (isComplete) dispatch(["managed-link/save", { name, accessCode, accessCodeEnabled, ...tracking }, stored]);
  }

  // Follows the name as it is typed. A link that hasn't been saved has no slug, so the preview
  // ends without one and a note is added after it.
  const address = displayUrl(urlOfLink({ name, slug: stored?.slug ?? "" }));
  return (
    <form className="managed-link-form" onSubmit={submit}>
      <label>
        <span className="field-label">{t("form/name")}</span>
        <input
          className="input big full"
          data-test-id="managed-link-name-input"
          data-autofocus
          placeholder={t("form/name-placeholder")}
          maxLength={MAX_LINK_TEXT}
          {...notForPasswordManagers}
          value={fields.name}
          onChange={({ target }) => change({ name: target.value })}
        />
      </label>
      <p className="managed-link-preview">
        <span className="field-label">{t("form/preview")}</span>
        {address}
        {!stored && t("form/no-slug")}
      </p>
      <Section
        name="access-code"
        icon="lock-locked"
        label={t("form/code")}
        detailsLabel={t("form/code-section")}
        on={accessCodeEnabled}
        onSwitch={(on) => change({ accessCodeEnabled: on })}
        unfolds
      >
        <input
          className="input big full"
          data-test-id="managed-link-access-code-input"
          aria-label={t("links/code")}
          maxLength={MAX_LINK_TEXT}
          spellCheck={false}
          {...notForPasswordManagers}
          disabled={!accessCodeEnabled}
          value={fields.accessCode}
          onChange={({ target }) => change({ accessCode: target.value })}
        />
      </Section>
      {offersTracking && <Tracking fields={fields} change={change} alwaysAsks={alwaysAsks} />}
      {saving === "failed" && (
        <Callout variant="error" icon="warning">
          <p role="alert">{messages("error/save-failed")}</p>
        </Callout>
      )}
      <Button
        type="submit"
        className="action big"
        testId="managed-link-save-button"
        disabled={!isComplete}
        aria-busy={saving === "running"}
      >
        {t(stored ? "form/save" : "form/create")}
      </Button>
    </form>
  );
};

export const ManagedLinkModal: View = () => {
  const linkId = useModalProps("managed-link-modal")?.linkId;
  const links = useSub("managed-link/links", useSub("document/current-id") ?? "")?.data;
  useClosingWithDocument("managed-link-modal", useSub("document/permissions").has("link:modify"));
  // Undefined while the links are loading and when the modal was opened without an id; the form
  // then shows its defaults.
  const stored = links?.find((link) => link.linkId === linkId);
  // The title goes by the id, the form by the link found. The key changes once that link is there,
  // which mounts the form anew, and only so do its fields take over the stored values.
  return (
    <Modal
      id="managed-link-modal"
      width={438}
      dim="light"
      title={t(linkId ? "links/edit" : "links/create")}
      onClose={() => dispatch(["managed-link/close-form"])}
    >
      <Form key={stored?.linkId} stored={stored} />
    </Modal>
  );
};
