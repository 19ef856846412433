// What lists and title bars know of templates, without the feature being loaded.
import type { Keyspace } from "api/objects";
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { regSub } from "store/subs";

regSub("templates/published", ({ select, read }, documentId) => {
  if (read("dashboard/document-entry", documentId)?.documentType !== "template") return undefined;
  const keyspace: Keyspace = ["workspace", read("workspace/current-id") ?? ""];
  const records = objectsOfKind(
    select((db) => keyspaceObjects(db, keyspace)),
    "template",
  );
  return records.find((record) => record.documentId === documentId);
});
