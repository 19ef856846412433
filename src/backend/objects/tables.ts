/*
 * Defines the tables of the object store and the daily job that removes tombstones older than 90
 * days. A keyspace's row holds its current version and a count of purges, and each object's row
 * holds the version of its last change. Since a removed tombstone can't be pulled any more, the
 * job raises the count of each keyspace that lost one, and clients there start afresh.
 */
import type { Keyspace } from "api/objects";
import type { Feature } from "backend/feature";
import type { Job } from "backend/jobs";
import { DAY } from "lib/time";

/** Records of people who left stay, since their comments and slides still name them. */
const isOldTombstone = "deletedAt < ? AND kind != 'editor-record'";

export const purgeTombstones: Job = {
  kind: "purge-tombstones",
  every: DAY,
  run({ db }) {
    const before = Date.now() - 90 * DAY;
    // Has to come before the deletion, which leaves no trace of the keyspaces concerned. DISTINCT
    // makes ten tombstones in one keyspace raise its count by one.
    const purged = db.all<{ scope: Keyspace[0]; spaceId: string }>(
      `SELECT DISTINCT scope, spaceId FROM objects WHERE ${isOldTombstone}`,
      before,
    );
    db.run(`DELETE FROM objects WHERE ${isOldTombstone}`, before);
    for (const { scope, spaceId } of purged) {
      db.run("UPDATE keyspaces SET purges = purges + 1 WHERE scope = ? AND spaceId = ?", scope, spaceId);
    }
  },
};

export const objectStore: Feature = {
  migrations: [
    {
      name: "objects",
      sql: `
        CREATE TABLE keyspaces (
          scope TEXT NOT NULL, spaceId TEXT NOT NULL, version INTEGER NOT NULL, purges INTEGER NOT NULL DEFAULT 0,
          PRIMARY KEY (scope, spaceId)
        );
        CREATE TABLE objects (
          scope TEXT NOT NULL, spaceId TEXT NOT NULL, id TEXT NOT NULL, kind TEXT NOT NULL, body TEXT NOT NULL,
          deletedAt INTEGER, version INTEGER NOT NULL, writtenVersion INTEGER, writerId TEXT,
          PRIMARY KEY (scope, spaceId, id)
        );
        CREATE INDEX objectsByVersion ON objects (scope, spaceId, version);
        CREATE INDEX objectsByKind ON objects (scope, spaceId, kind);
        CREATE INDEX objectsById ON objects (id);`,
    },
  ],
  jobs: [purgeTombstones],
};
