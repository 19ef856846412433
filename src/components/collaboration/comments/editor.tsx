import type { Html } from "api/ids";
import { isTooLong } from "api/rules/comments";
import type { CommentField } from "app/collaboration/comments/core";
import { linkAddresses, startMention } from "app/collaboration/comments/editor/commands";
import { docToMessage } from "app/collaboration/comments/editor/schema";
import { messageState } from "app/collaboration/comments/editor/state";
import { t } from "app/collaboration/comments/texts";
import { matchesCombo } from "app/frame/shortcuts/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { loseField } from "app/frame/shortcuts/lost-field";
import { FormatBar } from "components/collaboration/comments/formats";
import { MentionList, useMentions } from "components/collaboration/comments/mentions";
import { useMessageText } from "components/collaboration/comments/message-text";
import { Button, IconButton } from "components/kit/controls/button/views";
import { useDebouncedCallback, useEventCallback } from "components/kit/hooks";
import { Tooltip } from "components/kit/overlays/popover/views";
import { useStayOnSlide } from "components/presenting/stay-on-slide";
import { classes } from "headless/attributes";
import { dropSecondHalf } from "headless/double-click";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { findResource } from "lib/resource-proxy";
import { isBlankHtml } from "model/rich-html";
import type { DocumentId } from "model/types";
import type { Command } from "prosemirror-state";
import { createContext, useContext, useEffect, useLayoutEffect, useRef, useState } from "react";
import { dispatch, dispatchSync, isHandled } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Style, View } from "views";
import "./editor.css";

const SAVE_DELAY_MS = 100;
const NOTICE_MS = 8000;

interface ActionsProps {
  readonly submitLabel: string;
  readonly disabled: boolean;
  readonly showHint: boolean;
  readonly inPlayer?: boolean;
  readonly onCancel: () => void;
  readonly onSubmit: () => void;
}

const Actions: View<ActionsProps> = ({ submitLabel, disabled, showHint, inPlayer, onCancel, onSubmit }) => {
  const keys = `${isMac() ? "⌘" : "Ctrl"} + Enter`;
  const ownWindow = useWindow();
  /** What comes in the field's place would get the second half of a double click. */
  const closing = (run: () => void) => () => {
    dropSecondHalf(ownWindow);
    run();
  };
  return (
    <div className="comment-reply-actions">
      <span className={classes("comment-keys", showHint && "shown")} title={t("comments/send-hint", { keys })}>
        {keys}
      </span>
      <Button
        className={["small transparent", inPlayer && "comment-action-text-cancel"]}
        testId="comments-panel-cancel-btn"
        onClick={closing(onCancel)}
      >
        {t("common/cancel")}
      </Button>
      <Button
        className={["small action", inPlayer && "comment-action-text-post"]}
        testId={`comments-panel-submit-${submitLabel.toLowerCase()}-btn`}
        disabled={disabled}
        onClick={closing(onSubmit)}
      >
        {submitLabel}
      </Button>
    </div>
  );
};

/** What a thread is told while a field is open in it: it gives back what tells it of the end. */
export const FieldOpened = createContext<() => (() => void) | undefined>(() => undefined);

export interface CommentEditorProps {
  /** Another field needs another key. */
  readonly field: CommentField;
  /** Where nothing has been typed yet. */
  readonly initialText?: Html;
  /** Comes to the end of what is being written, when this changes. */
  readonly earlier?: Html;
  readonly label: string;
  readonly submitLabel: string;
  /** Takes the focus whenever this turns true. */
  readonly focus?: boolean;
  /** Shows no buttons while it is empty. */
  readonly resting?: boolean;
  readonly inPlayer?: boolean;
  readonly onChange?: (message: Html) => void;
  readonly onSubmit: (message: Html) => void;
  /** After posting, cancelling, or a press elsewhere, which keeps the text. */
  readonly onClose?: () => void;
}

/** Of those who take Enter alone for the key that posts. */
const BLANK_LINES_AT_END = /(<p>\s*<\/p>)+$/;

/** Why it can't be posted now, and stays in its field. */
function obstacleTo(message: Html, documentId: DocumentId): string | undefined {
  if (isTooLong(message)) return t("comments/too-long");
  // A right that has just been given takes a moment to reach the page.
  return findResource(["object-manager", "document", documentId]) ? undefined : t("comments/not-ready");
}

/** The key that opened the panel closes it, too; on a Mac it writes "ç". */
const opensPanel = (event: KeyboardEvent) => !isMac() && matchesCombo("alt+c", event, false);

export const CommentEditor: View<CommentEditorProps> = (props) => {
  const { field, label, focus, inPlayer } = props;
  const [documentId] = useState(() => readSub("document/current-id") ?? "");
  const [focused, setFocused] = useState(false);
  const [isWriting, setIsWriting] = useState(false);
  useStayOnSlide(inPlayer === true && isWriting);
  const wrapper = useRef<HTMLDivElement>(null);
  const opened = useContext(FieldOpened);
  useEffect(opened, [opened]);
  // A closing window runs no queued event.
  const save = useDebouncedCallback(
    (text: Html) => dispatchSync(["comments/set-unsent-text", documentId, field, text]),
    SAVE_DELAY_MS,
  );
  const { host, view, state, show } = useMessageText({
    kept: useSub("comments/unsent-text", field) ?? props.initialText ?? "",
    earlier: props.earlier,
    onChange(message) {
      props.onChange?.(message);
      setIsWriting(!isBlankHtml(message));
      save(message);
    },
    onKeyDown: (event): boolean => mentions.keyDown(event) || keyDown(event),
  });
  const mentions = useMentions(state, focused, run);
  const isEmpty = isBlankHtml(docToMessage(state.doc));

  function run(command: Command): boolean {
    const applies = view.current !== undefined && command(view.current.state, view.current.dispatch);
    if (applies) view.current?.focus();
    return applies;
  }

  /** A save that still waits would bring the text back. */
  function finish(): void {
    save.cancel();
    setIsWriting(false);
    show(messageState(""));
    view.current?.dom.blur();
    dispatch(["comments/set-unsent-text", documentId, field, ""]);
    props.onClose?.();
  }

  function submit(): void {
    const message =
      view.current && docToMessage(linkAddresses(view.current.state.tr).doc).replace(BLANK_LINES_AT_END, "");
    if (!message || isBlankHtml(message)) return;
    const obstacle = obstacleTo(message, documentId);
    if (obstacle) {
      dispatch(["alerts/show", { type: "error", message: obstacle, timeout: NOTICE_MS }]);
      return;
    }
    props.onSubmit(message);
    finish();
    loseField();
  }

  function cancel(): void {
    dispatch(["comments/editor-cancelled"]);
    finish();
  }

  function keyDown(event: KeyboardEvent): boolean {
    const isCommand = isMac() ? event.metaKey : event.ctrlKey;
    if (event.key === "Escape") {
      // Cancels what is being written, and doesn't also close the panel that it stands in.
      if (!isEmpty || field.kind !== "new") event.stopPropagation();
      cancel();
    } else if (isCommand && event.key === "Enter") submit();
    else if (isCommand && event.key === "." && isHandled("option-panels/open")) dispatch(["option-panels/open"]);
    else if (isEmpty && opensPanel(event) && isHandled("option-panels/toggle"))
      dispatch(["option-panels/toggle", "comments"]);
    else return false;
    return true;
  }

  const leave = useEventCallback((event: Event) => {
    if (!wrapper.current || event.composedPath().includes(wrapper.current)) return;
    save.flush();
    props.onClose?.();
  });
  useEffect(() => {
    // Not at the press: closing moves what is under the pointer.
    const leaving = { click: leave, keyup: (event: KeyboardEvent) => event.key === "Tab" && leave(event) };
    return listen(wrapper.current?.ownerDocument ?? document, leaving, { capture: true });
  }, [leave]);

  useEffect(() => {
    if (focus) view.current?.focus();
  }, [focus, view]);

  const { listId, people, index } = mentions;
  const hasList = people !== undefined;
  useLayoutEffect(() => {
    const list = hasList && { "aria-controls": listId, "aria-activedescendant": `${listId}-${index}` };
    const attributes = { class: "comment-area", role: "textbox", "aria-multiline": "true", "aria-label": label };
    view.current?.setProps({ attributes: { ...attributes, ...list } });
  }, [view, label, hasList, listId, index]);

  const isOpen = !props.resting || !isEmpty;
  const isUntouched = state.doc.childCount === 1 && state.doc.firstChild?.childCount === 0;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only notes where the focus is
    <div
      ref={wrapper}
      className={classes("comment-reply", field.kind, isOpen && "active", isUntouched && "untouched")}
      style={{ "--placeholder": JSON.stringify(label) } as Style}
      onFocus={({ currentTarget }) => {
        setFocused(true);
        // Pressed, it lets the click fold the empty field for a new comment, which moves what is under the pointer.
        if (field.kind === "new" || !currentTarget.matches(":active"))
          dispatch(["comments/editor-focused", field.kind]);
      }}
      onBlur={({ currentTarget, relatedTarget }) => setFocused(currentTarget.contains(relatedTarget))}
    >
      <div ref={host} />
      {isOpen && (
        <Actions
          submitLabel={props.submitLabel}
          disabled={isEmpty}
          showHint={focused}
          inPlayer={inPlayer}
          onCancel={cancel}
          onSubmit={submit}
        />
      )}
      {isOpen && !inPlayer && (
        <Tooltip label={t("comments/mention")} placement="top">
          <IconButton
            name="mentions"
            className="small mentions-button"
            testId="comments-panel-mentions-btn"
            aria-label={t("comments/mention")}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => run(startMention)}
          />
        </Tooltip>
      )}
      {focused && !state.selection.empty && <FormatBar state={state} run={run} />}
      {hasList && <MentionList {...mentions} inPlayer={inPlayer} />}
    </div>
  );
};
