/*
 * Lists the settings on a phone as rows: contact, outside links, feature flags, sign-out and the
 * account dialog. Apart from sign-out, each row is a SettingsRow, which carries a store event and
 * dispatches it when pressed. Which rows appear depends on the configuration and on the store's
 * app addresses.
 */
import { t } from "components/dashboard/settings/texts";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item } from "components/kit/overlays/popover/views";
import { dropSecondHalf } from "headless/double-click";
import { useWindow } from "headless/window";
import { entry } from "lib/config";
import { dispatch, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * The event is passed as data, so every row built from this gets the same double-tap handling and
 * the same synchronous dispatch.
 */
const SettingsRow: View<{ icon: IconName; title: string; event: AppEvent }> = ({ icon, title, event }) => {
  const view = useWindow();
  function open(): void {
    // The second half of a double tap would open the page again, or something in the dialog.
    dropSecondHalf(view);
    // At once, since a browser opens a window only during the press.
    dispatchSync(event);
  }
  return (
    <Item
      className="settings-row"
      icon={<SvgIcon name={icon} />}
      title={title}
      rightContent={<SvgIcon name="arrow-right" size="small" />}
      onClick={open}
    />
  );
};

export const PhoneSettingsPage: View = () => {
  const { ios, android } = useSub("app/store-urls");
  const email = useSub("user/current")?.email ?? "";
  // Only the icon depends on whether the chat is available; the row sends the same event in both
  // cases.
  const contactIcon = useSub("support-chat/available") ? "contact-us" : "envelope";
  // The first item of each pair serves as icon name, as React key and as the end of the text's
  // key: "info" is labelled by "settings/info". A new link therefore needs an icon and a text of
  // that name. A pair without an address gets no row.
  const links = [
    ["info", entry("website_uri")],
    ["download-ios", ios],
    ["download-android", android],
    ["terms-of-use", entry("legal_tou_uri")],
    ["third-party-notices", entry("third_party_notices_link")],
  ] as const;
  // Sign-out uses Item directly, so it has no arrow, and its plain dispatch skips the steps that
  // SettingsRow takes for opening windows and dialogs.
  return (
    <div className="phone-settings" data-test-id="phone-settings">
      <SettingsRow icon={contactIcon} title={t("settings/contact-us")} event={["support/contact"]} />
      {links.map(
        ([icon, url]) =>
          url && <SettingsRow key={icon} icon={icon} title={t(`settings/${icon}`)} event={["app/open-url", url]} />,
      )}
      {entry("expose_feature_flags") && (
        <SettingsRow icon="feature-flags" title={t("settings/feature-flags")} event={["feature-flags/open"]} />
      )}
      <Item
        className="settings-row"
        testId="sign-out"
        icon={<SvgIcon name="logout" className="settings-logout" />}
        title={t("settings/log-out", { email })}
        onClick={() => dispatch(["auth/logout"])}
      />
      <SettingsRow icon="settings" title={t("settings/account")} event={["modal/open", "account-settings"]} />
    </div>
  );
};
