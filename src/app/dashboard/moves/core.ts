import { catalogueOf, folderIdsIn, folderPath } from "app/dashboard/catalogue";
import type { DashboardEntry, DragItem, DropTarget, FolderNode, Place, SpaceRoot } from "app/dashboard/core";
import { canMoveFolder, canTakeFolder } from "app/dashboard/folders/core";
import { holderOf, isSpaceRoot, placeOf } from "app/dashboard/places";
import { canTakeEntry } from "app/dashboard/trash/core";
import { isAvailable } from "app/frame/available";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import type { FolderId } from "model/types";
import type { AppEvent } from "store/registry";

/** Who sees what lies in a place: the workspace, this person alone, or the people of a shared folder. */
export type Audience = "workspace" | "self" | FolderNode;

export function audienceOf(state: AppState, { keyspace, folderId }: Place): Audience {
  if (keyspace[0] === "workspace") return "workspace";
  const [top] = folderPath(catalogueOf(state), folderId);
  return top && (top.space === "shared" || top.sharedWithOthers) ? top : "self";
}

function draggedThing(state: AppState, item: DragItem): DashboardEntry | FolderNode | undefined {
  const { entries, folders } = catalogueOf(state);
  return item.type === "document" ? entries.get(item.id) : folders.get(item.id);
}

const lyingPlace = ({ keyspace, parent }: DashboardEntry | FolderNode): Place => ({
  keyspace,
  folderId: parent,
});

/** Whether others than this person lose sight of it when it goes elsewhere. */
export function isSeenByOthers(state: AppState, thing: DashboardEntry | FolderNode): boolean {
  return audienceOf(state, lyingPlace(thing)) !== "self";
}

/** A folder stays in its space, and in the shared folder that it is part of; it never goes into itself. */
function canHoldFolder(state: AppState, folder: FolderNode, to: Place): boolean {
  if (!canMoveFolder(folder) || !isEqual(folder.keyspace, to.keyspace)) return false;
  if (to.folderId !== undefined && folderIdsIn(folder).includes(to.folderId)) return false;
  return folder.space !== "shared" || audienceOf(state, to) === audienceOf(state, lyingPlace(folder));
}

/** Where it would go; nothing when it lies there already, or may not go. View-only folders take nothing in and give nothing out. */
export function allowedPlace(state: AppState, item: DragItem, where: FolderId | SpaceRoot): Place | undefined {
  const thing = draggedThing(state, item);
  const to = placeOf(state, where);
  if (!thing || !to || holderOf(thing) === where) return undefined;
  return (thing.entryType === "folder" ? canHoldFolder(state, thing, to) : canTakeEntry(state, thing)) ? to : undefined;
}

/** The move itself, without a question. */
export function moveNow(item: DragItem, to: Place, via: TrackingDetails["via"]): AppEvent {
  const details = { source: item.source, via };
  return item.type === "document"
    ? ["dashboard/move-document", item.id, to, details]
    : ["dashboard/move-folder", item.id, to.folderId, details];
}

/** Moves, or asks first when other people will see it. Only the backend can move between keyspaces. */
export function moveEvent(
  state: AppState,
  item: DragItem,
  where: FolderId | SpaceRoot,
  via: TrackingDetails["via"],
): AppEvent | undefined {
  const thing = draggedThing(state, item);
  const to = allowedPlace(state, item, where);
  if (!thing || !to) return undefined;
  if (!state.online && !isEqual(thing.keyspace, to.keyspace)) return ["modal/open", "dashboard/offline-move-modal"];
  if (audienceOf(state, lyingPlace(thing)) === audienceOf(state, to)) return moveNow(item, to, via);
  return ["modal/open", "dashboard/move-confirmation-modal", { item, to, via }];
}

/** What a drop does: move, ask first, or nothing where it is refused. */
export function dropEvent(state: AppState, item: DragItem, target: DropTarget): AppEvent | undefined {
  const details = { source: item.source, via: "drag-and-drop" } as const;
  if (target.type === "folder" || (item.type === "document" && isSpaceRoot(target.id)))
    return moveEvent(state, item, target.id, details.via);
  const thing = draggedThing(state, item);
  if (thing?.entryType === "folder")
    return target.id === "trash" && canTakeFolder(thing) ? ["dashboard/delete-folder", thing.id, details] : undefined;
  if (!thing || !canTakeEntry(state, thing)) return undefined;
  const { documentId } = thing;
  if (target.id === "trash") return ["dashboard/delete-document", documentId, details];
  const converts = target.id === "library" && isAvailable("templates/convert");
  return converts ? ["modal/open", "convert-template", { documentId, ...details }] : undefined;
}
