/*
 * Holds two popovers around text styles: one opens the style switcher, the other appears for
 * blocks whose look differs from their text style. The second offers to carry a single text
 * block's attributes into its style, or to reset all given blocks to theirs. Both leave the work
 * to dispatched events; the store decides whether blocks differ.
 */
import { styleAttributes } from "app/editor/operations/marks";
import type { PopoverName } from "app/frame/popover/core";
import { t } from "app/text/styles/texts";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { EventItem } from "components/text/styles/menus";
import { StyleSwitcher } from "components/text/styles/switcher";
import type { Block, BlockId, TextAttributes, TextBlock } from "model/types";
import { useSub } from "store/views";
import type { Children, View } from "views";

export { StylePreview } from "components/text/styles/preview";

/** The document's and the workspace's styles, to apply and to manage. */
export const StylesPopover: View<{ name?: PopoverName; offset?: number; trigger: Children }> = ({
  name = "style-switcher",
  offset = 12,
  trigger,
}) => (
  <NamedPopover
    name={name}
    className="style-switcher"
    width={270}
    offsetX={-40}
    offsetY={offset}
    trigger={trigger}
    showsBehindNested
    content={<StyleSwitcher />}
  />
);

/**
 * Collects only the attributes set on the block itself. A value of false, 0 or null is kept and
 * only undefined falls out: of two listed names, one false and one undefined, the result has just
 * the first.
 */
function ownAttributes(block: TextBlock): TextAttributes {
  return Object.fromEntries(
    styleAttributes.flatMap((name) => (block[name] === undefined ? [] : [[name, block[name]]])),
  );
}

interface StyleChangedProps {
  readonly blocks: readonly Block[];
  /**
   * These ids decide whether the button shows and what a reset covers, while blocks supplies the
   * type and the attributes. Neither is derived from the other here, so a caller has to pass
   * matching lists.
   */
  readonly ids: readonly BlockId[];
  /**
   * Goes into the popover's name as well as the events, so the same block type can have this
   * button in several places without sharing one open state.
   */
  readonly source: string;
  readonly trigger?: Children;
  readonly placement?: "left" | "right";
}

/** Offers to change the text style after the block, or the block back; nothing while they agree. */
export const StyleChangedActions: View<StyleChangedProps> = ({ blocks, ids, source, trigger, placement = "right" }) => {
  const differs = useSub("editor/styled-blocks").some(({ id }) => ids.includes(id));
  // The first block stands for all in the label and the popover's name. With three blocks the menu
  // has only the reset entry, since updating a style needs one block to copy from.
  const [block] = blocks;
  // Also covers an empty list of blocks. The return has to stay below the subscription, which must
  // run on each render.
  if (!block || !differs) return null;
  const label = t("styles/changed", { blockType: block.type });
  return (
    <NamedPopover
      name={`style-changed/${block.type}/${source}`}
      align={placement}
      closeOnClick
      trigger={
        <Tooltip label={label} placement="top">
          {trigger ?? (
            <ToolbarButton aria-label={label} testId="style-changed-button">
              <SvgIcon name="new-style-changed" />
            </ToolbarButton>
          )}
        </Tooltip>
      }
      content={
        <>
          {blocks.length === 1 && block.type === "text" && (
            <EventItem
              icon="update-style"
              title={t("styles/update-from-block")}
              event={["text-style/update-from-block", block.textStyle, ownAttributes(block), block, source]}
            />
          )}
          <EventItem icon="reset-style" title={t("styles/reset")} event={["text-style/reset-blocks", ids, source]} />
        </>
      }
    />
  );
};
