/*
 * Carries out the words of the command line and gives back text to print. Commands come from the
 * features and run inside a backend: the one already working on the data folder if there is one,
 * or else one started just for this. Reset is the exception and needs that no backend is running.
 */
import { rmSync } from "node:fs";
import { join, resolve } from "node:path";
import type { BackendOptions } from "backend/context";
import { databaseFiles } from "backend/database/open";
import type { Command } from "backend/feature";
import { features } from "backend/features";
import { findRunning, runCommand, sendCommand } from "backend/process/control";
import { optionsHelp } from "backend/process/options";
import { startServer } from "backend/server";

const commands = features.flatMap((feature) => feature.commands ?? []);

function usage(): string {
  const lines = [
    ["serve", "Runs the backend; the same as no command"],
    ["reset", "Deletes all accounts, documents and files: back to the first start"],
    ...commands.map(({ name, argument, description }) => [`${name} ${argument}`, description]),
  ].map(([command = "", description]) => `  ${command.padEnd(24)}${description}`);
  return ["Usage: ostrel-backend COMMAND [OPTIONS]", "", "Commands:", ...lines, "", optionsHelp].join("\n");
}

/** Gives the line to print. */
export async function perform(options: BackendOptions, [name, argument]: readonly string[]): Promise<string> {
  if (name === "help") return usage();
  if (name === "reset") return reset(options.dataDir);
  const command = commands.find((known) => known.name === name);
  // Covers no command, an unknown one and a missing argument alike; the usage text is the error's
  // message.
  if (!command || argument === undefined) throw new Error(usage());
  // The backend that runs the command may have another working folder.
  return run(options, command, command.argument === "FILE" ? resolve(argument) : argument);
}

async function run(options: BackendOptions, { name }: Command, argument: string): Promise<string> {
  const running = await findRunning(options.dataDir);
  // Only one backend may work on a data folder, so a running one is handed the command instead of
  // a second being started.
  if (running) return sendCommand(running, name, argument);
  const { backend, stop } = await startServer(options);
  try {
    return await runCommand(backend, name, argument);
  } finally {
    // Also after a failed command, or the server would keep this process alive.
    await stop();
  }
}

async function reset(dataDir: string): Promise<string> {
  // Checked before anything is deleted, since a running backend still has these files in use.
  if (await findRunning(dataDir)) throw new Error("Ostrel is running. Quit it, then reset again.");
  for (const name of [...databaseFiles, "keys.json", "files"]) {
    rmSync(join(dataDir, name), { recursive: true, force: true });
  }
  return "The next start will be a first start.";
}
