/** How and where a person started something; travels in events and ends in usage tracking. */
export interface TrackingDetails {
  readonly via?:
    | ValueSource
    | "click"
    | "double-click"
    | "context-menu"
    | "keyboard"
    | "drag-and-drop"
    | "menu"
    | "quick-menu";
  /** A place of the interface, such as "title-bar". */
  readonly source?: string;
}

/** How a value came into its field. */
export type ValueSource = "input" | "list" | "stepper";
