import { read, write } from "lib/codec/transit";
import { isPlainObject } from "lib/equal";
import type { RpcTransport } from "lib/net/rpc/client";
import { requestWebLock } from "lib/storage/locking";
import { acquireWithRetry } from "lib/storage/locking/fast-mutex";

/**
 * Messages between the windows of one origin, through the change notices of local storage.
 * The leader is whoever holds the topic's lock: only it hears requests, and an answer only the window that asked.
 */
export class BroadcastPubSubTransport implements RpcTransport {
  private readonly key: string;
  private readonly clients = new Set<unknown>();
  private listener?: (message: unknown) => void;
  private isLeader = false;

  constructor({ topic, onLeader }: { readonly topic: string; readonly onLeader?: () => void }) {
    this.key = `ostrel-broadcast-${topic}`;
    void requestWebLock(this.key)
      .catch(() => acquireWithRetry(this.key).promise)
      .then(() => {
        this.isLeader = true;
        onLeader?.();
      });
  }

  send(message: unknown): void {
    if (isPlainObject(message) && "client" in message) this.clients.add(message.client);
    const text = write(message);
    // Taken out again at once, so that the same message twice is two changes.
    localStorage.setItem(this.key, text);
    localStorage.removeItem(this.key);
    // A window gets no notice of its own changes.
    queueMicrotask(() => this.deliver(text));
  }

  subscribe(listener: (message: unknown) => void): void {
    if (!this.listener)
      addEventListener("storage", ({ key, newValue }) => key === this.key && newValue && this.deliver(newValue));
    this.listener = listener;
  }

  private deliver(text: string): void {
    const message = read(text);
    const isForThisWindow = isPlainObject(message) && "to" in message ? this.clients.has(message.to) : this.isLeader;
    if (isForThisWindow) this.listener?.(message);
  }
}
