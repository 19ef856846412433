import * as edn from "lib/codec/edn";
import { schema, uuid } from "lib/schema";
import { SCHEMA_VERSION } from "model/entities/core";
import { entitySchema } from "model/specs/entities";
import type { DocumentId, EntityMap } from "model/types";
import * as z from "zod/mini";

const backupSchema = schema(
  z.object({
    documentId: z.optional(uuid),
    schemaVersion: z.optional(z.int().check(z.lte(SCHEMA_VERSION, "Written by a newer version of Ostrel"))),
    entities: z.record(z.string(), z.unknown()),
  }),
  "backup",
);

function parseEdn(text: string, name: string): unknown {
  const unreadable = (cause?: unknown) => new Error(`Could not parse edn from file ${name}`, { cause });
  let value: unknown;
  try {
    value = edn.read(text);
  } catch (error) {
    throw unreadable(error);
  }
  if (value === undefined) throw unreadable();
  return value;
}

/** A file may be damaged or somebody else's work, so every entity is checked. */
export function readBackup(text: string, name: string): { documentId: DocumentId; entities: EntityMap } {
  const backup = backupSchema.parse(parseEdn(text, name));
  const entities = Object.values(backup.entities).map((entity) => entitySchema.parse(entity));
  const document = entities.find(({ kind, id }) => kind === "document" && id === (backup.documentId ?? id));
  if (!document) throw new Error(`${name} holds no document.`);
  return { documentId: document.id, entities: Object.fromEntries(entities.map((entity) => [entity.id, entity])) };
}
