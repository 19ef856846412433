/*
 * Chooses and draws the picture of a place in the dashboard, which is given either as a folder
 * node or as the bare name of a kind. A node is first reduced to a kind, which selects a pair of
 * icons, and the active flag selects one of the two. An emoji on a folder bypasses all of this.
 */
import type { FolderNode, LocationKind } from "app/dashboard/core";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import type { View } from "views";
import "components/kit/display/emoji.css";
import "./place-icon.css";

/** Plain and active. */
const ICONS: { readonly [Kind in LocationKind]: readonly [IconName, IconName] } = {
  home: ["workspace-outline-medium", "workspace-filled-medium"],
  "private-space": ["collaboration-owner", "user-filled-medium"],
  "shared-space": ["shared", "shared-active"],
  folder: ["folder", "folder-active"],
  "private-folder": ["private-folder-outline-medium", "private-folder-filled-medium"],
  "shared-folder": ["shared-folder-outline-medium", "shared-folder-filled-medium"],
  library: ["library", "library-active"],
  trash: ["trash", "trash"],
};

/**
 * Sharing is tested first and outweighs the space: a folder in the "private" space with
 * sharedWithOthers set counts as "shared-folder", and without it as "private-folder".
 */
function kindOf({ space, sharedWithOthers }: FolderNode): LocationKind {
  if (space === "shared" || sharedWithOthers) return "shared-folder";
  return space === "private" ? "private-folder" : "folder";
}

/**
 * A string is used as the kind directly, a node goes through kindOf. For example, "home" with
 * active set gives "workspace-filled-medium", while "trash" gives the same icon either way.
 */
export function locationIcon(place: FolderNode | LocationKind, active = false): IconName {
  return ICONS[typeof place === "string" ? place : kindOf(place)][active ? 1 : 0];
}

export const Emoji: View<{ emoji: string }> = ({ emoji }) => (
  <span className="emoji place-emoji" aria-hidden="true">
    {emoji}
  </span>
);

/** A folder's emoji takes the place of its icon. */
export const PlaceIcon: View<{ place: FolderNode | LocationKind; active?: boolean }> = ({ place, active }) =>
  typeof place !== "string" && place.emoji ? (
    <Emoji emoji={place.emoji} />
  ) : (
    <SvgIcon name={locationIcon(place, active)} />
  );
