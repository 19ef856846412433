/*
 * Draws the bar's controls for fill, border, line, dashes and shadow. Each reads a value from the
 * selected blocks and spreads the matching edit handlers into a shared input, so reading and
 * writing sit side by side. The hooks and option lists come from the block options, and only the
 * layout for the bar is made here.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { lineThickness } from "app/editor/design-panel/values";
import { commonValue } from "app/editor/operations/attributes";
import { ShadowOptions, shadowOf } from "components/editor/block-options/look";
import { editsOf, layoutEdits, valuesOf } from "components/editor/block-options/selection";
import { DASHES, strokeField, useShapeFill, useStrokeColor } from "components/editor/block-options/shape";
import { ColorButton, OptionsPopover } from "components/editor/inline-editor/pieces";
import { RadioGroup } from "components/editor/inspector/views";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import type { ComponentProps } from "react";
import type { View } from "views";

/**
 * `value` is spread rather than passed as a colour, so a gradient in it would reach ColorButton as
 * well. Picking a colour writes `fillColor` alone.
 */
export const FillControl: View<SelectionContext> = (context) => {
  const { value, allowTransparent } = useShapeFill(context);
  return (
    <ColorButton
      id="fill-color-inline"
      label={t("panel/fill")}
      {...value}
      allowTransparent={allowTransparent}
      {...editsOf(context).color((fillColor) => ({ fillColor }))}
    />
  );
};

export const BorderColorControl: View<SelectionContext> = (context) => (
  <ColorButton id="border-color-inline" label={t("panel/border")} {...useStrokeColor(context)} />
);

/**
 * Has the same picker id and the same stroke colour as the border's button; only the label
 * differs. The two are meant for different selections, and drawn together they would share one
 * picker name.
 */
export const LineColorControl: View<SelectionContext> = (context) => (
  <ColorButton id="border-color-inline" label={t("panel/line")} {...useStrokeColor(context)} />
);

/**
 * What differs between the two width fields; the rest of the dropdown's setup comes from
 * strokeField.
 */
type StrokeProps = Pick<ComponentProps<typeof EditableDropDown>, "name" | "value" | "onChange" | "testId">;

/**
 * The caller's props are spread last and so win over strokeField, which in turn can override the
 * steppers.
 */
const StrokeControl: View<StrokeProps & { title: string }> = ({ title, ...field }) => (
  <Tooltip label={title} placement="top">
    <EditableDropDown aria-label={title} steppers {...strokeField} {...field} />
  </Tooltip>
);

export const BorderWidthControl: View<SelectionContext> = (context) => (
  <StrokeControl
    name="inline-editor/border-width"
    title={t("panel/border-width")}
    testId="inline-editor-border-width-input"
    value={valuesOf(context).common("borderWidth")}
    {...editsOf(context).number((borderWidth) => ({ borderWidth }))}
  />
);

/**
 * Unlike the border's width, this is read from each block by lineThickness and written through
 * layoutEdits, not as a plain attribute. Reading and writing have to change together.
 */
export const LineThicknessControl: View<SelectionContext> = (context) => (
  <StrokeControl
    name="inline-editor/line-thickness"
    title={t("panel/thickness")}
    testId="line-thickness-inline"
    value={commonValue(context.blocks, lineThickness)}
    {...layoutEdits(context, "lineThickness")}
  />
);

/**
 * The style itself builds the text id and the icon name, so a new entry in DASHES needs both a
 * `panel/dash-` text and a `dash-style-` icon.
 */
export const DashesControl: View<SelectionContext> = (context) => (
  <RadioGroup
    className="dash-style-option-button-group"
    aria-label={t("panel/dashes")}
    options={DASHES}
    value={valuesOf(context).common("strokeStyle")}
    onChange={(strokeStyle) => editsOf(context).set({ strokeStyle })}
    name={(style) => t(`panel/dash-${style}`)}
    item={(style) => <SvgIcon name={`dash-style-${style}`} />}
    itemClassName="toolbar-button"
    testIdPrefix="inline-editor-dash--styles"
  />
);

export const ShadowControl: View<SelectionContext> = (context) => {
  // Where the blocks have no common value, the button looks as it does without a shadow: the word
  // stands alone, with no preview. ShadowOptions gets the context, not this fallback.
  const preset = commonValue(context.blocks, shadowOf) ?? "none";
  return (
    <OptionsPopover
      name="inline-editor/shadow"
      trigger={
        <ToolbarButton testId="inline-editor-shadow-options-btn">
          {t("panel/shadow")}
          {preset !== "none" && <i className={`shadow-preview ${preset}`} />}
        </ToolbarButton>
      }
    >
      <ShadowOptions {...context} />
    </OptionsPopover>
  );
};
