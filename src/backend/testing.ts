/*
 * Builds a backend context in one synchronous call: a new SQLite database with its tables, a new
 * key pair and a new job runner, so that the rows and jobs of one test don't reach another.
 */
import { generateKeyPairSync } from "node:crypto";
import type { Backend } from "backend/context";
import { Database } from "backend/database/connection";
import { factsMigration } from "backend/database/facts";
import { appliedMigrations, migrate } from "backend/database/migrations";
import type { Feature } from "backend/feature";
import { JobRunner } from "backend/jobs";
import Sqlite from "better-sqlite3";

/** For unit tests: these features over a database in memory, without ports and files. */
export function backendInMemory(features: readonly Feature[]): Backend {
  const db = new Database(new Sqlite(":memory:"));
  appliedMigrations(db);
  // The facts come first, then the features' migrations in the order of `features`; a feature
  // without any adds nothing.
  migrate(db, [factsMigration, ...features.flatMap((feature) => feature.migrations ?? [])]);
  return {
    options: { dataDir: "", webDir: "", pageOrigins: [], testFaults: false },
    addresses: { app: "http://localhost:1", files: "http://localhost:2" },
    db,
    keys: { keyId: "test", secret: "test", ...generateKeyPairSync("ec", { namedCurve: "P-256" }) },
    features,
    jobs: new JobRunner(),
  };
}
