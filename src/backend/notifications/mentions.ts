/*
 * Answers which of the given editors could be mentioned in a comment on a document, for a caller
 * who may comment there themselves.
 */
import { may, openDocument } from "backend/documents/rights";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { forbidden } from "backend/refusal";
import { findEditor } from "backend/workspaces/members";
import { z } from "zod";

export const filterMentionable = endpoint({
  path: "/filter-mentionable",
  params: z.object({ documentId: uuid, candidates: z.array(uuid).max(10_000) }),
  handle(backend, { documentId, candidates }, { person }) {
    const { document, access } = openDocument(backend, documentId, person.userId);
    if (!access.permissions.has("document:comment")) throw forbidden("You may not comment on this presentation.");
    // Ids without an editor are dropped silently, like editors who may not comment; the rest keep
    // their order.
    const mentionable = candidates.filter((editorId) => {
      const editor = findEditor(backend, editorId);
      return editor && may(backend, document, editor.userId, "document:comment");
    });
    return { mentionable };
  },
});
