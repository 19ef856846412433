import { type Backend, perBackend } from "backend/context";
import { tooOften } from "backend/refusal";

interface Limit {
  readonly times: number;
  /** Milliseconds. */
  readonly within: number;
  readonly message: string;
}

const sweepAbove = 10_000;

/** Gives a function that counts one use under a key, and refuses with 429 when there were too many. */
export function rateLimit({ times, within, message }: Limit): (backend: Backend, key: string) => void {
  const usesOf = perBackend(() => new Map<string, readonly number[]>());
  return (backend, key) => {
    const uses = usesOf(backend);
    const now = Date.now();
    const isRecent = (time: number) => time > now - within;
    if (uses.size > sweepAbove) {
      for (const [other, list] of uses) if (!list.some(isRecent)) uses.delete(other);
    }
    const recent = (uses.get(key) ?? []).filter(isRecent);
    if (recent.length >= times) throw tooOften(message);
    uses.set(key, [...recent, now]);
  };
}
