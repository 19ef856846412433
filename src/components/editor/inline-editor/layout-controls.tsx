/*
 * Gives the bar one layout button: tidying when useTidy returns something, else unlocking. The
 * unlock event carries no ids, so `selected` decides only whether that button shows and how it
 * looks.
 */
import { t } from "app/editor/design-panel/texts";
import { useTidy } from "components/editor/block-options/tidy";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { isLocked } from "model/block/core";
import type { Placed } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * `all` changes the tooltip and the first icon only; the click sends the same event either way.
 */
const UnlockButton: View<{ all: boolean }> = ({ all }) => (
  <Tooltip label={t(all ? "panel/unlock-all" : "panel/unlock-some")} placement="top">
    <ToolbarButton
      className="lock-position"
      label={t("panel/unlock")}
      onClick={() => dispatch(["editor/unlock-position", { source: "inline-editor", via: "click" }])}
    >
      <SvgIcon name={all ? "lock-locked" : "lock-mixed"} />
      <SvgIcon name="lock-unlocked" />
    </ToolbarButton>
  </Tooltip>
);

/** Tidy; where something is locked and nothing can be tidied, unlock. */
export const TidyOrUnlock: View<{ selected: readonly Placed[] }> = ({ selected }) => {
  const tidy = useTidy("inline-editor");
  // With one of three locked, `some` holds and `every` does not, so the mixed lock shows. With an
  // empty selection `every` would hold, but `some` fails first and nothing is drawn.
  if (!tidy) return selected.some(isLocked) && <UnlockButton all={selected.every(isLocked)} />;
  return (
    <Tooltip {...tidy.hint} placement="top">
      <ToolbarButton
        className={[tidy.done && "panel-item-inline-disabled"]}
        testId="inline-editor-tidy-btn"
        label={t("panel/tidy")}
        {...tidy.button}
      >
        <SvgIcon name="tidy-new" />
      </ToolbarButton>
    </Tooltip>
  );
};
