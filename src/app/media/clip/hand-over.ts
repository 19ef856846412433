import { savingClip } from "app/media/clip/changes";
import { holdResources } from "lib/resource-proxy";
import { buildTransaction, inputToOps } from "model/entities/transactions";
import type { ClipEntity, DocumentId, SlideId } from "model/types";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

/** Resolves when the document's manager has it, which sees to the rest, with or without a network. */
export async function handOverClip(clip: ClipEntity, documentId: DocumentId, slideIds: ReadonlySet<SlideId>) {
  const owner = `take-${clip.id}`;
  const id = ["document-manager", documentId] as const;
  try {
    const manager = (await holdResources(owner, [{ id, opts: { editorId: clip.editorId } }])).get(id);
    const { entities } = manager.document();
    // The window may have closed between the change and forgetting the take.
    if (entities[clip.id]) return;
    const { document, sources } = getState();
    if (document?.id === documentId) {
      if (readSub("document/read-only")) throw new Error("The presentation may no longer be changed");
      return dispatchSync(["clip/save-take", clip, slideIds]);
    }
    const input = savingClip({ documentId, entities }, clip, slideIds, sources.newId);
    manager.transact(
      buildTransaction(sources, { documentId, entities, meta: input.meta, ops: inputToOps(entities, input) }),
    );
  } finally {
    await holdResources(owner, []);
  }
}
