/*
 * Chooses between two title bars by window size: on a phone one with a back arrow, workspace
 * switch, bell and settings, otherwise one with the workspace's headline, inbox, quick menu and
 * page actions. Both fill the same layout. The phone's arrow depends on the route and on whether
 * the user is a guest.
 */
import { personalRoutes } from "app/frame/routes";
import { InboxPopover, PhoneBell } from "components/collaboration/bar-views";
import { t } from "components/dashboard/texts";
import { DashboardActions } from "components/dashboard/title-bar/actions";
import { WorkspaceHeadline } from "components/dashboard/workspace/menu/views";
import { lazyView } from "components/frame/page/pieces";
import { QuickMenuButton } from "components/frame/quick-menu/button";
import { TitleBarDivider } from "components/frame/title-bar/pieces";
import { TitleBar, TitleBarLayout } from "components/frame/title-bar/views";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The dynamic import keeps the switch's code in a chunk of its own, which just the phone bar asks
 * for.
 */
const PhoneWorkspaceSwitch = lazyView(
  async () => (await import("components/dashboard/workspace/switcher/phone")).PhoneWorkspaceSwitch,
  () => null,
);

const DesktopBar: View = () => (
  <TitleBarLayout
    left={<WorkspaceHeadline />}
    right={
      <>
        <InboxPopover />
        <QuickMenuButton path={["dashboard"]} />
        <TitleBarDivider />
        <div className="dashboard-actions">
          <DashboardActions />
        </div>
      </>
    }
  />
);

const PhoneBar: View = () => {
  // Guests have a different route for the list of places. The value is both the arrow's goal and
  // the test that hides the arrow on that list, where it would lead nowhere new.
  const places = useSub("workspace/current")?.guest ? "guest-workspace-sidebar" : "sidebar";
  const shown = useSub("page/shown-route")?.name;
  const isPersonal = personalRoutes.has(shown);
  // From a personal page the arrow goes to the dashboard, from elsewhere to the list of places;
  // the label follows the same choice, so the two must change together.
  const back = (
    <IconButton
      name="arrow-left-phone"
      testId="show-places-phone"
      aria-label={t(isPersonal ? "kit/back" : "sidebar/label")}
      onClick={() => dispatch(isPersonal ? ["tabs/go-to-dashboard"] : ["router/navigate-to-route", places])}
    />
  );
  return (
    <TitleBarLayout
      className="phone-bar"
      left={
        <>
          {shown !== places && back}
          <PhoneWorkspaceSwitch />
        </>
      }
      title={<SvgIcon name="logo" />}
      right={
        <>
          <PhoneBell />
          <IconButton
            name="settings"
            className="workspace-settings-button-phone"
            testId="workspace-settings-phone"
            aria-label={t("frame/settings")}
            onClick={() => dispatch(["router/navigate-to-route", "settings"])}
          />
        </>
      }
    />
  );
};

/**
 * The component itself is passed, not an element, so TitleBar does the rendering.
 */
export const DashboardTitleBar: View = () => (
  <TitleBar content={useSub("window/size-class") === "phone" ? PhoneBar : DesktopBar} />
);
