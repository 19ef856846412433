/**
 * Gives the ids of the side panels, shared by state, events and storage.
 */
export type OptionPanelId = "design" | "animations" | "comments" | "speaker-notes";
