/*
 * Draws the title bar button that carries the number of views, with a popover naming the latest
 * viewers. Both read the same views-modal state from the store; the button's effect asks for that
 * state to be loaded when it has no views yet. A click sends the same opening event as the newer
 * button.
 */
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Popover } from "components/kit/overlays/popover/views";
import { compactNumber } from "components/sharing/format";
import { nameOf, usePeople } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { classes } from "headless/attributes";
import { relativeTime } from "lib/time";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./button.css";

/**
 * Caps the popover's rows. The bold heading above them still gives the full total.
 */
const LATEST = 5;

const LatestViews: View = () => {
  const { total, views } = useSub("views-modal/state");
  // Without loaded views the list is empty, so a known total appears as a heading with no rows.
  // The hook has to run before the return for a total of 0.
  const latest = usePeople(views?.entries.slice(0, LATEST) ?? []);
  if (total === 0) return t("views/none");
  return (
    <div className="views-popover">
      <b>{t("count/views", { count: total })}</b>
      {latest.map((view) => (
        <div key={view.id}>
          <SvgIcon name={view.person ? "eye" : view.viaPublicLink ? "globe" : "link"} size="small" className="white" />
          <span className="truncate">
            {view.person ? nameOf(view) : t(view.viaPublicLink ? "views/by-public-link" : "views/by-link")}
          </span>
          {relativeTime(view.viewedAt)}
        </div>
      ))}
    </div>
  );
};

/** The older modal's button: how often it was viewed, and by whom lately. */
export const CountingButton: View = () => {
  const { total, views } = useSub("views-modal/state");
  const documentId = useSub("document/current-id");
  // The older modal has its own id, without the "-modal" ending that the newer button checks.
  const isOpen = useSub("modal/open", "presentation-analytics");
  // Reduced to a boolean so that the effect depends on whether views exist, not on their contents;
  // a new page of views does not run it again.
  const isAsked = views !== undefined;
  useEffect(() => {
    // Waits for a document id and does nothing once views are present. A total of 0 leaves the
    // button with its icon alone.
    if (documentId && !isAsked) dispatch(["presentation-analytics/load-views", documentId]);
  }, [documentId, isAsked]);
  return (
    <Popover content={<LatestViews />} maxWidth={242}>
      <Button
        className={classes(
          "presentation-views-toolbar-button narrow transparent has-icon",
          total === 0 && "no-views",
          isOpen && "is-active",
        )}
        testId="presentation-views-open-modal-btn"
        aria-label={`${t("analytics/title")}: ${t("count/views", { count: total })}`}
        onClick={() => dispatch(["presentation-analytics/open", {}, { via: "click", source: "title-bar" }])}
      >
        <SvgIcon name={isOpen ? "analytics-filled" : "analytics"} />
        {total > 0 && compactNumber(total)}
      </Button>
    </Popover>
  );
};
