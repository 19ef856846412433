// Feedback on suggestions is collected in presentations of its own, with a comment on each slide.
import { type Comment, typeCodes } from "api/objects";
import { entriesToObjects } from "app/documents/objects/core";
import { writeObjects } from "app/documents/objects/fx";
import { createDocument, type NewDocument } from "app/documents/opening";
import { typedUuid } from "lib/id";
import { type HeldResources, holdResources } from "lib/resource-proxy";
import type { DocumentId, EditorId, Transaction } from "model/types";

interface Feedback {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
  readonly comment: Comment;
}

/**
 * The order ties the comment to the slide: `before` makes its changes, the flush sends them, and a
 * flush that rejects ends the function before the comment is written.
 */
async function postComment(
  { documentId, editorId, comment }: Feedback,
  before?: (held: HeldResources) => void,
): Promise<void> {
  // A name of its own for each call. With a shared one, a call that ends would release what
  // another still holds.
  const owner = `mim-feedback-${crypto.randomUUID()}`;
  try {
    const held = await holdResources(owner, [
      { id: ["object-manager", "document", documentId], opts: { editorId } },
      { id: ["document-manager", documentId], opts: { editorId } },
    ]);
    before?.(held);
    await held.get(["document-manager", documentId]).flush();
    await writeObjects(
      ["document", documentId],
      entriesToObjects([["comment", typedUuid(typeCodes.comment), comment, { editorId }]]),
    );
  } finally {
    // An empty list releases both managers, also when opening, flushing or writing has failed.
    await holdResources(owner, []);
  }
}

/** Changes a document that is not open, and comments on it. */
export function openForFeedback(feedback: Feedback & { readonly transaction: Transaction }): Promise<void> {
  // `transact` is called before the flush, so the flush covers this transaction.
  return postComment(feedback, (held) =>
    held.get(["document-manager", feedback.documentId]).transact(feedback.transaction),
  );
}

export async function createFeedbackDocument(document: NewDocument, comment: Comment): Promise<void> {
  // `feedback` comes after the caller's meta and so wins over it.
  const { pushed } = await createDocument({ ...document, meta: { ...document.meta, feedback: true } });
  // The comment waits until the new document has been pushed. If that fails, the error goes to the
  // caller and nothing is commented.
  await pushed;
  await postComment({ ...document, comment });
}
