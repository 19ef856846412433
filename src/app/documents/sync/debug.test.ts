/*
 * Runs the console comparison from open resources to printed lines, and the digests on states made
 * by hand. The first test opens two keyspaces through the resource proxy, gives their backends and
 * their local states different objects, and reads the outcome from a spied console.log. The second
 * needs no manager, since keyspaceDigests takes plain states.
 */
import type { KeyspaceObject } from "api/objects";
import { createObjectManager } from "app/documents/objects/manager/impl/crate";
import { compareKeyspaces, keyspaceDigests } from "app/documents/sync/debug";
import { createProxy, holdResources, type Openers } from "lib/resource-proxy";
import { memoryConnector } from "sync/connector/memory";
import { manualStrategy, settle } from "tests/support/sync";
import { expect, test, vi } from "vitest";

const folder = (name: string): KeyspaceObject => ({ data: { entryType: "folder", name }, meta: { type: "dirent" } });

test("it prints what differs, and leaves the user space out", async () => {
  // The opener drops the resource type from the id, so ["object-manager", "workspace", "w"] gives
  // the keyspace ["workspace", "w"].
  const open: Openers["object-manager"] = async ([, ...keyspace]) => {
    const connector = memoryConnector({
      keyspace,
      objects: { same: folder("x"), changed: folder("x"), theirs: folder("x") },
    });
    const manager = createObjectManager({ keyspace, connector, strategy: manualStrategy() });
    // One object for each kind of message, and `same`, which must stay unmentioned.
    manager.write({ same: folder("x"), changed: folder("y"), ours: folder("x") });
    return manager;
  };
  createProxy({ "object-manager": open } as Openers);
  await holdResources("test", [
    { id: ["object-manager", "workspace", "w"] },
    { id: ["object-manager", "user-vspace", "u"] },
  ]);
  const print = vi.spyOn(console, "log").mockImplementation(() => {});
  compareKeyspaces();
  // compareKeyspaces returns before the pulls have answered, so the lines after the first come
  // only now.
  await settle();
  expect(print.mock.calls.map((line) => line.join(" "))).toEqual([
    "Processing...",
    "[object-manager workspace w] in theirs but not ours: theirs dirent",
    "[object-manager workspace w] in ours but not theirs: ours dirent",
    "[object-manager workspace w] divergent value: changed dirent dirent",
    expect.stringMatching(/^Done\. Elapsed-ms: \d/),
  ]);
});

test("digests go by content, not by the order of writing", () => {
  const [a, b] = [folder("a"), folder("b")];
  // The third state has the same keys and the same values, but paired differently.
  const states = [
    { a, b },
    { b, a },
    { a: b, b: a },
  ].map((objects, index) => [`${index}`, [1, objects]] as const);
  const [first, reordered, swapped] = keyspaceDigests(new Map(states)).values();
  expect(reordered).toEqual(first);
  expect(swapped).not.toEqual(first);
});
