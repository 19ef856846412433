// A text is stored whole. What somebody changed in it shows only beside the text that they wrote over.
import { createEmitter } from "lib/async/emitter";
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

/** Writing changes one cell; where more differ, rows or columns have moved and say nothing of each other's texts. */
function rememberCell(id: EntityId, cells: unknown, before: unknown): void {
  if (!Array.isArray(cells) || !Array.isArray(before) || cells.length !== before.length) return;
  const [texts, origins] = [cells.flat(), before.flat()];
  const changed = texts.flatMap((text, index) => (text === origins[index] ? [] : index));
  const [index = -1] = changed;
  if (changed.length === 1) remember(id, texts[index], origins[index]);
}

const arrivals = createEmitter<{ text: [id: EntityId, text: string] }>();

/** Tells of every text that somebody else has stored, also of one that an own save covers at once. */
export function onForeignText(id: EntityId, listener: (text: string) => void): () => void {
  return arrivals.listen("text", (of, text) => of === id && listener(text));
}

/** For the ops that other people have made. */
export function rememberOrigins(ops: readonly Op[]): void {
  for (const op of ops) {
    if (op.op !== "set") continue;
    if (TEXTS.includes(op.attribute)) {
      remember(op.entity, op.value, op.oldValue);
      if (typeof op.value === "string") arrivals.trigger("text", op.entity, op.value);
    } else if (op.attribute === "cells") rememberCell(op.entity, op.value, op.oldValue);
  }
}

/** Told once: when the same text comes back later, it comes from somewhere else. */
export function takeOrigin(id: EntityId, text: string): string | undefined {
  const origin = origins.get(keyOf(id, text));
  origins.delete(keyOf(id, text));
  return origin;
}
