// A slide that undo brings back, or puts back, belongs between those between which it was. Its op names only a few of
// these, and they may be elsewhere by now.
import { type Order, seen } from "app/documents/undo/slide-order";
import type { TransactionEntry } from "app/documents/undo/types";
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import { invertOps, isDeletion, isInsertion } from "model/entities/inverse";
import { asList, getInsertTargets, insertIntoList, opKindForPosition } from "model/entities/lists";
import type { EntityId, EntityMap, ListOp, Op } from "model/types";

/** The one for a slide that comes back: that of the time when the others lay as they do now, if there was any. */
function orderOfThen(list: Order, id: EntityId, order: Order): Order {
  const listed = new Set(list);
  const isOfThen = (one: Order) =>
    one.includes(id) &&
    isEqual(
      one.filter((other) => listed.has(other)),
      list,
    );
  return isOfThen(order) ? order : (seen.findLast(isOfThen) ?? order);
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

const isOfSlides = (op: Op): op is ListOp => op.attribute === "slides";

/** Before the step, which has led to `slideOrder`. */
function formerOrder(entities: EntityMap, { ops, documentId, context: { slideOrder } }: TransactionEntry): Order {
  const root = entities[documentId];
  const draft = new Draft(root?.kind === "document" ? { [documentId]: { ...root, slides: slideOrder ?? [] } } : {});
  for (const op of invertOps(ops.filter(isOfSlides))) draft.apply(op);
  return asList(draft.valueFor({ entity: documentId, attribute: "slides" }));
}

/** The entry, knowing both orders: the ways back and forth name other neighbours than the step itself. */
export function withFormerOrder(entities: EntityMap, entry: TransactionEntry): TransactionEntry {
  const { slideOrder, formerOrder: known } = entry.context;
  if (!slideOrder || known) return entry;
  return { ...entry, context: { ...entry.context, formerOrder: formerOrder(entities, entry) } };
}

/** The ops, with places for the slides as in that order. */
export function inSlideOrder(entities: EntityMap, ops: readonly Op[], order: Order): readonly Op[] {
  const draft = new Draft(entities);
  const taken = new Set(ops.filter(isOfSlides).flatMap((op) => (isDeletion(op) ? op.value : [])));
  const place = (op: ListOp) => {
    const list = asList(draft.valueFor(op));
    return amongItsOwn(op, list, taken.has(op.value) ? order : orderOfThen(list, op.value, order));
  };
  return ops.map((op) => {
    if (!isOfSlides(op)) return op;
    const placed = isInsertion(op) ? place(op) : op;
    draft.apply(placed);
    return placed;
  });
}
