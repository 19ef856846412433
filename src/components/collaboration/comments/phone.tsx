/*
 * Shows the reactions and comments of the slide being presented on a phone, either as a bar with
 * two totals or opened out as the full list. `viewer/comments-open` picks between the two, and
 * pressing the bar or the close button sends `reader/set-comments-open` to change it. No state is
 * kept here: what shows comes from store subscriptions for one slide id handed down from the top,
 * and each press leaves as an event.
 */
import { type ReactionType, reactionTypes } from "api/rules/comments";
import { t } from "app/collaboration/comments/texts";
import { AddComment } from "components/collaboration/comments/fields";
import { SlideComments } from "components/collaboration/comments/threads";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { dropSecondHalf } from "headless/double-click";
import { useWindow } from "headless/window";
import type { SlideId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "components/kit/display/emoji.css";
import "./phone.css";

interface OfSlide {
  readonly slideId: SlideId;
}

/**
 * The row and the picker share this, so a kind that was already given is sent as the same toggle
 * from either place.
 */
const react = (type: ReactionType, slideId: SlideId) =>
  dispatch(["comments/toggle-reaction", type, slideId, { source: "phone" }]);

/** The kinds that somebody has given, in their order. */
function useGivenReactions(slideId: SlideId) {
  // A slide may have no entry here, and an entry may lack a kind; both end as an empty list below.
  const ofSlide = useSub("comments/reactions")[slideId];
  const self = useSub("workspace/current-editor-id");
  // Each kind yields one item or none, so flatMap filters and maps at once. Three givers, one of
  // them this editor, make count 3 and own true; no givers make no item.
  return [...reactionTypes].flatMap(([type, glyph]) => {
    const given = ofSlide?.[type] ?? [];
    return given.length > 0
      ? { type, glyph, count: given.length, own: given.some((one) => one.editorId === self) }
      : [];
  });
}

/**
 * Read-only disables the buttons but keeps the counts in view.
 */
const ReactionsRow: View<OfSlide & { readOnly: boolean }> = ({ slideId, readOnly }) => (
  <div className="phone-reactions">
    {useGivenReactions(slideId).map(({ type, glyph, count, own }) => (
      <button
        key={type}
        type="button"
        className={classes("phone-reaction appearing", own && "user-reacted")}
        aria-pressed={own}
        disabled={readOnly}
        onClick={() => react(type, slideId)}
      >
        <span className="emoji">{glyph}</span>
        {count}
      </button>
    ))}
  </div>
);

/**
 * Offers each kind in `reactionTypes`, also those the row leaves out because nobody has given them
 * yet.
 */
const ReactionPicker: View<OfSlide> = ({ slideId }) => (
  <NamedPopover
    name="phone-reactions"
    className="reactions-popover-phone"
    width={311}
    offsetY={10}
    align="right"
    closeOnClick
    trigger={({ active }) => (
      <IconButton name="add-reaction-phone" className={[active && "active"]} aria-label={t("comments/react")} />
    )}
    content={
      <div className="reactions-list-phone horizontal">
        {[...reactionTypes].map(([type, glyph]) => (
          <button
            key={type}
            type="button"
            className="reaction-item-phone emoji"
            aria-label={t("comments/react-with", { glyph })}
            onClick={() => react(type, slideId)}
          >
            {glyph}
          </button>
        ))}
      </div>
    }
  />
);

/**
 * The two subscriptions behind `isWriting` stand in an array so that both hooks run on each
 * render. Joined by `||`, the second would be skipped whenever the first is true, and React needs
 * the same hooks in the same order.
 */
const PhoneSlideComments: View<OfSlide> = ({ slideId }) => {
  const threads = useSub("comments/threads", slideId);
  const comments = useSub("comments/count", slideId);
  const readOnly = useSub("comments/read-only");
  // Beside a draft the button would go at the next press on it, and lead that past "Post" to "Cancel".
  const isWriting = [
    useSub("comments/new-comment-active"),
    useSub("comments/unsent-text", { kind: "new", slideId }),
  ].some(Boolean);
  const view = useWindow();
  function close(): void {
    // The second half of a double tap would turn the slide.
    dropSecondHalf(view);
    dispatch(["reader/set-comments-open", false]);
  }
  return (
    <div className="phone-slide-comments">
      <ReactionsRow slideId={slideId} readOnly={readOnly} />
      <div className="phone-slide-comments-title">
        <h2>{t("comments/count", { comments })}</h2>
        <IconButton name="close" aria-label={t("comments/back")} onClick={close} />
      </div>
      {!readOnly && (
        <div className={classes("phone-new-comment", !isWriting && "with-reactions")}>
          <AddComment slideId={slideId} />
          {!isWriting && <ReactionPicker slideId={slideId} />}
        </div>
      )}
      <div className="comment-list">
        <SlideComments threads={threads} readOnly={readOnly} />
      </div>
    </div>
  );
};

const PhoneCommentsBar: View<OfSlide> = ({ slideId }) => {
  const comments = useSub("comments/count", slideId);
  // Two givers of one kind and three of another make 5; without reactions the starting 0 remains.
  const reactions = useGivenReactions(slideId).reduce((sum, { count }) => sum + count, 0);
  return (
    <button type="button" className="phone-comments-bar" onClick={() => dispatch(["reader/set-comments-open", true])}>
      <span>
        <SvgIcon name="reply" aria-label={t("comments/title")} />
        {comments}
      </span>
      <span>
        <SvgIcon name="mobile-reaction" aria-label={t("comments/reactions")} />
        {reactions}
      </span>
    </button>
  );
};

/** Under the slide: its comments and reactions, or how many there are. */
export const PhoneComments: View = () => {
  const slideId = useSub("presenting/shown-slide-id") ?? "";
  // The list is mounted only while open, so closing it drops its local state, such as which
  // threads are unfolded.
  return useSub("viewer/comments-open") ? (
    <PhoneSlideComments slideId={slideId} />
  ) : (
    <PhoneCommentsBar slideId={slideId} />
  );
};
