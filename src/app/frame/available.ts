import { isAbsent } from "store/areas";
import { type EventId, isHandled } from "store/events";
import { pending } from "store/pending";

/** False for what isn't built yet: no menu item, key or button may look as if it worked. */
export function isAvailable(event: EventId): boolean {
  return isHandled(event) || (isAbsent(event) && !pending.events.includes(event));
}
