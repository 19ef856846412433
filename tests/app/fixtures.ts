import type { Keyspace, KeyspaceObject } from "api/objects";
import { buildTransaction, entityToOps, makeSlide } from "app/entities/core";
import type { EditorId, Entity } from "app/entities/types";
import type { Client } from "tests/support/backend";

/** A member, as the backend knows them in one workspace. */
export interface Member {
  readonly client: Client;
  readonly editorId: EditorId;
}

const newId = () => crypto.randomUUID();

/** Gives the new object's id. */
export async function putObject(
  { client, editorId }: Member,
  keyspace: Keyspace,
  object: KeyspaceObject,
): Promise<string> {
  const id = newId();
  await client.call("/push-objects", { editorId, keyspace, objects: { [id]: object }, version: -1, writerId: newId() });
  return id;
}

export function makeFolder(member: Member, keyspace: Keyspace): Promise<string> {
  return putObject(member, keyspace, { meta: { type: "dirent" }, data: { entryType: "folder", name: "Folder" } });
}

/** Of three empty slides, the last one skipped. */
export async function makeDeck(member: Member, keyspace: Keyspace, parent?: string) {
  const [documentId, firstSlide, secondSlide, skippedSlide] = [newId(), newId(), newId(), newId()];
  const data = { entryType: "document", documentId, name: "Deck", parent } as const;
  await putObject(member, keyspace, { meta: { type: "dirent" }, data });
  const entities: readonly Entity[] = [
    { id: documentId, kind: "document", slides: [firstSlide, secondSlide, skippedSlide] },
    makeSlide({ id: firstSlide }),
    makeSlide({ id: secondSlide }),
    makeSlide({ id: skippedSlide, visibility: "hidden" }),
  ];
  const sources = { now: Date.now, newId, clientId: newId(), appVersion: "test" };
  const transaction = buildTransaction(sources, {
    documentId,
    ops: entities.flatMap(entityToOps),
    meta: { initial: true },
  });
  await member.client.call("/push-transaction", {
    editorId: member.editorId,
    sessionId: newId(),
    sequence: 1,
    transaction,
  });
  return { documentId, firstSlide, secondSlide, skippedSlide };
}

export type Deck = Awaited<ReturnType<typeof makeDeck>>;
