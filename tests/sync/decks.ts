/*
 * Makes a presentation at the backend in two pushes: first the dirent object that carries its
 * name, then its entities as one initial transaction. makeDeck keeps the ids in closures, so that
 * snapshot and delete act as the same editor on the same document. It also keeps the version that
 * the first push answered with, because delete hands it back with its own push.
 */
import { type Keyspace, typeCodes } from "api/objects";
import { documentDirent } from "app/dashboard/core";
import { deck, transactionOf } from "app/entities/fixtures";
import { entityToOps } from "app/entities/transactions";
import type { DocumentId, EditorId, EntityMap, Op } from "app/entities/types";
import { entriesToObjects } from "app/objects/core";
import { typedUuid } from "lib/id";
import { type Client, demoEditorId, demoWorkspaces } from "tests/support/backend";

export const { workspaceId } = demoWorkspaces.vesper;
export const workspace: Keyspace = ["workspace", workspaceId];

/**
 * Each call is a session of its own, with a new id, so its sequence starts at 1 again.
 */
export function pushOps(
  client: Client,
  editorId: EditorId,
  documentId: DocumentId,
  ops: readonly Op[],
  initial?: true,
) {
  const transaction = transactionOf(ops, { documentId, meta: { initial } });
  return client.call("/push-transaction", { editorId, sessionId: crypto.randomUUID(), sequence: 1, transaction });
}

/** A presentation of Mara's, made at the backend. */
export async function makeDeck(
  mara: Client,
  {
    keyspace = workspace,
    entities = (id) => deck(2, 2, id),
  }: { keyspace?: Keyspace; entities?: (id: DocumentId) => EntityMap } = {},
) {
  const [editorId, documentId, direntId] = [demoEditorId("mara"), crypto.randomUUID(), typedUuid(typeCodes.dirent)];
  const objects = entriesToObjects([["dirent", direntId, documentDirent({ documentId, name: "Night trains" })]]);
  const { version } = await mara.call("/push-objects", {
    editorId,
    keyspace,
    objects,
    version: -1,
    writerId: direntId,
  });
  await pushOps(mara, editorId, documentId, Object.values(entities(documentId)).flatMap(entityToOps), true);
  return {
    documentId,
    route: { name: "document", params: { workspaceId, documentId } } as const,
    snapshot: () => mara.call("/fetch-document-snapshot", { editorId, documentId }),
    async delete() {
      // Deleting is another push of the same dirent, now with deletedAt and without its name. The
      // entities of the document aren't touched here.
      const deleted = entriesToObjects([
        ["dirent", direntId, documentDirent({ documentId, name: "" }), { deletedAt: Date.now() }],
      ]);
      await mara.call("/push-objects", { editorId, keyspace, objects: deleted, version, writerId: direntId });
    },
  };
}
