// The orders in which the slides have lain: one that undo brings back finds its place by them.
import type { AppState } from "app/state";
import { Draft } from "model/entities/apply";
import { invertOps } from "model/entities/inverse";
import { asList } from "model/entities/lists";
import type { EntityId, ListOp, Op, Transaction } from "model/types";

export type Order = readonly EntityId[];

/** Of all slides, before and after a step that changes it. */
export interface SlideOrders {
  readonly before: Order;
  readonly after: Order;
}

const MOST_SEEN = 200;
/** In which the slides have lain in this window, the latest last. */
export const seen: Order[] = [];

export function rememberSlideOrder(order: Order): void {
  if (order === seen.at(-1)) return;
  seen.push(order);
  if (seen.length > MOST_SEEN) seen.shift();
}

export const isOfSlides = (op: Op): op is ListOp => op.attribute === "slides";

/** `state`: after the transaction. */
export function slideOrdersOf({ document }: AppState, { ops }: Transaction): SlideOrders | undefined {
  const [first, ...others] = ops.filter(isOfSlides);
  if (!document || !first) return undefined;
  const draft = new Draft(document.entities);
  const after = asList(draft.valueFor(first));
  for (const op of invertOps([first, ...others])) draft.apply(op);
  const before = asList(draft.valueFor(first));
  rememberSlideOrder(before);
  return { before, after };
}
