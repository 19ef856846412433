/*
 * Picks the bar for pages that show no presentation. titleBarContent gives back a component, not
 * an element, and whoever renders it passes the TitleBarProps. Both bars accept those props to
 * share one type, but read none of them and fill the slots of TitleBarLayout.
 */
import type { SizeClass } from "app/frame/db";
import { t } from "app/services/l10n";
import { PhoneWorkspaceSwitch, WorkspaceHeadline } from "components/dashboard/overview/menu";
import { TitleBarLayout } from "components/frame/title-bar/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import type { RouteName } from "lib/router";
import type { DocumentId, SlideId, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";

/** What a page's bar gets. */
export interface TitleBarProps {
  /** A presentation that is only read counts as the reader's. */
  readonly page: RouteName;
  readonly workspaceId?: WorkspaceId;
  readonly documentId?: DocumentId;
  readonly slideId?: SlideId;
  readonly readOnly: boolean;
  readonly disabled: boolean;
  readonly fullScreen: boolean;
  readonly sizeClass: SizeClass;
}

const DashboardBar: View<TitleBarProps> = () => <TitleBarLayout left={<WorkspaceHeadline />} />;

/**
 * The logo goes in as the title, which the layout shows in place of any center content.
 */
const PhoneDashboardBar: View<TitleBarProps> = () => (
  <TitleBarLayout
    className="phone-bar"
    left={<PhoneWorkspaceSwitch />}
    title={<SvgIcon name="logo" />}
    right={
      <IconButton
        name="settings"
        className="workspace-settings-button-phone"
        testId="workspace-settings-phone"
        aria-label={t("frame/settings")}
        onClick={() => dispatch(["router/navigate-to-route", "settings"])}
      />
    }
  />
);

/** Chosen by page and size; a presentation's page brings its own. */
export function titleBarContent({ page, documentId, sizeClass }: TitleBarProps): View<TitleBarProps> | undefined {
  // A document id decides before the size does: with one, even a phone gets undefined here.
  // Without one, "phone" gives PhoneDashboardBar and every other size DashboardBar.
  if (page === "app-error" || documentId) return undefined;
  return sizeClass === "phone" ? PhoneDashboardBar : DashboardBar;
}
