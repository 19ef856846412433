import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, readdirSync } from "node:fs";
import { mkdir, rename, rm } from "node:fs/promises";
import path from "node:path";
import { text } from "node:stream/consumers";
import { run } from "host/system/run";
import { writeFileAtomically } from "lib/system/files/node";
import { isNewerVersion } from "lib/version";

// Updates are unpacked among the person's data, a folder for each version. The folder from which the application was
// first started may be somebody's working copy, and is never written to.

const START_SCRIPT = path.join("scripts", "start.js");

const versionsFolder = (userDataPath: string) => path.join(userDataPath, "versions");

/** Has it install its packages and build its page now, while the person can still work in the running version. */
async function setUp(folder: string, version: string): Promise<void> {
  const child = spawn(process.execPath, [path.join(folder, START_SCRIPT), "--set-up-only"], {
    stdio: ["ignore", "ignore", "pipe"],
    // A group of its own, so that npm and the compiler end with it when the person quits meanwhile.
    detached: process.platform !== "win32",
  });
  const stop = () => child.pid && process.kill(process.platform === "win32" ? child.pid : -child.pid);
  process.once("exit", stop);
  const ended = once(child, "exit").finally(() => process.off("exit", stop));
  const [[status], complaints] = await Promise.all([ended, text(child.stderr)]);
  if (status !== 0) throw new Error(`Version ${version} could not be set up. ${complaints.trim().split("\n").at(-1)}`);
}

/** Unpacks a package that has been checked. Once it is set up, and only then, every start leads to it. */
export async function installVersion(userDataPath: string, version: string, archive: Uint8Array): Promise<void> {
  const staging = path.join(versionsFolder(userDataPath), ".staging");
  const [file, unpacked] = [path.join(staging, "package.tgz"), path.join(staging, "package")];
  const folder = path.join(versionsFolder(userDataPath), version);
  const clearStaging = () => rm(staging, { recursive: true, force: true });
  try {
    await clearStaging();
    await writeFileAtomically(file, archive);
    await mkdir(unpacked, { recursive: true });
    await run("tar", "-xzf", file, "-C", unpacked, "--strip-components=1");
    if (!existsSync(path.join(unpacked, START_SCRIPT))) throw new Error(`The package of ${version} can't be started.`);
    await setUp(unpacked, version);
    await rm(folder, { recursive: true, force: true });
    await rename(unpacked, folder);
  } finally {
    await clearStaging();
  }
}

function installedVersions(userDataPath: string): readonly string[] {
  const folder = versionsFolder(userDataPath);
  return existsSync(folder) ? readdirSync(folder) : [];
}

/** Each holds all its packages, so they don't stay. */
export async function removeVersionsBefore(userDataPath: string, version: string): Promise<void> {
  for (const older of installedVersions(userDataPath).filter((name) => isNewerVersion(version, name))) {
    await rm(path.join(versionsFolder(userDataPath), older), { recursive: true, force: true });
  }
}

/** The start script of the newest installed version, if that is newer than the given one. */
export function newerInstalledStart(userDataPath: string, version: string): string | undefined {
  const installed = installedVersions(userDataPath);
  const newest = installed.reduce((best, name) => (isNewerVersion(name, best) ? name : best), version);
  return newest === version ? undefined : path.join(versionsFolder(userDataPath), newest, START_SCRIPT);
}

/** As a program of its own, which goes on when this one ends. */
export function startInstalled(script: string, args: readonly string[]): void {
  spawn(process.execPath, [script, ...args], { detached: true, stdio: "ignore" }).unref();
}
