/*
 * Draws the account settings dialog, either as a list of properties with their present values or
 * as the single step named in the modal's props. The step isn't kept in component state: a row
 * dispatches `account-settings/go-to`, and what is shown follows from the step read back out of
 * the modal's props. The list and the steps are interchangeable views that take the same `user`,
 * so the modal can pick one of them and render it in the same frame.
 */
import type { AccountSettingsStep } from "app/account/settings/registry";
import { t } from "app/account/settings/texts";
import { DeletionStep } from "components/account/settings/deletion";
import { AppNotificationsStep, EmailNotificationsStep, mailSummary } from "components/account/settings/notifications";
import { AvatarStep, EmailStep, NameStep, PasswordStep, type StepView } from "components/account/settings/profile";
import { Button } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/**
 * The `Record` over `AccountSettingsStep` makes the compiler demand a view for each step, so a
 * step added to the registry fails to type-check until it is listed here.
 */
const STEPS: Readonly<Record<AccountSettingsStep, StepView>> = {
  avatar: AvatarStep,
  name: NameStep,
  email: EmailStep,
  password: PasswordStep,
  "email-notifications": EmailNotificationsStep,
  "app-notifications": AppNotificationsStep,
  "account-deletion": DeletionStep,
};

/**
 * Called without a step it sends `undefined`, which is how the back button asks for the list
 * again.
 */
const goTo = (step?: AccountSettingsStep) => dispatch(["account-settings/go-to", step]);

/**
 * The step drives the whole row: text key, value class, test id and click target. A string child
 * also becomes the tooltip, since the value may be truncated; an element such as the avatar gets
 * none. The test id shortens one step only: "email-notifications" gives
 * `account-settings-go-to-notifications`, while "avatar" gives `account-settings-go-to-avatar`.
 */
const PropertyRow: View<{ step: AccountSettingsStep; disabled?: boolean; children: Children }> = (props) => {
  const { step, disabled, children } = props;
  return (
    <div className="account-property-row" data-test-id="account-property-row">
      <button
        type="button"
        className="flush-list-item-clickable"
        data-test-id={`account-settings-go-to-${step === "email-notifications" ? "notifications" : step}`}
        disabled={disabled}
        onClick={() => goTo(step)}
      >
        <span className="title">{t(`account/${step}`)}</span>
        <span className={`value truncate account-${step}`} title={typeof children === "string" ? children : undefined}>
          {children}
        </span>
        <SvgIcon name="arrow-right" size="small" />
      </button>
    </div>
  );
};

/**
 * Rows that offer no choice are left out: with one key in `user.emails` there is no email row,
 * with two there is. `useSub("preferences/all")` sits inside the JSX but still runs on each
 * render; moved behind a condition like the password row's, it would break React's order of hooks.
 */
const Overview: StepView = ({ user }) => {
  const offline = useSub("app/offline");
  // Someone who signed in through another connection has no password to change here, so the row
  // depends on this.
  const hasPassword = useSub("auth/connection") === "Username-Password-Authentication";
  const count = useSub("subscriptions/list").length;
  return (
    <>
      <PropertyRow step="avatar">
        <Avatar className="big own" name={user.name} picture={user.picture} aria-label={t("account/current-picture")} />
      </PropertyRow>
      <PropertyRow step="name">{user.name}</PropertyRow>
      {Object.keys(user.emails).length > 1 && <PropertyRow step="email">{user.email}</PropertyRow>}
      {hasPassword && (
        <PropertyRow step="password" disabled={offline}>
          <span aria-hidden>●●●●●●●●</span>
        </PropertyRow>
      )}
      <PropertyRow step="email-notifications">{mailSummary(useSub("preferences/all"))}</PropertyRow>
      <PropertyRow step="app-notifications">{t("account/following-count", { count })}</PropertyRow>
      <div className="account-property-row" data-test-id="account-property-row">
        <div>
          <span className="title error">{t("account/account-deletion")}</span>
          <Button
            className="error"
            testId="account-settings-delete-user"
            disabled={offline}
            onClick={() => goTo("account-deletion")}
          >
            {t("account/delete")}
          </Button>
        </div>
      </div>
    </>
  );
};

export const AccountSettingsModal: View = () => {
  const step = useModalProps("account-settings")?.step;
  const user = useSub("user/current");
  // Comes after both subscriptions, because hooks have to run in the same order whether or not
  // there is a user.
  if (!user) return null;
  // With step "name" this gives `NameStep`, the title key `account/name` and a back handler.
  // Without a step it gives the list, the key `account/title` and an undefined `onBack`.
  const Step = step ? STEPS[step] : Overview;
  return (
    <Modal
      // Anew for each step, so that the focus isn't lost with the row that led there.
      key={step}
      id="account-settings"
      className="account-settings"
      width={480}
      dim="light"
      title={t(`account/${step ?? "title"}`)}
      titleClassName="account-settings-title"
      onBack={step && (() => goTo())}
    >
      <Step user={user} />
    </Modal>
  );
};
