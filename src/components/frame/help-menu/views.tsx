/*
 * Draws the round help button and the two popovers that belong to it, the help menu and the
 * shortcuts panel. The menu's entries either open a link in a new tab or dispatch a store event.
 * The shortcuts entry opens the second popover by name, so the panel stands beside the menu and
 * not within it.
 */
import { displayVersion } from "app/frame/update/version";
import { t } from "app/services/l10n";
import { lazyView } from "components/frame/page/pieces";
import { IconButton } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, LinkItem, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { setQueryParams } from "lib/net/url";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * The panel's script is fetched when the panel first shows. Until then a box with the same outer
 * class stands in, empty while loading and with a message once the fetch has failed.
 */
const ShortcutsPanel = lazyView(
  async () => (await import("components/frame/help-menu/shortcuts-panel")).ShortcutsPanel,
  ({ failed }) => <div className="shortcuts-panel secondary">{failed && t("error-page/not-loaded-text")}</div>,
);

/**
 * Goes into the query of the "what's new" address.
 */
const WHATS_NEW = { utm_medium: "app", utm_source: "ostrel", utm_campaign: "whats_new_help_bubble" };

/**
 * Only `icon` and `track` are taken out here; whatever else is passed reaches LinkItem as it is.
 * Without `track` a click just follows the link, with it the click is also sent to analytics.
 */
const HelpLink: View<{ icon: IconName; title: string; href: string; track?: string }> = ({ icon, track, ...link }) => (
  <LinkItem
    {...link}
    target="_blank"
    icon={<SvgIcon name={icon} />}
    rightContent={<SvgIcon name="external-link" size="small" className="grey" />}
    onClick={() => track && dispatch(["analytics/track-event", track, { source: "help-menu" }])}
  />
);

/**
 * Stands both on the help button and on the contact entry, with the class telling them apart. An
 * undefined count draws nothing.
 */
const Unread: View<{ className: string }> = ({ className }) => {
  const count = useSub("support-chat/unread-count");
  return count !== undefined && <span className={`badge danger ${className}`}>{count}</span>;
};

/**
 * The title is the same either way. Without the support chat, the entry becomes a mail link to the
 * configured support address, and there is no unread badge on it.
 */
const Contact: View = () =>
  useSub("support-chat/available") ? (
    <Item
      className="help-menu-intercom-item"
      icon={<SvgIcon name="contact-us" />}
      title={t("help/contact")}
      rightContent={<Unread className="help-menu-intercom-item-badge" />}
      onClick={() => dispatchSync(["support/contact"])}
    />
  ) : (
    <HelpLink icon="envelope" title={t("help/contact")} href={`mailto:${entry("support-email")}`} />
  );

/**
 * "shortcuts-panel" must match the name of the popover in HelpMenuToggle, or the shortcuts entry
 * opens nothing. The last group appears only if the configuration sets "expose_feature_flags".
 */
export const HelpMenu: View = () => (
  <>
    <Contact />
    <HelpLink icon="info" title={t("help/centre")} href={entry("help_center_uri")} track="help/centre-opened" />
    <Item
      icon={<SvgIcon name="keyboard" />}
      title={t("help/shortcuts")}
      testId="help-menu-shortcuts"
      onClick={() => dispatch(["popover/open", "shortcuts-panel", { via: "click" }])}
    />
    <HelpLink icon="whats-new" title={t("help/whats-new")} href={setQueryParams(entry("whats_new_uri"), WHATS_NEW)} />
    <HelpLink icon="bulb-outline-medium" title={t("help/basics")} href={entry("learn_the_basics_uri")} />
    <div className="popover-separator" />
    <HelpLink icon="website" title={t("help/website")} href={entry("website_uri")} />
    <HelpLink icon="terms-of-use" title={t("help/terms")} href={entry("legal_tou_uri")} track="help/terms-opened" />
    <HelpLink
      icon="third-party-notices"
      title={t("help/notices")}
      href={entry("third_party_notices_link")}
      track="help/notices-opened"
    />
    {entry("expose_feature_flags") && (
      <>
        <div className="popover-separator" />
        <Item
          icon={<SvgIcon name="feature-flags" />}
          title={t("help/feature-flags")}
          onClick={() => dispatch(["feature-flags/open"])}
        />
        <HelpLink icon="library" title="Playbook" href="/app/playbook" />
      </>
    )}
    <div className="help-menu-footer">{`Ostrel ${displayVersion(entry("version"))}`}</div>
  </>
);

/** Both stand beside the button, their lower edge in line with its. */
const beside = { align: "right", vertical: "top", offsetX: -48, offsetY: -36 } as const;

/**
 * The shortcuts popover has no trigger of its own and is opened by the event that names it. It is
 * a sibling of the help menu, so it doesn't depend on the menu's content staying mounted. While
 * the menu is open, its button turns into a close button and the tooltip is switched off.
 */
export const HelpMenuToggle: View = () => (
  <div className="help-menu-toggle" data-test-id="help-menu-toggle">
    <Unread className="help-menu-toggle-badge" />
    <NamedPopover
      {...beside}
      name="shortcuts-panel"
      testId="shortcuts-panel-popover"
      className="plain"
      targetClassName="help-menu-toggle-anchor"
      noAutoFocus
      trigger={null}
      content={<ShortcutsPanel />}
    />
    <NamedPopover
      {...beside}
      name="help-menu"
      testId="help-menu-popover"
      className="help-menu"
      content={<HelpMenu />}
      trigger={({ active }) => (
        <Tooltip label={t("help/label")} shortcut="?" placement="left" disabled={active}>
          <IconButton
            name={active ? "close" : "help"}
            className="help-menu-button large"
            aria-label={t("help/label")}
          />
        </Tooltip>
      )}
    />
  </div>
);
