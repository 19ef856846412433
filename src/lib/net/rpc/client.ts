/*
 * Sends calls by name over a shared transport and matches the answers to the promises that wait
 * for them. A client is both sides at once: `handleMessage` answers the `syn` and `call` messages
 * that the transport delivers, and passes `ack` and `resp` on to what waits here. Which window
 * runs a call is thus decided by the transport's delivery. `start` has to come first; calls made
 * before the first `ack` wait for it in `ask`.
 */
import { isPlainObject } from "lib/equal";
import { AppError, type ErrorData, errorData, errorMessage } from "lib/error";

/** Calls that the leading window runs for all. */
export interface RpcClient<Handlers extends RpcHandlers = RpcHandlers> {
  /** Until another window has answered. */
  start(): Promise<void>;
  call<Name extends keyof Handlers>(
    name: Name,
    ...args: Parameters<Handlers[Name]>
  ): Promise<Awaited<ReturnType<Handlers[Name]>>>;
}
export type RpcHandlers = Readonly<Record<string, (...args: never[]) => unknown>>;

export interface RpcTransport {
  send(message: unknown): void;
  subscribe(listener: (message: unknown) => void): void;
}

/**
 * Requests carry `client` and replies carry `to`. `BroadcastPubSubTransport` routes by these two
 * fields, so a new kind of message needs the right one.
 */
export type RpcMessage =
  | { readonly type: "syn"; readonly client: string }
  | { readonly type: "ack"; readonly to: string }
  | {
      readonly type: "call";
      readonly id: number;
      readonly client: string;
      readonly handler: string;
      readonly args: readonly unknown[];
    }
  | {
      readonly type: "resp";
      readonly id: number;
      readonly to: string;
      readonly result?: unknown;
      readonly error?: ErrorData;
    };
type Message<Type extends RpcMessage["type"]> = Extract<RpcMessage, { type: Type }>;

const HANDSHAKE_INTERVAL = 100;
/**
 * Shared by the clients of one window, but other windows count from 0 too, so an answer is matched
 * by `to` as well as by `id`.
 */
let lastCallId = 0;

/** All windows give the same handlers. */
export function createClient<Handlers extends RpcHandlers>(options: {
  readonly handlers: Handlers;
  readonly transport: RpcTransport;
  readonly log?: (line: string) => void;
}): RpcClient<Handlers> {
  const { handlers, transport, log = () => {} } = options;
  const clientId = crypto.randomUUID();
  const pending = new Map<number, (answer: Message<"resp">) => void>();
  /** Absent until the start. */
  let handshake: Promise<void> | undefined;
  let onAck: (() => void) | undefined;

  const send = (message: RpcMessage) => transport.send(message);

  function handlerNamed(name: string): (...args: readonly unknown[]) => unknown {
    if (!Object.hasOwn(handlers, name)) throw new Error("Handler is not defined");
    return handlers[name] as (...args: readonly unknown[]) => unknown;
  }

  async function handleCall({ id, client: to, handler, args }: Message<"call">): Promise<void> {
    try {
      // Awaited inside the `try`, so that a rejected promise becomes an `error` answer just as a
      // throw does.
      send({ type: "resp", id, to, result: await handlerNamed(handler)(...args) });
    } catch (error) {
      send({
        type: "resp",
        id,
        to,
        error: { message: errorMessage(error), reason: errorData(error).reason, handler, args },
      });
    }
  }

  function handleMessage(received: unknown): void {
    log(`handling msg ${JSON.stringify(received)}`);
    const message = (isPlainObject(received) ? received : {}) as RpcMessage;
    // Read before the checks, which have narrowed `message` to `never` by the branch that logs the
    // type.
    const type: string = message.type;
    if (message.type === "syn") send({ type: "ack", to: message.client });
    else if (message.type === "ack") onAck?.();
    else if (message.type === "call") void handleCall(message);
    else if (message.type !== "resp") log(`unsupported message type: ${type}`);
    else if (message.to === clientId) pending.get(message.id)?.(message);
  }

  async function ask(call: Message<"call">): Promise<unknown> {
    await handshake;
    const { result, error } = await new Promise<Message<"resp">>((resolve) => {
      // Registered before sending, so that even an answer arriving during `send` would find it.
      pending.set(call.id, resolve);
      send(call);
    });
    pending.delete(call.id);
    if (error) throw new AppError("RPC call failed", error);
    return result;
  }

  return {
    start() {
      if (handshake) throw new Error("RPC client is already active");
      // Repeated because a `syn` sent before any window leads goes unheard. The first one leaves
      // after 100 ms, not at once.
      const asking = setInterval(() => send({ type: "syn", client: clientId }), HANDSHAKE_INTERVAL);
      handshake = new Promise<void>((resolve) => {
        onAck = resolve;
      }).then(() => clearInterval(asking));
      transport.subscribe(handleMessage);
      return handshake;
    },
    call(name, ...args) {
      if (!handshake) throw new Error("RPC client not active");
      const handler = String(name);
      // An unknown name throws here, at the caller, before an id is used or anything is sent.
      handlerNamed(handler);
      return ask({ type: "call", id: ++lastCallId, client: clientId, handler, args }) as Promise<never>;
    },
  };
}
