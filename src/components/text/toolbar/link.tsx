import type { PopoverName } from "app/frame/popover/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { t } from "app/text/texts";
import { IconButton } from "components/kit/controls/button/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { linkText, readLink } from "model/links";
import type { SlideId } from "model/types";
import { type KeyboardEvent, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

interface InputBarProps {
  readonly icon?: Children;
  readonly suffix?: Children;
  readonly onClear?: () => void;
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
  readonly onRemove: (via: "input" | "click") => void;
  readonly popoverName?: PopoverName;
}

/** A link to a slide is shown, and typed, as "#" and its number. */
function shownAddress(href: string | undefined, slideIds: readonly SlideId[]): string {
  const link = readLink(href);
  const number = link?.kind === "slide" ? slideIds.indexOf(link.slideId) + 1 : 0;
  return number > 0 ? `#${number}` : linkText(href);
}

function typedAddress(text: string, slideIds: readonly SlideId[]): string | undefined {
  const number = /^#\s*(\d+)$/.exec(text)?.[1];
  return readLink(number ? `#slide-${slideIds[Number(number) - 1]}` : text)?.href;
}

const LinkToolbar: View<LinkProps & { close: () => void }> = ({ href, onSubmit, onRemove, close }) => {
  const slideIds = useSub("document/slide-ids");
  const [text, setText] = useState(() => shownAddress(href, slideIds));
  const [isRefused, setRefused] = useState(false);

  function remove(via: "input" | "click"): void {
    onRemove(via);
    close();
  }

  function submit(): void {
    const address = typedAddress(text.trim(), slideIds);
    if (!text.trim()) remove("input");
    else if (!address) setRefused(true);
    else {
      onSubmit(address);
      close();
    }
  }

  function keyDown(event: KeyboardEvent): void {
    if (event.key === "Tab" || event.nativeEvent.isComposing) return;
    event.stopPropagation();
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

export const LinkButton: View<LinkProps> = ({ popoverName: name = "text-toolbar/link", ...link }) => (
  <NamedPopover
    name={name}
    className="link-toolbar"
    align="right"
    width={300}
    offsetY={10}
    onClose={(reason) => reason !== "outside" && dispatch(["text-editor/refocus"])}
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
