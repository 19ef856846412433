/*
 * Builds the inspector sections for shapes and lines: fill, border, corners, text fitting, and
 * line style with its end markers. Values come from the selected blocks by way of valuesOf or
 * commonValue, and fall back to the theme where a block has no colour of its own. Most changes go
 * through editsOf; line thickness goes through layoutEdits, and text fitting has its own event.
 * Borders and lines share the same stroke colour attribute and the same width presets, so a change
 * to either helper affects both.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { lineThickness } from "app/editor/design-panel/values";
import { commonValue, lineEnd } from "app/editor/operations/attributes";
import { BackgroundFillEditor } from "components/editor/block-options/fill-editor";
import { editsOf, layoutEdits, valuesOf } from "components/editor/block-options/selection";
import { PercentRow, SliderRow } from "components/editor/block-options/sliders";
import { LabelledColorPicker } from "components/editor/color-picker/views";
import { CheckboxRow, LabelledRow, Section } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { Select } from "components/kit/controls/list/views";
import { LabelledIcon, SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { parseWholeNumber } from "lib/text/number-input";
import { isLine } from "model/block/core";
import { strokeWidths } from "model/presets";
import type { SlideBackground } from "model/theme/core";
import type { LineMarker } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export const DASHES = ["none", "dashed", "dotted"] as const;
/**
 * Each value is also part of an icon name and a text key in LineEndPicker, so a new marker needs
 * an icon for both sides and a label.
 */
const MARKERS: readonly LineMarker[] = ["none", "arrow", "arrow-alt", "circle", "dot", "bar"];

/** For a field of a border's or a line's width. */
export const strokeField = { ...strokeWidths, parse: parseWholeNumber, format: Math.round };

export function useShapeFill(context: SelectionContext) {
  const { fillColor, fillGradient } = valuesOf(context).first;
  const themed = useSub("design-panel/theme").styles.shape.color;
  // A gradient wins over a plain colour, and the theme's shape colour is used only when the first
  // block has neither.
  const value: SlideBackground = fillGradient ? { gradient: fillGradient } : { color: fillColor ?? themed };
  return { value, allowTransparent: useSub("feature-flags/enabled", "advanced-color-picker") };
}

/** For the picker of a shape's border, or of a line. */
export function useStrokeColor(context: SelectionContext) {
  // Subscribes to the theme, which makes this a hook: components must call it on every render,
  // even if the picker is not shown.
  const themed = useSub("design-panel/theme").styles.shape.strokeColor;
  return {
    color: valuesOf(context).first.borderColor ?? themed,
    ...editsOf(context).color((borderColor) => ({ borderColor })),
  };
}

/**
 * The type argument makes the handlers take a whole background instead of the default Color. A
 * picked gradient is written as fillGradient, anything else as fillColor.
 */
export const FillSection: View<SelectionContext> = (context) => (
  <Section subject="fill">
    <BackgroundFillEditor
      name="fill"
      label={t("panel/fill")}
      {...useShapeFill(context)}
      {...editsOf(context).color<SlideBackground>(({ color, gradient }) =>
        gradient ? { fillGradient: gradient } : { fillColor: color },
      )}
    />
  </Section>
);

/**
 * When the selected blocks have different widths there is no common value, and SliderRow leaves
 * its field empty.
 */
export const BorderWidthRow: View<SelectionContext> = (context) => (
  <SliderRow
    id="border-width"
    className="shape-slider"
    name={t("panel/thickness")}
    labelled
    min={strokeWidths.min}
    max={strokeWidths.max}
    steps={strokeWidths.values}
    format={Math.round}
    value={valuesOf(context).common("borderWidth")}
    {...editsOf(context).number((borderWidth) => ({ borderWidth }))}
  />
);

/**
 * One bordered block among those selected is enough to tick the switch and reveal the colour and
 * width controls. Unticking then clears the border on every selected block, not just on that one.
 */
export const BorderSection: View<SelectionContext> = (context) => {
  const border = editsOf(context).flag("border");
  // Called outside the condition below because it contains a hook; moving it next to the picker
  // would change the number of hooks when the border is toggled.
  const color = useStrokeColor(context);
  return (
    <Section subject="fill">
      <CheckboxRow
        label={t("panel/border")}
        testId="shape-options-toggle-border"
        checkboxId="border-toggle"
        {...border}
      />
      {border.checked && (
        <>
          <LabelledColorPicker id="border-color" label={t("panel/border-color")} {...color} />
          <BorderWidthRow {...context} />
        </>
      )}
    </Section>
  );
};

/** A rectangle keeps a fraction of its shorter side, media one of the largest rounding; each is shown as it is. */
export const CornersSection: View<SelectionContext> = (context) => {
  // Wrapping each block in its own valuesOf call fills in that block's defaults before the
  // comparison. A shape with cornerRadius 0.5 and an image with borderRadius 0.5 therefore agree,
  // and the row shows 50 %.
  const rounding = commonValue(context.blocks, (block) => {
    const { cornerRadius, borderRadius } = valuesOf({ blocks: [block] }).first;
    return block.type === "shape" ? cornerRadius : borderRadius;
  });
  // The same fraction is written under both names, so a mixed selection of shapes and media is
  // changed by one edit without asking for each block's type.
  return (
    <Section subject="fill">
      <PercentRow
        name={t("panel/corners")}
        labelled
        fieldClassName="rounded-corners-inspector-input"
        value={rounding}
        {...editsOf(context).number((value) => ({ cornerRadius: value, borderRadius: value }))}
      />
    </Section>
  );
};

export const ShrinkTextSection: View<SelectionContext> = (context) => {
  // The hook sits in the condition itself and so still runs on every render.
  if (!useSub("feature-flags/enabled", "shapes-shrink-text-to-fit")) return null;
  // The switch reads textFit like a flag but dispatches a separate event with the plain boolean,
  // so off arrives as false here and not as undefined.
  return (
    <Section subject="text">
      <CheckboxRow
        label={t("panel/shrink-text")}
        testId="shape-options-shrink-to-fit-toggle"
        checkboxId="shrink-to-fit-toggle"
        checked={valuesOf(context).any("textFit")}
        onChange={(on) => dispatch(["editor/set-text-fit", context.ids, on])}
      />
    </Section>
  );
};

const LineEndPicker: View<SelectionContext & { side: "start" | "end" }> = ({ side, ...context }) => {
  // Blocks that are not lines are left out of the comparison. If one line ends in "arrow" and
  // another in "dot", there is no common marker: the trigger shows an empty span and its label
  // says the value is mixed.
  const marker = commonValue(context.blocks.filter(isLine), (line) => lineEnd(line, side));
  const name = t(`panel/line-${side}`);
  return (
    <Tooltip label={name} placement="top">
      <Select
        name={`design-panel/line-${side}`}
        align={side === "start" ? "left" : "right"}
        options={MARKERS}
        selected={marker}
        label={(one) => <LabelledIcon name={`line-${side}-${one}`} label={t(`panel/marker-${one}`)} />}
        onChange={(one) => editsOf(context).set(side === "start" ? { markerStart: one } : { markerEnd: one })}
        trigger={
          <Button
            className="select small has-icon line-end-picker"
            testId={`line-${side}`}
            aria-label={t("panel/of", { section: name, name: t(marker ? `panel/marker-${marker}` : "panel/mixed") })}
          >
            {marker ? <SvgIcon name={`line-${side}-${marker}`} size="small" /> : <span />}
            <SvgIcon name="arrow-down-small" />
          </Button>
        }
      />
    </Tooltip>
  );
};

/**
 * Thickness is treated as a layout measure, so its edits reach selected groups too. Dashes and end
 * markers are offered only if every block is a marker line; a single block of another kind in the
 * selection hides both rows.
 */
export const LineSection: View<SelectionContext> = (context) => (
  <Section title={t("panel/line")}>
    <LabelledColorPicker id="border-color" label={t("panel/line-color")} {...useStrokeColor(context)} />
    <EditableDropDown
      name="design-panel/thickness"
      id="thickness"
      label={t("panel/thickness")}
      steppers
      value={commonValue(context.blocks, lineThickness)}
      {...strokeField}
      {...layoutEdits(context, "lineThickness")}
    />
    {context.blocks.every((block) => block.type === "shape" && block.shapeType === "marker-line") && (
      <>
        <LabelledRow label={t("panel/dashes")}>
          <Select
            name="design-panel/dashes"
            align="right"
            triggerClassName="small"
            triggerTestId="dash-row-trigger"
            options={DASHES}
            selected={valuesOf(context).common("strokeStyle")}
            label={(style) => t(`panel/dash-${style}`)}
            onChange={(strokeStyle) => editsOf(context).set({ strokeStyle })}
          />
        </LabelledRow>
        <LabelledRow label={t("panel/line-ends")} alignRight>
          <LineEndPicker {...context} side="start" />
          <LineEndPicker {...context} side="end" />
        </LabelledRow>
      </>
    )}
  </Section>
);
