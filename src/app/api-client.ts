/**
 * Names the kinds that a failed request is sorted into.
 */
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
