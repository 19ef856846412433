// A slide that undo brings back, or puts back, belongs between those between which it was. Its op names only a few of
// these, and they may be elsewhere by now.
import type { AppState } from "app/state";
import { Draft } from "model/entities/apply";
import { invertOps, isInsertion } from "model/entities/inverse";
import { asList, getInsertTargets, insertIntoList, opKindForPosition } from "model/entities/lists";
import type { EntityId, EntityMap, ListOp, Op, Transaction } from "model/types";

type Order = readonly EntityId[];

/** Of all slides, before and after a step that changes it. */
export interface SlideOrders {
  readonly before: Order;
  readonly after: Order;
}

const isOfSlides = (op: Op): op is ListOp => op.attribute === "slides";

/** `state`: after the transaction. */
export function slideOrdersOf({ document }: AppState, { ops }: Transaction): SlideOrders | undefined {
  const [first, ...others] = ops.filter(isOfSlides);
  if (!document || !first) return undefined;
  const draft = new Draft(document.entities);
  const after = asList(draft.valueFor(first));
  for (const op of invertOps([first, ...others])) draft.apply(op);
  return { before: asList(draft.valueFor(first)), after };
}

/** For each place in the list, on how many more of the others' right side it is than on their wrong one. */
function fitsOf(list: Order, id: EntityId, order: Order): readonly number[] {
  const places = new Map(order.map((other, place) => [other, place]));
  const own = places.get(id) ?? 0;
  const fits = [0];
  for (const other of list) fits.push((fits.at(-1) ?? 0) + Math.sign(own - (places.get(other) ?? own)));
  return fits;
}

function amongItsOwn(op: ListOp, list: Order, order: Order): ListOp {
  const fits = fitsOf(list, op.value, order);
  const best = Math.max(...fits);
  if (fits[insertIntoList(list, op).indexOf(op.value)] === best) return op;
  const position = fits.indexOf(best);
  const kind = opKindForPosition("insert", position);
  return { ...op, op: kind, anchors: getInsertTargets(kind, list, position) };
}

/** The ops, with places for the slides as in that order. */
export function inSlideOrder(entities: EntityMap, ops: readonly Op[], order: Order): readonly Op[] {
  const draft = new Draft(entities);
  return ops.map((op) => {
    if (!isOfSlides(op)) return op;
    const placed = isInsertion(op) ? amongItsOwn(op, asList(draft.valueFor(op)), order) : op;
    draft.apply(placed);
    return placed;
  });
}
