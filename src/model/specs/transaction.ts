/*
 * Checks a transaction before its ops are used. `op` picks the schema: "set" carries a value for
 * an attribute, the others a single id for one of three lists. One bad op fails the whole
 * transaction.
 */
import { isPlainObject } from "lib/equal";
import { type Schema, schema, textOf, uuid } from "lib/schema";
import { isListAttribute } from "model/entities/lists";
import { ids, number } from "model/specs/values";
import type { AttributeName, Transaction, TransactionMeta } from "model/types";
import * as z from "zod/mini";

/** Readers look things up by these. */
const NAMING_ATTRIBUTES = ["kind", "theme", "backgroundImage", "assignee"];

/** Values are other people's input for every reader; only those that hold the document together are checked here. */
function fitsStructure(op: { entity: string; attribute: string; value?: unknown }): boolean {
  // Must come first: no value, or null, passes for every attribute.
  if (op.value === undefined || op.value === null) return true;
  // An entity can't be given the id of another.
  if (op.attribute === "id") return op.value === op.entity;
  if (NAMING_ATTRIBUTES.includes(op.attribute)) return typeof op.value === "string";
  // One entry that isn't a uuid fails the list. Other attributes pass with anything, even a text
  // as `fontSize`.
  return !isListAttribute(op.attribute) || ids.safeParse(op.value).success;
}

const setOp = z
  .object({
    op: z.literal("set"),
    entity: uuid,
    attribute: textOf<AttributeName>(),
    value: z.optional(z.unknown()),
    oldValue: z.optional(z.unknown()),
  })
  .check(z.refine(fitsStructure, "The value doesn't fit its attribute"));

const listOp = z.object({
  op: z.enum(["insert-after", "insert-before", "delete-after", "delete-before"]),
  entity: uuid,
  attribute: z.enum(["slides", "children", "clips"]),
  value: uuid,
  anchors: z.optional(ids),
});

/**
 * Of `meta` only the outside is checked; its type is merely asserted.
 */
export const transactionType = z.object({
  documentId: uuid,
  ops: z.array(z.discriminatedUnion("op", [setOp, listOp])),
  meta: z.custom<TransactionMeta>(isPlainObject, "Invalid input: expected object"),
  schemaVersion: z.int(),
  createdAt: number,
});

export const transactionSchema: Schema<Transaction> = schema(transactionType, "transaction");
