export interface Ration {
  /** While this holds; always. */
  readonly applies?: () => boolean;
  readonly syncs: number;
  /** ms */
  readonly per: number;
}

/** A strategy's `wrap` that lets so many syncs through in a period, and one for all the others when it ends. */
export function rationSyncs({ applies = () => true, syncs, per }: Ration): (sync: () => void) => void {
  let used = 0;
  let deferred: (() => void) | undefined;

  function endPeriod(): void {
    const waiting = deferred;
    used = 0;
    deferred = undefined;
    if (waiting) wrap(waiting);
  }

  function wrap(sync: () => void): void {
    if (applies()) {
      if (used === 0) setTimeout(endPeriod, per);
      used += 1;
      if (used > syncs) {
        deferred = sync;
        return;
      }
    }
    sync();
  }

  return wrap;
}
