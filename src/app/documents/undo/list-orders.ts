// The orders in which slides, and what lies on one, have lain here: what undo brings back finds its place by them.
import type { AppState } from "app/state";
import { attributesOf } from "model/entities/apply";
import { isListAttribute } from "model/entities/lists";
import type { EntityId, Op, Transaction } from "model/types";

export type Order = readonly EntityId[];
/** By the entity that has the list. */
export type Orders = Readonly<Record<EntityId, Order>>;

const MOST_SEEN = 200;
/** The latest last. */
export const seen: Order[] = [];

function orderOf(
  { document }: Pick<AppState, "document">,
  { entity, attribute }: Pick<Op, "entity" | "attribute">,
): Order {
  const order = (attributesOf(document?.entities[entity])?.[attribute] ?? []) as Order;
  if (!seen.includes(order)) seen.push(order);
  if (seen.length > MOST_SEEN) seen.shift();
  return order;
}

export function rememberOrders(state: Pick<AppState, "document">, slideId: EntityId | undefined): void {
  orderOf(state, { entity: state.document?.id ?? "", attribute: "slides" });
  if (slideId) orderOf(state, { entity: slideId, attribute: "children" });
}

/** Those to which the transaction has led. */
export const newOrders = (state: AppState, { ops }: Transaction): Orders =>
  Object.fromEntries(ops.filter((op) => isListAttribute(op.attribute)).map((op) => [op.entity, orderOf(state, op)]));
