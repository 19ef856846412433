// @vitest-environment happy-dom
import { AppError } from "lib/error";
import { createClient } from "lib/net/rpc/client";
import { BroadcastPubSubTransport } from "lib/net/rpc/transport/broadcast-pubsub";
import { expect, test, vi } from "vitest";

/** Each is given the others' changes of local storage, as another window would be. */
function windows(names: readonly string[]) {
  // A listener's index is its window's index, since a listener is added when its client starts and
  // the test starts the clients in order; `setItem` relies on this to leave out the sender.
  const listeners: ((event: Partial<StorageEvent>) => void)[] = [];
  let sender = -1;
  vi.stubGlobal(
    "addEventListener",
    (type: string, listener: (typeof listeners)[number]) => type === "storage" && listeners.push(listener),
  );
  const stored = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    removeItem: (key: string) => stored.delete(key),
    setItem(key: string, newValue: string) {
      stored.set(key, newValue);
      // Goes over a copy without the sender's listener, as a browser tells only the other windows
      // of a change. The timeout makes the notice arrive after `send` has returned.
      for (const listener of listeners.toSpliced(sender, 1)) setTimeout(listener, 0, { key, newValue });
    },
  });
  return names.map((name, index) => {
    const transport = new BroadcastPubSubTransport({ topic: "test" });
    const send = (message: unknown) => {
      // Has to be set before the send, which calls `setItem` synchronously.
      sender = index;
      transport.send(message);
    };
    const handlers = {
      greet: async (who: string) => `${name} greets ${who}`,
      broken: () => Promise.reject(new AppError("It broke", { reason: "worn" })),
    };
    return createClient({ handlers, transport: { send, subscribe: (listener) => transport.subscribe(listener) } });
  });
}

test("the leader runs the calls of all windows, and each gets its own answer", async () => {
  const clients = windows(["first", "second", "third"]);
  const [first, second] = clients;
  expect(() => first?.call("greet", "x")).toThrow("RPC client not active");
  for (const client of clients) void client.start();
  expect(() => first?.start()).toThrow("RPC client is already active");
  // `toString` is inherited and no handler of its own, so it is refused, and by a throw rather
  // than a rejection.
  expect(() => first?.call("toString" as "broken")).toThrow("Handler is not defined");

  // Made before any handshake is answered, so the calls wait for it. They get the ids 1 to 3, as
  // the refused calls above used up none.
  const answers = await Promise.all(clients.map((client, index) => client.call("greet", `window ${index}`)));
  expect(answers).toEqual(["first greets window 0", "first greets window 1", "first greets window 2"]);
  await expect(second?.call("broken")).rejects.toMatchObject({
    message: "RPC call failed",
    data: { message: "It broke", reason: "worn", handler: "broken", args: [] },
  });
});
