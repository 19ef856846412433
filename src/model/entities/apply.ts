import { plainRecord, updateRecord } from "lib/collections/persistent-record";
import { isEqual } from "lib/equal";
import { AppError } from "lib/error";
import { type Edges, isSameRect } from "lib/geometry";
import { asList, insertIntoList } from "model/entities/lists";
import { mergedValue } from "model/entities/merge";
import type { DocumentValue, Entity, EntityId, EntityMap, Op, SetOp, Transaction } from "model/types";

/** What this version writes, and the highest that it reads. */
export const SCHEMA_VERSION = 2;

/** Between two ops an entity is any set of attributes. */
export type Attributes = Readonly<Record<string, unknown>>;

export function attributesOf(entity: Entity | undefined): Attributes | undefined {
  return entity as Attributes | undefined;
}

/** Nothing for an entity that has lost its last attribute. What it keeps beside all steps goes with it. */
function applyOp(entity: Attributes | undefined, op: Op): Attributes | undefined {
  switch (op.op) {
    case "set": {
      const value = mergedValue(entity?.[op.attribute], op);
      if (value !== undefined && value !== null) return { ...entity, [op.attribute]: value };
      const { [op.attribute]: _, ...rest } = entity ?? {};
      return Object.keys(rest).some((name) => name !== "ownRoom") ? rest : undefined;
    }
    case "insert-after":
    case "insert-before": {
      const list = insertIntoList(asList(entity?.[op.attribute]), op);
      return list === entity?.[op.attribute] ? entity : { ...entity, [op.attribute]: list };
    }
    case "delete-after":
    case "delete-before": {
      const list = asList(entity?.[op.attribute]);
      return list.includes(op.value) ? { ...entity, [op.attribute]: list.filter((id) => id !== op.value) } : entity;
    }
    default:
      return entity;
  }
}

/** Whether the attribute holds the same with both: a frame that has been reckoned there and back differs in its last digits. */
export function isSameValue({ attribute }: Pick<SetOp, "attribute">, one: unknown, other: unknown): boolean {
  return isEqual(one, other) || (attribute === "frame" && !!one && !!other && isSameRect(one as Edges, other as Edges));
}

/** The entities part of the way through a list of ops. */
export class Draft {
  private readonly changed = new Map<EntityId, Attributes | undefined>();

  constructor(private readonly base: EntityMap) {}

  entity(id: EntityId): Attributes | undefined {
    return this.changed.has(id) ? this.changed.get(id) : attributesOf(this.base[id]);
  }

  /** What the op's attribute holds now. */
  valueFor(op: Pick<Op, "entity" | "attribute">): unknown {
    return this.entity(op.entity)?.[op.attribute];
  }

  apply(op: Op): void {
    const before = this.entity(op.entity);
    const after = applyOp(before, op);
    if (after !== before) this.changed.set(op.entity, after);
  }

  result(): EntityMap {
    return updateRecord(this.base, this.changed as Map<EntityId, Entity | undefined>);
  }
}

function checkSchemaVersion({ schemaVersion }: Transaction): void {
  if (schemaVersion > SCHEMA_VERSION) {
    throw new AppError(`Expected schema-version less or equal to ${SCHEMA_VERSION} but got ${schemaVersion}`, {
      code: "unsupported-schema-version",
    });
  }
}

/** The one way documents change, in the editor, the managers and the backend. Throws for a schema version above 2. */
export function applyTransaction(document: DocumentValue, transaction: Transaction): DocumentValue {
  checkSchemaVersion(transaction);
  const draft = new Draft(document.entities);
  const stamps = new Map<EntityId, number>();
  for (const op of transaction.ops) {
    draft.apply(op);
    if (draft.entity(op.entity)) stamps.set(op.entity, transaction.createdAt);
  }
  return {
    ...document,
    entities: draft.result(),
    entityStamps: updateRecord(document.entityStamps ?? {}, stamps),
    schemaVersion: Math.max(document.schemaVersion ?? 0, transaction.schemaVersion ?? 0),
  };
}

export function applyTransactions(entities: EntityMap, transactions: readonly Transaction[]): EntityMap {
  const draft = new Draft(entities);
  for (const transaction of transactions) {
    checkSchemaVersion(transaction);
    for (const op of transaction.ops) draft.apply(op);
  }
  return draft.result();
}

/** For stores and messages that clone what they are given: applied documents share their parts, and can't be cloned. */
export function plainDocument(document: DocumentValue): DocumentValue {
  const { entities, entityStamps } = document;
  return {
    ...document,
    entities: plainRecord(entities),
    ...(entityStamps && { entityStamps: plainRecord(entityStamps) }),
  };
}
