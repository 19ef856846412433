/*
 * Takes in error reports and tracked events over HTTP and keeps them as rows in two tables of the
 * local database. Each way in has its own allowance, counted by remote address, and what exceeds
 * it is dropped while the sender still gets a normal answer. A daily job deletes old rows from
 * both tables by their receivedAt, so each insert has to set that column.
 */
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { readFields } from "backend/http/body";
import { publicEndpoint } from "backend/http/endpoint";
import { type Reply, textReply, type WebRequest } from "backend/http/route";
import { uuid } from "backend/http/schemas";
import type { Job } from "backend/jobs";
import { allowance } from "backend/rate-limit";
import { entry } from "lib/config";
import { DAY, MINUTE } from "lib/time";
import { z } from "zod";

const mayReport = allowance({ times: 60, within: MINUTE });
const mayTrack = allowance({ times: 300, within: MINUTE });

/** A report beyond the limit is dropped without a refusal, which would only be reported in turn. */
const reportError = publicEndpoint({
  path: "/report-error",
  params: z.object({
    message: z.string(),
    stack: z.string().optional(),
    data: z.record(z.string(), z.unknown()).optional(),
    clientId: uuid.optional(),
    version: z.string(),
  }),
  // The free-form data is split off because it goes into a single text column as JSON, while the
  // other fields match columns by name. A new field in params therefore needs a column too.
  handle(backend, { data, ...report }, { person, remoteAddress }) {
    if (!mayReport(backend, remoteAddress)) return;
    // A report may come from somebody who isn't signed in, and then it has no userId.
    const row = { ...report, data: JSON.stringify(data), userId: person?.userId, receivedAt: Date.now() };
    backend.db.insert("errorReports", row);
  },
});

const trackerPayload = z.object({ schema: z.string(), data: z.array(z.record(z.string(), z.string())) });

/** Always 200: a tracker sends again for ever what was refused. */
async function collect(backend: Backend, request: WebRequest): Promise<Reply> {
  // An unreadable body and one of the wrong shape end alike: the catch turns the first into
  // undefined, safeParse fails without throwing, and payload is undefined.
  const { data: payload } = trackerPayload.safeParse(await readFields(request).catch(() => undefined));
  if (payload && mayTrack(backend, request.remoteAddress)) {
    // The events of one request are stored together or not at all.
    backend.db.transaction(() => {
      for (const event of payload.data) {
        backend.db.insert("trackedEvents", { event: JSON.stringify(event), receivedAt: Date.now() });
      }
    });
  }
  return textReply("ok");
}

const purgeReports: Job = {
  kind: "purge-reports",
  every: DAY,
  run({ db }) {
    // With a daily run, a row goes at the first run after it has passed 30 days, so it can last
    // almost 31.
    const before = Date.now() - 30 * DAY;
    db.run("DELETE FROM errorReports WHERE receivedAt < ?", before);
    db.run("DELETE FROM trackedEvents WHERE receivedAt < ?", before);
  },
};

/** Stands in for the crash service and the collector of product analytics. Nothing leaves the machine. */
export const reports: Feature = {
  migrations: [
    {
      name: "reports",
      sql: `
        CREATE TABLE errorReports (
          message TEXT NOT NULL, stack TEXT, data TEXT, clientId TEXT, version TEXT NOT NULL, userId TEXT,
          receivedAt INTEGER NOT NULL
        );
        CREATE TABLE trackedEvents (event TEXT NOT NULL, receivedAt INTEGER NOT NULL);`,
    },
  ],
  endpoints: [reportError],
  routes: [{ method: "POST", path: entry("tevik_snowplow_post_path"), handle: collect }],
  jobs: [purgeReports],
};
