/*
 * Checks who ends up in "workspace/people" by seeding a fresh store with one workspace's objects
 * and reading the subscription back. The imports without names run only for their side effects.
 */
import "app/dashboard/workspace/list";
import "app/dashboard/workspace/people";
import "app/documents/objects/fx";
import type { ObjectMap, WorkspaceEditor, WorkspaceGuest } from "api/objects";
import { initialState } from "app/db";
import { initState } from "store/state";
import { readSub } from "store/subs";
import { expect, it } from "vitest";

const color = "#00748C";

function peopleOf(team: ObjectMap) {
  const db = initialState();
  // "team" has to be both the current id and the key of the objects, because the subscription
  // reads the keyspace of the current workspace.
  initState({ ...db, workspaces: { ...db.workspaces, currentId: "team" }, objects: { workspace: { team } } });
  return readSub("workspace/people");
}

it("a guest who has become a member counts once, and one who has left not at all", () => {
  const member = { editorId: "petra", email: "petra@harbour.example", color } as WorkspaceEditor;
  const people = peopleOf({
    member: { data: member, meta: { type: "editor-record" } },
    // The backend sends deleted guests without their data.
    guest: { data: {} as WorkspaceGuest, meta: { type: "guest-record", deletedAt: 1 } },
  });
  // If the deleted guest got through, its empty data would add a person without an editorId.
  expect(Object.keys(people)).toEqual(["petra"]);
});

it("somebody who has deleted their account is still called something, beside what they did", () => {
  const data = { editorId: "jonas", email: "", color } as WorkspaceEditor;
  const { jonas } = peopleOf({ member: { data, meta: { type: "editor-record", deletedAt: 1 } } });
  expect(jonas).toMatchObject({ name: "Deleted account", retired: true });
});
