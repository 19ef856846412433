import { holdResources, type Opener, type Resource, type ResourceSpec, resourceKey } from "lib/resource-proxy";
import { type AccessMode, createCrate, type Persister } from "lib/storage/crate";
import type { UserId } from "model/types";
import { inBackground } from "sync/runs";

export const SUPERVISOR_OWNER = "sync-supervisor";

export type ManagerSpec = ResourceSpec<"document-manager" | "object-manager">;

export interface Supervised {
  isSynced(): boolean;
  /** "read-only": it doesn't send what other windows have stored, and so can't answer for that. */
  readonly accessMode?: AccessMode;
}

/** Keeps a manager open while it has something unsent, and opens it again after a restart to send it. */
export interface Supervisor extends Resource {
  /** Again whenever the manager's answer may have changed. */
  register(spec: ManagerSpec, manager: Supervised): void;
  /** On this device: in other windows too, and in managers that could not be opened. */
  hasUnsent(): Promise<boolean>;
}

interface Note {
  readonly userId?: UserId;
  /** The ManagerSpec, as JSON text. */
  readonly spec: string;
}

function reopening({ id, opts }: ManagerSpec): ManagerSpec {
  return id[0] === "document-manager" ? { id, opts: { ...opts, localFirst: true } } : { id, opts };
}

async function openNotes(persister: Persister | undefined) {
  const crate = createCrate<{ unsent: ReadonlyMap<string, Note> }>({
    path: ["sync-supervisor"],
    kinds: { unsent: "map" },
    writtenByAll: ["unsent"],
    persister,
  });
  await crate.open();
  return crate;
}

/** Whoever's they are; for when no supervisor runs, since nobody is signed in. */
export async function hasUnsentNotes(persister: Persister): Promise<boolean> {
  const crate = await openNotes(persister);
  const hasNotes = crate.data.get().unsent.size > 0;
  await crate.close();
  return hasNotes;
}

export const openSupervisor: Opener<"sync-supervisor"> = async (_id, { persister, userId }) => {
  const crate = await openNotes(persister);
  const windowId = crypto.randomUUID();
  let isOpen = true;

  /** This window's notes and those it found at its start. Somebody else's wait for that person's next sign-in. */
  function notes(): readonly (readonly [key: string, spec: ManagerSpec])[] {
    const own = [...crate.data.get().unsent].filter(([, note]) => note.userId === userId);
    return own.map(([key, note]) => [key, JSON.parse(note.spec)]);
  }

  function holdUnsent(): void {
    inBackground(
      holdResources(
        SUPERVISOR_OWNER,
        notes().map(([, spec]) => reopening(spec)),
      ),
    );
  }

  const ownKey = ({ id }: ManagerSpec) => `${windowId} ${resourceKey(id)}`;

  function remember(spec: ManagerSpec): void {
    const k = ownKey(spec);
    if (crate.data.get().unsent.has(k)) return;
    void crate.transact([{ id: "unsent", opType: "assoc", k, v: { userId, spec: JSON.stringify(spec) } }]);
    holdUnsent();
  }

  function forget(synced: ManagerSpec, { accessMode }: Supervised): void {
    const done = notes().filter(([key, { id }]) =>
      accessMode === "read-only" ? key === ownKey(synced) : resourceKey(id) === resourceKey(synced.id),
    );
    if (done.length === 0) return;
    void crate.transact(done.map(([k]) => ({ id: "unsent", opType: "dissoc", k })));
    holdUnsent();
  }

  holdUnsent();
  return {
    register(spec, manager) {
      if (!isOpen) return;
      if (manager.isSynced()) forget(spec, manager);
      else remember(spec);
    },
    async hasUnsent() {
      await crate.settled();
      return persister && crate.accessMode !== "unavailable" ? hasUnsentNotes(persister) : notes().length > 0;
    },
    async close() {
      isOpen = false;
      await holdResources(SUPERVISOR_OWNER, []);
      await crate.close();
    },
  };
};
