import { spawn } from "node:child_process";
import { existsSync, readdirSync } from "node:fs";
import { mkdir, rename, rm } from "node:fs/promises";
import path from "node:path";
import { run } from "host/system/run";
import { writeFileAtomically } from "lib/files/node";
import { isNewerVersion } from "lib/version";

// Updates are unpacked among the person's data, a folder for each version. The folder from which the application was
// first started may be somebody's working copy, and is never written to.

const START_SCRIPT = path.join("scripts", "start.js");

const versionsFolder = (userDataPath: string) => path.join(userDataPath, "versions");

/** Unpacks a package that has been checked. From then on every start leads to it. */
export async function installVersion(userDataPath: string, version: string, archive: Uint8Array): Promise<void> {
  const staging = path.join(versionsFolder(userDataPath), ".staging");
  const [file, unpacked] = [path.join(staging, "package.tgz"), path.join(staging, "package")];
  const folder = path.join(versionsFolder(userDataPath), version);
  try {
    await writeFileAtomically(file, archive);
    await mkdir(unpacked, { recursive: true });
    await run("tar", "-xzf", file, "-C", unpacked, "--strip-components=1");
    if (!existsSync(path.join(unpacked, START_SCRIPT))) throw new Error(`The package of ${version} can't be started.`);
    await rm(folder, { recursive: true, force: true });
    await rename(unpacked, folder);
  } finally {
    await rm(staging, { recursive: true, force: true });
  }
}

/** The start script of the newest installed version, if that is newer than the given one. */
export function newerInstalledStart(userDataPath: string, version: string): string | undefined {
  const folder = versionsFolder(userDataPath);
  const installed = existsSync(folder) ? readdirSync(folder) : [];
  const newest = installed.reduce((best, name) => (isNewerVersion(name, best) ? name : best), version);
  return newest === version ? undefined : path.join(folder, newest, START_SCRIPT);
}

/** As a program of its own, which goes on when this one ends. */
export function startInstalled(script: string, args: readonly string[]): void {
  spawn(process.execPath, [script, ...args], { detached: true, stdio: "ignore" }).unref();
}
