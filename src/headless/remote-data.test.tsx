// @vitest-environment happy-dom
import { useRemoteData } from "headless/remote-data";
import { createRemoteDataManager, defaultManager } from "lib/remote-data";
import { createProxy, holdResources, type Openers } from "lib/resource-proxy";
import { memoryStore } from "lib/storage/keyval/memory";
import { act } from "react";
import { createRoot } from "react-dom/client";
import { gate, settle } from "tests/support/sync";
import { expect, onTestFinished, test, vi } from "vitest";

// Follows useRemoteData from before its manager exists to the second of two keys, noting what each
// rendering shows. The key of planet 2 waits until holdResources opens the manager, then gets
// Venus at once. The key of planet 3 hangs on the gate, so the rendering in between would show "3:
// Venus" if the hook handed on what it had heard for the other key.
test("it waits for its manager, and never shows one key's data for another", async () => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  const openers: Partial<Openers> = {
    "remote-data-manager": async () => createRemoteDataManager({ kv: memoryStore() }),
  };
  createProxy(openers as Openers);
  const slow = gate<string>();
  const shown = new Set<string>();
  function Planet({ id }: { id: number }) {
    const { state, data } = useRemoteData({
      key: ["planet", id],
      fetch: async () => (id === 2 ? "Venus" : slow.promise),
    });
    shown.add(`${id}: ${data ?? state}`);
    return null;
  }
  const root = createRoot(document.createElement("div"));
  onTestFinished(() => act(() => root.unmount()));
  const steps = [
    () => root.render(<Planet id={2} />),
    () => holdResources("session", [{ id: defaultManager }]),
    () => root.render(<Planet id={3} />),
    () => slow.open("Earth"),
  ];
  // Each step settles inside its own act, so its renderings are noted before the next step begins.
  for (const step of steps) await act(() => Promise.resolve(step()).then(settle));
  expect([...shown]).toEqual(["2: pending", "2: Venus", "3: pending", "3: Earth"]);
});
