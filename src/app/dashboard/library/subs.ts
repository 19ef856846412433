/*
 * Gives views the library's items, its uploads and the item being renamed. Items come from three
 * sources depending on their kind, while uploads are filtered from the one list in the state.
 */
import { isRunning } from "app/dashboard/library/core";
import { uploadsOf } from "app/dashboard/library/db";
import { objectsOfKind } from "app/documents/objects/core";
import { regSub, type SubValue } from "store/subs";

regSub("library/items", ({ read }, ...[kind]) => {
  if (kind === "template") return read("dashboard/location-entries", "library");
  if (kind === "font") return read("fonts/workspace-families");
  const objects = read("objects/keyspace", ["workspace", read("workspace/current-id") ?? ""]);
  const assets = objectsOfKind(objects, "library-asset").filter(({ mediaKind }) => mediaKind === kind);
  return assets as SubValue<"library/items">;
});

regSub("library/uploads", ({ select, read }, kind) => {
  const current = read("workspace/current-id");
  // The list spans all workspaces, so a view needs this filter; "library/uploading" leaves it out
  // on purpose to cover them all.
  return select(uploadsOf).filter(({ mediaKind, workspaceId }) => mediaKind === kind && workspaceId === current);
});

regSub("library/uploading", ({ select }) => select(uploadsOf).some(isRunning));

regSub("library/renaming", ({ select }) => select((db) => db.library?.renaming));
