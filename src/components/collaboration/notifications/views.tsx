/*
 * Shows the inbox, with a bell that counts what is unseen, a list that grows while it is scrolled,
 * and tabs if the feature flag for automatic subscriptions is on. The same Inbox fills a popover
 * in the title bars and a page of its own, to which the phone's bell navigates. Notifications come
 * from the store and changes go back as events; local state is the chosen tab and the number of
 * rows drawn. Drawing the inbox has an effect of its own: it marks what it lists as seen.
 */
import type { InboxTab } from "app/collaboration/notifications/core";
import { t } from "app/collaboration/notifications/texts";
import { NotificationItem } from "components/collaboration/notifications/item";
import { SlackNudge } from "components/collaboration/slack-nudge";
import { IconButton } from "components/kit/controls/button/views";
import { Tabs } from "components/kit/controls/tabs/views";
import { CountBadge } from "components/kit/display/badge/views";
import { Hero } from "components/kit/display/hero/views";
import { useVisibleInContainer } from "components/kit/hooks";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Rows drawn at first, and added each time the end of the list comes into view.
 */
const PAGE_SIZE = 20;
const MAX_COUNT = 9;
const TABS = ["user", "subscribed"] as const;

const track = (name: string, properties?: { tab: string }) => dispatch(["analytics/track-event", name, properties]);
const useHasTabs = () => useSub("feature-flags/enabled", "auto-subscriptions");
/**
 * Unseen is not the same as unread: this goes by seenAt, which is about having been listed, while
 * the dot on an entry goes by readAt.
 */
const useUnseen = (tab: InboxTab) => useSub("notifications/list", tab).filter(({ seenAt }) => !seenAt).length;

const BellButton: View<{ phone?: boolean; active?: boolean; onClick?: () => void }> = ({ phone, active, onClick }) => {
  const count = useSub("notifications/unseen-count");
  // News from followed documents alone gives a dot without a number. With a count of 0 and two
  // unseen entries in "subscribed" the dot shows; with a count of 3 the dot is off and the number
  // shows.
  const followedNews = useUnseen("subscribed");
  return (
    <Tooltip label={t("inbox/title")} disabled={phone || active}>
      <IconButton
        name={active ? "bell-filled" : "bell"}
        className={["large magic-bell-icon", active && "active"]}
        testId="inbox-bell"
        aria-label={t("inbox/bell", { count })}
        onClick={onClick}
      >
        <CountBadge
          className="magic-bell-unseen-badge"
          testId="inbox-count"
          count={count}
          dot={count === 0 && followedNews > 0}
          max={MAX_COUNT}
          danger
        />
      </IconButton>
    </Tooltip>
  );
};

const TabLabel: View<{ tab: InboxTab; selected: boolean }> = ({ tab, selected }) => {
  // Not drawn on the selected tab, whose entries are being marked as seen anyway. The hook still
  // runs, so that the order of hooks stays the same when the selection changes.
  const count = useUnseen(tab);
  return (
    <>
      {t(`inbox/tab-${tab}`)}
      {!selected && <CountBadge className="magic-bell-unseen-badge" count={count} max={MAX_COUNT} grey />}
    </>
  );
};

const HeaderButton: View<{ icon: "notifications-list-checkmark" | "settings"; label: string; onClick: () => void }> = ({
  icon,
  label,
  onClick,
}) => (
  <Tooltip label={label} onTop>
    <IconButton name={icon} aria-label={label} onClick={onClick} />
  </Tooltip>
);

function openSettings(): void {
  // Closes the inbox first, so that it doesn't stay open together with the settings.
  dispatch(["popover/close"]);
  dispatch(["modal/open", "account-settings", { step: "app-notifications" }]);
}

/**
 * An empty row behind the last one drawn. Its coming into view is the signal to draw more.
 */
const ListEnd: View<{ onReached: () => void }> = ({ onReached }) => {
  // The selector has to match the class of the list in NotificationList, or the row is measured
  // against the wrong container.
  const [isNear, ref] = useVisibleInContainer({ selector: ".magic-bell--notification-list", delay: 0 });
  useEffect(() => {
    // onReached is a new function at each render of the list, so this can run more than once for
    // the same row. That does no harm: each call sets the same number, worked out from the shown
    // of that render.
    if (isNear) onReached();
  }, [isNear, onReached]);
  return <li ref={ref} aria-hidden="true" />;
};

const NotificationList: View<{ tab?: InboxTab }> = ({ tab }) => {
  const notifications = useSub("notifications/list", tab);
  // With 45 notifications this goes 20, 40, 60; at 60 the slice gives all 45 and the end row is
  // left out. That row is keyed by shown, so each step mounts a new one that has yet to be seen.
  // With a reused row, a visibility that is still true would add page after page.
  const [shown, setShown] = useState(PAGE_SIZE);
  return (
    <ul className="magic-bell--notification-list" data-keeps-focus>
      {notifications.slice(0, shown).map((notification) => (
        <NotificationItem key={notification.id} notification={notification} tab={tab} />
      ))}
      {shown < notifications.length && <ListEnd key={shown} onReached={() => setShown(shown + PAGE_SIZE)} />}
    </ul>
  );
};

/**
 * Without tabs the texts of the "user" tab serve, and the link to the help centre is left out.
 */
const EmptyInbox: View<{ tab?: InboxTab }> = ({ tab = "user" }) => (
  <Hero
    title={t(`inbox/empty-${tab}`)}
    description={
      <>
        {t(`inbox/empty-${tab}-text`)}{" "}
        {tab === "subscribed" && (
          <a href={entry("help_center_uri")} target="_blank" rel="noreferrer noopener">
            {t("inbox/learn-more")}
          </a>
        )}
      </>
    }
  />
);

const Inbox: View = () => {
  const [chosen, setChosen] = useState<InboxTab>("user");
  // Undefined while the flag is off. The header then shows a title in place of the tabs and has no
  // settings button.
  const tab = useHasTabs() ? chosen : undefined;
  const notifications = useSub("notifications/list", tab);
  // The ids of the whole list, not just of the rows drawn so far. Marking as seen and marking as
  // read therefore also reach entries that haven't been scrolled to.
  const ids = notifications.map(({ id }) => id);
  // What shows has been seen, also what comes while the inbox is open.
  useEffect(() => dispatch(["notifications/mark", notifications.map(({ id }) => id), "seen"]), [notifications]);

  function selectTab(id: string): void {
    // Tabs gives back a plain string. The cast holds because the ids it was given come from TABS.
    setChosen(id as InboxTab);
    track("notifications/tab-selected", { tab: id });
  }

  function markAllRead(): void {
    // Covers the list that shows. The button isn't offered in "subscribed", where entries have no
    // unread dot either.
    dispatch(["notifications/mark", ids, "read"]);
    track("notifications/all-marked-read");
  }

  // The list is keyed by its tab, so changing tabs starts again at the first 20 rows.
  return (
    <div className="inbox">
      <div className="inbox-header">
        {tab ? (
          <Tabs
            tabs={TABS.map((id) => ({ id, label: <TabLabel tab={id} selected={id === tab} /> }))}
            selectedTab={tab}
            onTabChange={selectTab}
          />
        ) : (
          <h2>{t("inbox/title")}</h2>
        )}
        {ids.length > 0 && tab !== "subscribed" && (
          <HeaderButton icon="notifications-list-checkmark" label={t("inbox/mark-all-read")} onClick={markAllRead} />
        )}
        {tab && <HeaderButton icon="settings" label={t("inbox/settings")} onClick={openSettings} />}
      </div>
      {ids.length > 0 ? <NotificationList key={tab} tab={tab} /> : <EmptyInbox tab={tab} />}
      <SlackNudge place="notifications" />
    </div>
  );
};

/** The bell of the title bars. */
export const InboxPopover: View = () =>
  useSub("notifications/enabled") && (
    <NamedPopover
      name="notifications"
      className="magic-bell-popover"
      width={480}
      align="center"
      padding={false}
      showsBehindNested
      onOpen={() => track("notifications/inbox-opened")}
      onClose={() => track("notifications/inbox-closed")}
      trigger={({ active }) => <BellButton active={active} />}
      content={<Inbox />}
    />
  );

export const PhoneBell: View = () => {
  // Lights the bell while the inbox page is open. Before any route is shown it stays unlit.
  const isShown = useSub("page/shown-route")?.name === "workspace-notifications";
  function open(): void {
    dispatch(["router/navigate-to-route", "workspace-notifications"]);
    track("notifications/inbox-opened");
  }
  return useSub("notifications/enabled") && <BellButton phone active={isShown} onClick={open} />;
};

/**
 * The bells vanish when notifications aren't enabled, but the page can still be reached by its
 * route, so it says why it is empty.
 */
export const InboxPage: View = () =>
  useSub("notifications/enabled") ? (
    <Inbox />
  ) : (
    <Hero title={t("inbox/offline")} description={t("inbox/offline-text")} />
  );
