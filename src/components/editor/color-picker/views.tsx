export {
  ColorPicker,
  LabelledColorPicker,
  TextColorButton,
  ToolbarColorPicker,
} from "components/editor/color-picker/picker";
export { ColorRangeSelect, PaletteStylesDropdown } from "components/editor/color-picker/ranges";
export type { ColorPickerProps, ColorSource, PickedColor } from "components/editor/color-picker/types";
