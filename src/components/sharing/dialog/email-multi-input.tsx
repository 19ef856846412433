import { IconButton } from "components/kit/controls/button/views";
import { classes } from "headless/attributes";
import { distinctAddresses } from "lib/text/email";
import { type AriaAttributes, type ClipboardEvent, type KeyboardEvent, useRef, useState } from "react";
import type { Attributes, View } from "views";
import "./email-multi-input.css";

interface Props
  extends Pick<Attributes<HTMLInputElement>, "id" | "className" | "testId" | "autoFocus" | "onFocus" | "onKeyDown"> {
  readonly values: readonly string[];
  /** Being typed. */
  readonly text: string;
  readonly onTextChange: (text: string) => void;
  readonly onAdd: (emails: readonly string[]) => void;
  readonly onRemove: (email: string) => void;
  readonly onItemClick?: (email: string, invalid: boolean) => void;
  /** Besides being an address. */
  readonly validator?: (email: string) => boolean;
  /** Marked. */
  readonly invalid?: ReadonlySet<string>;
  readonly status?: "error";
  readonly addOnBlur?: boolean;
  readonly addOnTab?: boolean;
  readonly placeholder?: string;
  readonly itemClassName?: string;
  /** Title of a chip's button. */
  readonly removeTitle?: string;
  /** Of the text field, for its name and its suggestions. */
  readonly aria?: AriaAttributes & { readonly role?: "combobox" };
}

const ADDRESS = /[^@]+@[^.]+\..+/;
/** Without a name in front of it. */
const chipText = (text: string) =>
  text
    .replaceAll(/[,;<>"]/g, "")
    .trim()
    .replace(/^[^@]*\s/, "");

/** An address that lacks its "@" is there to be mended; a name in front of one goes. */
const withoutAt = (text: string) => text.split(/[,;\s]+/).filter((piece) => /^[^@]+\.[^@.]{2,}$/.test(piece));

/** Addresses as chips: typed, pasted, picked. `onAdd` gets them trimmed and without those already there. */
export const EmailMultiInput: View<Props> = (props) => {
  const { values, text, onTextChange, onRemove, validator = () => true } = props;
  const input = useRef<HTMLInputElement>(null);
  const [focused, setFocused] = useState(false);
  const isAddress = (piece: string) => ADDRESS.test(chipText(piece)) && validator(chipText(piece));

  function add(pieces: readonly string[], rest = pieces.flatMap(withoutAt).join(" ")): void {
    const fresh = distinctAddresses([...values, ...pieces.map(chipText)]).filter((email) => !values.includes(email));
    if (fresh.length > 0) props.onAdd(fresh);
    onTextChange(rest);
  }

  function addTyped(): void {
    if (isAddress(text)) add([text]);
  }

  function pressKey(event: KeyboardEvent<HTMLInputElement>): void {
    props.onKeyDown?.(event);
    if (event.defaultPrevented) return;
    const last = values.at(-1);
    if (event.key === "Backspace" && text === "" && last !== undefined) {
      event.preventDefault();
      onRemove(last);
      onTextChange(last);
    } else if (event.key === "Enter" && text !== "") {
      // It ends the address, not the form around it.
      event.preventDefault();
      addTyped();
    } else if (event.key === "Tab" && props.addOnTab) {
      addTyped();
    }
  }

  function paste(event: ClipboardEvent): void {
    const pieces = event.clipboardData
      .getData("text/plain")
      .split(/[,\s]/)
      .map((piece) => piece.replace(/[<>;"]|\.$/g, ""));
    if (!pieces.some(isAddress)) return;
    event.preventDefault();
    // Names go; an address that was mistyped is there to be mended.
    const mistyped = pieces.filter((piece) => piece.includes("@") && !ADDRESS.test(piece));
    const last = pieces.findLast(Boolean) ?? "";
    add([text, ...pieces].filter(isAddress), mistyped.join(" ") || (isAddress(last) ? "" : last));
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a click beside the text only hands the focus to the field
    <div
      className={classes("multi-input", props.className, focused && "focused", props.status === "error" && "is-error")}
      onMouseDown={(event) => {
        if (event.target === input.current) return;
        // The field keeps the focus, so that what is typed doesn't become a chip under the pointer.
        event.preventDefault();
        input.current?.focus();
      }}
    >
      {values.map((email) => (
        <Chip key={email} {...props} email={email} />
      ))}
      <input
        ref={input}
        id={props.id}
        {...props.aria}
        // A field of the type "email" would swallow the blank that ends an address.
        type="text"
        inputMode="email"
        // biome-ignore lint/a11y/noAutofocus: only where the page is all about this field
        autoFocus={props.autoFocus}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
        data-test-id={props.testId}
        placeholder={props.placeholder}
        value={text}
        onChange={({ target: { value } }) =>
          /[,; ]$/.test(value) && isAddress(value) ? add([value]) : onTextChange(value)
        }
        onKeyDown={pressKey}
        onPaste={paste}
        onFocus={(event) => {
          props.onFocus?.(event);
          setFocused(true);
        }}
        onBlur={() => {
          setFocused(false);
          if (props.addOnBlur) addTyped();
        }}
      />
    </div>
  );
};

const Chip: View<Props & { email: string }> = ({
  email,
  invalid,
  itemClassName,
  removeTitle,
  onItemClick,
  onRemove,
}) => {
  const isInvalid = invalid?.has(email) ?? false;
  return (
    <span className={classes("multi-input-item", itemClassName, isInvalid && "is-invalid")}>
      <button
        type="button"
        className="truncate"
        tabIndex={-1}
        title={email}
        onClick={() => onItemClick?.(email, isInvalid)}
      >
        {email}
      </button>
      <IconButton name="close-small" className="small" title={removeTitle} onClick={() => onRemove(email)} />
    </span>
  );
};
