/*
 * Puts an icon button with a tooltip in charge of the outline popover, and reports each click on
 * it as a toggle event. The popover's content sits behind a dynamic import, so the outline editor
 * is not among the button's own static imports.
 */
import { t } from "app/text/outline/texts";
import { lazyView } from "components/frame/page/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { dispatch } from "store/events";
import type { View } from "views";

const OutlinePopover = lazyView(async () => (await import("components/text/outline/views")).OutlinePopover);

export const OutlineButton: View = () => (
  <NamedPopover
    name="title-bar/outline"
    className="plain"
    align="right"
    offsetY={12}
    width={400}
    overrideShortcuts="*"
    onTriggerClick={() => dispatch(["outline/toggle"])}
    showsBehindNested
    content={<OutlinePopover />}
    trigger={
      <Tooltip label={t("outline/name")}>
        <IconButton name="mini-outline" className="large" aria-label={t("outline/name")} />
      </Tooltip>
    }
  />
);
