import { execFile, fork } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, rmSync } from "node:fs";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    backend: BuiltBackend;
  }
}

export interface BuiltBackend {
  readonly program: string;
  /** What a first start makes. Each test's backend gets a copy, which takes a sixth of the time. */
  readonly filledData: string;
}

/** Bundles the backend, as `npm start` does, and lets it make its first start. */
export async function buildBackend(root: string): Promise<{ readonly built: BuiltBackend; remove(): void }> {
  // In the project, since the bundle finds its packages by its own place.
  const folder = join(root, "dist", `test-backend-${process.pid}`);
  const program = join(folder, "program", "main.js");
  mkdirSync(folder, { recursive: true });
  const build = [join(root, "scripts/build-program.js"), "backend/main.ts", dirname(program)];
  await promisify(execFile)(process.execPath, build, { cwd: root });

  const filledData = join(folder, "data");
  const child = fork(program, ["serve", "--data", filledData, "--port", "0"], { cwd: root, execArgv: [] });
  const ended = once(child, "exit");
  await Promise.race([once(child, "message"), ended]);
  child.kill("SIGTERM");
  const [status] = await ended;
  if (status !== 0) throw new Error(`The backend's first start ended with ${status}.`);

  return { built: { program, filledData }, remove: () => rmSync(folder, { recursive: true, force: true }) };
}

/** Global set-up: once for all tests. */
export default async function provideBackend(project: TestProject): Promise<() => void> {
  const { built, remove } = await buildBackend(project.config.root);
  project.provide("backend", built);
  return remove;
}
