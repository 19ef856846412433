/*
 * Opens the database in a data directory and applies the migrations that it lacks. When SQLite
 * finds the file corrupt or no database at all, the files are renamed and a second attempt starts
 * an empty one, with a notice that says where the old one went. Any other error goes to the caller
 * and leaves the files under their names.
 */
import { existsSync, renameSync } from "node:fs";
import { join } from "node:path";
import { Database } from "backend/database/connection";
import { appliedMigrations, type Migration, migrate } from "backend/database/migrations";
import Sqlite from "better-sqlite3";

export const databaseFiles = ["ostrel.sqlite", "ostrel.sqlite-wal", "ostrel.sqlite-shm"] as const;

export interface OpenedDatabase {
  readonly db: Database;
  /** What the person has to be told. */
  readonly notices: readonly string[];
}

export function openDatabase(dataDir: string, migrations: readonly Migration[]): OpenedDatabase {
  try {
    return { db: openAndMigrate(dataDir, migrations), notices: [] };
  } catch (error) {
    if (!isUnreadable(error)) throw error;
    const keptAs = setAside(dataDir);
    const notice = `Ostrel's database could not be read, so a new one was started. The old one is kept as ${keptAs}.`;
    return { db: openAndMigrate(dataDir, migrations), notices: [notice] };
  }
}

function openAndMigrate(dataDir: string, migrations: readonly Migration[]): Database {
  const db = new Database(new Sqlite(join(dataDir, databaseFiles[0])));
  try {
    db.exec("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON");
    const applied = appliedMigrations(db);
    // With a and b applied and only a in the list, b is unknown and opening stops before any
    // migration runs.
    if ([...applied].some((name) => !migrations.some((migration) => migration.name === name))) {
      throw new Error(`The data in ${dataDir} were written by a newer version of Ostrel. Update Ostrel to open them.`);
    }
    const missing = migrations.filter(({ name }) => !applied.has(name));
    // A new database has nothing applied and needs no copy. VACUUM can't run inside a transaction,
    // so it comes before `migrate` opens one.
    if (applied.size > 0 && missing.length > 0) {
      db.run("VACUUM INTO ?", join(dataDir, `before-update-${timestamp()}.sqlite`));
    }
    migrate(db, missing);
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}

function isUnreadable(error: unknown): boolean {
  return error instanceof Sqlite.SqliteError && /^SQLITE_(CORRUPT|NOTADB)/.test(error.code);
}

function setAside(dataDir: string): string {
  const prefix = `unreadable-${timestamp()}-`;
  // The three names get the same prefix, so the log still matches its database and none is left
  // beside the new one.
  for (const name of databaseFiles) {
    if (existsSync(join(dataDir, name))) renameSync(join(dataDir, name), join(dataDir, prefix + name));
  }
  return join(dataDir, prefix + databaseFiles[0]);
}

function timestamp(): string {
  // Windows allows no colon in file names: 10:20:30.123Z becomes 10-20-30-123Z.
  return new Date().toISOString().replace(/[:.]/g, "-");
}
