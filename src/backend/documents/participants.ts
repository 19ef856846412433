/*
 * Keeps a copy of each writer's name, picture and color in the keyspace of the documents they have
 * written in. noteParticipant writes one copy, and refreshParticipant rewrites them all when the
 * person changes.
 */
import type { Participant } from "api/objects";
import type { Backend } from "backend/context";
import { derivedId } from "backend/objects/ids";
import { findObjectEverywhere, setObject } from "backend/objects/store";
import { displayName, getPerson, type Person } from "backend/people/people";
import { editorsOf } from "backend/workspaces/members";
import type { DocumentId, EditorId, UserId } from "model/types";

function participant(editorId: EditorId, person: Person): Participant {
  return { editorId, name: displayName(person), picture: person.picture, color: person.color };
}

/** Guests don't see the workspace's members, so a document itself knows who has written in it. */
export function noteParticipant(backend: Backend, documentId: DocumentId, editorId: EditorId, person: Person): void {
  setObject(
    backend,
    ["document", documentId],
    "participant",
    derivedId("participant", editorId),
    participant(editorId, person),
  );
}

export function refreshParticipant(backend: Backend, userId: UserId): void {
  const person = getPerson(backend, userId);
  for (const { editorId } of editorsOf(backend, userId)) {
    // The id is derived from the editor alone, so it is the same in each document and one search
    // finds all copies.
    for (const { keyspace, object } of findObjectEverywhere(backend, derivedId("participant", editorId))) {
      // A deleted copy stays deleted; writing it again would bring the participant back.
      if (object.meta.type === "participant" && object.meta.deletedAt === undefined) {
        noteParticipant(backend, keyspace[1], editorId, person);
      }
    }
  }
}
