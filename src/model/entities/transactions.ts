import { isEqual } from "lib/equal";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { type Attributes, attributesOf, Draft, SCHEMA_VERSION } from "model/entities/apply";
import { asList, diffList, isListAttribute } from "model/entities/lists";
import { entitySchema } from "model/specs/entities";
import { transactionSchema } from "model/specs/transaction";
import type {
  AttributeName,
  DocumentId,
  Entity,
  EntityId,
  EntityMap,
  Op,
  SetOp,
  Sources,
  Transaction,
  TransactionInput,
  TransactionMeta,
} from "model/types";

const log = logger("model/entities/core");

/** Actions that change many entities in ways known to be safe. */
const UNCHECKED_ACTIONS = ["textFormatted", "textStyleUpdated", "textStyleReset", "uncheckedEdit"];

/** Without `op` it is a "set". */
type OpInput = Op | Omit<SetOp, "op">;

export function refuse(transaction: unknown, explain: string): never {
  log.error("Not a valid transaction", { transaction, explain });
  throw new AppError("Not a valid transaction", { transaction, explain });
}

/** Complete, or throws. */
export function validateTransaction(
  entities: EntityMap,
  transaction: Omit<Transaction, "ops"> & { readonly ops: readonly OpInput[] },
): Transaction {
  const draft = new Draft(entities);
  const ops = transaction.ops.map((input) => {
    const op = completeOp(input, draft);
    draft.apply(op);
    return op;
  });
  const meta = { ...transaction.meta, appVersion: transaction.meta?.appVersion || "unknown" };
  const complete = { ...transaction, ops, meta };
  const explain = transactionSchema.explain(complete);
  return explain === undefined ? complete : refuse(complete, explain);
}

function completeOp(input: OpInput, draft: Draft): Op {
  const op: Op = "op" in input ? input : { op: "set", ...input };
  if (op.op !== "set" || op.oldValue !== undefined) return op;
  const oldValue = draft.valueFor(op);
  return oldValue === undefined ? op : { ...op, oldValue };
}

/** For any document; old values come from `entities`. */
export function buildTransaction(
  sources: Sources,
  change: {
    readonly documentId: DocumentId;
    readonly ops: readonly OpInput[];
    readonly meta?: TransactionMeta;
    readonly entities?: EntityMap;
  },
): Transaction {
  const { documentId, ops, meta = {}, entities = {} } = change;
  return validateTransaction(entities, {
    documentId,
    ops,
    // The defaults come last, since the first key names the action.
    meta: { ...meta, appVersion: meta.appVersion ?? sources.appVersion, clientId: meta.clientId ?? sources.clientId },
    schemaVersion: SCHEMA_VERSION,
    createdAt: sources.now(),
  });
}

/** Ops that create the entity in an empty document. */
export function entityToOps(entity: Entity): readonly Op[] {
  return diffEntity(entity.id, undefined, entity);
}

/** The cells go along, since they tell which row or column is meant when others add some meanwhile. */
const setsByAddress = (from: Attributes, to: Attributes) =>
  !isEqual([from.sizes, from.cellStyles], [to.sizes, to.cellStyles]);

function diffEntity(id: EntityId, before: Entity | undefined, after: Entity | undefined): readonly Op[] {
  const from = attributesOf(before) ?? {};
  const to = attributesOf(after) ?? {};
  const attributes = new Set([...Object.keys(to), ...Object.keys(from)] as AttributeName[]);
  return [...attributes].flatMap((attribute): readonly Op[] => {
    const value = to[attribute];
    if (isEqual(from[attribute], value) && !(attribute === "cells" && before && setsByAddress(from, to))) return [];
    if (before && after && isListAttribute(attribute)) {
      return diffList({ entity: id, attribute }, asList(from[attribute]), asList(value));
    }
    return [{ op: "set", entity: id, attribute, ...(value !== undefined && { value }) }];
  });
}

/** An entity that this version didn't understand before the change may still be moved and changed. */
export function checkEntities(entities: EntityMap, input: TransactionInput): void {
  if (UNCHECKED_ACTIONS.includes(Object.keys(input.meta ?? {})[0] ?? "")) return;
  for (const entity of input.putEntities ?? []) {
    const explain = entitySchema.explain(entity);
    if (explain === undefined) continue;
    const before = entities[entity.id];
    if (!before?.kind || entitySchema.matches(before)) refuse(input, `${entity.id}: ${explain}`);
  }
}

export function inputToOps(entities: EntityMap, input: TransactionInput): readonly OpInput[] {
  return [
    ...(input.putEntities ?? []).flatMap((entity) => diffEntity(entity.id, entities[entity.id], entity)),
    ...(input.delete ?? []).flatMap((id) => diffEntity(id, entities[id], undefined)),
    ...(input.ops ?? []),
  ];
}
