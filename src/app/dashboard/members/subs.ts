/*
 * Derives the lists and flags about members that views read from the state. "members/people"
 * prefers the fetched lists and otherwise builds on "members/records", which picks the editor and
 * guest records out of the workspace's keyspace.
 */
import { byName, sortMembers } from "app/dashboard/members/core";
import { objectsOfKind } from "app/documents/objects/core";
import { regSub } from "store/subs";

regSub("members/records", ({ read }) => {
  const objects = read("objects/keyspace", ["workspace", read("workspace/current-id") ?? ""]);
  return { editors: objectsOfKind(objects, "editor-record"), guests: objectsOfKind(objects, "guest-record") };
});

regSub("members/people", ({ select, read }) => {
  const fetched = select(({ workspaces }) => workspaces.people?.[workspaces.currentId ?? ""]);
  // Fetched lists replace the records entirely; the two are never merged. An empty fetched list
  // therefore stays empty, with fetched being true.
  const { editors, guests } = fetched ?? read("members/records");
  return { editors: sortMembers(editors), guests: guests.toSorted(byName), fetched: fetched !== undefined };
});

regSub(
  "workspace/invitations",
  ({ select }) => select(({ workspaces }) => workspaces.invitations[workspaces.currentId ?? ""]) ?? [],
);
regSub("workspace/invite-status", ({ select }) => select((db) => db.workspaces.invite));
regSub("members/offline", ({ select }) => select((db) => db.workspaces.membersOffline ?? false));
regSub("members/converting", ({ select }, id) => select((db) => db.workspaces.guestRequests?.has(id) ?? false));
