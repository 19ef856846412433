/*
 * Starts the backend and takes it down again. Keys, database and two listeners, one for the app
 * and one for files, are opened in turn and joined in one Backend object; `prepare` then starts
 * the features, fills a new database and sets the jobs going. Requests that arrive meanwhile wait
 * for it. The caller gets the backend only once that has succeeded, and otherwise the error, after
 * `stop` has run.
 */
import { mkdirSync } from "node:fs";
import type { Backend, BackendOptions } from "backend/context";
import type { Database } from "backend/database/connection";
import { fact, factsMigration, setFact } from "backend/database/facts";
import { openDatabase } from "backend/database/open";
import { features } from "backend/features";
import { answerRequest, answerUpgrade } from "backend/http/dispatch";
import { listenAtPair, type Ports } from "backend/http/listen";
import { JobRunner } from "backend/jobs";
import { loadKeys } from "backend/keys";
import { seed, topUp } from "backend/seed";

export interface RunningBackend {
  readonly backend: Backend;
  /** What the person has to be told. */
  readonly notices: readonly string[];
  readonly ports: Ports;
  stop(): Promise<void>;
}

const defaultPorts: Ports = { app: 8077, files: 8078 };

export async function startServer(options: BackendOptions): Promise<RunningBackend> {
  // The mode applies only to folders created here: nobody but their owner can enter them. An
  // existing folder keeps its own.
  mkdirSync(options.dataDir, { recursive: true, mode: 0o700 });
  const keys = loadKeys(options.dataDir);
  const migrations = [factsMigration, ...features.flatMap((feature) => feature.migrations ?? [])];
  const { db, notices } = openDatabase(options.dataDir, migrations);
  const { app, files } = await listenAtPair(
    wantedPorts(db, options),
    options.publicAddresses ? "0.0.0.0" : "127.0.0.1",
  );
  const addresses = options.publicAddresses ?? {
    app: `http://localhost:${app.port}`,
    files: `http://localhost:${files.port}`,
  };
  const backend: Backend = { options, addresses, db, keys, features, jobs: new JobRunner() };

  // The first start's data hold our addresses, so the ports are open before the backend is ready.
  const ports = { app: app.port, files: files.port };
  // Not awaited yet: the listeners are already open, so the handlers below have to be attached
  // first, or early requests would go unheard.
  const prepared = prepare(backend, ports);
  // If preparing fails, the waiting calls are dropped quietly; the error itself reaches the caller
  // through the await further down.
  const whenPrepared = (action: () => unknown) => void prepared.then(action, () => undefined);
  app.server.on("request", (...call) => whenPrepared(() => answerRequest(backend, "app", ...call)));
  app.server.on("upgrade", (...call) => whenPrepared(() => answerUpgrade(backend, ...call)));
  files.server.on("request", (...call) => whenPrepared(() => answerRequest(backend, "files", ...call)));

  async function stop(): Promise<void> {
    backend.jobs.stop();
    // Features stop in the reverse order of their start. The database closes last, as they are
    // handed the backend and may still use it.
    for (const feature of features.toReversed()) await feature.stop?.(backend);
    await Promise.all([app.close(), files.close()]);
    db.close();
  }
  try {
    await prepared;
  } catch (error) {
    await stop();
    throw error;
  }
  return { backend, notices, ports, stop };
}

/** A browser keeps sign-in and unsent changes by port, and mailed links hold it: a database returns to its first ones. */
function wantedPorts(db: Database, { port, filesPort }: BackendOptions): Ports {
  // Port 0 lets the system choose, so the files port is 0 as well; otherwise it is the next one,
  // 9001 for 9000.
  if (port !== undefined) return { app: port, files: filesPort ?? (port === 0 ? 0 : port + 1) };
  const first = fact(db, "first-ports");
  return first === undefined ? defaultPorts : JSON.parse(first);
}

async function prepare(backend: Backend, ports: Ports): Promise<void> {
  const { db } = backend;
  for (const feature of features) await feature.start?.(backend);
  // The fact is set only after seeding has succeeded, so a start that failed there seeds again the
  // next time.
  if (fact(db, "first-start") === undefined) {
    await db.exclusively(async () => {
      await seed(backend);
      setFact(db, "first-start", String(Date.now()));
      setFact(db, "first-ports", JSON.stringify(ports));
    });
  }
  await topUp(backend);
  backend.jobs.start(backend);
}
