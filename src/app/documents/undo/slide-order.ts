// The orders in which the slides have lain here: one that undo brings back finds its place by them.
import type { AppState } from "app/state";
import type { EntityId, Transaction } from "model/types";

export type Order = readonly EntityId[];

const MOST_SEEN = 200;
/** The latest last. */
export const seen: Order[] = [];

export function rememberSlideOrder({ document }: Pick<AppState, "document">): Order | undefined {
  const root = document?.entities[document.id];
  if (root?.kind !== "document") return undefined;
  if (root.slides !== seen.at(-1)) seen.push(root.slides);
  if (seen.length > MOST_SEEN) seen.shift();
  return root.slides;
}

/** That which the transaction has led to, if it was changed. */
export const newSlideOrder = (state: AppState, { ops }: Transaction): Order | undefined =>
  ops.some(({ attribute }) => attribute === "slides") ? rememberSlideOrder(state) : undefined;
