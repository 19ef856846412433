import { acquire } from "lib/storage/locking/fast-mutex";

export type Release = () => void;

export interface LockRequest {
  /** "exclusive" */
  readonly mode?: LockMode;
  /** Gives nothing in place of waiting for a lock that is taken. */
  readonly ifAvailable?: boolean;
  readonly signal?: AbortSignal;
}

/** Pages that aren't served securely have none. */
function lockService(): LockManager | undefined {
  return globalThis.navigator?.locks ?? undefined;
}

/** Held until it is released or the window goes away. */
export function requestWebLock(name: string, request: LockRequest = {}): Promise<Release | undefined> {
  const service = lockService();
  if (!service) return Promise.reject(new Error("Web Locks API isn't supported in this browser."));
  return new Promise((grant, reject) => {
    const hold = (lock: Lock | null) => (lock ? new Promise<void>((release) => grant(release)) : grant(undefined));
    service.request(name, { mode: "exclusive", ...request }, hold).catch(reject);
  });
}

/** One holder over all windows: gives the way to let go, or nothing when another one has it. */
export function tryLock(name: string): Promise<Release | undefined> {
  return lockService() ? requestWebLock(name, { ifAvailable: true }) : acquire(name);
}
