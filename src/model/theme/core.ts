import { isReadable, isSolid } from "lib/color";
import type {
  Block,
  ChartStyle,
  Color,
  Gradient,
  ResolvedSlide,
  ResolvedTheme,
  ShapeBlock,
  ShapeStyle,
  TableStyle,
  TextStyle,
} from "model/types";

export { buildTheme, expandTheme, homeOf, textStyles } from "model/theme/build";
export { builtInTheme, builtInThemes, defaultTheme } from "model/theme/built-in";
export { fontFamilyCss, textStyleToCss, themeClass, themeCss, withoutFallbacks } from "model/theme/css";

/** What a theme gives a block of one type; text colours under textColor. */
export interface BlockStyle extends Omit<TextStyle, "color">, ShapeStyle, TableStyle, ChartStyle {
  readonly primaryColor: Color;
  readonly textColor: Color;
}

/** Where a theme writes on its shapes in nearly the background's colour, the text of a see-through one would be lost. */
export function bareShapeTextColor(theme: ResolvedTheme, { fillColor, fillGradient }: ShapeBlock): Color | undefined {
  const isBare = fillColor && !isSolid(fillColor) && !fillGradient;
  return isBare && !isReadable(theme.styles.shape.textColor, theme.backgroundColor) ? theme.textColor : undefined;
}

/** The block's own keys win over it. */
export function blockStyle(theme: ResolvedTheme, block: Block): BlockStyle {
  const { primaryColor, textColor, styles } = theme;
  switch (block.type) {
    case "text": {
      const { color, ...style } = styles[block.textStyle] ?? styles.paragraph;
      return { primaryColor, ...style, textColor: color };
    }
    case "shape":
      return { primaryColor, ...styles.shape, textColor: bareShapeTextColor(theme, block) ?? styles.shape.textColor };
    case "table":
    case "chart":
      return { primaryColor, textColor, ...styles[block.type] };
    default:
      return { primaryColor, textColor };
  }
}

export type SlideBackground =
  | { readonly color: Color; readonly gradient?: undefined }
  | { readonly gradient: Gradient; readonly color?: undefined };

/** The slide's own, else the theme's. */
export function slideBackground(
  slide: Pick<ResolvedSlide, "backgroundColor" | "backgroundGradient" | "theme">,
): SlideBackground {
  if (slide.backgroundGradient) return { gradient: slide.backgroundGradient };
  if (slide.backgroundColor) return { color: slide.backgroundColor };
  const { backgroundGradient, backgroundColor } = slide.theme;
  return backgroundGradient ? { gradient: backgroundGradient } : { color: backgroundColor };
}
