import type { SizeClass } from "app/frame/db";
import { publicRoutes } from "app/frame/routes";
import { t } from "app/services/l10n";
import { PhoneWorkspaceSwitch, WorkspaceHeadline } from "components/dashboard/overview/menu";
import { BackToDashboardButton, Headline, TitleBarLayout } from "components/frame/title-bar/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { RouteName } from "lib/router";
import type { DocumentId, SlideId, WorkspaceId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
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

const ViewingBar: View<TitleBarProps> = ({ documentId, readOnly }) => (
  <TitleBarLayout
    left={
      <>
        <BackToDashboardButton />
        <Headline documentId={documentId} readOnly={readOnly} />
      </>
    }
  />
);

const PhoneDocumentBar: View<TitleBarProps> = ({ page, documentId }) => {
  const signedIn = useSub("user/current");
  const ready = useSub("document/current-id") === documentId;
  const title = useSub("document/title", documentId);
  const isPublic = publicRoutes.has(page);
  if (isPublic && !signedIn) return null;
  const label = t("frame/all-presentations");
  const back = (
    <Tooltip label={label}>
      <IconButton
        name="arrow-left-phone"
        testId="back-to-dashboard-phone"
        aria-label={label}
        onClick={() => dispatch(["tabs/go-to-dashboard"])}
      />
    </Tooltip>
  );
  return <TitleBarLayout className="phone-bar" left={ready && !isPublic && back} title={ready && title} />;
};

const DashboardBar: View<TitleBarProps> = () => <TitleBarLayout left={<WorkspaceHeadline />} />;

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

/** Chosen by page and size. */
export function titleBarContent({ page, documentId, sizeClass }: TitleBarProps): View<TitleBarProps> | undefined {
  if (page === "app-error") return undefined;
  if (sizeClass === "phone") return documentId ? PhoneDocumentBar : PhoneDashboardBar;
  if (!documentId) return DashboardBar;
  return ViewingBar;
}
