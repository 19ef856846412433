// @vitest-environment happy-dom
import type { WorkspaceEditor } from "api/objects";
import { type ShareFolderContentProps, ShareFolderPanel } from "components/sharing/folder/panel";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";
import { settle, show, startStore } from "tests/support/frame";
import { expect, test } from "vitest";

/**
 * The name doubles as the id, so the expected events below can be read without a lookup.
 */
const person = (name: string) =>
  ({ editorId: name, name, email: `${name}@vesper.example`, color: "" }) as WorkspaceEditor;
const [anna, bram, berta, carl] = [person("anna"), person("bram"), person("berta"), person("carl")];

/**
 * Starts a store with fixed people and mounts the panel with a content view that draws nothing and
 * only records its props. The tests then act by calling those props.
 */
async function open(self: string) {
  const events = startStore();
  // Handlers without effects: the events are recorded and nothing further happens.
  for (const id of ["shared-folder/invite-members", "shared-folder/set-member-privilege"] as const)
    regEventFx(id, () => undefined);
  regSub("workspace/members", () => [anna, berta, bram, carl]);
  // Anna has no privilege and is therefore the owner; Carl may edit. The argument only decides
  // which of them is the current user.
  regSub("shared-folder/members", ({ select }) => {
    select((db) => db);
    return [
      { ...anna, self: self === "anna" },
      { ...carl, self: self === "carl", privilege: "edit" },
    ];
  });
  const seen: ShareFolderContentProps[] = [];
  await show(<ShareFolderPanel folderId="f" folderName="Plans" content={(props) => void seen.push(props)} />);
  // Reads the props of the latest render on each call. Callbacks kept from an earlier render would
  // still see the old query and invitees.
  return { events, panel: () => seen.at(-1) as ShareFolderContentProps };
}

test("people are chosen from those who aren't in yet, and invited together", async () => {
  const { events, panel } = await open("anna");
  // Matches Bram; adding him must then clear the query.
  await settle(() => panel().onQueryChange("bra"));
  await settle(() => panel().onAdd(bram));
  // Of the four people Anna and Carl are members and Bram is chosen, which leaves Berta.
  expect(panel()).toMatchObject({ query: "", suggestions: [berta] });
  await settle(() => panel().onAdd(berta));
  await settle(() => panel().onPrivilegeChange("view"));
  await settle(() => panel().onInvite());
  expect(events).toEqual([
    ["shared-folder/invite-members", { folderId: "f", memberIds: ["bram", "berta"], privilege: "view" }],
  ]);
  // Sending empties the choice.
  expect(panel().invitees).toEqual([]);
});

// Anna owns the folder, so her change yields one event; Carl has a privilege himself, so his is
// dropped.
test.each([
  ["anna", 1],
  ["carl", 0],
])("%s changes a privilege %i times", async (self, count) => {
  const { events, panel } = await open(self);
  await settle(() => panel().onMemberChange("carl", "view"));
  expect(events).toHaveLength(count);
});
