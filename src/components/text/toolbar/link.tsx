/*
 * Provides the toolbar's link button and the field in which a link is typed, changed or removed.
 * An address is turned into readable text when the field opens and turned back on Enter; only an
 * address that can be read reaches onSubmit, otherwise the field stays open with a refusal. The
 * callbacks run before the popover is told to close, and on closing the focus goes back to the
 * text editor unless a reason is given.
 */
import "app/editor/slides/subs";
import { editorState } from "app/editor/db";
import type { PopoverName } from "app/frame/popover/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { t } from "app/text/texts";
import { IconButton } from "components/kit/controls/button/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { linkText, readLink } from "model/links";
import { type KeyboardEvent, useState } from "react";
import { dispatch, isHandled } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
import type { Children, View } from "views";
import "./styles.css";

interface InputBarProps {
  readonly icon?: Children;
  readonly suffix?: Children;
  readonly onClear?: () => void;
  /**
   * Changes only the icon of the button; a click calls onClear in both cases.
   */
  readonly clearAsClose?: boolean;
  /** Name of the button. */
  readonly clearLabel?: string;
  readonly children: Children;
}

/** A field with an icon before it, a text after it, and a button that clears or closes. */
export const InputBar: View<InputBarProps> = ({ icon, suffix, onClear, clearAsClose, clearLabel, children }) => (
  <div className="input-bar">
    {icon}
    {children}
    {suffix && <span className="input-bar-suffix">{suffix}</span>}
    {onClear && (
      <IconButton
        name={clearAsClose ? "close" : "cancel-search-query"}
        size="medium"
        title={clearLabel ?? t("toolbar/clear")}
        onClick={onClear}
      />
    )}
  </div>
);

interface LinkProps {
  readonly href?: string;
  /** An address that readLink accepts. */
  readonly onSubmit: (href: string) => void;
  /**
   * "input" means the field was emptied and submitted, "click" that the remove button was pressed.
   */
  readonly onRemove: (via: "input" | "click") => void;
  readonly popoverName?: PopoverName;
}

/** A link to a slide is shown, and typed, as "#" and the number that the slide list gives it. */
function shownAddress(href: string | undefined): string {
  // Slide links are stored by id but shown by number, so the text follows the slide when it moves.
  // Links of other kinds, and text that is no link, go through linkText.
  const link = readLink(href);
  if (link?.kind !== "slide") return linkText(href);
  if (link.slideId === editorState(getState())?.currentSlideId) return t("toolbar/link-to-this-slide");
  const { deleted, number } = readSub("slides/info", link.slideId);
  // A slide without a number is either deleted or skipped, and a phrase replaces the number. Such
  // a phrase is no address, which is why submit compares the text with it before parsing.
  return number ? `#${number}` : t(deleted ? "toolbar/link-to-deleted-slide" : "toolbar/link-to-skipped-slide");
}

function typedAddress(text: string): string | undefined {
  // Accepts "#3" and "# 3", but not "#3a", which is read as an ordinary address. The number counts
  // from 1 and the list from 0, so "#3" takes the id at index 2 and becomes "#slide-" plus that
  // id.
  const number = /^#\s*(\d+)$/.exec(text)?.[1];
  return readLink(number ? `#slide-${readSub("slides/numbered-ids")[Number(number) - 1]}` : text)?.href;
}

const LinkToolbar: View<LinkProps & { close: () => void }> = ({ href, onSubmit, onRemove, close }) => {
  // Computed once on mount, so a later change of href does not overwrite what is being typed.
  const [text, setText] = useState(() => shownAddress(href));
  const [isRefused, setRefused] = useState(false);

  function remove(via: "input" | "click"): void {
    onRemove(via);
    close();
  }

  function submit(): void {
    // Untouched text gives back the original href. Parsing it again would refuse phrases such as
    // the one for a link to the current slide.
    const address = text === shownAddress(href) ? href : typedAddress(text.trim());
    // Checked before the address, because blank text means removal and must not end up as a
    // refusal.
    if (!text.trim()) remove("input");
    else if (!address) setRefused(true);
    else {
      onSubmit(address);
      close();
    }
  }

  function keyDown(event: KeyboardEvent): void {
    // Tab keeps its normal way of moving the focus, and an Enter that confirms an input method's
    // composition must not submit a half-written address.
    if (event.key === "Tab" || event.nativeEvent.isComposing) return;
    // Keeps the other keys from handlers further up, also the plain letters that need nothing more
    // here.
    event.stopPropagation();
    // Escape and the link shortcut close without submitting, so the typed text is dropped. The
    // default is prevented below, as browsers may give Ctrl+K a meaning of their own.
    const closes = event.key === "Escape" || (event.key === "k" && (event.metaKey || event.ctrlKey));
    if (!closes && event.key !== "Enter") return;
    event.preventDefault();
    if (closes) close();
    else submit();
  }

  return (
    <>
      <InputBar clearAsClose clearLabel={t("toolbar/remove-link")} onClear={() => remove("click")}>
        <input
          type="text"
          className="input input-bar-input blend-in link-toolbar-input"
          aria-label={t("toolbar/link")}
          aria-invalid={isRefused}
          placeholder={t("toolbar/link-placeholder")}
          // biome-ignore lint/a11y/noAutofocus: the popover is opened to type here
          autoFocus
          value={text}
          onFocus={(event) => event.target.select()}
          onChange={(event) => {
            setText(event.target.value);
            // The refusal belongs to the text that was submitted, so the first edit takes it away.
            setRefused(false);
          }}
          onKeyDown={keyDown}
        />
      </InputBar>
      {isRefused && (
        <p className="link-toolbar-refusal" role="alert">
          {t("toolbar/link-refused")}
        </p>
      )}
    </>
  );
};

/**
 * Three outcomes: no reason returns the focus to the text, "lost" clears the selection if a
 * handler for that event exists, and any other reason leaves focus and selection alone.
 */
function leave(reason?: string): void {
  if (!reason) dispatch(["text-editor/refocus"]);
  // A colleague has taken the selected words. The rest of the address, and its Enter, would get into the others.
  else if (reason === "lost" && isHandled("editor/clear-selection")) dispatch(["editor/clear-selection"]);
}

/**
 * The popover's name is split off and the remaining props go to the field. The close event has to
 * use the same name, or the popover would stay open after a submit.
 */
export const LinkButton: View<LinkProps> = ({ popoverName: name = "text-toolbar/link", ...link }) => (
  <NamedPopover
    name={name}
    className="link-toolbar"
    align="right"
    // The words are above the bar.
    vertical="bottom"
    width={300}
    offsetY={10}
    onClose={leave}
    content={<LinkToolbar {...link} close={() => dispatch(["popover/close", name])} />}
    trigger={
      <Tooltip label={t("toolbar/link")} shortcut={isMac() ? "⌘ k" : undefined} placement="bottom">
        <ToolbarButton
          aria-label={t("toolbar/link")}
          className={link.href && "selected"}
          testId="inline-editor-text-toolbar-link"
        >
          <SvgIcon name="link" />
        </ToolbarButton>
      </Tooltip>
    }
  />
);
