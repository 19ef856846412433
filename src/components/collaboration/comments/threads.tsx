/*
 * Lists a slide's comment threads, open ones first and resolved ones behind a toggle, each with
 * its replies, a resolve button and a reply field. A thread's list normally follows its `resolved`
 * flag, but an open field freezes the place: the field reports through `FieldOpened`, `useLists`
 * keeps a snapshot, and the function it gives back releases the thread on closing. The marked
 * thread lives in the store, while folding and the opened reply field are local to each thread.
 * `SlideComments` ties these together and passes the display flags down by spreading.
 */
import type { ObjectId } from "api/ids";
import { type CommentThread, threadIdOf } from "app/collaboration/comments/core";
import { t } from "app/collaboration/comments/texts";
import { CommentView } from "components/collaboration/comments/comment";
import { FieldOpened } from "components/collaboration/comments/editor";
import { ReplyEditor } from "components/collaboration/comments/fields";
import { Button, IconButton } from "components/kit/controls/button/views";
import { useEventCallback } from "components/kit/hooks";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { SlideId } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Of a longer thread only the last replies show, until it is unfolded. */
const LAST_REPLIES = 2;
/**
 * Three replies show in full. Four are the first to fold, leaving two in view and two behind the
 * button, so folding never hides a single reply.
 */
const FOLDED_FROM = 4;

interface Manner {
  readonly readOnly?: boolean;
  readonly inPlayer?: boolean;
}

/** For a thread that goes away: it is no longer the marked one. */
function checkActiveThread(threadId: ObjectId): void {
  // Reads the store at the moment of the call, since it runs while a thread is being removed. A
  // resolved thread counts as not shown, even where the resolved list displays it.
  const isShown = readSub("comments/threads").some((thread) => threadIdOf(thread) === threadId && !thread.resolved);
  // Without a current document nothing is sent, and a mark that has moved to another thread is
  // left alone.
  if (!isShown && readSub("document/current-id") && readSub("comments/active-comment-id") === threadId) {
    dispatch(["comments/set-active-comment"]);
  }
}

/**
 * The click's `detail` is its count in a series: 1 for a single click and 0 from the keyboard both
 * pass, while the 2 of a double click is dropped. An absent `resolved` counts as open, so the
 * event then carries true.
 */
const ResolveButton: View<{ thread: CommentThread }> = ({ thread: { id, resolved } }) => {
  const label = t(resolved ? "comments/reopen" : "comments/resolve");
  return (
    <Tooltip label={label} placement="top">
      <IconButton
        name={resolved ? "undo-arrow" : "resolve"}
        className="small"
        aria-label={label}
        // The second half of a double click would meet the next thread.
        onClick={({ detail }) => detail < 2 && dispatch(["comments/set-resolved", id, !resolved])}
      />
    </Tooltip>
  );
};

interface ReplyingProps {
  readonly threadId: ObjectId;
  readonly slideId: SlideId;
  readonly inPlayer?: boolean;
  readonly onSubmit: () => void;
}

const Replying: View<ReplyingProps> = (props) => {
  const { threadId, slideId, inPlayer } = props;
  // Kept in the store for each slide and thread, so the text outlives this component and reopens
  // the field when it is mounted again.
  const unsent = useSub("comments/unsent-text", { kind: "reply", slideId, commentId: threadId });
  // Tells a field opened here from one held open by kept text alone: only the former takes the
  // focus. The first change sets it too, so emptying the field doesn't close it.
  const [replying, setReplying] = useState(false);
  // A text that was kept holds the field open, also while it is being rubbed out.
  if (replying || unsent)
    return (
      <ReplyEditor {...props} focus={replying} onChange={() => setReplying(true)} onClose={() => setReplying(false)} />
    );

  function reply(): void {
    // Marking the thread also makes `Thread` unfold it and scroll it into view, so the earlier
    // replies are readable while one writes.
    dispatch(["comments/set-active-comment", threadId]);
    dispatch(["comments/editor-focused", "reply"]);
    setReplying(true);
  }
  return (
    <Button
      className={["small transparent comments-panel-reply-btn", inPlayer && "comment-action-text-reply"]}
      testId="comments-panel-reply-btn"
      onClick={reply}
    >
      {t("comments/reply")}
    </Button>
  );
};

interface InList extends Manner {
  /** The list holds the open threads, and those that were open when one began to write in them. */
  readonly isOpen?: boolean;
  /** Gives back what tells that it has closed. */
  readonly onFieldOpened: (thread: CommentThread) => () => void;
}

const Thread: View<InList & { thread: CommentThread }> = ({ thread, isOpen, onFieldOpened, ...manner }) => {
  const { id, replies, slideId, resolved } = thread;
  // Ties the list's callback to this thread, so a field inside need not know which thread it
  // belongs to.
  const fieldOpened = useEventCallback(() => onFieldOpened(thread));
  const threadId = threadIdOf(thread);
  const isActive = useSub("comments/active-comment-id") === threadId;
  const [unfolded, setUnfolded] = useState(false);
  const ref = useRef<HTMLElement>(null);
  // Has only a cleanup, which runs on unmount. Moving between the open and resolved lists unmounts
  // too, as they are separate parents: a thread just resolved loses its mark, a reopened one keeps
  // it.
  useEffect(() => () => checkActiveThread(threadId), [threadId]);
  // Acts only on becoming active. Losing the mark leaves the thread unfolded, so it doesn't shrink
  // under somebody reading it.
  useEffect(() => {
    if (!isActive) return;
    setUnfolded(true);
    ref.current?.scrollIntoView({ block: "nearest" });
  }, [isActive]);

  /** Whoever has resolved it meanwhile doesn't know of the reply, which would be folded away unread. */
  function reopen(): void {
    // The two flags differ only for a thread held in the open list by a field: `isOpen` is where
    // it is listed, `resolved` what the store says now. A reply sent from the resolved list
    // doesn't reopen its thread.
    if (isOpen && resolved) dispatch(["comments/set-resolved", id, false]);
  }

  // Folded, the slice starts at -2 and gives the last two replies; otherwise it starts at 0 and
  // gives them all.
  const folds = replies.length >= FOLDED_FROM;
  return (
    <FieldOpened value={fieldOpened}>
      <article ref={ref} className={classes("comment-thread", resolved && "resolved", isActive && "active")}>
        <CommentView {...manner} comment={thread} tools={!manner.readOnly && <ResolveButton thread={thread} />} />
        {folds && (
          <Button
            className="small transparent comment-fold"
            aria-expanded={unfolded}
            onClick={() => setUnfolded(!unfolded)}
          >
            {unfolded
              ? t("comments/hide-replies")
              : t("comments/show-replies", { count: replies.length - LAST_REPLIES })}
          </Button>
        )}
        {replies.slice(folds && !unfolded ? -LAST_REPLIES : 0).map((reply) => (
          <CommentView {...manner} key={reply.id} comment={reply} />
        ))}
        {!manner.readOnly && (
          <Replying threadId={threadId} slideId={slideId} inPlayer={manner.inPlayer} onSubmit={reopen} />
        )}
      </article>
    </FieldOpened>
  );
};

const Threads: View<InList & { threads: readonly CommentThread[] }> = ({ threads, ...manner }) =>
  threads.map((thread) => <Thread {...manner} key={threadIdOf(thread)} thread={thread} />);

const ResolvedComments: View<InList & { threads: readonly CommentThread[] }> = (props) => {
  // Read before the early return below, as hooks must run on each render.
  const shown = useSub("comments/show-resolved");
  const comments = props.threads.length;
  if (comments === 0) return null;
  return (
    <>
      <button
        type="button"
        className="comments-panel-show-resolved"
        data-test-id="comments-panel-show-hide-resolved-btn"
        aria-expanded={shown}
        onClick={() => dispatch(["comments/toggle-show-resolved"])}
      >
        <SvgIcon name={shown ? "arrow-down-small" : "arrow-right-small"} size="small" />
        {t(shown ? "comments/hide-resolved" : "comments/show-resolved", { comments })}
      </button>
      {shown && <Threads {...props} />}
    </>
  );
};

interface GroupProps extends Manner {
  readonly threads: readonly CommentThread[];
  readonly header?: View<{ slideId: SlideId }>;
  readonly hideResolved?: boolean;
}

/** One writes in a thread while a colleague resolves or reopens it: it changes its list once the field has closed. */
function useLists(threads: readonly CommentThread[]) {
  // Snapshots of threads with an open field, one for each field.
  const [written, setWritten] = useState<readonly CommentThread[]>([]);
  // A snapshot wins over the live thread. If a colleague resolves a thread during writing, its
  // snapshot still says false and it stays among the open ones; once the field closes, the live
  // true moves it.
  const isResolved = (thread: CommentThread) =>
    (written.find((one) => threadIdOf(one) === threadIdOf(thread)) ?? thread).resolved ?? false;
  const onFieldOpened = useEventCallback((thread: CommentThread) => {
    // Takes the state as listed, not the live one, so a second field opened in a thread already
    // held in place keeps it there too.
    const asListed = { ...thread, resolved: isResolved(thread) };
    setWritten((all) => [...all, asListed]);
    // Removes by identity, not by id: with two fields open in one thread, closing one leaves the
    // other's snapshot in force.
    return () => setWritten((all) => all.filter((one) => one !== asListed));
  });
  return { open: threads.filter((one) => !isResolved(one)), resolved: threads.filter(isResolved), onFieldOpened };
}

/** The threads of one slide. */
export const SlideComments: View<GroupProps> = ({ threads, header: Header, hideResolved, ...manner }) => {
  // The header goes by the unsplit `threads`, so a slide whose threads are all resolved still gets
  // its heading.
  const { open, resolved, onFieldOpened } = useLists(threads);
  const inList = { ...manner, onFieldOpened };
  return (
    <section className="slide-comments">
      {Header && threads[0] && <Header slideId={threads[0].slideId} />}
      <Threads {...inList} isOpen threads={open} />
      {!hideResolved && <ResolvedComments {...inList} threads={resolved} />}
    </section>
  );
};
