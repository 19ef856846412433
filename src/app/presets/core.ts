/** ClipBlock.preset */
export type RecordingPreset = "circle" | "corner" | "side" | "half" | "full";
