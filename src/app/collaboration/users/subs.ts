import "app/dashboard/workspace/people";
import type { Person } from "app/collaboration/users/core";
import { objectsOfKind } from "app/documents/objects/core";
import { indexBy } from "lib/collections";
import type { EditorId } from "model/types";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    /** Those of the workspace, and who else took part in the open document: a guest knows no others. */
    "users/known": [[], Readonly<Record<EditorId, Person>>];
  }
}

regSub("users/known", ({ read }) => {
  const objects = read("objects/keyspace", ["document", read("document/current-id") ?? ""]);
  const participants = objectsOfKind(objects, "participant").map(({ id: _id, ...who }) => ({ ...who, retired: false }));
  return { ...indexBy(participants, ({ editorId }) => editorId), ...read("workspace/people") };
});

regSub("users/by-editor-id", ({ read }, editorId) => {
  const known = read("users/known");
  return Object.hasOwn(known, editorId) ? known[editorId] : undefined;
});
