/*
 * Keeps named text values in a table of the database itself; the migration creates it with a
 * random id of eight hex digits already inside.
 */
import type { Database } from "backend/database/connection";
import type { Migration } from "backend/database/migrations";

/** What a database knows of itself. */
type Fact = "id" | "first-start" | "first-ports" | "library-templates";

export const factsMigration: Migration = {
  name: "facts",
  sql: `
    CREATE TABLE facts (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    INSERT INTO facts VALUES ('id', lower(hex(randomblob(4))));`,
};

export function fact(db: Database, name: Fact): string | undefined {
  return db.get<{ value: string }>("SELECT value FROM facts WHERE name = ?", name)?.value;
}

/**
 * `name` is the primary key, so a second value replaces the first.
 */
export function setFact(db: Database, name: Fact, value: string): void {
  db.run("INSERT OR REPLACE INTO facts VALUES (?, ?)", name, value);
}
