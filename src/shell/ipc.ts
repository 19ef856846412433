/*
 * Carries messages between the shell and its pages. Each message arrives as text that decodes to
 * an array, a kind followed by its arguments; once its sender has passed the check, the kind picks
 * a handler from one of two maps, which also gets the sending window. A request's result goes back
 * encoded, while a plain message only has its failures logged. Handlers have to be registered
 * before the first message of their kind, or its delivery fails.
 */
import type { ShellMessages, ShellNotice, ShellRequests } from "api/shell";
import type { BridgeMessage, HostWindow } from "host/types";
import { read, write } from "lib/codec/transit";
import { logAndNotify } from "shell/exception-tracker";
import { state } from "shell/state";
import { isOwnPage } from "shell/url";

export const channel = "ostrel-shell";

/**
 * The argument type never lets handlers of different signatures share one map; the typed functions
 * below keep kind and arguments matched.
 */
type Handlers = Map<string, (sender: HostWindow, ...args: never) => unknown>;

const messageHandlers: Handlers = new Map();
const requestHandlers: Handlers = new Map();
let stopListening: (() => void) | undefined;

/** The file that owns a kind registers its handler. */
export function handleMessage<Kind extends keyof ShellMessages>(
  kind: Kind,
  handler: (sender: HostWindow, ...args: ShellMessages[Kind]) => void,
): void {
  // One handler per kind: a later registration replaces the earlier one.
  messageHandlers.set(kind, handler);
}

export function handleRequest<Kind extends keyof ShellRequests>(
  kind: Kind,
  handler: (sender: HostWindow, ...args: ShellRequests[Kind]["args"]) => Promise<ShellRequests[Kind]["answer"]>,
): void {
  requestHandlers.set(kind, handler);
}

/** Neither something embedded in a window nor another site that has taken it over. */
export function isFromOwnPage({ byTopPage, url }: BridgeMessage): boolean {
  return byTopPage && isOwnPage(url);
}

async function deliver(handlers: Handlers, { window, text }: BridgeMessage): Promise<unknown> {
  const message = read(text);
  // Anything but an array leaves the kind undefined, which ends in the error below.
  const [kind, ...args] = Array.isArray(message) ? message : [];
  const handler = handlers.get(kind);
  if (!handler) throw new Error(`The shell has no handler for the message ${JSON.stringify(kind)}.`);
  return handler(window, ...(args as never));
}

function receive(message: BridgeMessage): Promise<string> | void {
  // The sign-in window is ignored here even when it shows the application's own origin.
  if (!isFromOwnPage(message) || message.window === state.authWindow) return;
  if (message.answered) return deliver(requestHandlers, message).then(write);
  deliver(messageHandlers, message).catch(logAndNotify);
}

/** From the application window's creation to log-out. */
export function subscribe(): void {
  if (stopListening) throw new Error("The shell listens to its pages already.");
  stopListening = state.host.onMessage(receive);
}

export function unsubscribe(): void {
  // Does nothing when not subscribed; clearing the field lets subscribe run again.
  stopListening?.();
  stopListening = undefined;
}

/** To the application window unless another is given; nothing without one. */
export function sendToRenderer(notice: ShellNotice, window: HostWindow | undefined = state.appWindow): void {
  window?.send(write(notice));
}
