import type { AppState } from "app/state";
import type { DocumentId, SlideId } from "model/types";
import type { SuggestionDelivery } from "slide-design/layout-suggestions/manager";
import type { StageTrace, Suggestion } from "slide-design/layout-suggestions/types";

/** "applied": one was taken, and the ideas for the new layout aren't there yet. */
export type SuggestionState = SuggestionDelivery | "applied";

/** `number` counts the runs. */
export interface RecordedRun {
  readonly number: number;
  readonly trace: StageTrace;
}

declare module "app/state" {
  interface AppState {
    /** Absent before the first run. */
    readonly suggestions?: {
      readonly results: Readonly<Record<SlideId, Readonly<Record<DocumentId, SuggestionState>>>>;
      /** Newest first. */
      readonly runs: readonly RecordedRun[];
    };
  }
}

const KEPT_RUNS = 10;
const NOTHING_YET = { results: {}, runs: [] };

export function suggestionState(
  state: AppState,
  slideId: SlideId,
  templateId: DocumentId,
): SuggestionState | undefined {
  return state.suggestions?.results[slideId]?.[templateId];
}

export function setSuggestionState(
  state: AppState,
  slideId: SlideId,
  templateId: DocumentId,
  value: SuggestionState,
): AppState {
  const { results, runs }: NonNullable<AppState["suggestions"]> = state.suggestions ?? NOTHING_YET;
  return {
    ...state,
    suggestions: { runs, results: { ...results, [slideId]: { ...results[slideId], [templateId]: value } } },
  };
}

export function recordRun(state: AppState, trace: StageTrace): AppState {
  const { results, runs }: NonNullable<AppState["suggestions"]> = state.suggestions ?? NOTHING_YET;
  const run = { number: (runs[0]?.number ?? 0) + 1, trace };
  return { ...state, suggestions: { results, runs: [run, ...runs].slice(0, KEPT_RUNS) } };
}

export function ideasIn(state: SuggestionState | undefined): readonly Suggestion[] {
  return typeof state === "object" ? state.suggestions : [];
}

/** Made from the same slide of the template, the same way round. */
export function isSameLayout({ info: a }: Suggestion, { info: b }: Suggestion): boolean {
  return a.variant || b.variant
    ? a.variant === b.variant
    : a.templateSlideId === b.templateSlideId && a.mirrored === b.mirrored;
}

/** Name of the presentation that collects what is said about a template's ideas. */
export function feedbackTitle(templateName: string): string {
  return `Feedback: ${templateName}`;
}
