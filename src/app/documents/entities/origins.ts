// A text is stored whole. What somebody changed in it shows only beside the text that they wrote over.
import type { EntityId, Op } from "model/types";

const MOST_REMEMBERED = 1000;
const TEXTS: readonly string[] = ["body", "notes"];

const origins = new Map<string, string>();
const keyOf = (id: EntityId, text: string) => `${id} ${text}`;

function remember(id: EntityId, text: unknown, origin: unknown): void {
  if (typeof text !== "string" || text === origin) return;
  const key = keyOf(id, text);
  origins.delete(key);
  origins.set(key, typeof origin === "string" ? origin : "");
  const [oldest] = origins.keys();
  if (origins.size > MOST_REMEMBERED && oldest !== undefined) origins.delete(oldest);
}

const rows = (cells: unknown): readonly unknown[][] =>
  Array.isArray(cells) ? cells.filter((row) => Array.isArray(row)) : [];

/** For the ops that other people have made. */
export function rememberOrigins(ops: readonly Op[]): void {
  for (const op of ops) {
    if (op.op !== "set") continue;
    if (TEXTS.includes(op.attribute)) remember(op.entity, op.value, op.oldValue);
    else if (op.attribute === "cells") {
      const before = rows(op.oldValue);
      for (const [row, cells] of rows(op.value).entries())
        for (const [column, cell] of cells.entries()) remember(op.entity, cell, before[row]?.[column]);
    }
  }
}

/** Told once: when the same text comes back later, it comes from somewhere else. */
export function takeOrigin(id: EntityId, text: string): string | undefined {
  const origin = origins.get(keyOf(id, text));
  origins.delete(keyOf(id, text));
  return origin;
}
