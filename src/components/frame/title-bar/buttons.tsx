// What the bars of several pages have.
import { isMac } from "app/frame/shortcuts/keyboard";
import { TitleBarDivider } from "components/frame/title-bar/pieces";
import { t } from "components/frame/title-bar/texts";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Goes along as the last part of an event, so that the handler learns that a click in the title
 * bar caused it.
 */
export const fromTitleBar = { via: "click", source: "title-bar" } as const;

/** Key caps of a hint, behind the platform's command key. */
export const withMod = (keys: string) => `${isMac() ? "⌘" : "Ctrl"} ${keys}`;

/**
 * Disabled while the current document's undo count is 0. The same label serves as the tooltip and
 * as the accessible name, since the button itself shows only an icon.
 */
export const UndoButton: View = () => {
  const count = useSub("undo/count", useSub("document/current-id") ?? "");
  const label = t("title-bar/undo");
  return (
    <Tooltip label={label} shortcut={withMod("z")}>
      <IconButton
        name="undo-arrow"
        testId="titlebar-undo-btn"
        aria-label={label}
        disabled={count === 0}
        onClick={() => dispatch(["history/undo", fromTitleBar])}
      />
    </Tooltip>
  );
};

/**
 * The divider is part of this button, so a bar that leaves the button out has no stray line. The
 * hint reads "⌘ Shift F" on a Mac and "Ctrl Shift F" elsewhere.
 */
export const PlayButton: View<{ disabled: boolean }> = ({ disabled }) => {
  // Without slides the button is disabled, whatever the caller passes.
  const isEmpty = useSub("document/slide-ids").length === 0;
  const label = t("title-bar/present");
  return (
    <>
      <TitleBarDivider />
      <Tooltip label={label} shortcut={withMod("Shift F")} placement="bottom-end">
        <IconButton
          name="play"
          iconClassName="action"
          testId="title-bar-play-btn"
          aria-label={label}
          disabled={disabled || isEmpty}
          onClick={() => dispatchSync(["presenting/start", fromTitleBar])}
        />
      </Tooltip>
    </>
  );
};
