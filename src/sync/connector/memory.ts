import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, ObjectMap } from "api/objects";
import { type KeyspaceConnector, NEVER_STORED, NOTHING_PULLED } from "sync/protocols";

export interface MemoryConnectorOptions {
  readonly keyspace: Keyspace;
  readonly objects?: ObjectMap;
  /** Every pull answers with the whole set, and says so. */
  readonly full?: boolean;
}

/** Nothing is ever purged here, so it never changes. */
const CHECKPOINT = "";

/** A backend in memory, for tests and for a manager that is given no other. */
export function memoryConnector({
  keyspace,
  objects: initial,
  full = false,
}: MemoryConnectorOptions): KeyspaceConnector {
  const connectorId = crypto.randomUUID();
  const objects = new Map<ObjectId, KeyspaceObject & { readonly writtenBy?: string }>(Object.entries(initial ?? {}));
  const versions = new Map<ObjectId, number>();
  let version = initial ? 0 : NOTHING_PULLED;
  return {
    keyspace,
    async pull(sinceVersion, { checkpoint = CHECKPOINT } = {}) {
      const isWhole = full || checkpoint !== CHECKPOINT;
      const chosen = [...objects].filter(([id]) => isWhole || (versions.get(id) ?? 0) > sinceVersion);
      return { version, objects: Object.fromEntries(chosen), full, checkpoint: CHECKPOINT };
    },
    async push({ objects: written, version: base, writerId = connectorId }) {
      const candidate = version + 1;
      for (const [id, object] of Object.entries(written)) {
        const isOvertaken = (versions.get(id) ?? NEVER_STORED) > base;
        if (!isOvertaken) objects.set(id, { ...object, writtenBy: writerId });
        versions.set(id, candidate);
        version = candidate;
      }
      return { version };
    },
  };
}
