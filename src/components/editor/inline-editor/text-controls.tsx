/*
 * Connects the text part of the inline toolbar to the selection. Each control takes the selection
 * context, shows a value from `useTextValues` or from the blocks themselves, and hands a choice
 * on. Colour, bold, italic and a typed size become attribute edits through `editsOf(context)`,
 * while a size step is dispatched as an event of its own. Style and alignment leave the change to
 * the component that they render.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { editsOf } from "components/editor/block-options/selection";
import { useTextValues } from "components/editor/block-options/text";
import { textStyleLabel } from "components/editor/block-options/text-style";
import { TextColorButton } from "components/editor/color-picker/views";
import { TextStyleSelect } from "components/editor/insert-popovers/text-style-select";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { StyleChangedActions } from "components/text/styles/views";
import { HorizontalAlignButton } from "components/text/toolbar/menus";
import { FontSizeControl } from "components/text/toolbar/numbers";
import { BoldButton, ItalicButton } from "components/text/toolbar/toggles";
import { dispatch } from "store/events";
import type { View } from "views";

export const TextStyleControl: View<SelectionContext> = ({ source }) => (
  <TextStyleSelect
    name="inline-editor/text-style"
    source={source}
    offset={10}
    trigger={(style) => (
      <Tooltip label={t("panel/text-style")} placement="top">
        <ToolbarButton testId="inline-editor-text-type" label={textStyleLabel(style)} trailingIcon="arrow-down-small" />
      </Tooltip>
    )}
  />
);

/**
 * With no block or several, the comparison gives `false` and nothing is drawn.
 */
export const StyleChangedControl: View<SelectionContext> = ({ blocks, ids, source }) =>
  blocks.length === 1 && <StyleChangedActions blocks={blocks} ids={ids} source={source} />;

/**
 * A typed size is the same for the whole selection. A step sends only the ids and the direction,
 * so no new size is worked out here.
 */
export const TextSizeControl: View<SelectionContext> = (context) => (
  <FontSizeControl
    fontSize={useTextValues().common("fontSize")}
    {...editsOf(context).number((fontSize) => ({ fontSize }))}
    onStep={(direction) =>
      dispatch(["editor/step-font-size", context.ids, direction, { source: context.source, via: "stepper" }])
    }
  />
);

/**
 * Shows the colour of the first text, even where the others differ; a choice goes through the
 * edits of the whole context.
 */
export const TextColorControl: View<SelectionContext> = (context) => (
  <TextColorButton
    color={useTextValues().first.textColor}
    {...editsOf(context).color((textColor) => ({ textColor }))}
  />
);

/**
 * An empty selection leaves `first` undefined and draws nothing. The first block gives the id and
 * type, `ids` the whole selection.
 */
export const TextAlignControl: View<SelectionContext> = ({ ids, blocks: [first] }) =>
  first && <HorizontalAlignButton id={first.id} ids={ids} type={first.type} />;

export const BoldControl: View<SelectionContext> = (context) => {
  // One text of 600 or more is enough, and a missing weight counts as 400. Weights 400 and 700
  // read as active, so the first click sets 400 and the next one 700.
  const active = useTextValues().all.some(({ fontWeight = 400 }) => fontWeight >= 600);
  return <BoldButton active={active} onClick={() => editsOf(context).set({ fontWeight: active ? 400 : 700 })} />;
};

export const ItalicControl: View<SelectionContext> = (context) => {
  // As with bold, one italic text makes the button active, and a click then sets "normal" on a
  // mixed selection.
  const active = useTextValues().all.some(({ fontStyle }) => fontStyle === "italic");
  return (
    <ItalicButton active={active} onClick={() => editsOf(context).set({ fontStyle: active ? "normal" : "italic" })} />
  );
};
