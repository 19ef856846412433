import { t } from "app/services/l10n";
import { SyncStatusIndicator } from "components/documents/sync/views";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, ClassName, View } from "views";
import "./styles.css";

interface LayoutProps {
  readonly left?: Children;
  readonly center?: Children;
  /** In place of center. */
  readonly title?: Children;
  readonly right?: Children;
  readonly className?: ClassName;
}

export const TitleBarLayout: View<LayoutProps> = ({ left, center, title, right, className }) => (
  <div className={classes("title-bar", className)}>
    <div className="title-bar-section left">{left}</div>
    <div className="title-bar-section center">
      {title ? <div className="title-bar-title truncate">{title}</div> : center}
    </div>
    <div className="title-bar-section right">{right}</div>
  </div>
);

/** Only where no tab bar is mounted. */
export const BackToDashboardButton: View = () => {
  const hasTabs = useSub("app-bar/height") > 0;
  const signedIn = useSub("user/current");
  const label = t("frame/all-presentations");
  if (hasTabs || !signedIn) return null;
  return (
    <Tooltip label={label} placement="bottom-start">
      <IconButton
        name="arrow-left"
        testId="back-to-dashboard"
        aria-label={label}
        onClick={() => dispatch(["tabs/go-to-dashboard"])}
      />
    </Tooltip>
  );
};

/** Title, sync state, badge, workspace. */
export const Headline: View<{ documentId?: DocumentId; readOnly: boolean }> = ({ documentId, readOnly }) => {
  const title = useSub("document/title", documentId) || t("frame/untitled");
  const workspace = useSub("workspace/current");
  return (
    <div className="title-bar-headline">
      <div className="title-bar-headline-primary">
        <h1 className="title-bar-headline-label truncate" title={title}>
          {title}
        </h1>
        <SyncStatusIndicator
          documentId={documentId}
          keyspaces={documentId ? [["document", documentId]] : []}
          delay={350}
        />
        {readOnly && <span className="title-bar-badge">{t("frame/read-only")}</span>}
      </div>
      {workspace && <div className="title-bar-headline-secondary truncate">{workspace.name}</div>}
    </div>
  );
};

export const TitleBarDivider: View = () => <div className="title-bar-divider" />;
