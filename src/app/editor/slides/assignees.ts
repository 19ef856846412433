/*
 * Finds out which workspace members can't open the presentation and leaves them out of the people
 * offered for a slide. slides/check-assignees starts an effect that asks the server; its answer
 * comes back as slides/assignees-checked and is kept in the editor state as outOfReach. The
 * subscription slide/assignee-options reads that list together with the members. Until an answer
 * is there, nobody is left out.
 */
import { editorState, updateEditor } from "app/editor/db";
import { request } from "app/services/api-client";
import { logger } from "lib/logging";
import type { DocumentId, EditorId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { isRegistered, type Read, regSub } from "store/subs";

declare module "app/editor/db" {
  interface EditorState {
    /** Members who can't open the presentation, and would never hear of their slide. */
    readonly outOfReach?: readonly EditorId[];
  }
}

declare module "store/registry" {
  interface Events {
    /** Sent when people are about to be offered: who may open the presentation changes. */
    "slides/check-assignees": [];
    "slides/assignees-checked": [documentId: DocumentId, outOfReach: readonly EditorId[]];
  }

  interface Effects {
    "slides/find-out-of-reach": readonly [documentId: DocumentId, members: readonly EditorId[]];
  }
}

const log = logger("app/editor/slides");
/**
 * Members may not be registered as a subscription; the list is then empty and the options rest on
 * the current editor and the assignee.
 */
const membersOf = (read: Read) => (isRegistered("workspace/members") ? read("workspace/members") : []);

regEventFx("slides/check-assignees", ({ db, read }) => ({
  "slides/find-out-of-reach": db.document && [db.document.id, membersOf(read).map(({ editorId }) => editorId)],
}));

regFx("slides/find-out-of-reach", async ([documentId, candidates]) => {
  try {
    const { mentionable } = await request({ path: "/filter-mentionable", params: { documentId, candidates } });
    // The server names those who can be reached, and the state keeps the others.
    const outOfReach = candidates.filter((id) => !mentionable.includes(id));
    dispatch(["slides/assignees-checked", documentId, outOfReach]);
  } catch (error) {
    // A failed request sends no event, so an earlier outOfReach stays as it was.
    log.info("Who can open the presentation isn't known", error);
  }
});

// The answer may arrive after another document was opened, and is then dropped by comparing ids.
regEventDb("slides/assignees-checked", (db, documentId, outOfReach) =>
  db.document?.id === documentId ? updateEditor(db, { outOfReach }) : db,
);

regSub("slide/assignee-options", ({ read, select }, assignee) => {
  const outOfReach = select((db) => editorState(db)?.outOfReach);
  const members = membersOf(read).map(({ editorId }) => editorId);
  // The present assignee stays on offer even when out of reach, so that the current choice doesn't
  // vanish from the list.
  const reached = members.filter((editorId) => editorId === assignee || !outOfReach?.includes(editorId));
  // A guest is no member, and knows of none but those who have worked on the presentation.
  const ids = new Set([read("workspace/current-editor-id"), ...reached, assignee]);
  // The leading undefined is the choice of nobody. With current editor a, members a, b and c, c
  // out of reach and no assignee, the set holds a, b and undefined; the undefined is dropped here,
  // as is an editor for whom slide/assignee gives nothing.
  return [undefined, ...[...ids].flatMap((editorId) => (editorId && read("slide/assignee", editorId)) || [])];
});
