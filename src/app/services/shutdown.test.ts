/*
 * Checks that shutting down happens once and still closes held resources when the bound stop
 * rejects. A fake opener counts the closes through one shared `close`.
 */
import { owners } from "app/documents/resources/owners";
import { bindShutdown, shutdown } from "app/services/shutdown";
import { setAppender } from "lib/logging";
import { createProxy, holdResources, type Openers } from "lib/resource-proxy";
import { expect, it, vi } from "vitest";

it("runs once, and lets go of every owner's resources although a stop fails", async () => {
  setAppender(() => undefined);
  const close = vi.fn(async () => undefined);
  createProxy({ "remote-data-manager": async () => ({ close }) } as unknown as Openers);
  // The owner is part of the id, so each owner holds a resource of its own.
  for (const owner of Object.values(owners)) await holdResources(owner, [{ id: ["remote-data-manager", owner] }]);
  const stop = vi.fn(() => Promise.reject(new Error("router")));
  bindShutdown(stop);

  const first = shutdown();
  // `toBe` asks for the very same promise, so a second caller waits for the first run.
  expect(shutdown()).toBe(first);
  await first;
  expect(stop).toHaveBeenCalledOnce();
  // Closing may end after the promise of `shutdown` has settled, hence the wait.
  await vi.waitFor(() => expect(close).toHaveBeenCalledTimes(3));
});
