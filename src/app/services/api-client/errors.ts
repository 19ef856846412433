import * as transit from "lib/codec/transit";
import { isPlainObject } from "lib/equal";
import { type ErrorData, errorData } from "lib/error";

export type ErrorKind =
  | "network"
  | "forbidden"
  | "invalid-session"
  | "too-large"
  | "no-access"
  | "request-code"
  | "timed-out"
  | "server-error"
  | "client-error"
  | "unknown";

/** What callers switch on, in place of the status. */
export function classifyError(error: unknown, options: { readonly forbiddenOn404?: boolean } = {}): ErrorKind {
  const { status = 0, reason, source, code } = errorData(error);
  if (error instanceof TypeError || (error instanceof Error && error.cause instanceof TypeError)) return "network";
  if (status === 403 || (status === 404 && options.forbiddenOn404)) return "forbidden";
  if (reason === "requests-ignored" || status === 401 || source === "auth-manager") return "invalid-session";
  if (status === 413) return "too-large";
  if (code === "no-access" || code === "request-code") return code;
  if (reason === "timeout") return "timed-out";
  if (status >= 500 && status <= 599) return "server-error";
  if (status >= 400 && status <= 499) return "client-error";
  return "unknown";
}

/** The backend has said nothing about the question itself: asking again may go well. */
export function isTransient(error: unknown): boolean {
  const kind = classifyError(error);
  return kind === "network" || kind === "timed-out" || kind === "server-error" || errorData(error).status === 429;
}

/** What the backend said along with a refusal; empty when that is no Transit map. */
export function errorBody({ body }: ErrorData): Readonly<Record<string, unknown>> {
  try {
    const value = typeof body === "string" && body ? transit.read(body) : undefined;
    return isPlainObject(value) ? value : {};
  } catch {
    return {};
  }
}

/** Lifts the code of a refused document into its error's data. */
export function accessErrorData(data: ErrorData): Partial<ErrorData> {
  const { code } = errorBody(data);
  return code === "no-access" || code === "request-code" ? { code } : {};
}
