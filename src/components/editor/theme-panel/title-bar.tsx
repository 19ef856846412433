/*
 * Draws the title bar shown while a style is edited, with cancel and save on the right. The
 * buttons change nothing themselves but dispatch events to the store. The overlay buttons in the
 * middle appear when the "theme-builder" flag is on.
 */
import { t } from "components/editor/theme-panel/texts";
import { TitleBarLayout } from "components/frame/title-bar/pieces";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The pressed state comes from the store, and without editor state neither button is pressed. A
 * click sends the same event whether or not its overlay is showing, so what a second click does is
 * decided by the event's handler.
 */
const OverlayToggles: View = () => {
  const current = useSub("style-editor/state")?.overlay;
  return (["grid", "guide"] as const).map((overlay) => (
    <Button
      key={overlay}
      className={["transparent has-icon", overlay === current && "selected"]}
      aria-pressed={overlay === current}
      onClick={() => dispatch(["style-editor/set-overlay", overlay])}
    >
      <SvgIcon name={overlay} />
      {t(`bar/${overlay}`)}
    </Button>
  ));
};

export const StyleEditingTitleBar: View = () => (
  <TitleBarLayout
    className="style-editing-bar"
    left={
      <div className="title-bar-headline">
        <div className="title-bar-headline-label">{t("bar/editing")}</div>
      </div>
    }
    center={useSub("dev-flags/state")["theme-builder"] && <OverlayToggles />}
    right={
      <>
        <Button
          className="transparent"
          testId="titlebar-cancel-style-btn"
          onClick={() => dispatch(["style-editor/cancel"])}
        >
          {t("common/cancel")}
        </Button>
        <Button className="action" testId="titlebar-save-style-btn" onClick={() => dispatch(["style-editor/save"])}>
          {t("bar/save")}
        </Button>
      </>
    }
  />
);
