import { execFile } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    page: { readonly webDir: string; readonly buildError?: string };
  }
}

/** Global set-up: builds the page once. A failure is kept for the tests that need the page; the others still run. */
export default async function buildPage(project: TestProject): Promise<() => void> {
  const { root } = project.config;
  const webDir = mkdtempSync(join(tmpdir(), "ostrel-web-"));
  const env = { ...process.env, NODE_ENV: "production", OSTREL_WEB_DIR: webDir };
  // Vite refuses two builds of one project at a time, but this one shares its folder with no other.
  const vite = [
    join(root, "node_modules/vite/bin/vite.js"),
    "build",
    "--bypass-lock",
    "--manifest",
    "--logLevel",
    "error",
  ];
  const buildError = await promisify(execFile)(process.execPath, vite, { cwd: root, env }).then(
    () => undefined,
    String,
  );
  project.provide("page", { webDir, buildError });
  return () => rmSync(webDir, { recursive: true, force: true });
}
