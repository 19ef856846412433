import { sum } from "lib/number";

/** In the order of the settings. */
export const presenterModules = [
  "speaker-notes",
  "current-slide",
  "next-slide",
  "slide-row",
  "progress-line",
  "clock",
  "stopwatch",
] as const;

export type PresenterModule = (typeof presenterModules)[number];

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

/** px */
export const notesFontSize = { min: 14, max: 42, step: 4 };

export function defaultSettings(view: PresenterView, hasNotes: boolean): PresenterSettings {
  const modules = new Set<PresenterModule>(
    view === "studio" ? ["next-slide"] : ["stopwatch", "current-slide", "slide-row"],
  );
  return { modules: hasNotes ? modules.add("speaker-notes") : modules, fontSize: 18, notesWidthOffset: 0 };
}

const WEIGHTS: Readonly<Record<PresenterView, { readonly [Module in PresenterModule]?: number }>> = {
  "speaker-view": { "speaker-notes": 28, "current-slide": 47, "next-slide": 25 },
  studio: { "speaker-notes": 19, "current-slide": 66, "next-slide": 15 },
};

/** 0..1 of the width that notes, current and next slide share. */
export function moduleShare(
  { view, modules }: { readonly view: PresenterView; readonly modules: ReadonlySet<PresenterModule> },
  module: PresenterModule,
): number {
  const weights = [...new Set([...modules, module])].map((one) => WEIGHTS[view][one] ?? 0);
  return (WEIGHTS[view][module] ?? 0) / (sum(weights) || 1);
}
