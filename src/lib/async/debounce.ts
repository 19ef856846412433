export interface Debounced<Args extends readonly unknown[]> {
  (...args: Args): void;
  /** Runs what is pending now. */
  flush(): void;
  cancel(): void;
}

/** Once, with the latest arguments, ms after the last call. */
export function debounce<Args extends readonly unknown[]>(
  callback: (...args: Args) => void,
  ms: number,
): Debounced<Args> {
  let pending: { readonly args: Args; readonly timer: ReturnType<typeof setTimeout> } | undefined;

  function cancel(): void {
    clearTimeout(pending?.timer);
    pending = undefined;
  }

  function flush(): void {
    const due = pending;
    cancel();
    if (due) callback(...due.args);
  }

  function call(...args: Args): void {
    cancel();
    pending = { args, timer: setTimeout(flush, ms) };
  }

  return Object.assign(call, { flush, cancel });
}
