// Texts and tables are stored whole. Of two people who write in one at once, the later would take the other's words away.
import { isEqual } from "lib/equal";
import { mergeTexts } from "model/rich-html/merge";
import { mergeCells } from "model/table/follow";
import type { SetOp } from "model/types";

type Write = Pick<SetOp, "attribute" | "oldValue" | "value">;

/** What the attribute holds after the op, which may have been made without knowing of `current`. */
export function mergedValue(current: unknown, { attribute, oldValue, value }: Write): unknown {
  if (attribute === "cells") return mergeCells(oldValue, current, value);
  // Notes that are begun or deleted are no text on one side.
  const [base, written] = attribute === "notes" ? [oldValue ?? "", value ?? ""] : [oldValue, value];
  const isText = attribute === "notes" || attribute === "body";
  if (!isText || current === base) return value;
  if (typeof base !== "string" || typeof current !== "string" || typeof written !== "string") return value;
  return mergeTexts(base, current, written);
}

/** Whether the op takes nothing from what has been written since: it could be taken back. */
export function mergesCleanly(current: unknown, { attribute, oldValue, value }: Write): boolean {
  const merged = mergedValue(current, { attribute, oldValue, value });
  if (attribute !== "cells" && typeof current === "string" && merged === value) return true;
  return isEqual(mergedValue(merged, { attribute, oldValue: value, value: oldValue }), current);
}
