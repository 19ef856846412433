import type { AppState } from "app/state";

let initial: AppState | undefined;
let current: AppState | undefined;
let openBatches = 0;
let announced: AppState | undefined;
const listeners = new Set<() => void>();

/** Gives the store its first state, the one that `resetState` returns to. */
export function initState(state: AppState): void {
  initial = state;
  setState(state);
}

/** For effects, developer tools and tests; handlers and subscriptions are given the state. */
export function getState(): AppState {
  if (!current) throw new Error("The store has no state yet: call initState first.");
  return current;
}

export function setState(state: AppState): void {
  batch(() => {
    current = state;
  });
}

/** Without telling listeners, who hear of it with the next change. */
export function setStateUntold(state: AppState): void {
  if (announced === current) announced = state;
  current = state;
}

export function resetState(): void {
  if (initial) setState(initial);
}

/** Listeners hear of all the changes that `run` makes once, when it is done. */
export function batch(run: () => void): void {
  openBatches += 1;
  try {
    run();
  } finally {
    openBatches -= 1;
    if (openBatches === 0 && announced !== current) {
      announced = current;
      for (const listener of listeners) listener();
    }
  }
}

export function onStateChange(listener: () => void): void {
  listeners.add(listener);
}
