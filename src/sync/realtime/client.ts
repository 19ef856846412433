import type { RequestFn } from "api/endpoints";
import type { ClientId } from "api/ids";
import type { ChannelName, SubscriptionRefusal } from "api/realtime";
import { createEmitter } from "lib/async/emitter";
import { delay, retry } from "lib/async/promise";
import type Pusher from "pusher-js";
import { createAuthorizer } from "sync/realtime/authorization";
import type { RealtimeChannel, RealtimeClient } from "sync/realtime/types";

type ChannelEmitter = ReturnType<typeof createEmitter<Record<string, [data: never, from?: never]>>>;

const RETRY_DELAY = 5000;
/** Taking the library in would hold the window's first page up, which pulls what it shows. */
const HEAD_START = 300;

/** Channels can be subscribed and bound at once; they come to life when the library has been loaded. */
function createRealtimeClient(request: RequestFn, clientId: ClientId): RealtimeClient {
  const authorizer = createAuthorizer(request, clientId);
  const connection = createEmitter<{ disconnected: [] }>();
  const channels = new Map<ChannelName, ChannelEmitter>();
  const closed = new Set<ChannelName>();
  let pusher: Pusher | undefined;

  const isConnected = () => pusher?.connection.state === "connected";

  function attach(name: ChannelName, emitter: ChannelEmitter): void {
    const channel = pusher?.subscribe(name);
    channel?.bind_global((event: string, data: never) => {
      if (event === "pusher:subscription_error" && (data as Partial<SubscriptionRefusal> | undefined)?.closed)
        closed.add(name);
      if (event === "pusher:subscription_succeeded") closed.delete(name);
      if (event !== "client-change") emitter.trigger(event, data);
    });
    // The library tells the sender only to those who listen by name.
    channel?.bind("client-change", (data: never, from: never) => emitter.trigger("client-change", data, from));
    channel?.bind("pusher:subscription_error", () => setTimeout(subscribeAgain, RETRY_DELAY, name, emitter));
  }

  /** The library would wait for the next connection; but the backend may only have been busy, or the document not there yet. */
  function subscribeAgain(name: ChannelName, emitter: ChannelEmitter): void {
    if (channels.get(name) !== emitter || !isConnected()) return;
    pusher?.channel(name)?.disconnect();
    pusher?.subscribe(name);
  }

  function subscribe(name: ChannelName): RealtimeChannel {
    const emitter = channels.get(name) ?? createEmitter();
    if (!channels.has(name)) attach(name, emitter);
    channels.set(name, emitter);
    return {
      bind: emitter.listen,
      trigger(event, data) {
        const channel = pusher?.channel(name);
        if (channel?.subscribed) channel.trigger(event, data);
      },
    };
  }

  function unsubscribe(name: ChannelName): void {
    authorizer.cancel(name);
    channels.delete(name);
    closed.delete(name);
    const channel = pusher?.channel(name);
    if (!channel) return;
    channel.unbind_all();
    // Left to itself, the library would put this off until the authorisation that was just cancelled has ended.
    channel.unsubscribe();
    channel.disconnect();
    pusher?.unsubscribe(name);
  }

  const loading = delay(HEAD_START).then(() => retry(() => import("sync/realtime/pusher")).promise);
  void loading.then((library) => {
    pusher = library?.connect(authorizer);
    pusher?.connection.bind("state_change", () => isConnected() || connection.trigger("disconnected"));
    for (const [name, emitter] of channels) attach(name, emitter);
  });

  return {
    clientId,
    global: subscribe("global"),
    subscribe,
    unsubscribe,
    isConnected,
    isClosed: (name) => closed.has(name),
    onDisconnected: (listener) => connection.listen("disconnected", listener),
  };
}

let windowClient: RealtimeClient | undefined;

/** The window's one connection, whoever asks; `request` signs its subscriptions. */
export function realtimeClient(request: RequestFn, clientId: ClientId): RealtimeClient {
  windowClient ??= createRealtimeClient(request, clientId);
  return windowClient;
}
