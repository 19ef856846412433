/*
 * Lists what this person can take out of the trash, latest first, and explains for a single
 * document how it got there. The explanation looks at the document and the folders above it, and
 * uses the list to find which of them can be restored.
 */
import { catalogueOf } from "app/dashboard/catalogue";
import { splitLeadingEmoji } from "app/dashboard/folder-name";
import { canTakeEntry } from "app/dashboard/trash/core";
import { direntAt, foldersAbove } from "app/documents/keyspaces/core";
import { keyspaceObjects } from "app/documents/objects/core";
import { regSub } from "store/subs";

regSub("dashboard/trash-entries", ({ select }) => {
  const workspaces = select((db) => db.workspaces);
  return select(catalogueOf)
    .trash.filter((entry) => entry.entryType === "folder" || canTakeEntry({ workspaces }, entry))
    .sort((a, b) => b.trashedAt - a.trashedAt);
});

regSub("dashboard/trashed-document", ({ select, read }, documentId) => {
  const { entries, trashedEntries } = select(catalogueOf);
  const entry = trashedEntries.get(documentId);
  if (!entry || entries.has(documentId)) return undefined;
  const objects = select((db) => keyspaceObjects(db, entry.keyspace));
  const path = [entry.id, ...foldersAbove(objects, entry.id)];
  // The document comes first in the path, so its own trash mark wins over a folder's, and folder
  // then stays undefined.
  const trashed = path.map((id) => direntAt(objects, id)).find((dirent) => dirent?.trashedAt !== undefined);
  const restorable = new Set(read("dashboard/trash-entries").map(({ id }) => id));
  return {
    folder: trashed?.entryType === "folder" ? splitLeadingEmoji(trashed.name).displayName : undefined,
    trashedBy: trashed?.trashedBy,
    restorable: path.find((id) => restorable.has(id)),
  };
});
