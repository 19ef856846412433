/*
 * Draws the tabs of the app bar, one for the dashboard and one per document, and turns clicks on
 * them into tab events. Which tab is active comes in as a prop, so a click only dispatches and the
 * look follows once the parent renders again. Opening a tab may also start a performance measure,
 * which ends when a tab has become active.
 */
import type { Tab } from "app/frame/tabs/core";
import { t } from "app/services/l10n";
import { endMeasures, startMeasure, startNavigationMeasure } from "app/services/performance";
import { showContextMenu } from "components/frame/context-menu/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { dropSecondHalf } from "headless/double-click";
import { windowOf } from "headless/window";
import { isPointerClick } from "lib/dom";
import { type MouseEvent, useEffect } from "react";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { readSub } from "store/subs";
import type { View } from "views";

/** Enter and Space are for the page that was clicked for, not for its tab, which is still there. */
function leaveKeysToPage(event: MouseEvent<HTMLElement>): void {
  // Only after a pointer click: someone using the keyboard keeps the focus on the tab.
  if (isPointerClick(event)) event.currentTarget.blur();
}

function useTabShown(active: boolean): void {
  // An effect runs after React has put the active tab into the document, so the measure includes
  // that work. It also runs when a tab is active from the start.
  useEffect(() => {
    if (active) endMeasures("tab-shown");
  }, [active]);
}

export const DashboardTab: View<{ active: boolean; tabCount: number }> = ({ active, tabCount }) => {
  useTabShown(active);
  function open(event: MouseEvent<HTMLElement>) {
    leaveKeysToPage(event);
    // The dashboard's own tab isn't counted: with four tabs in the bar openCount is 3.
    startNavigationMeasure("dashboard", { trigger: "dashboard-tab", openCount: tabCount - 1 });
    dispatch(["tabs/go-to-dashboard"]);
  }
  return (
    <button
      type="button"
      className={classes("app-bar-tab dashboard-tab dashboard-tab-nested", active && "active")}
      data-test-id="back-to-dashboard"
      aria-label={t("frame/presentations")}
      aria-current={active && "page"}
      onClick={open}
    >
      <SvgIcon name={active ? "dashboard-active" : "dashboard-inactive"} className={active ? "action" : "white"} />
    </button>
  );
};

export const DocumentTab: View<{ tab: Extract<Tab, { type: "document" }>; active: boolean }> = ({ tab, active }) => {
  const { documentId, title, playMark } = tab;
  // Shared by the cross and the menu, so both ways of closing tell alike whether the tab was
  // active at this render.
  const closing: AppEvent = ["tabs/close-document", { documentId, active }];
  useTabShown(active);
  // Sent on mount and again whenever the id or the title changes.
  useEffect(() => dispatch(["tabs/remember-title", documentId, title]), [documentId, title]);

  function open(event: MouseEvent<HTMLElement>) {
    leaveKeysToPage(event);
    // A click on the tab that is already active starts nothing, as active wouldn't change and the
    // effect that ends the measure wouldn't run. The flag is read once, without subscribing,
    // because only the click needs it.
    if (!active && readSub("performance/reporting-enabled")) startMeasure("measure/tab-switch", "tab-shown");
    dispatch(["tabs/switch-to", { documentId }]);
  }

  function close(event: MouseEvent<HTMLElement>) {
    // The next tab's cross slides under it, or the empty bar, which would resize the window.
    dropSecondHalf(windowOf(event.currentTarget));
    // Sent after the guard is in place, so that the second half of a double click is covered by
    // the time the tabs move.
    dispatch(closing);
  }

  function openMenu(event: MouseEvent) {
    // Asks for the share link as the menu opens, ahead of a possible choice of the copy item.
    dispatch(["share-link/fetch", documentId]);
    showContextMenu(event, [
      { label: t("tabs/copy-link"), dispatchEvent: ["document/copy-link", documentId], dispatchSync: true },
      { label: t("tabs/close"), dispatchEvent: closing },
    ]);
  }

  // The tab is a div with two buttons side by side, since a button may not contain another. Both
  // open the same context menu.
  return (
    <div className={classes("app-bar-tab app-bar-divider", active && "active")} title={title}>
      <button
        type="button"
        className="app-bar-tab-open"
        aria-current={active && "page"}
        onClick={open}
        onContextMenu={openMenu}
      >
        {playMark && <SvgIcon name="play" size="small" />}
        <span className="app-bar-title" data-test-id="app-bar-title">
          {title}
        </span>
      </button>
      <button
        type="button"
        className="app-bar-tab-close"
        data-test-id="tab-close-btn"
        aria-label={t("tabs/close")}
        onClick={close}
        onContextMenu={openMenu}
      >
        <SvgIcon name="app-bar-tab-close" size="small" />
      </button>
    </div>
  );
};
