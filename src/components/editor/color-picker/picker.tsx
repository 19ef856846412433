import { t } from "app/editor/color-picker/texts";
import { checkProps } from "app/services/specs/check-props";
import { ColorSample, ColorSwatch, inWords } from "components/editor/color-picker/swatch";
import type { ColorPickerProps, PickedColor } from "components/editor/color-picker/types";
import { EmptyMeanwhile, lazyView } from "components/frame/page/pieces";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { useWindow } from "headless/window";
import type { Color } from "model/types";
import type { KeyboardEvent, MouseEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const PickerContent = lazyView(
  async () => (await import("components/editor/color-picker/content")).PickerContent,
  EmptyMeanwhile,
);

/** The text that is being coloured keeps its selection; only the fields take it. */
function keepSelection(event: MouseEvent): void {
  if (!(event.target as Element).matches("input")) event.preventDefault();
  event.stopPropagation();
}

/** A swatch that opens the choice of a colour. Enter closes it. The focus stays in a text that is being written. */
export function ColorPicker<Value extends PickedColor = Color>(props: ColorPickerProps<Value>) {
  void checkProps("colorPicker", props);
  const { id, color, title = t("kit/choose-color"), trigger, disabled } = props;
  const name = `color-picker:${id}` as const;
  const { document } = useWindow();
  // Asked anew when it opens: who came by keyboard is led in.
  const open = useSub("popover/named", name) !== undefined;
  const noAutoFocus = open && (document.activeElement as HTMLElement)?.isContentEditable;

  function keyDown(event: KeyboardEvent): void {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    const button = (event.target as HTMLElement).closest<HTMLElement>("button, a");
    // Buttons that lead somewhere keep their key.
    if (button && !button.hasAttribute("aria-pressed")) return;
    // Else the key would go on to press the trigger, which gets the focus back.
    event.preventDefault();
    button?.click();
    dispatch(["popover/close", name]);
  }

  return (
    <NamedPopover
      name={name}
      className="color-picker-popover plain"
      width={264}
      align={props.align ?? "right"}
      vertical={props.below ? "bottom" : undefined}
      whole={props.below}
      offsetX={props.offsetX ?? 5}
      offsetY={props.offsetY}
      nested={props.nested}
      disabled={disabled}
      noAutoFocus={noAutoFocus}
      onKeyDown={keyDown}
      onMouseDown={keepSelection}
      trigger={
        trigger ?? (
          <Tooltip label={title}>
            <ColorSwatch
              color={color}
              testId={name}
              disabled={disabled}
              aria-label={`${title}: ${inWords(color)}`}
              onMouseDown={(event) => event.preventDefault()}
            />
          </Tooltip>
        )
      }
      content={<PickerContent {...(props as unknown as ColorPickerProps<PickedColor>)} noAutoFocus={noAutoFocus} />}
    />
  );
}

/** In a row of a panel. */
export function LabelledColorPicker<Value extends PickedColor = Color>({
  label,
  ...picker
}: ColorPickerProps<Value> & { label: string }) {
  return (
    <div className="panel-row labelled">
      <span>{label}</span>
      <ColorPicker title={label} showEditStyles={false} {...picker} />
    </div>
  );
}

/** For the text toolbar and the inline editor. */
export const ToolbarColorPicker: View<ColorPickerProps> = ColorPicker;

type TextColorProps = Pick<ColorPickerProps, "color" | "onPreview" | "onChange" | "below">;

export const TextColorButton: View<TextColorProps & { tooltipPlacement?: "top" | "bottom" }> = ({
  tooltipPlacement = "top",
  ...picker
}) => (
  <ToolbarColorPicker
    {...picker}
    id="text-toolbar/color"
    align="left"
    offsetX={-5}
    offsetY={10}
    trigger={
      <Tooltip label={t("color/text")} placement={tooltipPlacement}>
        <ToolbarButton aria-label={`${t("color/text")}: ${inWords(picker.color)}`}>
          <ColorSample color={picker.color} className="small" testId="color-picker:text-toolbar/color" />
        </ToolbarButton>
      </Tooltip>
    }
  />
);
