import { type Backend, perBackend } from "backend/context";
import { tooOften } from "backend/refusal";

interface Limit {
  readonly times: number;
  /** Milliseconds. */
  readonly within: number;
}

const sweepAbove = 10_000;

/** Gives a function that counts one use under a key, and tells whether it was within the limit; or only tells. */
export function allowance({ times, within }: Limit) {
  const usesOf = perBackend(() => new Map<string, readonly number[]>());
  return (backend: Backend, key: string, { counts = true } = {}): boolean => {
    const uses = usesOf(backend);
    const now = Date.now();
    const isRecent = (time: number) => time > now - within;
    if (uses.size > sweepAbove) {
      for (const [other, list] of uses) if (!list.some(isRecent)) uses.delete(other);
    }
    const recent = (uses.get(key) ?? []).filter(isRecent);
    if (recent.length >= times) return false;
    if (counts) uses.set(key, [...recent, now]);
    return true;
  };
}

/** The same, but a use beyond the limit is refused with 429. */
export function rateLimit(limit: Limit & { readonly message: string }): (backend: Backend, key: string) => void {
  const isAllowed = allowance(limit);
  return (backend, key) => {
    if (!isAllowed(backend, key)) throw tooOften(limit.message);
  };
}
