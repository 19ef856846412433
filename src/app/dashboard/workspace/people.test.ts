import "app/dashboard/workspace/list";
import "app/dashboard/workspace/people";
import "app/documents/objects/fx";
import type { ObjectMap, WorkspaceEditor, WorkspaceGuest } from "api/objects";
import { initialState } from "app/db";
import { initState } from "store/state";
import { readSub } from "store/subs";
import { expect, it } from "vitest";

it("a guest who has become a member counts once, and one who has left not at all", () => {
  const db = initialState();
  const member = { editorId: "petra", email: "petra@harbour.example", color: "#00748C" } as WorkspaceEditor;
  const objects: ObjectMap = {
    member: { data: member, meta: { type: "editor-record" } },
    // The backend sends deleted guests without their data.
    guest: { data: {} as WorkspaceGuest, meta: { type: "guest-record", deletedAt: 1 } },
  };
  initState({
    ...db,
    workspaces: { ...db.workspaces, currentId: "team" },
    objects: { workspace: { team: objects } },
  });
  expect(Object.keys(readSub("workspace/people"))).toEqual(["petra"]);
});
