import type { Dirent, KeyspaceObject } from "api/objects";
import { direntOf } from "app/dashboard/writes";
import type { OverruledWrite } from "app/documents/objects/manager";
import { isEqual } from "lib/equal";

type Part = (dirent: Dirent) => Pick<Dirent, "name"> | Pick<Dirent, "parent" | "trashedAt" | "trashedBy">;

/** Name and place don't touch each other. */
const PARTS: readonly Part[] = [
  ({ name }) => ({ name }),
  ({ parent, trashedAt, trashedBy }) => ({ parent, trashedAt, trashedBy }),
];

/**
 * What the person changed in an entry while somebody else, unknown to them, was at another part of it: both hold.
 * Refused for another reason, nothing is sent again, as it would be refused for ever.
 */
export function reconcile({ written, base }: OverruledWrite, stored: KeyspaceObject | undefined) {
  const [mine, before, theirs] = [direntOf(written), direntOf(base), direntOf(stored)];
  if (!mine || !before || !theirs) return undefined;
  const differs = (one: Dirent, other: Dirent) => (part: Part) => !isEqual(part(one), part(other));
  const open = PARTS.filter(differs(mine, theirs));
  const isOvertaken = open.some(differs(theirs, before));
  const wished = open.filter(differs(mine, before));
  const free = wished.filter((part) => !differs(theirs, before)(part));
  if (!isOvertaken || free.length === 0) return undefined;
  const dirent: Dirent = Object.assign({ ...theirs }, ...free.map((part) => part(mine)));
  return { dirent, isWhole: free.length === wished.length };
}
