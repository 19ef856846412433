/*
 * Turns the text of a backup file into a document's id, name and entities, or throws. The text is
 * parsed as EDN, then the outer shape is checked, then each entity by itself, and last the
 * document entity is looked up among them. Nothing is returned in part: one broken entity refuses
 * the whole file.
 */
import * as edn from "lib/codec/edn";
import { schema, uuid } from "lib/schema";
import { SCHEMA_VERSION } from "model/entities/core";
import { entitySchema } from "model/specs/entities";
import type { DocumentId, EntityMap } from "model/types";
import * as z from "zod/mini";

const backupSchema = schema(
  z.object({
    documentId: z.optional(uuid),
    title: z.optional(z.string()),
    schemaVersion: z.optional(z.int().check(z.lte(SCHEMA_VERSION, "Written by a newer version of Ostrel"))),
    entities: z.record(z.string(), z.unknown()),
  }),
  "backup",
);

function parseEdn(text: string, name: string): unknown {
  // Text that cannot be read and text that reads as nil end in the same message; the first keeps
  // its cause.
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

interface Backup {
  readonly documentId: DocumentId;
  readonly name: string;
  readonly entities: EntityMap;
}

/**
 * Letters and digits of any script stay, so "a?" and "a" both become "a" and count as the same
 * name.
 */
const withoutSigns = (name: string) => name.replace(/[^\p{L}\p{N}]/gu, "");

/** The file's, as somebody may have renamed it; with the signs of the title that no file's name may have. */
function nameOf(fileName: string, title = ""): string {
  const name = fileName.replace(/\.ostrel$/, "");
  return withoutSigns(name) === withoutSigns(title) ? title : name;
}

/** A file may be damaged or somebody else's work, so every entity is checked. */
export function readBackup(text: string, fileName: string): Backup {
  const backup = backupSchema.parse(parseEdn(text, fileName));
  const entities = Object.values(backup.entities).map((entity) => entitySchema.parse(entity));
  // Without a documentId the id is compared with itself, so the first entity of kind "document" is
  // taken. A documentId that names a slide finds nothing.
  const document = entities.find(({ kind, id }) => kind === "document" && id === (backup.documentId ?? id));
  if (!document) throw new Error(`${fileName} holds no document.`);
  return {
    documentId: document.id,
    name: nameOf(fileName, backup.title),
    entities: Object.fromEntries(entities.map((entity) => [entity.id, entity])),
  };
}
