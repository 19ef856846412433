/*
 * Pure functions that order, search and check the people of a workspace; the lists come in as
 * arguments and stay unchanged. Whoever has an email and perhaps a name can be compared or
 * searched, so members and invitations fit in one list.
 */
import type { WorkspaceInvitation } from "api/endpoints";
import type { EditorRole, WorkspaceEditor } from "api/objects";
import { compareNames } from "app/dashboard/catalogue";

export type RoleFilter = EditorRole | "all";

interface Named {
  readonly name?: string;
  readonly email: string;
}

export const ROLES: readonly EditorRole[] = ["owner", "admin", "member"];

export const nameOf = ({ name, email }: Named): string => name ?? email;

export const byName = (a: Named, b: Named): number => compareNames(nameOf(a), nameOf(b));

/** The owner, the admins, the members; each by name. */
export function sortMembers(members: readonly WorkspaceEditor[]): readonly WorkspaceEditor[] {
  // Positions in ROLES are the ranks: an admin (1) against a member (2) gives -1 and goes first.
  // Equal ranks give 0, and only then does the name decide.
  return members.toSorted((a, b) => ROLES.indexOf(a.role) - ROLES.indexOf(b.role) || byName(a, b));
}

export function matching<Person extends Named>(query: string, people: readonly Person[]): readonly Person[] {
  const wanted = query.trim().toLowerCase();
  // The line break keeps a query from matching across the end of a name and the start of the
  // email. A query of only blanks matches everybody.
  return people.filter(({ name = "", email }) => `${name}\n${email}`.toLowerCase().includes(wanted));
}

/** Invitations have no role yet, and come last. */
export function teamList(
  members: readonly WorkspaceEditor[],
  invitations: readonly WorkspaceInvitation[],
  { query, role }: { readonly query: string; readonly role: RoleFilter },
): readonly (WorkspaceEditor | WorkspaceInvitation)[] {
  return matching(query, role === "all" ? [...members, ...invitations] : members.filter((one) => one.role === role));
}

/** Somebody whose invitation has expired may be invited anew. */
export function isInvitable(
  email: string,
  members: readonly WorkspaceEditor[],
  invitations: readonly WorkspaceInvitation[],
): boolean {
  const taken = [...members, ...invitations.filter(({ status }) => status === "pending")];
  return !taken.some((one) => one.email.toLowerCase() === email.trim().toLowerCase());
}
