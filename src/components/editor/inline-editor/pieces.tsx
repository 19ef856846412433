import { t } from "app/editor/design-panel/texts";
import type { PopoverName } from "app/frame/popover/core";
import { ColorSample, inWords } from "components/editor/color-picker/swatch";
import { type ColorPickerProps, ToolbarColorPicker } from "components/editor/color-picker/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import { GradientBubble } from "components/text/toolbar/gradient-bubble";
import type { Gradient } from "model/types";
import type { Children, View } from "views";

/** A word and a swatch. With a gradient it shows that, and its picker starts from the gradient's first colour. */
export const ColorButton: View<ColorPickerProps & { label: string; gradient?: Gradient; testId?: string }> = ({
  label,
  gradient,
  testId,
  color = gradient?.start,
  ...picker
}) => (
  <ToolbarColorPicker
    align="left"
    offsetX={-5}
    offsetY={10}
    color={color}
    {...picker}
    trigger={
      <ToolbarButton
        testId={testId}
        aria-label={t("panel/of", { section: label, name: gradient ? t("panel/gradient") : inWords(color) })}
      >
        {label}
        {gradient ? (
          <GradientBubble gradient={gradient} />
        ) : (
          <ColorSample color={color} className="small" testId={`color-picker:${picker.id}`} />
        )}
      </ToolbarButton>
    }
  />
);

/** Controls of the design panel under a button of the bar. */
export const OptionsPopover: View<{ name: PopoverName; trigger: Children; children: Children }> = (props) => (
  <NamedPopover
    name={props.name}
    align="left"
    offsetY={10}
    width={240}
    overrideShortcuts="escape enter space up down left right"
    trigger={props.trigger}
    content={<div className="inline-options">{props.children}</div>}
  />
);
