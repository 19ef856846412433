// Keeps the ideas for a slide up to date, without ever holding the page for long.
import { isEqual } from "lib/equal";
import { logger } from "lib/logging";
import type { DocumentId, ResolvedSlide } from "model/types";
import { rankedSuggestions, runPipeline } from "slide-design/layout-suggestions/pipeline";
import type { PipelineItem, PipelineOptions, StageTrace, Suggestion } from "slide-design/layout-suggestions/types";
import { flattenSlide } from "slide-design/slides";
import { annotationsByTemplate } from "slide-design/templates/data/annotations";

const log = logger("slide-design/layout-suggestions/manager");

const INTERVAL_MS = 2500;
/** How long a run works before the page gets its turn. */
const SLICE_MS = 8;

export interface ManagerInput {
  readonly sourceSlide: ResolvedSlide;
  /** All of the template's. */
  readonly targetSlides: readonly ResolvedSlide[];
  readonly templateId: DocumentId;
  /** The person is typing or dragging. */
  readonly skip?: boolean;
}

/** Ideas hold for `sourceSlide`: when the slide has changed since, a new run comes before one is applied. */
export interface SuggestionDelivery extends Pick<ManagerInput, "sourceSlide" | "templateId"> {
  readonly suggestions: readonly Suggestion[];
}

export interface RunResult extends SuggestionDelivery {
  readonly items: readonly PipelineItem[];
  readonly trace: StageTrace;
}

/** "given-up": a newer run began, the person started to type or drag, or the manager was stopped. */
export type RunOutcome = RunResult | "nothing-changed" | "skipped" | "given-up" | "failed";

export interface SuggestionManager {
  start(options?: { readonly intervalMs?: number }): void;
  stop(): void;
  /** One run now, told like any other. While one for the same input is under way, that one. */
  runOnce(): Promise<RunOutcome>;
}

export interface ManagerOptions extends Omit<PipelineOptions, "pause"> {
  /** Nothing: there is nothing to lay out. */
  readonly inputFn: () => ManagerInput | undefined;
  readonly onResult: (result: RunResult) => void;
  /** The same input is tried again at the next tick. */
  readonly onFailed?: (input: ManagerInput, error: unknown) => void;
}

/** A message, since timers are slowed down when they are nested or the window is hidden. */
function nextTask(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  port2.postMessage(undefined);
  return new Promise((resolve) => {
    port1.onmessage = () => resolve(port1.close());
  });
}

export function createManager({ inputFn, onResult, onFailed, ...functions }: ManagerOptions): SuggestionManager {
  let last: { readonly input: ManagerInput; outcome?: Promise<RunOutcome> } | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;

  async function run(own: NonNullable<typeof last>): Promise<RunOutcome> {
    const { sourceSlide, targetSlides, templateId } = own.input;
    const isWanted = () => last === own && !inputFn()?.skip;
    let sliceEnd = 0;
    async function pause(): Promise<void> {
      if (performance.now() < sliceEnd) return;
      await nextTask();
      if (!isWanted()) throw new Error("The run isn't wanted any more");
      sliceEnd = performance.now() + SLICE_MS;
    }
    const slides = { sourceSlide: flattenSlide(sourceSlide), targetSlides: targetSlides.map(flattenSlide) };
    try {
      const annotations = annotationsByTemplate.get(templateId);
      const { items, trace } = await runPipeline({ ...slides, annotations }, { ...functions, pause });
      if (last !== own) return "given-up";
      const result = { sourceSlide, templateId, items, trace, suggestions: rankedSuggestions(items) };
      own.outcome = undefined;
      onResult(result);
      return result;
    } catch (error) {
      const hasFailed = isWanted();
      if (last === own) last = undefined;
      if (!hasFailed) return "given-up";
      log.warn("No layout ideas could be made", error);
      onFailed?.(own.input, error);
      return "failed";
    }
  }

  async function runOnce(): Promise<RunOutcome> {
    const input = inputFn();
    if (!input || input.skip) {
      log.debug("Skipping run because skip? flag set");
      return "skipped";
    }
    if (last && isEqual(input, last.input)) {
      log.debug("Nothing to run because nothing changed");
      return last.outcome ?? "nothing-changed";
    }
    log.debug("Running the pipeline");
    last = { input };
    last.outcome = run(last);
    return last.outcome;
  }

  return {
    runOnce,
    start({ intervalMs = INTERVAL_MS } = {}) {
      if (timer !== undefined) return;
      log.info("Starting the suggestion loop");
      timer = setInterval(runOnce, intervalMs);
    },
    stop() {
      log.info("Stopping the suggestion loop");
      clearInterval(timer);
      timer = undefined;
      if (last?.outcome) last = undefined;
    },
  };
}
