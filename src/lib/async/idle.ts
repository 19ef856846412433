/** When the page has nothing better to do; with `timeout`, after so many ms at the latest. */
export function idle(timeout?: number): Promise<unknown> {
  return new Promise((resolve) =>
    "requestIdleCallback" in globalThis ? requestIdleCallback(resolve, { timeout }) : setTimeout(resolve),
  );
}
