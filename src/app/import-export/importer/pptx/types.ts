export type UnsupportedKind = "chart" | "diagram" | "image" | "custom-geometry" | "other";
