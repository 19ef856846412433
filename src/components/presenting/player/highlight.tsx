/*
 * Draws a layer in the slide's own background colour while something is highlighted. At an alpha
 * of 0.9 a tenth of what lies beneath still shows through. A click on it clears the highlight.
 */
import type { PlayerState } from "components/presenting/player/types";
import { classes } from "headless/attributes";
import { setAlpha, toCss } from "lib/color";
import { slideBackground } from "model/theme/core";
import type { ResolvedSlide } from "model/types";
import type { View } from "views";
import "./highlight.css";

type BackdropProps = Pick<PlayerState, "highlight" | "onHighlightChange"> & { slide: ResolvedSlide };

export const HighlightBackdrop: View<BackdropProps> = ({ slide, highlight, onHighlightChange }) => (
  <div
    aria-hidden="true"
    className={classes("highlight-backdrop", highlight?.mode)}
    style={{ backgroundColor: highlight && toCss(setAlpha(slideBackground(slide).color, 0.9)) }}
    onClick={() => onHighlightChange(undefined)}
  />
);
