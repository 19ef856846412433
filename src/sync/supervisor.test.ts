/*
 * Plays several windows over one shared `Disk`, to follow a note of unsent work until it is
 * cleared. Each window gets its own mocked opener, whose calls show what the supervisor opened by
 * itself. The page lets go of the document early, so that from then on the supervisor's hold has
 * to keep it open.
 */
import { createProxy, entries, holdResources, type Openers } from "lib/resource-proxy";
import { openSupervisor } from "sync/supervisor";
import { Disk, settle } from "tests/support/sync";
import { expect, test, vi } from "vitest";

const spec = { id: ["document-manager", "d"], opts: { editorId: "e" } } as const;
const stateOfDocument = () => entries.get()[0]?.state;

async function startWindow(disk: Disk, userId: string) {
  const open = vi.fn(async () => ({ close: async () => {} }));
  createProxy({ "document-manager": open } as unknown as Openers);
  const supervisor = await openSupervisor(["sync-supervisor"], { persister: disk.window(), userId });
  await settle();
  return { open, supervisor };
}

test("a manager with something unsent outlives its page, and comes back after a restart until it has sent it", async () => {
  const disk = new Disk();
  const first = await startWindow(disk, "mara");
  await holdResources("page", [spec]);
  first.supervisor.register(spec, { isSynced: () => false });
  await holdResources("page", []);
  await settle();
  expect(stateOfDocument()).toBe("open");

  expect((await startWindow(disk, "somebody else")).open).not.toHaveBeenCalled();

  const second = await startWindow(disk, "mara");
  expect(second.open.mock.calls).toEqual([[spec.id, { editorId: "e", localFirst: true }]]);
  // The note has the first window's key. A read-only manager clears only its own window's note, so
  // this one stays; the next `register`, without that mode, clears it by resource.
  second.supervisor.register(spec, { isSynced: () => true, accessMode: "read-only" });
  expect(await second.supervisor.hasUnsent()).toBe(true);
  second.supervisor.register(spec, { isSynced: () => true });
  expect(await second.supervisor.hasUnsent()).toBe(false);
  await settle();
  expect(stateOfDocument()).toBe("closed");
  expect((await startWindow(disk, "mara")).open).not.toHaveBeenCalled();
});
