/*
 * Picks the current workspace unless the person is a guest there, else their first non-guest one.
 */
import { regSub } from "store/subs";

regSub("workspace/own", ({ read }) => {
  const memberships = read("workspaces/list").filter(({ guest }) => !guest);
  return memberships.find(({ workspaceId }) => workspaceId === read("workspace/current-id")) ?? memberships[0];
});
