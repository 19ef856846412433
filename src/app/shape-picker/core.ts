/** ShapeBlock.preset */
export type ShapePresetId =
  | "rounded-rectangle"
  | "rectangle-outline"
  | "rounded-rectangle-outline"
  | "ellipse-outline"
  | "triangle-outline"
  | "basic-polygon-outline"
  | "star-outline"
  | "button-rectangle"
  | "button-pill"
  | "wide-shape-1-outline"
  | "wide-shape-2-outline"
  | "wide-shape-3-outline"
  | "wide-shape-4-outline";

/**
 * Not tied to ShapePresetId: the compiler won't ask for a group when a preset is added.
 */
export type ShapeGroup = "basic-shapes" | "line" | "button" | "wide-shapes";
