// Lamport's fast mutual exclusion over local storage, for pages without the browser's lock service.
import { delay, type RetryHandle, retry } from "lib/async/promise";
import { logger } from "lib/logging";

type Release = () => void;

const log = logger("lib/storage/locking/fast-mutex");
const THREAD_PREFIX = "ostrel-thread-id-";
const CONTENTION_WAIT = 100;
const HEARTBEAT = 10_000;
/** Browsers run the timers of a hidden page once a minute. */
const SILENT_FOR_GOOD = 180_000;

let threadId: string | undefined;

/** Gives this window its thread id. */
export function init(): string {
  if (threadId) log.error("Thread locking already initialized.");
  const id = THREAD_PREFIX + crypto.randomUUID();
  log.debug(`Initializing thread locking for ${id}`);
  // A window that crashes can't take its registration back, so a living one keeps renewing it.
  const register = () => localStorage.setItem(id, String(Date.now()));
  register();
  setInterval(register, HEARTBEAT);
  addEventListener("pageshow", register);
  addEventListener("pagehide", () => localStorage.removeItem(id));
  threadId = id;
  return id;
}

function isHeld(key: string): boolean {
  const holder = localStorage.getItem(key);
  return holder !== null && Date.now() - Number(localStorage.getItem(holder)) < SILENT_FOR_GOOD;
}

/** Gives the way to let go, or nothing when the lock is held. */
export async function acquire(name: string): Promise<Release | undefined> {
  const thread = threadId ?? init();
  const [keyA, keyB] = [`ostrel-mutex-A-${name}`, `ostrel-mutex-B-${name}`];
  log.debug("Requesting lock on", name, "by", thread);
  localStorage.setItem(keyA, thread);
  if (isHeld(keyB)) {
    log.debug("Resource already locked. Lock rejected on", name, "for", thread);
    return undefined;
  }
  localStorage.setItem(keyB, thread);
  if (localStorage.getItem(keyA) !== thread) {
    log.warn("Lock contention detected for", name);
    await delay(CONTENTION_WAIT);
    if (localStorage.getItem(keyB) !== thread) {
      log.warn("Lock contention not resolved for", name, "retrying ...");
      return acquire(name);
    }
  }
  log.debug("Lock granted on", name, "for", thread);
  return () => {
    log.debug("Releasing lock", keyB);
    localStorage.removeItem(keyB);
  };
}

/** Asks every 100 ms until the lock is granted. */
export function acquireWithRetry(name: string): RetryHandle<Release> {
  async function attempt(): Promise<Release> {
    const release = await acquire(name);
    if (!release) throw new Error("Attempt to acquire a lock failed");
    return release;
  }
  return retry(attempt, { initialDelay: 100, maxDelay: 100 });
}
