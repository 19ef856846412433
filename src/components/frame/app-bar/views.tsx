/*
 * Draws the bar along the top of the window: tabs, a spacer, the menu bar where there is no native
 * one, and window buttons where the app has to supply them. The tabs and the route come from
 * subscriptions, and the platform's look from the configuration. During a presentation the bar can
 * hide; useHiding works that out and tells the shell. The bar's height goes to the store for
 * others to use.
 */
import { playerRoutes } from "app/frame/routes";
import { t } from "app/services/l10n";
import { send } from "app/services/shell-ipc";
import { DashboardTab, DocumentTab } from "components/frame/app-bar/tabs";
import { MenuBar } from "components/frame/menu/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { routeParam } from "lib/router";
import { type MouseEvent, useEffect } from "react";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * The event also picks the class: window/close gets "quit", and the others get "size".
 */
const WindowButton: View<{ icon: IconName; label: string; event: AppEvent }> = ({ icon, label, event }) => (
  <button
    type="button"
    className={classes("window-control-button", event[0] === "window/close" ? "quit" : "size")}
    aria-label={label}
    onClick={() => dispatch(event)}
  >
    <SvgIcon name={icon} size="small" />
  </button>
);

const WindowControls: View = () => {
  const fullScreen = useSub("window/full-screen");
  const maximized = useSub("window/maximized");
  // Names the icon and the label for what a click will do, not for the present state: a maximized
  // window shows "unmaximize" and sends false.
  const size = maximized ? "unmaximize" : "maximize";
  return (
    <div className="window-control-buttons">
      <WindowButton icon="app-bar-windows-minimize" label={t("menu/minimize")} event={["window/minimize"]} />
      {!fullScreen && (
        <WindowButton
          icon={`app-bar-windows-${size}`}
          label={t(`tabs/${size}`)}
          event={["window/set-maximized", !maximized]}
        />
      )}
      <WindowButton icon="app-bar-windows-close" label={t("menu/close")} event={["window/close"]} />
    </div>
  );
};

/** How the bar gives way to a talk. */
function useHiding() {
  // With no current route the name is undefined, which is no player route.
  const inPlayer = playerRoutes.has(useSub("router/current-route")?.name);
  const controlsHidden = useSub("presenting/controls-hidden");
  const pointerAway = useSub("app-bar/hidden");
  const viewOnly = useSub("document/read-only");
  const playerMode = useSub("feature-flags/enabled", "in-app-player-chin") && inPlayer;
  // Outside the player the bar never hides. Inside it, hidden controls always allow hiding;
  // otherwise a read-only document or the player mode keeps the bar in place.
  const canHide = inPlayer && (controlsHidden || !(viewOnly || playerMode));
  const hide = controlsHidden || pointerAway;
  // Takes both the permission and a reason. With the pointer away on a page outside the player,
  // hide is true but canHide is false, so the bar stays visible.
  const visible = !(canHide && hide);
  // The shell hears of it on mount and then only when the value changes.
  useEffect(() => send(["app-bar/set-visible", visible]), [visible]);
  return { hiding: classes(hide && "hide", canHide && "can-hide"), playerMode };
}

function reportHeight(bar: HTMLElement | null) {
  // React calls a ref with null when the element goes, which reports a height of 0. As a function
  // outside the component it keeps its identity, so redrawing the bar doesn't call it again.
  dispatch(["app-bar/set-height", bar?.getBoundingClientRect().height ?? 0]);
}

function onDoubleClick({ target }: MouseEvent) {
  // The click may land on an icon inside a button, so the search goes up through the ancestors.
  // Only a double click on the bare bar counts as one on the title bar.
  const onControl = target instanceof Element && target.closest(".app-bar-tab, button, [role=menu]");
  if (!onControl) dispatch(["app-bar/title-bar-double-click"]);
}

/** The window's tabs. */
export const AppBar: View = () => {
  const tabs = useSub("window/tabs");
  // A route without a documentId makes the dashboard tab the active one.
  const shownId = routeParam(useSub("router/current-route"), "documentId");
  const fullScreen = useSub("window/full-screen");
  const { hiding, playerMode } = useHiding();
  const look = entry("platform-ui");
  // Window buttons need more than this: they are drawn only for the looks "win" and "linux". With
  // any other look a missing native frame just adds the class.
  const frameless = !entry("native-window-frame");
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: as on any title bar; the window menu does the same by keyboard
    <div
      ref={reportHeight}
      className={classes(
        "app-bar",
        look,
        frameless && "frameless",
        fullScreen && "full-screen",
        playerMode && "player-mode",
        hiding,
      )}
      data-theme={playerMode ? "pro" : undefined}
      onDoubleClick={onDoubleClick}
    >
      <nav className="app-bar-tabs" aria-label={t("tabs/label")}>
        {tabs.map((tab) =>
          tab.type === "dashboard" ? (
            <DashboardTab key={tab.type} active={!shownId} tabCount={tabs.length} />
          ) : (
            <DocumentTab key={tab.type + tab.documentId} tab={tab} active={tab.documentId === shownId} />
          ),
        )}
      </nav>
      <div className="app-bar-spacer app-bar-divider" />
      {!entry("native-menu-bar") && <MenuBar />}
      {frameless && (look === "win" || look === "linux") && <WindowControls />}
    </div>
  );
};
