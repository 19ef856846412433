// Texts, tables, the data of charts and the styles of a theme are stored whole. Of two people who change one at once,
// the later would take the other's work away.
import { isEqual, isPlainObject } from "lib/equal";
import { mergeChartData, mergeSeriesNames } from "model/chart/merge";
import { mergeTexts } from "model/rich-html/merge";
import { mergeCells } from "model/table/merge";
import type { AttributeName, SetOp } from "model/types";

export type Write = Pick<SetOp, "attribute" | "oldValue" | "value">;

/** What stands under other keys is somebody else's. */
const KEYED: ReadonlySet<AttributeName> = new Set(["cellStyles", "sizes", "styles"]);
export const MERGED: ReadonlySet<AttributeName> = new Set([...KEYED, "body", "notes", "cells", "data", "seriesNames"]);

/** Half of one colour and half of another is none that anybody chose. */
const hasKeys = (value: unknown): value is Readonly<Record<string, unknown>> => isPlainObject(value) && !("r" in value);

export function mergeKeys(base: unknown, earlier: unknown, later: unknown): unknown {
  if (isEqual(earlier, base)) return later;
  if (isEqual(later, base)) return earlier;
  const [before = {}, one = {}, other = {}] = [base, earlier, later];
  if (!hasKeys(before) || !hasKeys(one) || !hasKeys(other)) return later;
  const merged = Object.keys({ ...one, ...other }).flatMap((key) => {
    const value = mergeKeys(before[key], one[key], other[key]);
    return value === undefined ? [] : [[key, value]];
  });
  return merged.length > 0 ? Object.fromEntries(merged) : undefined;
}

/** What the attribute holds after the op, which may have been made without knowing of `current`. */
export function mergedValue(current: unknown, { attribute, oldValue, value }: Write): unknown {
  if (KEYED.has(attribute)) return mergeKeys(oldValue, current, value);
  if (attribute === "cells") return mergeCells(oldValue, current, value, mergeTexts);
  if (attribute === "data") return mergeChartData(oldValue, current, value);
  if (attribute === "seriesNames") return mergeSeriesNames(oldValue, current, value);
  if (attribute !== "notes" && attribute !== "body") return value;
  // Notes, and the words in a shape, that are begun or deleted are no text on one side.
  const [base, written] = [oldValue ?? "", value ?? ""];
  if (current === base) return value;
  if (typeof base !== "string" || typeof current !== "string" || typeof written !== "string") return value;
  return mergeTexts(base, current, written);
}
