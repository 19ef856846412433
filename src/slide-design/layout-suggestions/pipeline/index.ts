// The content of one slide (the source) is laid out the way the slides of its template (the targets) are.
import { enhance } from "slide-design/layout-suggestions/pipeline/stage/enhance";
import { fill } from "slide-design/layout-suggestions/pipeline/stage/fill";
import { inject } from "slide-design/layout-suggestions/pipeline/stage/inject";
import { match } from "slide-design/layout-suggestions/pipeline/stage/match";
import { postprocess } from "slide-design/layout-suggestions/pipeline/stage/postprocess";
import { type PipelineInput, preprocess } from "slide-design/layout-suggestions/pipeline/stage/preprocess";
import { rank } from "slide-design/layout-suggestions/pipeline/stage/rank";
import { transfer } from "slide-design/layout-suggestions/pipeline/stage/transfer";
import { vary } from "slide-design/layout-suggestions/pipeline/stage/vary";
import type { PipelineItem, PipelineOptions, StageName, StageTrace } from "slide-design/layout-suggestions/types";

export { rankedSuggestions } from "slide-design/layout-suggestions/pipeline/suggestions";

type Items = readonly PipelineItem[];
type Stage = (items: Items) => Items | Promise<Items>;

export async function runPipeline(
  input: PipelineInput,
  options: PipelineOptions,
): Promise<{ readonly items: Items; readonly trace: StageTrace }> {
  // Gives a stage one item at a time, with a chance to pause before each, so that a long list
  // doesn't hold the page. A stage may return no item or several for one; they are joined in the
  // order of the items they came from.
  const itemByItem =
    (stage: (items: Items) => Items): Stage =>
    async (items) => {
      const done: PipelineItem[] = [];
      for (const item of items) {
        await options.pause();
        done.push(...stage([item]));
      }
      return done;
    };
  // The order is fixed, since each stage works on what the one before returned. The first makes
  // the items from `input`; from "fill" on, a stage gets the whole list at once.
  const stages: readonly (readonly [StageName, Stage])[] = [
    ["preprocess", () => preprocess(input, options)],
    ["match", itemByItem(match)],
    ["enhance", itemByItem(enhance)],
    ["inject", itemByItem(inject)],
    ["transfer", itemByItem(transfer)],
    ["fill", fill],
    ["postprocess", (items) => postprocess(items, options)],
    ["rank", rank],
    ["vary", vary],
  ];
  const trace = [];
  let items: Items = [];
  for (const [stage, run] of stages) {
    // A pause that throws ends the run here, with neither items nor trace. The wait comes before
    // `start` is read, so it isn't counted, but pauses between the items of a stage are.
    await options.pause();
    const start = performance.now();
    items = await run(items);
    trace.push({ stage, start, end: performance.now() });
  }
  return { items, trace };
}
