/*
 * Checks how folders, shares and private spaces are found, against one state in which "me" is the
 * person and "w" the current workspace. The fixtures are entries of kind, id and data;
 * entriesToObjects turns them into the object maps of three keyspaces: the workspace, the person's
 * private space and ann's.
 */
import type { Dirent, FolderShare, Workspace } from "api/objects";
import {
  direntsById,
  isViewOnlyFolder,
  type Listings,
  sharedFolderKeyspace,
  sharedFolderKeyspaces,
} from "app/documents/keyspaces/core";
import { entriesToObjects, liveQueryDefinitions, type ObjectEntry, tombstones } from "app/documents/objects/core";
import { createIndex } from "lib/collections/object-index";
import { expect, test } from "vitest";

const folder = (id: string, more?: Partial<Dirent>): ObjectEntry => [
  "dirent",
  id,
  { name: id, ...more, entryType: "folder" },
];
function share(itemId: string, ownerId: string, memberId: string, privilege: FolderShare["privilege"]): ObjectEntry {
  const data = { workspaceId: "w", itemKind: "folder", spaceKind: "private-space", sharedBy: ownerId } as const;
  return ["share-info", `${itemId} with ${memberId}`, { ...data, itemId, ownerId, memberId, privilege }];
}

/**
 * Two of ann's folders reach the person, with different privileges. The two shares of "mine" go
 * out from the person, so they must not count as shared with them.
 */
const shares = [
  share("seen", "ann", "me", "view"),
  share("edited", "ann", "me", "edit"),
  share("mine", "me", "bob", "edit"),
  share("mine", "me", "ann", "view"),
];
/**
 * "hen" and "egg" are each other's parent: a walk upwards that didn't stop at a folder it has met
 * would never end. "in trashed" has no trashedAt of its own.
 */
const workspace = entriesToObjects([
  ...shares,
  folder("top"),
  folder("middle", { parent: "top" }),
  folder("bottom", { parent: "middle" }),
  folder("deleted", { parent: "top" }),
  folder("trashed", { parent: "top", trashedAt: 1 }),
  folder("in trashed", { parent: "trashed" }),
  folder("hen", { parent: "egg" }),
  folder("egg", { parent: "hen" }),
]);
/**
 * The tombstone is spread last and so takes the place of the live "deleted", here only: the
 * constant above keeps it alive.
 */
const state: Listings = {
  workspaces: { currentId: "w", byId: { w: { editorId: "me" } as Workspace }, loaded: true, invitations: {} },
  objects: {
    workspace: { w: { ...workspace, ...tombstones(workspace, [["dirent", "deleted"]], 1) } },
    "private-space": {
      me: entriesToObjects([folder("mine"), folder("secret"), ...shares.slice(2)]),
      ann: entriesToObjects([folder("seen"), folder("below seen", { parent: "seen" }), folder("edited")]),
    },
  },
};

// "below seen" has no share of its own. The walk up from it ends at "seen", whose share is for
// viewing, hence true.
test.each([
  ["bottom", undefined, false],
  ["egg", undefined, false],
  ["mine", undefined, false],
  ["below seen", ["private-space", "ann"], true],
  ["edited", ["private-space", "ann"], false],
  ["deleted", undefined, false],
])("the folder %j is shared with the person from %j; view only: %s", (id, ...expected) => {
  expect([sharedFolderKeyspace(state, "w", id), isViewOnlyFolder(state, id)]).toEqual(expected);
});

test("lists leave out what is deleted or in the trash, with all that is in it", () => {
  expect(Object.keys(direntsById(state, ["workspace", "w"]))).toEqual(["top", "middle", "bottom", "hen", "egg"]);
  expect(direntsById(state, ["workspace", "w"], "document")).toEqual({});
});

test("only the spaces of those who share with the person are held", () => {
  // Ann shares two folders, but her space is listed once.
  expect(sharedFolderKeyspaces(state, "w")).toEqual([["private-space", "ann"]]);
});

test("the live query of shares has one for each person, until it is deleted", () => {
  const index = createIndex(liveQueryDefinitions.workspace?.shares ?? { indexes: {} }, workspace);
  expect(index.result()).toMatchObject({ mine: [{ memberId: "bob" }, { memberId: "ann" }] });
  expect(index.update(tombstones(workspace, [["share-info", "mine with bob"]], 1))).toMatchObject({
    mine: [{ memberId: "ann" }],
  });
});
