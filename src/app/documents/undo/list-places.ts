// What undo brings back belongs between the slides, or the things on a slide, between which it was. Its op names only a
// few of these, and they may be elsewhere by now.
import { type Order, type Orders, seen } from "app/documents/undo/list-orders";
import type { TransactionEntry } from "app/documents/undo/types";
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import { invertOps, isDeletion, isInsertion } from "model/entities/inverse";
import { asList, getInsertTargets, insertIntoList, opKindForPosition } from "model/entities/lists";
import type { Entity, EntityId, EntityMap, ListOp, Op } from "model/types";

/** The one for what comes back: that of the time when the others lay as they do now, if there was any. */
function orderOfThen(list: Order, id: EntityId, order: Order, known: readonly Order[]): Order {
  const listed = new Set(list);
  const isOfThen = (one: Order) =>
    one.includes(id) &&
    isEqual(
      one.filter((other) => listed.has(other)),
      list,
    );
  return isOfThen(order) ? order : (known.findLast(isOfThen) ?? order);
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

const isOfList = (op: Op): op is ListOp => op.op !== "set";

/** Before the step, which has led to its `orders`. */
function formerOrders(entities: EntityMap, { ops, context: { orders = {} } }: TransactionEntry): Orders {
  const changes = invertOps(ops.filter(isOfList)) as readonly ListOp[];
  const then = Object.fromEntries(
    changes.map(({ entity, attribute }) => [
      entity,
      { ...entities[entity], [attribute]: orders[entity] ?? [] } as Entity,
    ]),
  );
  const draft = new Draft(then);
  for (const op of changes) draft.apply(op);
  return Object.fromEntries(changes.map((op) => [op.entity, asList(draft.valueFor(op))]));
}

/** The entry, knowing both orders: the ways back and forth name other neighbours than the step itself. */
export function withFormerOrders(entities: EntityMap, entry: TransactionEntry): TransactionEntry {
  if (entry.context.formerOrders) return entry;
  return { ...entry, context: { ...entry.context, formerOrders: formerOrders(entities, entry) } };
}

/** The ops, with places as in those orders. `after`: to which orders the step had led, if it is undone. */
export function inOrder(
  entities: EntityMap,
  ops: readonly Op[],
  orders: Orders = {},
  after: Orders = {},
): readonly Op[] {
  const draft = new Draft(entities);
  const taken = new Set(ops.filter(isOfList).flatMap((op) => (isDeletion(op) ? op.value : [])));
  const place = (op: ListOp) => {
    const [list, order] = [asList(draft.valueFor(op)), orders[op.entity]];
    // What is on a slide changes its layer, or its group, in steps of their own kind.
    if (!order || (taken.has(op.value) && op.attribute !== "slides")) return op;
    // Since a slide was moved, it has lain where it is to be taken from.
    const known = taken.has(op.value) ? seen.slice(0, Math.max(0, seen.indexOf(after[op.entity] ?? []))) : seen;
    return amongItsOwn(op, list, orderOfThen(list, op.value, order, known));
  };
  return ops.map((op) => {
    if (!isOfList(op)) return op;
    const placed = isInsertion(op) ? place(op) : op;
    draft.apply(placed);
    return placed;
  });
}
