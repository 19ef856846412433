/*
 * Runs openForFeedback with object and document managers on a fake document backend and an
 * in-memory object store, once with the push accepted and once with it refused. The two openers
 * stand behind the resource proxy, so holding and releasing go the usual way. The outcome, what
 * reached the backends and the state of the entries are then compared.
 */
import { createDocumentManager } from "app/documents/manager/impl/crate";
import { addSlide, documentId, fakeBackend } from "app/documents/manager/impl/fixtures";
import { objectsOfKind } from "app/documents/objects/core";
import { createObjectManager } from "app/documents/objects/manager/impl/crate";
import { openForFeedback } from "app/documents/sync/fx";
import { createProxy, entries, type Openers } from "lib/resource-proxy";
import { html } from "model/entities/fixtures";
import { memoryConnector } from "sync/connector/memory";
import { manualStrategy, refusal, settle } from "tests/support/sync";
import { expect, test } from "vitest";

const keyspace = ["document", documentId] as const;
const comment = { documentId, editorId: "e", slideId: "s", message: html("<p>Better</p>"), createdAt: 1, updatedAt: 1 };

test.each([
  ["is accepted", undefined, 1],
  ["fails", refusal(409), 0],
])("feedback whose slide %s: no comment without its slide, and nothing held afterwards", async (_, failure, count) => {
  const [backend, objects] = [fakeBackend(), memoryConnector({ keyspace })];
  // A lasting rejection: a second attempt to push would fail too.
  if (failure) backend.connector.push.mockRejectedValue(failure);
  const openers: Partial<Openers> = {
    async "document-manager"(_id, { editorId }) {
      const manager = createDocumentManager({
        documentId,
        editorId,
        connector: backend.connector,
        strategy: manualStrategy(),
      });
      await manager.start();
      return manager;
    },
    async "object-manager"() {
      const manager = createObjectManager({ keyspace, connector: objects, strategy: manualStrategy() });
      manager.start();
      return manager;
    },
  };
  createProxy(openers as Openers);

  // Success gives undefined and a failure gives the error itself, so the outcome can be compared
  // with `failure` in both rows.
  const outcome = await openForFeedback({ documentId, editorId: "e", transaction: addSlide("s"), comment }).catch(
    (error) => error,
  );
  await settle();
  // Asks the connector and not the manager, so a comment counts only once it has been sent.
  const comments = objectsOfKind((await objects.pull(-1)).objects, "comment");
  // The log has one entry even when the push is refused: 1 - 1 gives 0, and an accepted push gives
  // 2 - 1 = 1.
  expect([outcome, backend.log.length - 1, comments.length]).toEqual([failure, count, count]);
  expect(entries.get().map(({ state }) => state)).toEqual(["closed", "closed"]);
});
