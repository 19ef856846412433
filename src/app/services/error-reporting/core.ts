import { isPlainObject } from "lib/equal";
import { errorData } from "lib/error";
import { withoutJoinTokens } from "lib/net/url";

export type ReportData = Readonly<Record<string, unknown>>;

/** One error and its data, from a message and whatever was at hand when something failed. */
export function errorWithData(message: string, details: unknown, cause?: unknown): { error: Error; data: ReportData } {
  if (isPlainObject(details)) {
    const below = cause === undefined ? { error: new Error(message), data: {} } : errorWithData(message, cause);
    return { error: below.error, data: { ...below.data, ...details } };
  }
  if (!(details instanceof Error)) return { error: new Error(`${message}: ${String(details)}`), data: {} };
  const text = `${message}: ${details.message}`;
  const data = errorData(details);
  if (details.cause !== undefined && details.cause !== details) return errorWithData(text, data, details.cause);
  // A copy: the caller may still show the error's own message to the person.
  return { error: Object.assign(new Error(text), { name: details.name, stack: details.stack }), data };
}

const FRAMES_AT_EACH_END = 100;

export function shortenStack<Frame>(frames: readonly Frame[]): Frame[] {
  if (frames.length <= 2 * FRAMES_AT_EACH_END) return [...frames];
  return [...frames.slice(0, FRAMES_AT_EACH_END), ...frames.slice(-FRAMES_AT_EACH_END)];
}

/** Queries hold authorisation codes and signatures, and links for joining hold their token in the path. */
export function withoutSecrets(text: string): string {
  return withoutJoinTokens(text.replace(/\?[^\s"]*=[^\s"]*/g, ""));
}
