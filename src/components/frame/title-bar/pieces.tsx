/*
 * Holds the frame that title bars are built from, and small parts to put in it. TitleBarLayout
 * only places what it is given; BackToDashboardButton decides from the store whether it shows at
 * all.
 */
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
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

/**
 * All three sections are rendered even when empty, so the class names for left, center and right
 * are there for the styles in any bar.
 */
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
  // A height of 0 stands for no tab bar.
  const hasTabs = useSub("app-bar/height") > 0;
  const signedIn = useSub("user/current");
  const label = t("frame/presentations");
  // Comes after the subscriptions, since a return between hooks would change their order.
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

export const TitleBarDivider: View = () => <div className="title-bar-divider" />;
