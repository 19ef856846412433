import { useSyncExternalStore } from "react";
import type { View } from "views";

let views: ReadonlyMap<string, View> = new Map();
const listeners = new Set<() => void>();

function change(edit: (next: Map<string, View>) => void): void {
  const next = new Map(views);
  edit(next);
  views = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The answer takes it away again, unless another view has taken its key since. */
export function registerView(key: string, view: View): () => void {
  change((next) => next.set(key, view));
  return () => {
    if (views.get(key) === view) change((next) => next.delete(key));
  };
}

/** Overlays that features add for every window; the app frame and the speaker view's window show them. */
export const RegisteredViews: View = () =>
  [...useSyncExternalStore(subscribe, () => views)].map(([key, Registered]) => <Registered key={key} />);
