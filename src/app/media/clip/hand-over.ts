import { savingClip } from "app/media/clip/changes";
import { holdResources } from "lib/resource-proxy";
import { slideIdsOf } from "model/entities/read";
import { buildTransaction, inputToOps } from "model/entities/transactions";
import type { ClipEntity, DocumentId, SlideId } from "model/types";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

/** Resolves when the document's manager has it, which sees to the rest, with or without a network. */
/** False: all its slides have been deleted. */
export async function handOverClip(
  clip: ClipEntity,
  documentId: DocumentId,
  slideIds: ReadonlySet<SlideId>,
): Promise<boolean> {
  const owner = `take-${clip.id}`;
  const id = ["document-manager", documentId] as const;
  try {
    const manager = (await holdResources(owner, [{ id, opts: { editorId: clip.editorId } }])).get(id);
    const { entities } = manager.document();
    const isShown = slideIdsOf(entities, documentId).some((id) => slideIds.has(id));
    // The window may have closed between the change and forgetting the take.
    if (entities[clip.id]) return isShown;
    const { document, sources } = getState();
    if (document?.id === documentId) {
      if (readSub("document/read-only")) throw new Error("The presentation may no longer be changed");
      dispatchSync(["clip/save-take", clip, slideIds]);
      return isShown;
    }
    const input = savingClip({ documentId, entities }, clip, slideIds, sources.newId);
    manager.transact(
      buildTransaction(sources, { documentId, entities, meta: input.meta, ops: inputToOps(entities, input) }),
    );
    return isShown;
  } finally {
    await holdResources(owner, []);
  }
}
