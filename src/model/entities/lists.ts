// Lists of ids change by ops that name their neighbours, so that changes made at the same time all find their place.
import { isEqual } from "lib/equal";
import type { EntityId, ListAttribute, ListOp } from "model/types";

const MAX_ANCHORS = 5;

export const listAttributes: readonly ListAttribute[] = ["slides", "children", "clips"];

export function isListAttribute(attribute: string): attribute is ListAttribute {
  return (listAttributes as readonly string[]).includes(attribute);
}

/** A missing list counts as empty. */
export function asList(value: unknown): readonly EntityId[] {
  return Array.isArray(value) ? value : [];
}

function sideOf(op: ListOp["op"]): "after" | "before" {
  if (op === "insert-after" || op === "delete-after") return "after";
  if (op === "insert-before" || op === "delete-before") return "before";
  throw new Error(`No matching clause: ${op}`);
}

/** Anchors of a list op at this position; a deletion's in the list without the element. */
export function getInsertTargets(op: ListOp["op"], list: readonly EntityId[], position: number): readonly EntityId[] {
  return sideOf(op) === "after"
    ? list.slice(Math.max(0, position - MAX_ANCHORS), position).reverse()
    : list.slice(position, position + MAX_ANCHORS);
}

/** The first place has no predecessor to hold on to. */
export function opKindForPosition(action: "insert" | "delete", position: number): ListOp["op"] {
  return `${action}-${position === 0 ? "before" : "after"}`;
}

/** An element that is there already stays where it is. */
export function insertIntoList(list: readonly EntityId[], { op, value, anchors }: ListOp): readonly EntityId[] {
  if (list.includes(value)) return list;
  return list.toSpliced(insertionIndex(list, sideOf(op) === "after", anchors), 0, value);
}

function insertionIndex(list: readonly EntityId[], after: boolean, anchors: ListOp["anchors"]): number {
  // No neighbour on that side: the element stood at that end of the list.
  if (anchors?.length === 0) return after ? 0 : list.length;
  const anchor = anchors?.find((id) => list.includes(id));
  if (anchor === undefined) return after ? list.length : 0;
  return list.indexOf(anchor) + (after ? 1 : 0);
}

/**
 * Ops that turn one list into the other and touch as few elements as they can. `moved`: those that somebody has moved
 * among the others, which may be deleted or moved by somebody else at the same time.
 */
export function diffList(
  place: Pick<ListOp, "entity" | "attribute">,
  from: readonly EntityId[],
  to: readonly EntityId[],
  moved: readonly EntityId[] = [],
): readonly ListOp[] {
  if (isEqual(from, to)) return [];
  const staying = longestCommonRun(
    from,
    to.filter((id) => !moved.includes(id)),
  );
  const list = [...from];
  const ops: ListOp[] = [];
  function addOp(action: "insert" | "delete", value: EntityId, position: number): void {
    const op = opKindForPosition(action, position);
    ops.push({ op, ...place, value, anchors: getInsertTargets(op, list, position) });
  }
  for (const [position, id] of [...from.entries()].reverse()) {
    if (staying.has(id)) continue;
    list.splice(position, 1);
    addOp("delete", id, position);
  }
  for (const [position, id] of to.entries()) {
    if (staying.has(id)) continue;
    addOp("insert", id, position);
    list.splice(position, 0, id);
  }
  return ops;
}

interface Run {
  readonly id: EntityId;
  readonly position: number;
  readonly previous?: Run;
}

/** The most elements that stand in the same order in both lists. */
function longestCommonRun(from: readonly EntityId[], to: readonly EntityId[]): ReadonlySet<EntityId> {
  const positions = new Map(from.map((id, position) => [id, position]));
  const bestOfLength: Run[] = [];
  for (const id of to) {
    const position = positions.get(id);
    if (position === undefined) continue;
    const length = bestOfLength.findLastIndex((run) => run.position < position) + 1;
    bestOfLength[length] = { id, position, previous: bestOfLength[length - 1] };
  }
  const ids = new Set<EntityId>();
  for (let run = bestOfLength.at(-1); run; run = run.previous) ids.add(run.id);
  return ids;
}
