/*
 * A select of the theme's text styles, for which the caller supplies the trigger and the popover's
 * name. The style in use comes from a subscription, and a choice is dispatched as an attribute
 * change for the selected text blocks.
 */
import type { PopoverName } from "app/frame/popover/core";
import { blockLabel } from "app/slides/block/label";
import { EditStyleButton } from "components/editor/edit-style-button/views";
import { Select } from "components/kit/controls/list/views";
import { textStyles } from "model/theme/build";
import type { TextStyleName } from "model/types";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Children, View } from "views";

interface Props {
  readonly name: PopoverName;
  /**
   * Sent along with the change, to tell from which place the style was chosen.
   */
  readonly source: string;
  /** Without a style where the texts differ. */
  readonly trigger: (current?: TextStyleName) => Children;
  /** left */
  readonly align?: "left" | "right";
  /** px, 5 */
  readonly offset?: number;
}

/** Sets the text style of the selected texts. */
export const TextStyleSelect: View<Props> = ({ name, source, trigger, align, offset }) => {
  const current = useSub("editor/text-attributes").textStyle;
  function choose(textStyle: TextStyleName): void {
    // Read at the moment of choosing, so the view needn't render again whenever the selection
    // changes. Blocks of other types are dropped here: a text and a shape give only the text's id.
    const ids = readSub("editor/selected-blocks").flatMap(({ id, type }) => (type === "text" ? id : []));
    dispatch(["editor/set-attributes", ids, { textStyle }, { via: "list", source }]);
  }
  return (
    <Select
      name={name}
      align={align}
      offsetY={offset}
      minWidth={150}
      targetStyle={{ display: "flex" }}
      trigger={trigger(current)}
      header={<EditStyleButton source="text-style-select" />}
      options={textStyles}
      selected={current}
      label={(style) => blockLabel(style)}
      onChange={choose}
    />
  );
};
