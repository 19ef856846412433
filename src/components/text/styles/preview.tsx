/*
 * Draws a small sample of a theme: the first character of its name in the theme's big headline
 * font, with one mark for each accent colour. The character is taken by code point, so an emoji
 * outside the basic plane is not cut in half, and a blank name draws none.
 */
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { classes } from "headless/attributes";
import { toCss } from "lib/color";
import { themePreviewColors } from "model/presentation/colors";
import { expandTheme, fontFamilyCss } from "model/theme/core";
import type { Theme } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** First letter of the name over the theme's colours. */
export const StylePreview: View<{ style: Theme; className?: string }> = ({ style, className }) => {
  const { background, text, accents } = themePreviewColors(style);
  const { fontFamily } = expandTheme(style).styles["headline-big"];
  const family = useSub("fonts/family", fontFamily);
  // The hook is called even before the family is known, with an empty list, because hooks must run
  // in the same order on each render.
  useSlideFonts(family ? [family] : []);
  return (
    <span
      className={classes("style-item-preview", className)}
      style={{ ...background, color: toCss(text), fontFamily: fontFamilyCss(fontFamily) }}
      aria-hidden="true"
    >
      <b>{[...String(style.name ?? "").trim()][0]}</b>
      {accents.map((color) => (
        <i key={toCss(color)} style={{ background: toCss(color) }} />
      ))}
    </span>
  );
};
