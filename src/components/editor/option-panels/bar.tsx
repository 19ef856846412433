/*
 * Builds the column of toggles that open the side panels, the slide's workflow menus, its
 * reactions and the version history. Panel toggles share one piece that compares its own panel id
 * with the open one in the store and dispatches a toggle on click, so no button keeps an open
 * state of its own. The column measures itself against the bar and drops its labels when they no
 * longer fit.
 */
import { openVersionHistory } from "app/collaboration/version-history/opening";
import type { OptionPanelId } from "app/editor/option-panels/core";
import { t } from "app/editor/option-panels/texts";
import { SlideReactions } from "components/editor/option-panels/reactions";
import { LabelledToggle, RoundToggle } from "components/editor/option-panels/toggle";
import { WorkflowToggles } from "components/editor/option-panels/workflow";
import { keyCaps } from "components/frame/shortcuts/views";
import { CountBadge } from "components/kit/display/badge/views";
import { useResizeObserver } from "components/kit/hooks";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import type { SlideId } from "model/types";
import { useState } from "react";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useAreas, useSub } from "store/views";
import type { Children, View } from "views";

/**
 * Joins a labelled bubble with a round button for one side panel. What is not named here, such as
 * the shortcut and the hint flag, passes on to the round button, and the title falls back to the
 * label.
 */
const PanelToggle: View<{
  panel: OptionPanelId;
  label: string;
  title?: string;
  icons: readonly [closed: IconName, open: IconName];
  shortcut?: string;
  hint?: boolean;
  /** Shown while the panel is closed. */
  badge?: Children;
  testId?: string;
}> = ({ panel, label, title = label, icons, badge, testId, ...button }) => {
  // The store holds one open panel id, so opening another panel unselects this toggle without any
  // message between the two.
  const open = useSub("option-panels/open-panel") === panel;
  return (
    <LabelledToggle label={label} selected={open} testId={testId}>
      <RoundToggle
        {...button}
        title={title}
        selected={open}
        aria-expanded={open}
        onClick={() => dispatch(["option-panels/toggle", panel, { source: "option-bar" }])}
      >
        <SvgIcon name={icons[open ? 1 : 0]} />
      </RoundToggle>
      {!open && badge}
    </LabelledToggle>
  );
};

/**
 * The count is read in a component of its own because the subscription may not be registered yet.
 * The caller mounts this only once it is, which keeps the hook from being called conditionally
 * inside the caller.
 */
const CommentsBadge: View<{ slideId: SlideId }> = ({ slideId }) => (
  <CountBadge
    count={useSub("comments/count", slideId)}
    className="option-panels-comment-badge"
    testId="comment-badge"
  />
);

/** They hold their place before the comments have come. */
const CommentsToggles: View<{ slideId: SlideId }> = ({ slideId }) => (
  <>
    <PanelToggle
      panel="comments"
      label={t("bar/comments")}
      icons={["sidebar-comments", "sidebar-comments-active"]}
      shortcut={keyCaps("alt c")}
      testId="comment-toggle"
      badge={isRegistered("comments/count") && <CommentsBadge slideId={slideId} />}
    />
    <SlideReactions slideId={slideId} />
  </>
);

/**
 * A dot instead of a number, as the store only tells whether there are notes. Like the other
 * badges it gives way while its panel is open.
 */
const NotesToggle: View = () => {
  const hasNotes = useSub("option-panels/has-notes");
  return (
    <PanelToggle
      panel="speaker-notes"
      label={t("bar/notes")}
      title={t("bar/speaker-notes")}
      icons={["speaker-notes", "speaker-notes-filled"]}
      testId="notes-toggle"
      badge={hasNotes && <CountBadge dot className="option-panels-notes-badge" testId="notes-badge" />}
    />
  );
};

/**
 * Version history is a modal and not a side panel, so its selected state comes from the modal's
 * name, and it can be lit while a panel is open too.
 */
const VersionHistoryToggle: View = () => {
  const open = useSub("modal/open", "version-history");
  return (
    <LabelledToggle label={t("bar/history")} selected={open} testId="version-history-toggle">
      <RoundToggle
        title={t("bar/version-history")}
        selected={open}
        onClick={() => openVersionHistory("slide-history", "option-bar")}
      >
        <SvgIcon name="version-history" />
      </RoundToggle>
    </LabelledToggle>
  );
};

/** The labels go when the column would be higher than its bar. */
function useCollapse() {
  // The height of the bar counts as 0 until it has been measured.
  const [bar, [, room] = [0, 0]] = useResizeObserver();
  // Measured with its labels only: without them it would fit, and get them back, for ever.
  const [fullHeight, setFullHeight] = useState(0);
  // With a room of 500 and a full height of 620 the labels go. When the bar grows to 700 they
  // return, since 620 is still the height remembered. A room of 0 never collapses, so the first
  // render shows the labels and their height can be taken.
  const collapsed = room > 0 && fullHeight > room;
  // Heights that arrive while the column is collapsed are dropped, which leaves the last height
  // with labels in place.
  const [column] = useResizeObserver((_, height) => collapsed || setFullHeight(height));
  return { bar, column, collapsed };
}

export const OptionBar: View = () => {
  useAreas();
  // Without a current slide the comments and reactions are left out, as both need a slide id; the
  // other toggles stay.
  const slideId = useSub("editor/current-slide-id");
  const animations = useSub("feature-flags/enabled", "block-reveal");
  const { bar, column, collapsed } = useCollapse();
  return (
    <nav ref={bar} className="option-bar" aria-label={t("bar/name")} data-override-shortcuts="enter space">
      <div ref={column} className={classes("option-bar-column", collapsed && "collapsed")}>
        <PanelToggle
          panel="design"
          label={t("bar/design")}
          icons={["design", "design-filled"]}
          testId="design-toggle"
        />
        {animations && (
          <PanelToggle
            panel="animations"
            label={t("bar/animations")}
            icons={["command-star", "command-star"]}
            hint={false}
          />
        )}
        <WorkflowToggles />
        {slideId && <CommentsToggles slideId={slideId} />}
        <NotesToggle />
        <VersionHistoryToggle />
      </div>
    </nav>
  );
};
