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

/** What the person has chosen. Until the notes are, they show in a deck that has some, whatever `modules` says of them. */
export interface PresenterChoices extends Partial<PresenterSettings> {
  readonly notesShown?: boolean;
}

export type PresenterView = "speaker-view" | "studio";

/** px */
export const notesFontSize = { min: 14, max: 42, step: 4 };

const defaultModules: Readonly<Record<PresenterView, readonly PresenterModule[]>> = {
  "speaker-view": ["stopwatch", "current-slide", "slide-row"],
  studio: ["next-slide"],
};

export function presenterSettings(
  view: PresenterView,
  choices: PresenterChoices,
  hasNotes: boolean,
): PresenterSettings {
  const { notesShown = hasNotes, modules = defaultModules[view], fontSize = 18, notesWidthOffset = 0 } = choices;
  const others = [...modules].filter((module) => module !== "speaker-notes");
  return { modules: new Set(notesShown ? [...others, "speaker-notes"] : others), fontSize, notesWidthOffset };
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
