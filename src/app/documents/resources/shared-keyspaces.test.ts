/*
 * Checks that a failed opening of the shared keyspaces leaves nothing behind that would fail the
 * next try, using the real resource proxy with a fake keyspace opener.
 */
import { openSharedKeyspaces } from "app/documents/resources/shared-keyspaces";
import { createProxy, entries, holdResources, type Openers } from "lib/resource-proxy";
import { settle } from "tests/support/sync";
import { expect, test, vi } from "vitest";

// One shared keyspace is enough: the opener is called once for each try.
vi.mock("store/subs", () => ({
  regSub: () => {},
  watchSub: () => () => {},
  readSub: () => [["private-space", "somebody"]],
}));

test("an opening that fails lets go of its keyspaces, so that the next try opens them anew", async () => {
  // Only the first opening fails; later ones succeed.
  const openKeyspace = vi.fn().mockRejectedValueOnce(new Error("The disk is busy"));
  openKeyspace.mockResolvedValue({ close: async () => {} });
  const openers: Partial<Openers> = { "object-manager": openKeyspace, "shared-keyspaces": openSharedKeyspaces };
  createProxy(openers as Openers);
  const open = () => holdResources("page", [{ id: ["shared-keyspaces", "workspace"] }]);

  await expect(open()).rejects.toThrow("The disk is busy");
  // The page must let go too, since a failed resource stays failed while held.
  await holdResources("page", []);
  await settle();
  await open();
  // Two entries: the shared keyspaces and the one keyspace they hold.
  expect(entries.get().map(({ state }) => state)).toEqual(["open", "open"]);
});
