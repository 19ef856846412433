/** In the order of the settings. */
export type PresenterModule =
  "speaker-notes" | "current-slide" | "next-slide" | "slide-row" | "progress-line" | "clock" | "stopwatch";

/** Kept on this device, apart for the speaker view and the recording studio. */
export interface PresenterSettings {
  /** Until the person chooses: stopwatch, current slide, slide row, and the notes when there are any */
  readonly modules: ReadonlySet<PresenterModule>;
  /** Of the notes, px, 14 to 42; 18 */
  readonly fontSize: number;
  /** px that the notes have beyond their share of the width, 0 */
  readonly notesWidthOffset: number;
}

export type PresenterView = "speaker-view" | "studio";
