import { isMeasuring, type MeasureData, reportMeasure, startMeasure } from "app/services/performance/measures";
import type { TextEditorKind } from "app/text/editor/core";
import { sum } from "lib/number";
import { useCallback, useEffect, useRef, useState } from "react";

const KEYSTROKE_SAMPLE_RATE = 0.5;

/** From a click to the page it leads to. */
export function startNavigationMeasure(to: "dashboard" | "presentation", data: MeasureData): void {
  startMeasure(`measure/navigate-to-${to}`, to === "dashboard" ? "dashboard-shown" : "slide-shown", { data });
}

/** Gives the read back. */
export function measureIdbGetAll<Records>(
  store: string,
  range: IDBKeyRange | undefined,
  read: Promise<Records>,
): Promise<Records> {
  const start = performance.now();
  return read.then((records) => {
    const data = { store, lowerBound: range?.lower, records: Array.isArray(records) ? records.length : undefined };
    reportMeasure({ name: "idb/get-all", duration: performance.now() - start, data });
    return records;
  });
}

/** Gives the editor's key-down handler. The mean time from a key to the changed `value` is reported at the end. */
export function useKeystrokeTiming(
  value: unknown,
  editorKind: TextEditorKind,
): (event: Pick<KeyboardEvent, "metaKey" | "ctrlKey">) => void {
  const [isSampled] = useState(() => isMeasuring() && Math.random() <= KEYSTROKE_SAMPLE_RATE);
  const pressedAt = useRef<number>(undefined);
  const durations = useRef<number[]>([]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a render for a new value is what ends a keystroke
  useEffect(() => {
    if (pressedAt.current !== undefined) durations.current.push(performance.now() - pressedAt.current);
    pressedAt.current = undefined;
  }, [value]);

  useEffect(
    () => () => {
      const all = durations.current.splice(0);
      if (all.length > 0)
        reportMeasure({ name: "measure/time-per-keystroke", mean: sum(all) / all.length, data: { editorKind } });
    },
    [editorKind],
  );

  return useCallback(
    ({ metaKey, ctrlKey }) => {
      if (isSampled && !metaKey && !ctrlKey) pressedAt.current = performance.now();
    },
    [isSampled],
  );
}
