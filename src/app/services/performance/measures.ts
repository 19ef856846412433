import { checkProps } from "app/services/specs/check-props";
import { entry } from "lib/config";
import { afterEvent, dispatch, type EventId } from "store/events";
import { getState } from "store/state";

export type MeasureName = `measure/${string}` | "idb/get-all";
export type MeasureData = Readonly<Record<string, unknown>>;

/** What views say when they show something for the first time. */
export type ViewMarker =
  | "slide-shown"
  | "dashboard-shown"
  | "popover-shown"
  | "tab-shown"
  | "speaker-view-shown"
  | "history-opened"
  | "history-loaded"
  | "history-shown"
  | "template-gallery-shown";

type Signal = EventId | ViewMarker;

/** ms */
export interface CompletedMeasure {
  readonly name: MeasureName;
  readonly duration?: number;
  readonly mean?: number;
  readonly fps?: number;
  readonly data?: MeasureData;
}

export interface MeasureOptions {
  /** With `trigger: "page-load"` the time counts from the page's start. */
  readonly data?: MeasureData;
  /** Asked when the measure ends. */
  readonly contextFn?: () => MeasureData;
  readonly sampleRate?: number;
}

interface PendingMeasure extends MeasureOptions {
  readonly start: number;
  readonly isEnd: (signal: Signal) => boolean;
}

const INITIAL_LOADS: readonly MeasureName[] = ["measure/dashboard-initial-load", "measure/presentation-initial-load"];
const pending = new Map<MeasureName, PendingMeasure>();
let reporting = false;

/** Nobody measures what nobody would receive. */
export function isMeasuring(): boolean {
  return entry("analytics_tracking") || entry("performance_marks");
}

/** Ends with an event, a marker or the first of either that the test accepts. Takes the place of one of its name. */
export function startMeasure(
  name: MeasureName,
  end: Signal | ((id: Signal) => boolean),
  options: MeasureOptions = {},
): void {
  void checkProps("measure", options);
  pending.delete(name);
  const isSampled = Math.random() <= (options.sampleRate ?? 1) || entry("performance_marks");
  if (!isMeasuring() || !isSampled) return;
  pending.set(name, {
    ...options,
    start: options.data?.trigger === "page-load" ? 0 : performance.now(),
    isEnd: typeof end === "function" ? end : (signal) => signal === end,
  });
}

/** Ends every measure that waits for the marker. */
export function endMeasures(signal: Signal): void {
  if (pending.size === 0) return;
  // A hidden window's timers are slowed down: its times would say nothing.
  if (document.hidden) pending.clear();
  for (const [name, { start, isEnd, data, contextFn }] of pending) {
    if (!isEnd(signal)) continue;
    pending.delete(name);
    const end = performance.now();
    performance.measure(name, { start, end });
    performance.clearMeasures(name);
    reportMeasure({ name, duration: end - start, data: { ...data, ...contextFn?.() } });
  }
}

function networkInfo(): MeasureData {
  const device = navigator as Navigator & { connection?: { effectiveType?: string }; deviceMemory?: number };
  const { connection, deviceMemory, hardwareConcurrency } = device;
  return { effectiveType: connection?.effectiveType, deviceMemory, hardwareConcurrency };
}

export function reportMeasure(measure: CompletedMeasure): void {
  if (!reporting) return;
  const isFresh = getState().session.freshSignIn && INITIAL_LOADS.includes(measure.name);
  const data = { ...measure.data, ...(isFresh && { freshEditorId: true }), ...networkInfo() };
  dispatch(["analytics/track-event", "performance/measure", { ...measure, version: 2, data }]);
}

export function installMeasureReporter(): void {
  if (reporting || !isMeasuring()) return;
  reporting = true;
  afterEvent(([id]) => endMeasures(id));
}
