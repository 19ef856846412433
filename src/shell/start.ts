// The two ways in which scripts/start.js runs Ostrel.

import { spawnSync } from "node:child_process";
import { mkdirSync } from "node:fs";
import path from "node:path";
import { createChromiumHost } from "host/chromium";
import { isFolderClaimed } from "host/system/single-instance";
import { newerInstalledStart } from "host/updater/installed";
import { entry } from "lib/config";
import { startBackend } from "shell/backend";
import { parseCommandLine } from "shell/command-line";
import { loadConfig } from "shell/config";
import { trackExceptions } from "shell/exception-tracker";
import { logTo } from "shell/log";
import { main } from "shell/main";
import { defaultUserDataPath, projectRoot } from "shell/paths";
import { state } from "shell/state";

export { installedBrowser } from "lib/system/browser/node";

/**
 * Loads the config first, because the default folder is named by one of its entries.
 */
function userDataPathOf(args: readonly string[]): string {
  loadConfig();
  return parseCommandLine(args).userDataPath ?? defaultUserDataPath();
}

/**
 * Goes by the data folder: a copy started with another `--user-data-path` doesn't count.
 */
export function isRunning(args: readonly string[]): Promise<boolean> {
  return isFolderClaimed(userDataPathOf(args));
}

/** An update that has been installed runs in this version's place. */
export async function startDesktop(args: readonly string[]): Promise<void> {
  // The folder is worked out before the version is read, which also means that the config is
  // loaded by then.
  const newer = newerInstalledStart(userDataPathOf(args), entry("version"));
  // A start script below this copy's own "scripts" means that this copy is the update; starting it
  // again would go on without end.
  if (newer && !newer.startsWith(path.join(projectRoot, "scripts"))) {
    console.log(`The installed update ${path.resolve(newer, "../..")} runs in this copy's place.`);
    // Blocks until the update ends and passes on its exit status. A child ended by a signal has
    // the status null, which becomes 1.
    process.exit(spawnSync(process.execPath, [newer, ...args], { stdio: "inherit" }).status ?? 1);
  }
  // Only tells the person; `main` runs in either case.
  if (entry("desktop-request-single-instance") && (await isRunning(args))) console.log("Ostrel is open already.");
  trackExceptions();
  await main(args, createChromiumHost);
  // No window, or an application already quitting, means there is nothing open to announce.
  if (state.quitting || !(state.appWindow ?? state.authWindow)) return;
  console.log(`Ostrel is open; in a browser it is at ${entry("base_web_url")}/app. Ctrl+C quits.`);
  if (entry("release_stage_group") === "dev")
    console.log("The component catalogue: npm start -- ostrel://app/playbook");
}

/** Only the backend, which serves the web build; with the desktop application's data. */
export async function startWeb(args: readonly string[]): Promise<void> {
  const userDataPath = userDataPathOf(args);
  // Made for the owner alone, and before the log, which lies in it by default. A folder that
  // exists keeps its mode.
  mkdirSync(userDataPath, { recursive: true, mode: 0o700 });
  logTo(parseCommandLine(args).logPath ?? path.join(userDataPath, "shell.log"));
  // Has its own subfolder, apart from the shell's files.
  const { base_web_url } = await startBackend(path.join(userDataPath, "backend"), undefined);
  console.log(`Ostrel is at ${base_web_url}/app. Ctrl+C quits.`);
  if (entry("release_stage_group") === "dev") console.log(`The component catalogue: ${base_web_url}/app/playbook`);
}
