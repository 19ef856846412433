// Undo and redo in a chart whose figures or formats somebody else may have changed since.
import { groupBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { valueFormat } from "model/chart/format";
import { areShares, dataInNotation, notationOf } from "model/chart/notation";
import { attributesOf, isSameValue } from "model/entities/apply";
import { cleanMerge } from "model/entities/clean-merge";
import { mergedValue } from "model/entities/merge";
import { findEntity } from "model/entities/read";
import { isCells } from "model/table/follow";
import type { ChartBlock, EntityId, EntityMap, Op, SetOp } from "model/types";

type Formats = ChartBlock["formats"];

/** In which a step has read the figures of charts that it has changed. */
export type FormatsByChart = Readonly<Record<EntityId, Formats>>;

const isFigureOp = (op: Op): op is SetOp => op.op === "set" && (op.attribute === "data" || op.attribute === "formats");

const isOfShares = (formats: Formats) => valueFormat(formats).kind === "percentage";

/**
 * A figure says something else in another notation. Those of the step and those of now are each read in the one in which
 * they were typed, and written in the one that the chart will have. Nothing when they can't go together.
 */
function replayedFigures(chart: ChartBlock, own: readonly SetOp[], known: Formats): readonly SetOp[] | undefined {
  const [figures, formats] = ["data", "formats"].map((name) => own.find(({ attribute }) => attribute === name));
  const isLeft = (op: SetOp) => isSameValue(op, attributesOf(chart)?.[op.attribute], op.oldValue);
  if (figures && own.every(isLeft) && (formats || isEqual(known, chart.formats))) return own;

  const [from, to] = (formats ? [formats.oldValue, formats.value] : [known, known]) as readonly Formats[];
  const next = formats && isLeft(formats) ? to : chart.formats;
  const notation = notationOf(next);
  const written = (data: unknown, typedIn: Formats) =>
    dataInNotation({ data: data as ChartBlock["data"], formats: typedIn }, notation);
  const now = written(chart.data, chart.formats);
  const step = figures && { ...figures, oldValue: written(figures.oldValue, from), value: written(figures.value, to) };
  if (step && !cleanMerge(now, step)) return undefined;
  const data = (step ? mergedValue(now, step) : now) as ChartBlock["data"];

  // The chart has become one of shares with the last figure that was none.
  if (isOfShares(next) && !isOfShares(to) && areShares(chart.data) && !areShares(data)) return undefined;
  if ([from, to, chart.formats].every((one) => notationOf(one) === notation)) return own;
  const rewritten = { op: "set", entity: chart.id, attribute: "data", oldValue: chart.data, value: data } as const;
  return [rewritten, formats].filter((op) => op !== undefined && !isEqual(op.oldValue, op.value)) as readonly SetOp[];
}

/** The step as it suits the notations of now; nothing of it when figures and formats can't go together. */
export function withReplayedCharts(
  entities: EntityMap,
  step: readonly Op[],
  known: FormatsByChart = {},
): readonly Op[] {
  let ops = step;
  for (const [id, own] of groupBy(step.filter(isFigureOp), ({ entity }) => entity)) {
    const chart = findEntity(entities, id);
    const isKept = own.every((op) => op.attribute === "formats" || (isCells(op.oldValue) && isCells(op.value)));
    if (chart?.kind !== "block" || chart.type !== "chart" || !isKept) continue;
    const replayed = replayedFigures(chart, own, known[id]);
    if (!replayed) return [];
    ops = [...ops.filter((op) => !own.some((one) => one === op)), ...replayed];
  }
  return ops;
}
