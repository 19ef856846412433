/*
 * A toolbar button that opens and closes the design panel and shows which of the two comes next.
 * Label, tooltip, expanded state and icon all follow from one subscription, so they can't
 * disagree.
 */
import { t } from "app/services/l10n";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { dropSecondHalf } from "headless/double-click";
import { windowOf } from "headless/window";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Opens and closes the side panel "design". */
export const DesignPanelToggle: View<{ source: string; placement?: "top" | "bottom" }> = ({
  source,
  placement = "top",
}) => {
  // Another panel being open counts as closed here.
  const open = useSub("option-panels/open-panel") === "design";
  const label = t(open ? "kit/hide-design-panel" : "kit/show-design-panel");
  return (
    <Tooltip label={label} placement={placement}>
      <ToolbarButton
        testId="design-panel-toggle"
        aria-label={label}
        aria-expanded={open}
        onClick={(event) => {
          // Handlers further up don't get this click.
          event.stopPropagation();
          // The slide changes its size, and would be under the second half of a double click.
          dropSecondHalf(windowOf(event.currentTarget));
          // Comes after the guard above, which has to be in place before the layout moves.
          dispatch(["option-panels/toggle", "design", { source }]);
        }}
      >
        <SvgIcon name="dots" className={[open && "grey"]} />
      </ToolbarButton>
    </Tooltip>
  );
};
