import { type ChildProcess, execFile, fork } from "node:child_process";
import { once } from "node:events";
import { cpSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { Fault } from "api/endpoints";
import type { Mail } from "api/mail";
import type { Addresses } from "backend/context";
import type { StartMessage } from "backend/process/messages";
import { type DemoPerson, demoPeople } from "backend/seed/cast";
import Sqlite from "better-sqlite3";
import type { BuiltBackend } from "tests/support/build-backend";
import { type Client, createAccount, signInAs } from "tests/support/client";
import { inject } from "vitest";

export { demoEditorId, demoPeople, demoWorkspaces } from "backend/seed/cast";
export { type Client, statusOf } from "tests/support/client";

export interface TestBackendOptions {
  /** The run's own. A script, which is no test run, builds one. */
  readonly built?: BuiltBackend;
  /** The built page. */
  readonly webDir?: string;
  /** More arguments for `ostrel-backend serve`. */
  readonly args?: readonly string[];
  readonly env?: NodeJS.ProcessEnv;
}

type Ready = Extract<StartMessage, { type: "ready" }>;

const root = join(import.meta.dirname, "../..");

/** The real backend as a process of its own, on free ports, in a temporary folder, filled as at a first start. */
export async function startBackend(options: TestBackendOptions = {}): Promise<TestBackend> {
  const dataDir = mkdtempSync(join(tmpdir(), "ostrel-backend-"));
  cpSync(builtFor(options).filledData, dataDir, { recursive: true });
  return new TestBackend(dataDir, options, await launch(dataDir, ["--port", "0"], options));
}

export class TestBackend {
  readonly dataDir: string;
  readonly #options: TestBackendOptions;
  readonly #ports: readonly string[];
  #running: { readonly child: ChildProcess; readonly ready: Ready };

  constructor(dataDir: string, options: TestBackendOptions, running: Awaited<ReturnType<typeof launch>>) {
    this.dataDir = dataDir;
    this.#options = options;
    this.#running = running;
    this.#ports = ["--port", new URL(this.addresses.app).port, "--files-port", new URL(this.addresses.files).port];
  }

  get addresses(): Addresses {
    return this.#running.ready.addresses;
  }

  /** The application's address. */
  get url(): string {
    return this.addresses.app;
  }

  get config(): Ready["config"] {
    return this.#running.ready.config;
  }

  get notices(): readonly string[] {
    return this.#running.ready.notices;
  }

  signIn(person: DemoPerson = "mara"): Promise<Client> {
    return signInAs(this, { demo: demoPeople[person].email });
  }

  /** A new person with a verified address, no name and no workspace. */
  async signUp(email: string, password = "correct horse battery"): Promise<Client> {
    await createAccount(this, email, password);
    return signInAs(this, { email, password });
  }

  /** Newest first. */
  async mails(to?: string): Promise<readonly Mail[]> {
    const mails: Mail[] = await (await fetch(`${this.url}/outbox.json`)).json();
    return mails.filter((mail) => to === undefined || mail.to === to);
  }

  async setFaults(faults: readonly Fault[]): Promise<void> {
    const response = await fetch(`${this.url}/test/faults`, { method: "POST", body: JSON.stringify(faults) });
    if (!response.ok) throw new Error(await response.text());
  }

  /** Runs `ostrel-backend` on this backend's data and gives what it printed. */
  async command(...words: readonly string[]): Promise<string> {
    const args = [builtFor(this.#options).program, ...words, "--data", this.dataDir, "--port", "0"];
    return (await promisify(execFile)(process.execPath, args, { cwd: root })).stdout.trim();
  }

  /** For what no request can do, such as making something older. Gives the rows of a query. */
  sql<Row = Record<string, unknown>>(sql: string, ...values: readonly (string | number)[]): Row[] {
    const db = new Sqlite(join(this.dataDir, "ostrel.sqlite"));
    try {
      const statement = db.prepare<unknown[], Row>(sql);
      if (statement.reader) return statement.all(...values);
      statement.run(...values);
      return [];
    } finally {
      db.close();
    }
  }

  /** A crash, unless another signal is given. The data stay. */
  async kill(signal: NodeJS.Signals = "SIGKILL"): Promise<void> {
    const { child } = this.#running;
    if (child.exitCode !== null || child.signalCode !== null) return;
    child.kill(signal);
    await once(child, "exit");
  }

  /** On the same ports and data. */
  async restart(options = this.#options): Promise<void> {
    await this.kill("SIGTERM");
    this.#running = await launch(this.dataDir, this.#ports, options);
  }

  /** Ends it and deletes its data. */
  async stop(): Promise<void> {
    await this.kill();
    rmSync(this.dataDir, { recursive: true, force: true });
  }
}

function builtFor({ built }: TestBackendOptions): BuiltBackend {
  return built ?? inject("backend");
}

function launch(dataDir: string, ports: readonly string[], options: TestBackendOptions) {
  const { webDir, args = [], env } = options;
  const child = fork(builtFor(options).program, ["serve", "--data", dataDir, ...ports, ...args], {
    cwd: root,
    execArgv: [],
    env: { ...process.env, OSTREL_TEST_FAULTS: "1", ...(webDir && { OSTREL_WEB_DIR: webDir }), ...env },
  });
  return new Promise<{ child: ChildProcess; ready: Ready }>((resolve, reject) => {
    child.once("message", (message: StartMessage) =>
      message.type === "ready" ? resolve({ child, ready: message }) : reject(new Error(message.message)),
    );
    child.once("exit", (code) => reject(new Error(`The backend ended with ${code} before it was ready.`)));
  });
}
