import type { Take } from "app/media/clip/core";
import { takeDatabase } from "app/media/clip/kept";
import { type IDBPDatabase, openDB } from "idb";
import type { ClipId, DocumentId, SlideId } from "model/types";

/** A take on its way into a presentation. */
export interface HeldTake {
  readonly take: Take;
  readonly documentId: DocumentId;
  /** Those that are to show it. Absent until the person has kept it. */
  readonly slideIds?: ReadonlySet<SlideId>;
}

const STORE = "take";

/** Closed again at once, so that it can be deleted at any time. */
async function inDatabase<Result>(id: ClipId, use: (db: IDBPDatabase) => Promise<Result>): Promise<Result> {
  const db = await openDB(takeDatabase(id), 1, { upgrade: (made) => void made.createObjectStore(STORE) });
  return use(db).finally(() => db.close());
}

export async function storeTake(held: HeldTake): Promise<void> {
  await inDatabase(held.take.id, (db) => db.put(STORE, held, held.take.id));
}

export function readTake(id: ClipId): Promise<HeldTake | undefined> {
  return inDatabase(id, (db) => db.get(STORE, id));
}
