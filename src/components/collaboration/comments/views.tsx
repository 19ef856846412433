import type { Html, ObjectId } from "api/ids";
import type { CommentThread } from "app/collaboration/comments/core";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

interface Handlers {
  readonly onChange?: (message: Html) => void;
  readonly onCancel: () => void;
  readonly onPost: () => void;
}

interface SectionProps extends Handlers {
  readonly readOnly?: boolean;
  /** The field for a new thread. */
  readonly editor: View<Handlers & { inPlayer: boolean }>;
  readonly list: View<{
    threads: readonly CommentThread[];
    readOnly?: boolean;
    inPlayer: boolean;
    hideResolved: boolean;
  }>;
}

/** The current slide's comments in the player, under the field for a new one. */
export const PlayerCommentSection: View<SectionProps> = ({ readOnly, editor: Editor, list: List, ...handlers }) => {
  const threads = useSub("comments/threads", useSub("presenting/current-slide-id"));
  function onChange(message: Html) {
    // Who writes a new thread has turned away from the one that was marked.
    if (readSub("comments/active-comment-id")) dispatch(["comments/set-active-comment"]);
    handlers.onChange?.(message);
  }
  return (
    <>
      {!readOnly && <Editor {...handlers} inPlayer onChange={onChange} />}
      {threads.length > 0 && <List threads={threads} readOnly={readOnly} inPlayer hideResolved />}
    </>
  );
};

/** For a thread that goes away: it is no longer the marked one. */
export function checkActiveThread(threadId: ObjectId): void {
  if (readSub("document/current-id") && readSub("comments/active-comment-id") === threadId) {
    dispatch(["comments/set-active-comment"]);
  }
}
