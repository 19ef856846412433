import type { Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import { allLiveData, setObject } from "backend/objects/store";
import { demoPeople } from "backend/seed/cast";
import { daysAgo } from "backend/seed/time";
import { HOUR } from "lib/time";

/** The notifications follow from what happened in the decks. All but those of the last two days have been read. */
export function seedInboxes(backend: Backend): void {
  for (const { userId } of Object.values(demoPeople)) {
    const vspace: Keyspace = ["user-vspace", userId];
    for (const [id, notification] of allLiveData(backend, vspace, "notification")) {
      if (notification.sentAt > daysAgo(2)) continue;
      const readAt = notification.sentAt + HOUR;
      setObject(backend, vspace, "notification", id, { ...notification, seenAt: readAt, readAt });
    }
  }
}
