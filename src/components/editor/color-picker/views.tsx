import { t } from "app/services/l10n";
import { hexDigits } from "components/editor/color-picker/core";
import { ColorSelector } from "components/editor/color-picker/selector";
import { ColorSwatch } from "components/editor/color-picker/swatch";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { isTransparent } from "lib/color";
import type { Color } from "model/types";
import type { KeyboardEvent, MouseEvent } from "react";
import { dispatch } from "store/events";
import type { Children, View } from "views";

/** How a colour was chosen. */
export type ColorSource = "palette" | "color-dropper" | "transparent";

export interface ColorPickerProps {
  /** The popover and its trigger's test id are "color-picker:" and this. */
  readonly id: string;
  readonly color?: Color;
  /** While an area is dragged or a key is held. */
  readonly onPreview?: (color: Color, source: ColorSource) => void;
  /** Once, when the colour stands; at the latest when the popover closes. */
  readonly onChange: (color: Color, source: ColorSource) => void;
  /** Name and hover text of the trigger. */
  readonly title?: string;
  /** A swatch of the colour */
  readonly trigger?: Children;
  /** right */
  readonly align?: "left" | "center" | "right";
  readonly offsetX?: number;
  readonly offsetY?: number;
  /** Stands inside another popover. */
  readonly nested?: boolean;
  readonly disabled?: boolean;
}

function inWords(color: Color | undefined): string {
  if (!color) return t("kit/mixed");
  return isTransparent(color) ? t("kit/transparent") : `#${hexDigits(color)}`;
}

/** The text that is being coloured keeps its selection; only the fields take it. */
function keepSelection(event: MouseEvent): void {
  if (!(event.target as Element).matches("input")) event.preventDefault();
  event.stopPropagation();
}

/** A swatch that opens the free choice of a colour. Enter closes it. */
export const ColorPicker: View<ColorPickerProps> = (props) => {
  const { id, color, onPreview, onChange, title = t("kit/choose-color"), trigger, ...popover } = props;
  const name = `color-picker:${id}` as const;

  function keyDown(event: KeyboardEvent): void {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    // Else the key would go on to press the trigger, which gets the focus back.
    event.preventDefault();
    dispatch(["popover/close", name]);
  }

  return (
    <NamedPopover
      {...popover}
      name={name}
      className="color-picker-popover plain"
      width={264}
      align={popover.align ?? "right"}
      offsetX={popover.offsetX ?? 5}
      onKeyDown={keyDown}
      onMouseDown={keepSelection}
      trigger={
        trigger ?? (
          <Tooltip label={title}>
            <ColorSwatch
              color={color}
              testId={name}
              disabled={popover.disabled}
              aria-label={`${title}: ${inWords(color)}`}
            />
          </Tooltip>
        )
      }
      content={
        <ColorSelector
          color={color}
          onPreview={(next) => onPreview?.(next, "palette")}
          onChange={(next) => onChange(next, "palette")}
        />
      }
    />
  );
};

/** In a row of a panel. */
export const LabelledColorPicker: View<ColorPickerProps & { label: string }> = ({ label, ...picker }) => (
  <div className="panel-row labelled">
    <span>{label}</span>
    <ColorPicker title={label} {...picker} />
  </div>
);
