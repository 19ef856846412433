/**
 * Keeps a set of listeners for each event and calls them at once, in the order they were added. A
 * listener that throws keeps the later ones from being called and the error reaches whoever
 * triggered.
 */
type Named<Events> = { readonly [Name in keyof Events]: readonly unknown[] };

/** `Events`: an event's name with its arguments. */
export interface Emitter<Events extends Named<Events>> {
  trigger<Name extends keyof Events>(name: Name, ...args: Events[Name]): void;
  /** Gives the way to stop. */
  listen<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): () => void;
  clear(): void;
}
export type Listen<Events extends Named<Events>> = Emitter<Events>["listen"];

export function createEmitter<Events extends Named<Events>>(): Emitter<Events> {
  let listeners: { [Name in keyof Events]?: Set<(...args: Events[Name]) => void> } = {};
  return {
    trigger(name, ...args) {
      // A copy, so that listeners added or removed meanwhile take effect from the next trigger.
      for (const listener of [...(listeners[name] ?? [])]) listener(...args);
    },
    listen(name, listener) {
      const own = listeners[name] ?? new Set();
      listeners[name] = own.add(listener);
      return () => own.delete(listener);
    },
    clear() {
      listeners = {};
    },
  };
}
