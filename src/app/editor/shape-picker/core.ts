export type ShapeGroup = "basic-shapes" | "line" | "button" | "wide-shapes";
