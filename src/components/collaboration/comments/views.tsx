/*
 * Builds the two larger comment views: a panel with the threads of the whole document grouped by
 * slide, and a section for the presented slide in the player. Both put the field for a new comment
 * above lists drawn by `SlideComments`, and both leave that field out when comments are read-only.
 * The panel serves the editor and the reader alike, so its close button and slide headings choose
 * their event by asking `isInEditor` when pressed.
 */
import { t } from "app/collaboration/comments/texts";
import { AddComment } from "components/collaboration/comments/fields";
import { SlideComments } from "components/collaboration/comments/threads";
import { SlackNudge } from "components/collaboration/slack-nudge";
import { PanelHeader } from "components/editor/option-panels/header";
import { Hero } from "components/kit/display/hero/views";
import { groupBy } from "lib/collections";
import type { SlideId } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Reads once instead of subscribing, so call it from handlers; a component using it in rendering
 * wouldn't follow changes. A read-only document counts as the reader even on the editor page.
 */
const isInEditor = () => readSub("page/context") === "editor" && !readSub("document/read-only");

const SlideHeader: View<{ slideId: SlideId }> = ({ slideId }) => {
  const isCurrent = useSub("editor/current-slide-id") === slideId;
  // A slide without a number gets the label for skipped slides, but still leads there when
  // pressed.
  const number = useSub("comments/slide-number", slideId);
  if (isCurrent) return <h3 className="slide-comments-header">{t("comments/current-slide")}</h3>;
  return (
    <button
      type="button"
      className="slide-comments-header"
      onClick={() => dispatch([isInEditor() ? "editor/go-to-slide" : "viewer/go-to-slide", slideId])}
    >
      {number ? t("comments/slide", { number }) : t("comments/skipped-slide")}
    </button>
  );
};

/** All threads by slide, those of the slide shown first: in the editor's side panel, and beside the reader. */
export const CommentsPanel: View = () => {
  const slideId = useSub("editor/current-slide-id");
  const readOnly = useSub("comments/read-only");
  // The comparison yields 1, -1 or 0, and sorting is stable, so only the current slide moves: A,
  // B, C with B current become B, A, C. If no group matches, the order stays as it was.
  const groups = [...groupBy(useSub("comments/threads"), (thread) => thread.slideId)].sort(
    ([a], [b]) => Number(b === slideId) - Number(a === slideId),
  );
  return (
    <>
      <PanelHeader
        testId="comments-panel-header"
        label={t("comments/title")}
        onClose={() => dispatch(isInEditor() ? ["option-panels/open"] : ["reader/set-comments-open", false])}
      />
      <SlackNudge place="comments" />
      {slideId && !readOnly && <AddComment slideId={slideId} />}
      <div className="comment-list option-panel-content">
        {groups.map(([id, threads]) => (
          <SlideComments key={id} threads={threads} header={SlideHeader} readOnly={readOnly} />
        ))}
        {groups.length === 0 && <Hero title={t("comments/none")} description={!readOnly && t("comments/none-text")} />}
      </div>
    </>
  );
};

/** Who writes a new thread has turned away from the one that was marked. */
function unmark(): void {
  // Asks first, so further changes to the new text don't each send an event once the mark is gone.
  if (readSub("comments/active-comment-id")) dispatch(["comments/set-active-comment"]);
}

/** The shown slide's comments in the player, under the field for a new one. */
export const PlayerCommentSection: View = () => {
  const slideId = useSub("presenting/shown-slide-id") ?? "";
  // Holds one slide's threads, so no header is passed below. Resolved ones are hidden here, so a
  // thread resolved in the player leaves the view.
  const threads = useSub("comments/threads", slideId);
  const readOnly = useSub("comments/read-only");
  // Whoever opens the panel while presenting is about to write.
  useEffect(() => dispatch(["comments/editor-focused", "new"]), []);
  return (
    <>
      {!readOnly && <AddComment slideId={slideId} inPlayer onChange={unmark} />}
      <div className="comment-list">
        <SlideComments threads={threads} readOnly={readOnly} inPlayer hideResolved />
      </div>
    </>
  );
};
