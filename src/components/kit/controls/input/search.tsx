/*
 * A search field whose text the caller keeps: typing, the clearing button and Escape all report
 * back, and nothing changes until a new value comes in. The button is there only while there is
 * text to clear.
 */
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { type ComponentProps, type KeyboardEvent, type RefObject, useRef } from "react";
import type { Children, ClassName } from "views";

interface SearchFieldProps extends Omit<ComponentProps<"input">, "className" | "value" | "onChange" | "ref"> {
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** Without it, clearing is a change to "". */
  readonly onClear?: () => void;
  readonly label: string;
  readonly input?: RefObject<HTMLInputElement | null>;
  readonly small?: boolean;
  readonly className?: ClassName;
  /** Before the button that clears. */
  readonly children?: Children;
}

/** Escape clears it; in an empty field Escape is for what lies around it. */
export function SearchField({
  value,
  onChange,
  onClear,
  label,
  small,
  className,
  children,
  ...rest
}: SearchFieldProps) {
  const ownInput = useRef<HTMLInputElement>(null);
  // The caller's ref takes the place of the own one, so clear() focuses the right input either
  // way. onKeyDown is taken out because keyDown calls it for the keys that it doesn't use itself.
  const { input = ownInput, onKeyDown, ...attributes } = rest;

  function clear(): void {
    if (onClear) onClear();
    else onChange("");
    // The clicked button goes away with the text, and the focus would be lost with it.
    input.current?.focus();
  }

  function keyDown(event: KeyboardEvent<HTMLInputElement>): void {
    // While an input method composes, Escape and the other keys belong to it.
    if (event.nativeEvent.isComposing) return;
    if (event.key === "Escape" && value) {
      event.preventDefault();
      // Otherwise the same Escape could also close what the field stands in.
      event.stopPropagation();
      clear();
    } else onKeyDown?.(event);
  }

  return (
    <div className={classes("field", className)}>
      <SvgIcon name="search" />
      <input
        autoComplete="off"
        aria-label={label}
        placeholder={label}
        {...attributes}
        ref={input}
        className={classes("input", small && "small")}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={keyDown}
      />
      {children}
      {value && (
        <IconButton name="cancel-search-query" className="small" aria-label={t("kit/clear-search")} onClick={clear} />
      )}
    </div>
  );
}
