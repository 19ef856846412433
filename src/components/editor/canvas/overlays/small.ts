import type { Size } from "components/editor/canvas/selection/geometry";

/** Too small on the screen for a button with words in it. */
export const isSmall = ([width, height]: Size): boolean => width < 120 || height < 64;
