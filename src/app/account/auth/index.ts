import type { ObjectMap } from "api/objects";
import type { AppState } from "app/state";
import type { EditorId, UserId } from "model/types";

const NO_OBJECTS: ObjectMap = {};

export function currentUserId(state: AppState): UserId | undefined {
  return state.session.user?.userId;
}

/** In the current workspace, for guests the personal one. */
export function currentEditorId({ session, workspaces }: AppState): EditorId | undefined {
  return workspaces.byId[workspaces.currentId ?? ""]?.editorId ?? session.personalEditorId;
}

/** Of the person's user space: memberships, shares, preferences. */
export function ownObjects(state: AppState): ObjectMap {
  return state.objects["user-vspace"]?.[currentUserId(state) ?? ""] ?? NO_OBJECTS;
}
