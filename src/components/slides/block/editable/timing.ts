import { isMeasuring, type MeasureData, reportMeasure } from "app/services/performance";
import { useSampled } from "headless/sampling";
import { sum } from "lib/number";
import type { Block, BlockType } from "model/types";
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";

/** The many small ones tell little. */
const SAMPLE_RATES: { readonly [Type in BlockType]?: number } = { text: 0.01, shape: 0.01, image: 0.01, sticker: 0.01 };

function factsOf(block: Block): MeasureData {
  const about = { id: `${block.type}-${block.id}`, blockType: block.type };
  if (block.type === "table") return { ...about, cells: block.cells.length * (block.cells[0]?.length ?? 0) };
  if (block.type !== "chart") return about;
  return { ...about, dataPoints: block.data.length * ((block.data[0]?.length ?? 1) - 1), chartType: block.chartType };
}

/** From the start of a render to its commit. The mean is reported when the view goes: a drag would send one for each move. */
export function useRenderTiming(block: Block): void {
  const measuring = useSampled(SAMPLE_RATES[block.type] ?? 1) && isMeasuring();
  const start = measuring ? performance.now() : undefined;
  const durations = useRef<number[]>([]);
  useLayoutEffect(() => {
    if (start !== undefined) durations.current.push(performance.now() - start);
  });
  const report = useEffectEvent(() => {
    const all = durations.current.splice(0);
    if (all.length > 0)
      reportMeasure({ name: "measure/block-render", mean: sum(all) / all.length, data: factsOf(block) });
  });
  useEffect(() => () => report(), []);
}
