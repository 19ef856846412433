/*
 * Commands that act on one presentation by its id. `documentCommand` looks up the row and runs the
 * action within one database transaction, so a refusal thrown on the way undoes what was written
 * before it. The text that an action returns is the command's answer.
 */
import type { Backend } from "backend/context";
import { type DocumentRow, direntOf, findDocument, updateDocument } from "backend/documents/documents";
import { restoreDocument } from "backend/documents/lifecycle";
import type { Command } from "backend/feature";
import { tell } from "backend/happenings";
import { getPerson } from "backend/people/people";
import { notFound } from "backend/refusal";
import { findEditor } from "backend/workspaces/members";
import { findWorkspace } from "backend/workspaces/workspaces";

function documentCommand(
  name: string,
  description: string,
  run: (backend: Backend, document: DocumentRow) => string,
): Command {
  return {
    name,
    argument: "ID",
    description,
    run: (backend, id) =>
      backend.db.transaction(() => {
        // Ids are looked up in lower case, while the refusal repeats what was typed. Deleted rows
        // are found too, so each command checks `deletedAt` for itself.
        const document = findDocument(backend, id.toLowerCase());
        if (!document) throw notFound(`There is no presentation with the id ${id}.`);
        return run(backend, document);
      }),
  };
}

export function markUnsafe(backend: Backend, document: DocumentRow): void {
  // The key with `undefined` is written as NULL, which ends a pending request for review.
  const changes = { unsafeAt: Date.now(), reviewRequestedAt: undefined };
  tell(backend, "document-changed", { document: updateDocument(backend, document, changes) });
}

export const documentCommands = [
  documentCommand("mark-unsafe", "Shows viewers a warning in place of a presentation", (backend, document) => {
    if (document.deletedAt !== undefined) throw notFound("This presentation has been deleted.");
    markUnsafe(backend, document);
    return `"${direntOf(backend, document).name}" is marked unsafe.`;
  }),
  documentCommand("restore", "Brings back a presentation deleted in the last 30 days", (backend, document) => {
    // A presentation that is still there is no error: the command says so and changes nothing.
    if (document.deletedAt === undefined) return `"${direntOf(backend, document).name}" is not deleted.`;
    if (document.seqId === 0) throw notFound("Nothing is left of this presentation: its data are kept for 30 days.");
    if (!findWorkspace(backend, document.workspaceId))
      throw notFound("This presentation's workspace has been deleted.");
    // `spaceId` is an editor id only in a private space. For a presentation in the workspace it is
    // the workspace's id, and without an owner this check is passed over.
    const owner = findEditor(backend, document.spaceId);
    if (owner && getPerson(backend, owner.userId).deletedAt !== undefined) {
      throw notFound("This presentation lay in the private space of an account that has been deleted.");
    }
    restoreDocument(backend, document);
    return `"${direntOf(backend, document).name}" is back.`;
  }),
];
