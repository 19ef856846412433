/*
 * Works out the next state of a crate's maps from a list of changes, leaving the maps it was given
 * as they were. Each structure that is named gets one working copy, takes its ops in list order,
 * and is then put into the order of its kind. The same arranging serves structures freshly loaded
 * from a persister.
 */
import type { CrateKind, CrateOp, Structures } from "lib/storage/crate/types";

type Entry = readonly [key: unknown, value: unknown];

/** Keys of a sorted map are all numbers or all texts. */
const byKey = ([a]: Entry, [b]: Entry) => ((a as number) < (b as number) ? -1 : 1);

/** The structure as its kind keeps it. */
export function arrange(kind: CrateKind | undefined, structure: ReadonlyMap<unknown, unknown>) {
  if (kind === "map") return structure;
  // A map iterates in insertion order, so it has to be rebuilt: setting 2 in a map of 1 and 3
  // gives 1, 3, 2 until this makes it 1, 2, 3.
  if (kind === "sorted-map") return new Map([...structure].sort(byKey));
  throw new Error(`Unknown kind of data structure: ${kind}`);
}

function applyOp(structure: Map<unknown, unknown>, op: CrateOp): void {
  // Read before the branches, because in the last one the type of `op` has narrowed to never.
  const opType: string = op.opType;
  if (op.opType === "assoc") structure.set(op.k, op.v);
  else if (op.opType === "dissoc") structure.delete(op.k);
  else if (op.opType === "empty") structure.clear();
  else throw new Error(`No matching clause: ${opType}`);
}

/** Structures that no op names keep their identity. */
export function applyOps(
  data: Structures,
  kinds: Readonly<Record<string, CrateKind>>,
  ops: readonly CrateOp[],
): Structures {
  const changed = new Map<string, Map<unknown, unknown>>();
  for (const op of ops) {
    // Later ops on the same id go on with the first one's copy, so a dissoc sees the assoc before
    // it.
    const structure = changed.get(op.id) ?? new Map(data[op.id]);
    changed.set(op.id, structure);
    applyOp(structure, op);
  }
  // An id without a kind throws here, before the caller has set anything, so a list of ops counts
  // whole or not at all.
  return { ...data, ...Object.fromEntries([...changed].map(([id, structure]) => [id, arrange(kinds[id], structure)])) };
}
