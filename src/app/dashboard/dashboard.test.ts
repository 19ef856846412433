// @vitest-environment happy-dom
import type { Dirent, FolderShare, ObjectMap } from "api/objects";
import { catalogueOf } from "app/dashboard/catalogue";
import type { DragItem, DropTarget } from "app/dashboard/core";
import { splitLeadingEmoji } from "app/dashboard/folder-name";
import { folderActions } from "app/dashboard/folders/core";
import { dropEvent } from "app/dashboard/moves/core";
import { sortPresentations } from "app/dashboard/subs";
import { initialState } from "app/db";
import { entriesToObjects, type ObjectEntry } from "app/documents/objects/core";
import type { AppState } from "app/state";
import { setConfig } from "lib/config";
import { expect, test } from "vitest";

/**
 * The id serves as the name too, so the tables below can speak of folders by one word.
 */
const folder = (id: string, more?: Partial<Dirent>) => ["dirent", id, { entryType: "folder", name: id, ...more }];
/**
 * The entry's own id differs from the document's: the catalogue keys folders by entry id but
 * documents by `documentId`, and the tests look for the latter.
 */
const deck = (id: string, more?: Partial<Dirent>) => [
  "dirent",
  `dirent-${id}`,
  { entryType: "document", documentId: id, name: id, ...more },
];
const share = (itemId: string, ownerId: string, memberId: string, privilege: FolderShare["privilege"]) => [
  "share-info",
  `share-${itemId}`,
  { itemId, ownerId, memberId, privilege },
];
const objects = (...entries: unknown[]): ObjectMap => entriesToObjects(entries as ObjectEntry[]);

/**
 * Three keyspaces: the workspace, the person's private space and somebody else's. What is passed
 * as `everyone` is added to the workspace.
 */
function stateWith(everyone: readonly unknown[] = [], online = true): AppState {
  // These shares lie in the workspace, where the catalogue looks for those with this person's
  // `memberId`; the folders themselves lie in the private space of their owner.
  const sharedWithMe = [share("editable", "them", "me", "edit"), share("viewable", "them", "me", "view")];
  const workspace = objects(
    ...[folder("top"), folder("sub", { parent: "top" }), folder("other"), deck("open", { parent: "top" })],
    ...[deck("template", { documentType: "template" }), ...sharedWithMe, ...everyone],
  );
  // The share of "given" marks that folder as shared with others, and "given-sub" takes this over
  // from it.
  const me = objects(
    ...[folder("mine"), folder("drafts", { parent: "mine" }), deck("secret")],
    ...[folder("given"), folder("given-sub", { parent: "given" }), share("given", "me", "them", "view")],
  );
  // "unshared" has no share, so neither it nor "not-mine" may turn up in the catalogue.
  const them = objects(
    ...[folder("editable"), folder("editable-sub", { parent: "editable" }), deck("joint", { parent: "editable" })],
    ...[
      folder("viewable"),
      deck("locked", { parent: "viewable" }),
      deck("binned", { parent: "viewable", trashedAt: 1 }),
    ],
    ...[folder("unshared"), deck("not-mine", { parent: "unshared" })],
  );
  // This `editorId` has to match both the key of the private space and the `memberId` of the
  // shares.
  const membership = { workspaceId: "here", editorId: "me", role: "member" };
  return {
    ...initialState(setConfig({})),
    online,
    workspaces: { currentId: "here", byId: { here: membership } },
    objects: { workspace: { here: workspace }, "private-space": { me, them } },
  } as unknown as AppState;
}

const ASKS = "dashboard/move-confirmation-modal";

/**
 * Gives the name of the modal if one is opened, else the name of the event, and undefined if the
 * drop does nothing. An id that is no folder in the catalogue counts as a document when dragged
 * and as a space when dropped on.
 */
function outcome(state: AppState, dragged: string, onto: string): unknown {
  const { folders } = catalogueOf(state);
  const item: DragItem = { type: folders.has(dragged) ? "folder" : "document", id: dragged, source: "test" };
  const target = { type: folders.has(onto) ? "folder" : "space", id: onto } as DropTarget;
  const event = dropEvent(state, item, target);
  return event?.[0] === "modal/open" ? event[1] : event?.[0];
}

// Nothing is expected where the item lies already ("open" on "top"), where a folder would land in
// itself or below ("top" on "sub"), or where the person may only view ("locked"). The question is
// expected where the move changes who reaches the item: "secret" on "given-sub" stays in its
// keyspace, but others reach "given". "joint" on "editable-sub" stays within one shared folder, so
// it moves unasked.
test.each([
  ["open", "sub", "dashboard/move-document"],
  ["open", "home", "dashboard/move-document"],
  ["open", "top", undefined],
  ["open", "private-space", ASKS],
  ["open", "editable", ASKS],
  ["open", "viewable", undefined],
  ["open", "shared-space", undefined],
  ["open", "trash", "dashboard/delete-document"],
  ["secret", "private-space", undefined],
  ["secret", "drafts", "dashboard/move-document"],
  ["secret", "given-sub", ASKS],
  ["secret", "top", ASKS],
  ["joint", "editable-sub", "dashboard/move-document"],
  ["joint", "private-space", ASKS],
  ["locked", "home", undefined],
  ["locked", "trash", undefined],
  ["template", "trash", undefined],
  ["top", "other", "dashboard/move-folder"],
  ["top", "top", undefined],
  ["top", "sub", undefined],
  ["top", "mine", undefined],
  ["sub", "home", undefined],
  ["sub", "trash", "dashboard/delete-folder"],
  ["drafts", "given", ASKS],
  ["given-sub", "mine", ASKS],
  ["given", "mine", undefined],
  ["editable", "trash", undefined],
  ["editable-sub", "viewable", undefined],
])("dropping %s on %s: %s", (dragged, onto, expected) => {
  expect(outcome(stateWith(), dragged, onto)).toBe(expected);
});

test("offline, only what stays in its keyspace is moved", () => {
  const offline = stateWith([], false);
  expect(outcome(offline, "open", "sub")).toBe("dashboard/move-document");
  // "editable" lies in another person's keyspace. Online the same drop asks for confirmation.
  expect(outcome(offline, "open", "editable")).toBe("dashboard/offline-move-modal");
});

test("nothing vanishes while two moves have closed a circle, or a folder is missing", () => {
  // Walking up from either folder leads back to itself, so both are put at the top level. "inside"
  // keeps its parent, as only folders are checked for circles, and "orphan" goes to the top
  // because "gone" is no folder here.
  const circle = [folder("a", { parent: "b" }), folder("b", { parent: "a" }), deck("inside", { parent: "a" })];
  const { entries, trees } = catalogueOf(stateWith([...circle, deck("orphan", { parent: "gone" })]));
  expect(trees.workspace.map(({ id }) => id)).toEqual(["a", "b", "other", "top"]);
  expect([entries.get("inside")?.parent, entries.has("orphan"), entries.has("not-mine")]).toEqual(["a", true, false]);
});

test("the trash lists what was put there, hides what is below it, and knows where each goes back to", () => {
  const { trash, entries } = catalogueOf(
    stateWith([
      folder("old", { parent: "top", trashedAt: 2 }),
      deck("taken-along", { parent: "old" }),
      deck("earlier", { parent: "old", trashedAt: 1 }),
    ]),
  );
  // "old" returns to "top", which is not in the trash. "earlier" was trashed by itself before its
  // folder was, so it is listed too, but its folder is in the trash and it goes to the top of the
  // space. The strict comparison also demands that the key `earlier` is there, though its value is
  // undefined.
  expect(Object.fromEntries(trash.map(({ name, restoresTo }) => [name, restoresTo]))).toStrictEqual({
    old: "top",
    earlier: undefined,
  });
  expect(entries.has("taken-along")).toBe(false);
});

// Order counts, as the actions are compared as one string. "given" can't be moved because it is
// shared and at the top; "drafts" can't be shared because it is not at the top.
test.each([
  ["viewable", "copy-folder-link leave-shared-folder"],
  ["editable", "create-presentation create-subfolder copy-folder-link edit-folder-name leave-shared-folder"],
  ["given", "create-presentation create-subfolder share-folder copy-folder-link edit-folder-name delete-folder"],
  [
    "drafts",
    "create-presentation create-subfolder copy-folder-link edit-folder-name move-folder move-folder-top-level delete-folder",
  ],
])("the folder %s offers %s", (id, actions) => {
  // A missing folder falls back to "home", whose actions match none of the rows, so the test would
  // fail.
  expect(folderActions(catalogueOf(stateWith()).folders.get(id) ?? "home").join(" ")).toBe(actions);
});

// The leading blank in the last two rows is what `joinFolderName` writes when there is no emoji.
// Family and flag consist of several code points but are one grapheme, so they are cut off whole.
test.each([
  ["🎉 Party", "🎉", "Party"],
  ["  Plans ", undefined, "Plans"],
  ["", undefined, ""],
  ["ℹ Notes", "ℹ", "Notes"],
  ["👨‍👩‍👧 Family", "👨‍👩‍👧", "Family"],
  ["🇸🇪 Sweden", "🇸🇪", "Sweden"],
  [" 計画", undefined, "計画"],
  [" 🎉", undefined, "🎉"],
])("the folder name %j has the emoji %s and the words %j", (name, emoji, displayName) => {
  expect(splitLeadingEmoji(name)).toEqual({ emoji, displayName });
});

test("by time the newest come first and those without one last, unless they were just made here", () => {
  // One entry serves as the pattern for all; just name and time differ.
  const [entry] = catalogueOf(stateWith()).entries.values();
  const times = { unknown: undefined, old: 1, made: undefined, recent: 2, twin: 2 };
  const entries = Object.entries(times).flatMap(([name, updatedAt]) => (entry ? { ...entry, name, updatedAt } : []));
  const sorted = sortPresentations("updated-at", entries, ({ name }) => name === "made");
  // "recent" and "twin" have the same time and keep the order in which they were given.
  expect(sorted.map(({ name }) => name)).toEqual(["made", "recent", "twin", "old", "unknown"]);
});
