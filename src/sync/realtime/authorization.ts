/*
 * Gets the signatures that channel subscriptions need, with retries and a small cache. `authorize`
 * keeps one running attempt per channel in `waiting`, and that entry also decides whether its
 * outcome still counts: a newer call or `cancel` removes it, and the older call then gives
 * undefined.
 */
import type { RequestFn } from "api/endpoints";
import type { ClientId } from "api/ids";
import type { ChannelAuth, ChannelName } from "api/realtime";
import { type RetryHandle, retry } from "lib/async/promise";
import { errorData } from "lib/error";

/** Short: a signature that is used again is not checked against the person's rights again. */
const TIME_TO_LIVE = 10_000;
const CACHE_SIZE = 50;

export interface Authorizer {
  /** Nothing when it was cancelled. */
  authorize(channelName: ChannelName, socketId: string): Promise<ChannelAuth | undefined>;
  cancel(channelName: ChannelName): void;
}

function isNetworkFailure(error: unknown): boolean {
  // `fetch` rejects with a TypeError when the network fails.
  return error instanceof TypeError || errorData(error).transient === true;
}

export function createAuthorizer(request: RequestFn, clientId: ClientId): Authorizer {
  /** The one used last stands last. */
  const cache = new Map<string, { readonly value: ChannelAuth; readonly createdAt: number }>();
  const waiting = new Map<ChannelName, RetryHandle<ChannelAuth>>();

  async function fetchChannelAuth(channelName: ChannelName, socketId: string): Promise<ChannelAuth> {
    const key = `${socketId} ${channelName}`;
    let entry = cache.get(key);
    if (!entry || Date.now() - entry.createdAt >= TIME_TO_LIVE) {
      const value = await request({ path: "/authorize-channel", params: { channelName, clientId, socketId } });
      // Reuse keeps the old `createdAt`, so an entry expires 10 seconds after it was fetched
      // however often it is used.
      entry = { value, createdAt: Date.now() };
    }
    // Setting an existing key would leave it in its old place; deleting it first moves it to the
    // end.
    cache.delete(key);
    cache.set(key, entry);
    // With 51 keys this drops the first; with 50 or fewer, none.
    for (const unused of [...cache.keys()].slice(0, -CACHE_SIZE)) cache.delete(unused);
    return entry.value;
  }

  function cancel(channelName: ChannelName): void {
    waiting.get(channelName)?.stop();
    waiting.delete(channelName);
  }

  async function authorize(channelName: ChannelName, socketId: string): Promise<ChannelAuth | undefined> {
    cancel(channelName);
    const options = { initialDelay: 100, maxDelay: 5000, maxTries: 5, retry: isNetworkFailure };
    const attempt = retry(() => fetchChannelAuth(channelName, socketId), options);
    waiting.set(channelName, attempt);
    // Settled rather than awaited directly, so that a cancelled attempt that rejects still ends in
    // undefined below.
    const [outcome] = await Promise.allSettled([attempt.promise]);
    if (waiting.get(channelName) !== attempt) return undefined;
    waiting.delete(channelName);
    if (outcome.status === "rejected") throw outcome.reason;
    return outcome.value;
  }

  return { authorize, cancel };
}
