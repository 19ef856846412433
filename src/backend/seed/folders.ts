/*
 * Writes the demonstration's folders with their shares, and tells other seeding code where a deck
 * can lie. One table holds the folders by key, and their ids are derived from those keys, so
 * `demoFolder` can name a folder without reading the database. It and `seedFolders` both take the
 * space from `demoSpace`, so that a folder and what is put in it land in the same one.
 */
import type { FolderShare } from "api/objects";
import type { Backend } from "backend/context";
import type { Space } from "backend/documents/documents";
import { seedObjectId, writeAs } from "backend/seed/acting";
import { type DemoPerson, type DemoWorkspace, demoEditorId, demoWorkspaces } from "backend/seed/cast";
import { daysAgo } from "backend/seed/time";
import type { FolderId } from "model/types";

interface Folder {
  readonly name: string;
  /** The key of one that stands before it here. */
  readonly parent?: string;
  /** Not given: "vesper". */
  readonly workspace?: DemoWorkspace;
  /** In whose private space it lies. */
  readonly owner?: DemoPerson;
  readonly sharedWith?: readonly (readonly [DemoPerson, FolderShare["privilege"]])[];
}

/**
 * `satisfies` checks the entries against `Folder` but keeps their literal keys, from which
 * `DemoFolder` is made. A `parent` is checked as a string only, so a misspelt one would compile
 * and point to no folder. The order matters too, as `seedFolders` writes from top to bottom.
 */
const folders = {
  seasonTwo: { name: "Season two" },
  springPlans: { name: "Spring plans", parent: "seasonTwo" },
  breakfast: { name: "🥐 Breakfast", parent: "springPlans" },
  press: { name: "Press and posters", parent: "springPlans" },
  harbourTalks: { name: "Talks with the harbour about platform nine", parent: "springPlans" },
  autumnTimetable: { name: "Autumn timetable", parent: "seasonTwo" },
  peopleOnBoard: { name: "👋 People on board" },
  weeklyBriefings: { name: "Weekly briefings", parent: "peopleOnBoard" },
  yard: { name: "🔧 Yard and workshop" },
  halfBaked: { name: "Half-baked", owner: "mara" },
  boardPapers: {
    name: "📊 Board papers",
    owner: "mara",
    sharedWith: [
      ["tomas", "edit"],
      ["mira", "view"],
    ],
  },
  platformNine: { name: "Harbour: platform nine", owner: "tomas", sharedWith: [["mara", "edit"]] },
  liveries: { name: "🎨 Livery sketches", owner: "mira", sharedWith: [["mara", "view"]] },
  // The developers' pages look for this name.
  mim: { name: "mim", workspace: "ostrel" },
} satisfies Record<string, Folder>;

export type DemoFolder = keyof typeof folders;

export interface DemoPlace {
  readonly workspace: DemoWorkspace;
  readonly space: Space;
  readonly folderId?: FolderId;
}

/**
 * Gives the same id whether the key is asked for as the folder itself, as a child's `parent` or as
 * the `itemId` of a share.
 */
const folderId = (key: string) => seedObjectId("dirent", "folder", key);

/** The top of a workspace, or of a person's private space in it. */
export function demoSpace(workspace: DemoWorkspace = "vesper", owner?: DemoPerson): DemoPlace {
  const { workspaceId } = demoWorkspaces[workspace];
  return { workspace, space: owner ? ["private-space", demoEditorId(owner, workspace)] : ["workspace", workspaceId] };
}

export function demoFolder(key: DemoFolder): Required<DemoPlace> {
  // Widened to `Folder`, because the literal types of most entries have no `workspace` or `owner`
  // to read.
  const { workspace, owner }: Folder = folders[key];
  return { ...demoSpace(workspace, owner), folderId: folderId(key) };
}

export function seedFolders(backend: Backend): void {
  for (const [key, folder] of Object.entries<Folder>(folders)) {
    // The fallback to mara only says who acts. The space comes from `folder.owner`, which stays
    // undefined: "seasonTwo" is made by mara, yet lies in the workspace's space and not in her
    // private one.
    const { name, parent, owner = "mara", sharedWith = [] } = folder;
    const { workspace, space } = demoSpace(folder.workspace, folder.owner);
    const deed = { by: owner, at: daysAgo(120) };
    writeAs(backend, deed, space, [
      "dirent",
      folderId(key),
      { entryType: "folder", name, parent: parent && folderId(parent) },
    ]);
    // A share is written as coming from a private space, so an entry with `sharedWith` needs an
    // `owner` too. Its id is made from folder and member: "boardPapers" gets two, one for tomas
    // and one for mira.
    for (const [member, privilege] of sharedWith) {
      const ownerId = demoEditorId(owner, workspace);
      const share: FolderShare = {
        workspaceId: demoWorkspaces[workspace].workspaceId,
        itemKind: "folder",
        itemId: folderId(key),
        spaceKind: "private-space",
        ownerId,
        sharedBy: ownerId,
        memberId: demoEditorId(member, workspace),
        privilege,
      };
      writeAs(backend, deed, space, ["share-info", seedObjectId("share-info", key, member), share]);
    }
  }
}
