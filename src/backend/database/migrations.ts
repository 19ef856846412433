import type { Database } from "backend/database/connection";

/** Runs once in a database's life. One that has been released never changes: add another. */
export interface Migration {
  readonly name: string;
  readonly sql: string;
}

export function appliedMigrations(db: Database): ReadonlySet<string> {
  db.exec("CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY, appliedAt INTEGER NOT NULL)");
  return new Set(db.all<{ name: string }>("SELECT name FROM migrations").map(({ name }) => name));
}

export function migrate(db: Database, migrations: readonly Migration[]): void {
  db.transaction(() => {
    for (const { name, sql } of migrations) {
      db.exec(sql);
      db.insert("migrations", { name, appliedAt: Date.now() });
    }
  });
}
