import { type EventId, registeredEvents } from "store/events";

/** False for what isn't built yet: no menu item, key or button may look as if it worked. */
export function isAvailable(event: EventId): boolean {
  return registeredEvents().includes(event);
}
