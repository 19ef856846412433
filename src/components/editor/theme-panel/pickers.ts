import type { ColorPickerProps } from "components/editor/color-picker/views";
import { t } from "components/editor/theme-panel/texts";
import { useSub } from "store/views";

/** What all colour pickers of the style editor share: they offer the working copy's colours, not the stored style's. */
export function usePickerOptions(): Pick<ColorPickerProps, "ranges" | "showEditStyles"> {
  const state = useSub("style-editor/state");
  const own = state?.overview ? state.allColors : (state?.colors.map(({ value }) => value) ?? []);
  return {
    showEditStyles: false,
    ranges: [
      { id: "theme-colors", name: t("panel/style-colors"), colors: own },
      { id: "custom-colors", name: t("panel/your-colors"), colors: state?.customColors ?? [], editable: true },
    ],
  };
}
