import { t } from "app/services/l10n";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { focusedElement } from "headless/focus/elements";
import { useBeforeLeaving } from "headless/leaving";
import { useEventCallback } from "headless/refs";
import { normalizeTitle } from "lib/text/format";
import { type KeyboardEvent, type SyntheticEvent, useEffect, useRef, useState } from "react";
import type { ClassName, View } from "views";
import "./styles.css";

const MAX_LENGTH = 255;
const LONG_TEXT = 30;

interface EditableLabelProps {
  readonly text: string;
  readonly onAccept: (text: string) => void;
  /** While it is being written. */
  readonly onType?: (text: string) => void;
  readonly onAbort?: () => void;
  /** With onEdit: the caller keeps whether it is being edited. */
  readonly editing?: boolean;
  readonly onEdit?: () => void;
  /** true */
  readonly editable?: boolean;
  readonly disabled?: boolean;
  readonly placeholder?: string;
  /** With a pencil that starts editing too. */
  readonly showEditIcon?: boolean;
  readonly className?: ClassName;
  readonly inputClassName?: ClassName;
}

const stop = (event: SyntheticEvent) => event.stopPropagation();

const LabelInput: View<EditableLabelProps & { onDone: (byKey: boolean) => void }> = (props) => {
  const input = useRef<HTMLInputElement>(null);
  const [before] = useState(normalizeTitle(props.text));
  const [text, setText] = useState(before);
  // The blur that follows Enter or Escape must not accept once more.
  const answered = useRef(false);

  function finish(answer: () => void, byKey: boolean): void {
    if (answered.current && !byKey) return;
    answered.current = true;
    props.onDone(byKey);
    answer();
  }

  // A name left as it was would take back the one that somebody else has given meanwhile.
  const accept = () => (text === before ? props.onAbort?.() : props.onAccept(normalizeTitle(text)));
  const leave = () => finish(accept, false);
  useBeforeLeaving(useEventCallback(() => text !== before && leave()));
  useEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, []);

  function keyDown(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing || (event.key !== "Enter" && event.key !== "Escape")) return;
    event.preventDefault();
    event.stopPropagation();
    finish(() => (event.key === "Enter" ? accept() : props.onAbort?.()), true);
  }

  return (
    <input
      ref={input}
      type="text"
      className={classes("editable-label-input", props.className, props.inputClassName)}
      aria-label={props.placeholder ?? t("kit/name")}
      placeholder={props.placeholder}
      maxLength={MAX_LENGTH}
      value={text}
      onChange={(event) => {
        // A caller may refuse a name and keep the field open.
        answered.current = false;
        setText(event.target.value);
        props.onType?.(event.target.value);
      }}
      // "Paste" in the application's menu is for this field, which has the focus again once that closes.
      onBlur={({ relatedTarget }) => !relatedTarget?.closest("[data-returns-focus]") && leave()}
      onKeyDown={keyDown}
      onPointerDown={stop}
      onClick={stop}
      onContextMenu={stop}
    />
  );
};

/** A name that can be changed where it stands. Leaving the field and Enter accept, Escape takes the old one back. */
export const EditableLabel: View<EditableLabelProps> = (props) => {
  const { editable = true, disabled, placeholder } = props;
  const [ownEditing, setEditing] = useState(false);
  const editing = props.editing ?? ownEditing;
  const label = useRef<HTMLSpanElement>(null);
  const endedByKey = useRef(false);
  useEffect(() => {
    if (editing || !endedByKey.current) return;
    endedByKey.current = false;
    if (label.current && !focusedElement(label.current.ownerDocument)) label.current.focus();
  }, [editing]);

  function done(byKey: boolean): void {
    endedByKey.current = byKey;
    setEditing(false);
  }

  function edit(event: SyntheticEvent): void {
    event.preventDefault();
    setEditing(true);
    props.onEdit?.();
  }

  const text = normalizeTitle(props.text);
  const pressable = editable &&
    !disabled && {
      role: "button",
      tabIndex: 0,
      "aria-description": t("kit/rename"),
      onClick: edit,
      onKeyDown: (event: KeyboardEvent) => (event.key === "Enter" || event.key === " ") && edit(event),
    };
  return (
    <div className="editable-label">
      {editing ? (
        <LabelInput {...props} onDone={done} />
      ) : (
        <span
          ref={label}
          data-test-id="editable-label--label"
          className={classes("editable-label-text", props.className, disabled && "editable-disabled", !text && "empty")}
          title={text.length > LONG_TEXT ? text : undefined}
          aria-disabled={disabled}
          {...pressable}
        >
          {text || placeholder}
        </span>
      )}
      {props.showEditIcon && !editing && (
        <SvgIcon name="make-editable" size="small" className="grey" onClick={pressable ? edit : undefined} />
      )}
    </div>
  );
};
