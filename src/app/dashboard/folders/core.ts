/*
 * Decides what a person may do with a folder, from its access, its space and whether it has a
 * parent. The menu builds on the two checks for taking and moving, so a stricter rule there also
 * removes the action from the menu.
 */
import type { FolderNode, SpaceRoot } from "app/dashboard/core";

export type FolderAction =
  | "create-presentation"
  | "create-subfolder"
  | "share-folder"
  | "copy-folder-link"
  | "edit-folder-name"
  | "move-folder"
  | "move-folder-top-level"
  | "delete-folder"
  | "leave-shared-folder";

/** Whether this person may move or delete it. A folder that is shared with them stays its owner's. */
export function canTakeFolder({ access, space, parent }: FolderNode): boolean {
  // The top of a shared folder has no parent, so it is refused even with "edit"; a folder inside
  // it may be taken.
  return access === "edit" && (space !== "shared" || parent !== undefined);
}

/** A folder that its owner shares stays at the top. */
export function canMoveFolder(folder: FolderNode): boolean {
  return canTakeFolder(folder) && !(folder.sharedWithOthers && folder.parent === undefined);
}

/** In menu order. */
export function folderActions(folder: FolderNode | SpaceRoot): readonly FolderAction[] {
  if (folder === "private-space") return ["create-presentation", "create-subfolder"];
  if (folder === "home") return ["create-presentation", "create-subfolder", "copy-folder-link"];
  const { space } = folder;
  const editable = folder.access === "edit";
  const topLevel = folder.parent === undefined;
  // The type demands an answer for each action, and the order of these keys is the order of the
  // menu.
  const offered: Record<FolderAction, boolean> = {
    "create-presentation": editable,
    "create-subfolder": editable,
    "share-folder": space === "private" && topLevel,
    "copy-folder-link": true,
    "edit-folder-name": editable,
    "move-folder": canMoveFolder(folder),
    "move-folder-top-level": space !== "shared" && !topLevel,
    "delete-folder": canTakeFolder(folder),
    "leave-shared-folder": space === "shared" && topLevel,
  };
  return (Object.keys(offered) as FolderAction[]).filter((action) => offered[action]);
}
