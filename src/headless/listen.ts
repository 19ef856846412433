/**
 * Adds a map of typed handlers to one target at once and hands back a single undo function, ready
 * to serve as an effect's cleanup.
 */
type Events = GlobalEventHandlersEventMap & WindowEventHandlersEventMap & HTMLMediaElementEventMap;
export type Listeners = { readonly [Type in keyof Events]?: (event: Events[Type]) => void };

/** Adds native listeners; gives the way to remove them all. */
export function listen(target: EventTarget, listeners: Listeners, options?: AddEventListenerOptions): () => void {
  const entries = Object.entries(listeners) as [string, EventListener][];
  for (const [type, listener] of entries) target.addEventListener(type, listener, options);
  // A listener is found again by type, function and capture flag, so the same entries and options
  // are used.
  return () => {
    for (const [type, listener] of entries) target.removeEventListener(type, listener, options);
  };
}
