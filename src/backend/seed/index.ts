import { type Backend, isPrivate } from "backend/context";
import { fact, setFact } from "backend/database/facts";
import { seedFolders } from "backend/seed/folders";
import { seedInboxes } from "backend/seed/inboxes";
import { seedPeople } from "backend/seed/people";
import { seedVideos } from "backend/seed/videos";
import { seedWorkspaces } from "backend/seed/workspaces";

type SeedPart = (backend: Backend) => void | Promise<void>;

/** Loaded when they are needed: composing them would hold up every later start. */
const seedDecks: SeedPart = async (backend) => (await import("backend/seed/decks")).seedDecks(backend);
const seedVisits: SeedPart = async (backend) => (await import("backend/seed/visits")).seedVisits(backend);

/** In this order, as one database transaction. */
const demonstration: readonly SeedPart[] = [
  seedPeople,
  seedWorkspaces,
  seedFolders,
  seedVideos,
  seedDecks,
  seedInboxes,
  seedVisits,
];

/** Fills an empty database. Demonstration people have no passwords, so a backend that others can reach gets none. */
export async function seed(backend: Backend): Promise<void> {
  if (!isPrivate(backend)) return;
  for (const part of demonstration) await part(backend);
}

/** What a database from before there were templates gets too. Once, so that a template that people delete stays away. */
export async function topUp(backend: Backend): Promise<void> {
  const { db } = backend;
  if (!isPrivate(backend) || fact(db, "library-templates") !== undefined) return;
  const { seedLibraryTemplates } = await import("backend/seed/library-templates");
  await db.exclusively(async () => {
    seedLibraryTemplates(backend);
    setFact(db, "library-templates", String(Date.now()));
  });
}
