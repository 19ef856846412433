/*
 * Shows the notification settings: switches for mails, automatic following and Slack, and the list
 * of followed documents. Values are read from the store and changes are dispatched as events, so
 * the views keep no copies of their own. `MAILS` is the common source for the mail switches and
 * for the short summary of them.
 */
import type { DocumentSubscription, Preferences } from "api/objects";
import type { NotificationSwitch } from "app/account/settings/registry";
import { t } from "app/account/settings/texts";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { CountBadge } from "components/kit/display/badge/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Accordion } from "components/kit/layout/accordion/views";
import { Tcomp } from "components/services/l10n/views";
import { isPointerClick } from "lib/dom";
import { type MouseEvent, useEffect, useId } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Ties each kind of mail to its preference and icon. The kind is also part of text keys
 * (`account/mail-share`, `account/short-share`) and of test ids, so a new entry needs both texts.
 */
const MAILS = [
  { kind: "share", preference: "allowsShareEmails", icon: "add-members" },
  { kind: "assignment", preference: "allowsAssignmentEmails", icon: "assign-outline" },
  { kind: "comment", preference: "allowsCommentEmails", icon: "comments-bubble" },
] as const;

/**
 * Sums up the enabled mails in one line. With share and comment on, the two short names are joined
 * by a comma; with comment alone, its name goes into the "only" text; with none, `kinds[0]` is
 * undefined and the "none" text is used.
 */
export function mailSummary(preferences: Preferences): string {
  const kinds = MAILS.filter(({ preference }) => preferences[preference]).map(({ kind }) => t(`account/short-${kind}`));
  // Has to come before the next check, which three enabled kinds would pass as well and so be
  // listed one by one.
  if (kinds.length === MAILS.length) return t("account/mails-all");
  if (kinds.length > 1) return kinds.join(", ");
  return kinds[0] ? t("account/mails-only", { kind: kinds[0] }) : t("account/mails-none");
}

/**
 * The switch shows what the store holds, so it moves only once the dispatched change has reached
 * the preferences.
 */
const SwitchRow: View<{ preference: NotificationSwitch; label: string; icon?: IconName; testId: string }> = (props) => {
  const { preference, icon } = props;
  // Unique for each row, which lets the label point at its own checkbox although several rows are
  // on the page.
  const id = useId();
  return (
    <label className="subscription-settings-switch-option" htmlFor={id}>
      {icon && <SvgIcon name={icon} />}
      <span className="subscription-settings-row-label">{props.label}</span>
      <Checkbox
        id={id}
        switch
        testId={props.testId}
        checked={useSub("preferences/all")[preference]}
        onChange={(on) => dispatch(["account-settings/set-notification-preference", preference, on])}
      />
    </label>
  );
};

/**
 * `kind` is taken out for the key, the texts and the test id; the rest, `preference` and `icon`,
 * goes to the row as it is.
 */
export const EmailNotificationsStep: View = () => (
  <section>
    <p className="section-title">{t("account/write-to-me")}</p>
    {MAILS.map(({ kind, ...row }) => (
      <SwitchRow key={kind} {...row} label={t(`account/mail-${kind}`)} testId={`${kind}-email-notification-checkbox`} />
    ))}
  </section>
);

const bold = (text: string | undefined) => <span className="title">{text}</span>;

const SlackDescription: View = () => {
  // Until a status is in the store the fields are undefined, and the text is the same as for an
  // account that isn't connected.
  const { connected, userName, teamName } = useSub("slack/status") ?? {};
  if (!connected) {
    return (
      <>
        {bold(t("account/slack-absent"))} {t("account/slack-absent-text")}
      </>
    );
  }
  // Without a team name the longer sentence would have a gap, so a plain "connected" text is
  // shown.
  if (!teamName) return bold(t("account/slack-connected"));
  return <Tcomp text={t("account/slack-connected-as")} components={{ user: bold(userName), team: bold(teamName) }} />;
};

const SlackSection: View = () => {
  const connected = useSub("slack/status")?.connected;
  // The empty dependency list asks for the status on mounting and not on later renders.
  useEffect(() => dispatch(["slack/fetch-status"]), []);
  // The switch exists only while Slack is connected; otherwise its label stands there as plain
  // text. The button follows the same flag, so its label and the event it dispatches always belong
  // together.
  return (
    <section className="slack-integration-section">
      <p className="section-title">{t("account/slack")}</p>
      {connected ? (
        <SwitchRow preference="slackNotifications" label={t("account/slack-switch")} testId="slack-checkbox" />
      ) : (
        <p className="subscription-settings-switch-option">{t("account/slack-switch")}</p>
      )}
      <div className="slack-installation">
        <span className="slack-icon" data-test-id="slack-icon">
          <SvgIcon name="slack-mark" className="white" />
        </span>
        <span className="slack-installation-description">
          <SlackDescription />
        </span>
        <Button
          className="slack-connection-button"
          onClick={() => dispatch(connected ? ["slack/disconnect"] : ["slack/install"])}
        >
          {t(connected ? "account/slack-disconnect" : "account/slack-connect")}
        </Button>
      </div>
    </section>
  );
};

const SubscriptionRow: View<{ subscription: DocumentSubscription }> = ({ subscription }) => {
  const { documentId, justification } = subscription;
  // A name made up of spaces counts as missing too. The result also describes the button, whose
  // own text is the same in each row.
  const name = subscription.name.trim() || t("frame/untitled");
  function unfollow(event: MouseEvent): void {
    // The second half of a double click would meet the next row, for which whoever unfollows several clicks on.
    if (event.detail === 2) return;
    const via = isPointerClick(event) ? "click" : "keyboard";
    // The row goes, and with it the focus: whoever unfollows several goes on with the next.
    const row = event.currentTarget.parentElement;
    // Focus has to move before the dispatch, while the row still has its neighbours. The next row
    // is preferred, and the last row falls back to the one before it. With a single row there is
    // no other button to find, and the optional chaining makes this do nothing. It relies on the
    // button being a direct child of the row.
    (row?.nextElementSibling ?? row?.previousElementSibling)?.querySelector("button")?.focus();
    dispatch(["subscriptions/unsubscribe", documentId, { via, source: "account-settings" }]);
  }
  return (
    <div className="presentation-subscription-row">
      <div>
        <div className="subscription-doc-name truncate">{name}</div>
        <div className="subscription-justification">
          <SvgIcon name="bell-filled" size="extra-small" />
          {t(`account/because-${justification}`)}
        </div>
      </div>
      <Button className="transparent" aria-description={name} onClick={unfollow}>
        {t("account/unfollow")}
      </Button>
    </div>
  );
};

export const AppNotificationsStep: View = () => {
  const subscriptions = useSub("subscriptions/list");
  const title = (
    <span className="section-title">
      {t("account/followed")} <CountBadge grey count={subscriptions.length} />
    </span>
  );
  // The two flags are read as hooks at the start of their `&&`, so both run on each render in the
  // same order. Putting one behind another condition would break React's rule for hooks. With no
  // subscriptions the whole followed section is left out, its count included.
  return (
    <>
      {useSub("feature-flags/enabled", "auto-subscriptions") && (
        <section className="auto-subscriptions" data-test-id="automatically-subscriptions-row">
          <p className="section-title">{t("account/following")}</p>
          <SwitchRow preference="autoSubscriptions" label={t("account/auto-follow")} testId="notification-checkbox" />
        </section>
      )}
      {useSub("feature-flags/enabled", "slack-integration") && <SlackSection />}
      {subscriptions.length > 0 && (
        <section className="presentations">
          <Accordion className="subscriptions-accordion" open title={title}>
            <p className="secondary">{t("account/followed-text")}</p>
            {subscriptions.map((subscription) => (
              <SubscriptionRow key={subscription.id} subscription={subscription} />
            ))}
          </Accordion>
        </section>
      )}
    </>
  );
};
