/*
 * Merges the people present, the recorded participants and the workspace's people into one map by
 * editor id, from which the second subscription looks up a single person.
 */
import "app/dashboard/workspace/people";
import type { PresentUser } from "app/collaboration/presence/core";
import type { Person } from "app/collaboration/users/core";
import { objectsOfKind } from "app/documents/objects/core";
import { indexBy } from "lib/collections";
import type { EditorId } from "model/types";
import { regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    /** Those of the workspace, and who else takes or took part in the open document: a guest knows no others. */
    "users/known": [[], Readonly<Record<EditorId, Person>>];
  }
}

const toPerson = ({ editorId, displayName: name, picture, color }: PresentUser): Person => ({
  ...{ editorId, name, picture, color },
  retired: false,
});

regSub("users/known", ({ read, select }) => {
  const documentId = read("document/current-id") ?? "";
  const present = Object.values(select((db) => db.presence.documents[documentId]?.members) ?? {}).map(toPerson);
  const objects = read("objects/keyspace", ["document", documentId]);
  // The object's own `id` is dropped, because people are keyed by `editorId`.
  const participants = objectsOfKind(objects, "participant").map(({ id: _id, ...who }) => ({ ...who, retired: false }));
  // The workspace's entry is spread last, so it replaces the others for the same editor, including
  // their fixed `retired: false`.
  return { ...indexBy([...present, ...participants], ({ editorId }) => editorId), ...read("workspace/people") };
});

regSub("users/by-editor-id", ({ read }, editorId) => {
  const known = read("users/known");
  // The own-key check keeps an id such as "constructor" from returning something inherited.
  return Object.hasOwn(known, editorId) ? known[editorId] : undefined;
});
