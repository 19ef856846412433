/** Only for failures that nobody asked for. Never hand it a token, a mail's link or a request's query. */
export function logFailure(what: string, error: unknown): void {
  console.error(`[backend] ${what}:`, error);
}
