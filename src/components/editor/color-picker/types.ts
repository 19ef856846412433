import type { Color } from "model/types";
import type { Children } from "views";

/** How a colour was chosen. */
export type ColorSource = "palette" | "color-dropper" | "transparent";
/** "auto" follows its surroundings. */
export type PickedColor = Color | "auto";

/** Colours offered together; a chart palette is one. */
export interface ColorRange {
  readonly id: string;
  readonly name: string;
  readonly colors: readonly PickedColor[];
  /** Takes new colours. */
  readonly editable?: boolean;
  /** Choosing it means to have none of one's own. */
  readonly default?: boolean;
}

export interface ColorPickerProps<Value extends PickedColor = Color> {
  /** The popover and its trigger's test id are "color-picker:" and this. */
  readonly id: string;
  readonly color?: Value;
  /** While an area is dragged or a key is held. */
  readonly onPreview?: (color: Value, source: ColorSource) => void;
  /** Once, when the colour stands; at the latest when the popover closes. */
  readonly onChange: (color: Value, source: ColorSource) => void;
  /** The theme's and the document's colours */
  readonly ranges?: readonly ColorRange[];
  readonly allowTransparent?: boolean;
  /** For PickedColor. */
  readonly allowAuto?: boolean;
  /** true */
  readonly showEditStyles?: boolean;
  /** Name and hover text of the trigger. */
  readonly title?: string;
  /** A swatch of the colour */
  readonly trigger?: Children;
  /** right */
  readonly align?: "left" | "center" | "right";
  /** Below the trigger where there is room: what is being coloured stands above. */
  readonly below?: boolean;
  readonly offsetX?: number;
  readonly offsetY?: number;
  /** Stands inside another popover. */
  readonly nested?: boolean;
  readonly disabled?: boolean;
  /** Leaves the focus where it is. */
  readonly noAutoFocus?: boolean;
}
