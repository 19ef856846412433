/*
 * Checks that building and matching addresses are each other's inverse for the whole route table,
 * then pins down single cases: trailing slashes, fragments, unknown queries, broken encoding and
 * missing parameters.
 */
import { buildPath, matchPath, type RouteName } from "lib/router";
import { paths } from "lib/router/paths";
import { expect, it } from "vitest";

const names = Object.keys(paths) as RouteName[];

it("finds every route again by its own address, whatever other patterns fit it too", () => {
  for (const name of names) {
    const address = paths[name].replace(/\?.*/, "").replace(/[:*][\w-]+/g, "x%20y");
    const route = matchPath(names, address);
    expect(route?.name, address).toBe(name);
    expect(route && buildPath(route)).toBe(address);
  }
});

it.each([
  ["/app/dashboard/w/?tab=a%26b&other=1#top", { name: "dashboard", params: { workspaceId: "w", tab: "a&b" } }],
  ["/?payload-url=u", { name: "root", params: { payloadUrl: "u" } }],
  ["/app/playbook/a/b", { name: "playbook-story", params: { storyId: "a/b" } }],
  ["/app/dashboard", undefined],
  ["/app/dashboard/%E0%A4%A", undefined],
])("%s", (address, route) => {
  expect(matchPath(names, address)).toEqual(route);
});

it("keeps a parameter inside its segment, and refuses to leave one out", () => {
  // An unencoded slash would add segments and so lead to another route.
  expect(buildPath({ name: "home", params: { workspaceId: "../x?y" } })).toBe("/app/dashboard/..%2Fx%3Fy/home");
  expect(() => buildPath({ name: "home", params: { workspaceId: "" } })).toThrow(":workspace-id");
});
