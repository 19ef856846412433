import type { SuggestionDelivery } from "slide-design/layout-suggestions/manager";
import type { StageTrace } from "slide-design/layout-suggestions/types";

/** "applied": one was taken, and the ideas for the new layout aren't there yet. */
export type SuggestionState = SuggestionDelivery | "applied";

/** `number` counts the runs. */
export interface RecordedRun {
  readonly number: number;
  readonly trace: StageTrace;
}
