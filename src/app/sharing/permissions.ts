/*
 * Derives from a set of document permissions whether somebody may list share links ("link:list"),
 * invite others ("link:create"), or do neither.
 */
import type { DocumentPermission } from "api/endpoints";

type Permissions = ReadonlySet<DocumentPermission>;

export function canListShareLinks(permissions: Permissions): boolean {
  return permissions.has("link:list");
}

export function canInvite(permissions: Permissions): boolean {
  return permissions.has("link:create");
}

/** May do neither. */
export function isOnlySharee(permissions: Permissions): boolean {
  return !canListShareLinks(permissions) && !canInvite(permissions);
}
