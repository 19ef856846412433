// The look of the season's report.
import { type Face, style } from "backend/seed/compose";

/**
 * `as const` keeps the literal types; widened to `string`, the values would not fit `Hex`.
 */
export const annual = {
  paper: "#f7f4ee",
  ink: "#1b1f3b",
  cobalt: "#2c46e8",
  pink: "#ff9db8",
  lime: "#c9ec5b",
  orange: "#ff7847",
  mist: "#c5cbe8",
} as const;

/**
 * This serif has no bolder cut than 400.
 */
const face: Face = { fontFamily: "DM Serif Display", fontWeight: 400, letterSpacing: -0.015 };

export const report = style("Report", {
  ground: annual.paper,
  ink: annual.ink,
  accent: annual.cobalt,
  face,
  fontFamily: "DM Sans",
});
/**
 * Paper becomes the ink here, on a ground of the report's accent.
 */
export const reportCover = style("Report, cover", {
  ground: annual.cobalt,
  ink: annual.paper,
  accent: annual.lime,
  face,
  fontFamily: "DM Sans",
});
