export { blockColors, themePreviewColors } from "model/presentation/colors";
export { documentEntity, resolveSlide } from "model/presentation/resolve";
