/*
 * Makes the buttons that switch bold, italic, underline and strikethrough, and groups them with
 * the link button for the selected text. The buttons only display what they are given, so they can
 * be used outside the text editor as well. For a selection, a hook ties each one to the store: it
 * reads whether the format is active and dispatches the toggle.
 */
import { isMac } from "app/frame/shortcuts/keyboard";
import { t } from "app/text/texts";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { LinkButton } from "components/text/toolbar/link";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

interface Toggle {
  readonly active: boolean;
  readonly onClick: () => void;
  readonly testId?: string;
  readonly tooltipPlacement?: "top" | "bottom";
}

type Format = "bold" | "italic" | "underline" | "strikethrough";

/**
 * The format gives the label and the icon, while name only completes the default test id. The keys
 * are merely displayed in the tooltip; changing them here does not change what a key press does.
 */
const toggleButton =
  (format: Format, keys: string, name: string): View<Toggle> =>
  ({
    active,
    onClick,
    testId = `inline-editor-text-toolbar-font-${name}`,
    tooltipPlacement = format === "strikethrough" ? "bottom" : "top",
  }) => (
    <Tooltip label={t(`toolbar/${format}`)} shortcut={`${isMac() ? "⌘" : "Ctrl"} ${keys}`} placement={tooltipPlacement}>
      <ToolbarButton aria-label={t(`toolbar/${format}`)} selected={active} testId={testId} onClick={onClick}>
        <SvgIcon name={`text-${format}`} />
      </ToolbarButton>
    </Tooltip>
  );

/**
 * Its test id ends in "weight" rather than "bold", the one case here where name and format differ.
 */
export const BoldButton = toggleButton("bold", "b", "weight");
export const ItalicButton = toggleButton("italic", "i", "italic");
const UnderlineButton = toggleButton("underline", "u", "underline");
export const StrikethroughButton = toggleButton("strikethrough", "shift s", "strikethrough");

/**
 * The format becomes part of the names of both the subscription and the event, so a new format
 * needs both in the store. The placement set here overrides the button's default.
 */
function useToggle(format: Format, source: string): Toggle {
  return {
    active: useSub(`text-editor/${format}`),
    onClick: () => dispatch([`text-editor/toggle-${format}`, { source, via: "click" }]),
    tooltipPlacement: "bottom",
  };
}

/** Bold, italic, strikethrough and link of the selected text. */
export const SelectionToggles: View<{ source: string; underline?: boolean }> = ({ source, underline }) => {
  // Called here and not inside the condition below, because a hook must run even when the
  // underline button is not shown.
  const underlining = useToggle("underline", source);
  // Sent along with the new address, so the handler learns which link is being replaced.
  const previousHref = useSub("text-editor/link");
  return (
    <>
      <BoldButton {...useToggle("bold", source)} />
      <ItalicButton {...useToggle("italic", source)} />
      {underline && <UnderlineButton {...underlining} />}
      <StrikethroughButton {...useToggle("strikethrough", source)} />
      <LinkButton
        href={previousHref}
        onSubmit={(href) => dispatch(["text-editor/set-link", { href, previousHref }])}
        onRemove={(via) => dispatch(["text-editor/remove-link", { source, via }])}
      />
    </>
  );
};
